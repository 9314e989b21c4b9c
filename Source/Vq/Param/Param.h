// The command line's switches, read once at start-up. Then any thread may read them.
//
//     ./run -windowed -fps 30 -email somebody@example.com
//
//     if (ParamGetFlag(PARAM_FLAG_NOUI)) ...
//     const uint32_t framesPerSecond = ParamGetValue(PARAM_VALUE_FPS);
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Rtl/Result.h"

enum EParamFlag : uint32_t {
    PARAM_FLAG_AUTOLOGIN = 1,
    PARAM_FLAG_BMP,
    PARAM_FLAG_DIAG,
    PARAM_FLAG_DSOUND,
    PARAM_FLAG_EXIT,
    PARAM_FLAG_LODFULL,
    PARAM_FLAG_IMAGE,
    PARAM_FLAG_LOG,
    PARAM_FLAG_MCE,
    PARAM_FLAG_MUTE,
    PARAM_FLAG_NOFQDN,
    PARAM_FLAG_NOPATCHUI,
    PARAM_FLAG_NOSHADERS,
    PARAM_FLAG_NOSOUND,
    PARAM_FLAG_NOUI,
    PARAM_FLAG_OLDFOV = 25,
    PARAM_FLAG_FMOD,
    PARAM_FLAG_PERF,
    PARAM_FLAG_PREFRESETLOCAL,
    PARAM_FLAG_REPAIR,
    PARAM_FLAG_RESETMAP,
    PARAM_FLAG_SNDASIO,
    PARAM_FLAG_SNDFASTBUF,
    PARAM_FLAG_SNDWINMM,
    PARAM_FLAG_SAI,
    PARAM_FLAG_UISIZENORMAL,
    PARAM_FLAG_UNINSTALL,
    PARAM_FLAG_UPDATE,
    PARAM_FLAG_WINDOWED,
    PARAM_FLAG_HELP,
    PARAM_FLAG_DX9,
    PARAM_FLAG_GLES3,
};
enum EParamString : uint32_t {
    PARAM_STRING_CHARACTER = 46,
    PARAM_STRING_EMAIL,
    PARAM_STRING_AUTHSRV,
    PARAM_STRING_FQDN,
    PARAM_STRING_MOCK,
    PARAM_STRING_PASSWORD,
    PARAM_STRING_PORTAL,
    PARAM_STRING_PORTALDLL,
    PARAM_STRING_PLAYBACK,
    PARAM_STRING_RECORD,
    PARAM_STRING_SERVERKEY,
    PARAM_STRING_PORTALCA,
    PARAM_STRING_WEBSITE,
};
enum EParamValue : uint32_t {
    PARAM_VALUE_FPS = 59,
    PARAM_VALUE_MAP,  // PARAM_NO_MAP if not given
    PARAM_VALUE_PORT,
    PARAM_VALUE_STRESS,
};
constexpr uint32_t PARAM_NO_MAP = 877;

// Some switches, by their names without a dash. None means all.
using ParamNames = std::span<const std::string_view>;

// Adds arguments (without the program's name) to those read before. Overwrites secrets in the arguments,
// where other programs could see them. The failure names the wrong switch.
Result<void> ParamParse(std::span<char* const> arguments, ParamNames allowed = {});
// The switches as arguments for starting the same session again: without secrets, and without switches that
// are only for this run.
std::vector<std::string> ParamGetArguments(ParamNames wanted = {});
void ParamReset();

// One line for each switch, with its purpose.
std::string ParamListSwitches();

bool ParamGetFlag(EParamFlag flag);
// Empty if not given.
const std::u16string& ParamGetString(EParamString string);
// 0 if not given, unless its comment says otherwise.
uint32_t ParamGetValue(EParamValue value);
