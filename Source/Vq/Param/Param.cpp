#include "Vq/Param/Param.h"

#include <algorithm>
#include <cstring>
#include <map>

#include "Base/Rtl/Str.h"

namespace {

enum ESwitchKind { SWITCH_FLAG, SWITCH_STRING, SWITCH_VALUE };
enum ESwitchOption {
    SWITCH_PLAIN,
    SWITCH_SECRET,
    SWITCH_THIS_RUN,  // left out when the session is repeated
};

struct Switch {
    const char* name;
    ESwitchKind kind;
    uint32_t id;
    const char* help;
    ESwitchOption option = SWITCH_PLAIN;
};

constexpr Switch SWITCHES[] = {
    {"authsrv", SWITCH_STRING, PARAM_STRING_AUTHSRV, "log in at this server"},
    {"autologin", SWITCH_FLAG, PARAM_FLAG_AUTOLOGIN, "log in at once with the stored password"},
    {"bmp", SWITCH_FLAG, PARAM_FLAG_BMP, "save screenshots as BMP files"},
    {"character", SWITCH_STRING, PARAM_STRING_CHARACTER, "select this character"},
    {"diag", SWITCH_FLAG, PARAM_FLAG_DIAG, "test the way to the servers"},
    {"dsound", SWITCH_FLAG, PARAM_FLAG_DSOUND, "mix sound with panning in decibels, and silence what is far"},
    {"dx9", SWITCH_FLAG, PARAM_FLAG_DX9, "draw on the processor, even if there is a GPU"},
    {"email", SWITCH_STRING, PARAM_STRING_EMAIL, "log in with this account"},
    {"exit", SWITCH_FLAG, PARAM_FLAG_EXIT, "end once the game data is up to date"},
    {"fmod", SWITCH_FLAG, PARAM_FLAG_FMOD, "mix sound with linear panning"},
    {"fps", SWITCH_VALUE, PARAM_VALUE_FPS, "frames per second"},
    {"fqdn", SWITCH_STRING, PARAM_STRING_FQDN, "the domain of the servers' names"},
    {"gles3", SWITCH_FLAG, PARAM_FLAG_GLES3, "draw with the system's OpenGL ES, even if there is no GPU"},
    {"help", SWITCH_FLAG, PARAM_FLAG_HELP, "list these switches"},
    {"image", SWITCH_FLAG, PARAM_FLAG_IMAGE, "download all game data first"},
    {"lodfull", SWITCH_FLAG, PARAM_FLAG_LODFULL, "has no effect"},
    {"log", SWITCH_FLAG, PARAM_FLAG_LOG, "write a log file, and show the log in the terminal",
     SWITCH_THIS_RUN},
    {"map", SWITCH_VALUE, PARAM_VALUE_MAP, "start in this map"},
    {"mce", SWITCH_FLAG, PARAM_FLAG_MCE, "fill the screen, whatever the options say"},
    {"mock", SWITCH_STRING, PARAM_STRING_MOCK, "look as on this device"},
    {"mute", SWITCH_FLAG, PARAM_FLAG_MUTE, "play all sounds silently"},
    {"nofqdn", SWITCH_FLAG, PARAM_FLAG_NOFQDN, "use the servers' short names"},
    {"nopatchui", SWITCH_FLAG, PARAM_FLAG_NOPATCHUI, "update without a window"},
    {"noshaders", SWITCH_FLAG, PARAM_FLAG_NOSHADERS, "draw without shader effects"},
    {"nosound", SWITCH_FLAG, PARAM_FLAG_NOSOUND, "leave the sound device alone"},
    {"noui", SWITCH_FLAG, PARAM_FLAG_NOUI, "start with the interface hidden"},
    {"oldfov", SWITCH_FLAG, PARAM_FLAG_OLDFOV, "keep the same view on wide screens"},
    {"password", SWITCH_STRING, PARAM_STRING_PASSWORD,
     "log in with this password, if -email and -character are given", SWITCH_SECRET},
    {"perf", SWITCH_FLAG, PARAM_FLAG_PERF, "show the performance"},
    {"playback", SWITCH_STRING, PARAM_STRING_PLAYBACK, "repeat the session in this file", SWITCH_THIS_RUN},
    {"port", SWITCH_VALUE, PARAM_VALUE_PORT, "use this port of the servers"},
    {"portal", SWITCH_STRING, PARAM_STRING_PORTAL, "log in through this web portal"},
    {"portalca", SWITCH_STRING, PARAM_STRING_PORTALCA, "trust the authority in this PEM file for the portal"},
    {"portaldll", SWITCH_STRING, PARAM_STRING_PORTALDLL, "has no effect on this system"},
    {"prefresetlocal", SWITCH_FLAG, PARAM_FLAG_PREFRESETLOCAL, "forget this computer's preferences",
     SWITCH_THIS_RUN},
    {"record", SWITCH_STRING, PARAM_STRING_RECORD, "record the session to this file", SWITCH_THIS_RUN},
    {"repair", SWITCH_FLAG, PARAM_FLAG_REPAIR, "check the game data first", SWITCH_THIS_RUN},
    {"resetmap", SWITCH_FLAG, PARAM_FLAG_RESETMAP, "start in the character's home"},
    {"sai", SWITCH_FLAG, PARAM_FLAG_SAI, "has no effect on this system"},
    {"serverkey", SWITCH_STRING, PARAM_STRING_SERVERKEY, "the servers' public key, in hexadecimal"},
    {"sndasio", SWITCH_FLAG, PARAM_FLAG_SNDASIO, "the same as -fmod on this system"},
    {"sndfastbuf", SWITCH_FLAG, PARAM_FLAG_SNDFASTBUF, "has no effect on this system"},
    {"sndwinmm", SWITCH_FLAG, PARAM_FLAG_SNDWINMM, "the same as -fmod on this system"},
    {"stress", SWITCH_VALUE, PARAM_VALUE_STRESS, "test the machine every so many milliseconds"},
    {"uisizenormal", SWITCH_FLAG, PARAM_FLAG_UISIZENORMAL, "has no effect"},
    {"uninstall", SWITCH_FLAG, PARAM_FLAG_UNINSTALL, "has no effect on this system"},
    {"update", SWITCH_FLAG, PARAM_FLAG_UPDATE, "bring the game data up to date, and end"},
    {"website", SWITCH_STRING, PARAM_STRING_WEBSITE, "open the game's pages at this address"},
    {"windowed", SWITCH_FLAG, PARAM_FLAG_WINDOWED, "start in a window"},
};

// The whole list would push what is wrong out of sight.
constexpr char ADVICE[] = "The switch -help lists all.";

struct Given {
    std::u16string text;
    uint32_t value = 0;
};
std::map<uint32_t, Given> s_given;

const Given* Find(uint32_t id) {
    const auto given = s_given.find(id);
    return given == s_given.end() ? nullptr : &given->second;
}

// Accepts one dash or two.
const Switch* FindSwitch(std::string_view argument) {
    if (!argument.starts_with('-')) return nullptr;
    argument.remove_prefix(argument.starts_with("--") ? 2 : 1);
    const auto matches = [&](const Switch& known) { return !StrCmpI(known.name, argument); };
    const Switch* known = std::ranges::find_if(SWITCHES, matches);
    return known == std::end(SWITCHES) ? nullptr : known;
}

bool Contains(ParamNames names, const Switch& known) {
    return names.empty() || std::ranges::find(names, known.name) != names.end();
}

std::optional<uint32_t> ToNumber(std::string_view text) {
    const std::optional<uint32_t> number = StrToUnsigned(text, 0);
    return text.empty() ? number : std::nullopt;
}

}  // namespace

std::string ParamListSwitches() {
    std::string list = "The switches are:\n";
    for (const Switch& known : SWITCHES) {
        const char* const values[] = {"", " TEXT", " NUMBER"};
        StrAppendf(list, "  -%-22s %s\n", std::string(known.name) + values[known.kind], known.help);
    }
    return list;
}

Result<void> ParamParse(std::span<char* const> arguments, ParamNames allowed) {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view argument = arguments[i];
        const Switch* known = FindSwitch(argument);
        if (!known) return Fail("There is no switch '%s'. %s", argument, ADVICE);
        if (!Contains(allowed, *known)) return Fail("the switch '%s' has no place there", argument);

        Given given;
        if (known->kind != SWITCH_FLAG) {
            if (++i == arguments.size()) return Fail("The switch '%s' lacks its value. %s", argument, ADVICE);
            given.text = StrFromUtf8(arguments[i]);
            if (known->option == SWITCH_SECRET) std::memset(arguments[i], 0, std::strlen(arguments[i]));
        }
        if (known->kind == SWITCH_VALUE) {
            const std::optional<uint32_t> number = ToNumber(arguments[i]);
            if (!number)
                return Fail("The switch '%s' takes a number, not '%s'. %s", argument, arguments[i], ADVICE);
            given.value = *number;
        }
        s_given[known->id] = std::move(given);
    }
    return {};
}

std::vector<std::string> ParamGetArguments(ParamNames wanted) {
    std::vector<std::string> arguments;
    for (const Switch& known : SWITCHES) {
        const Given* given = Find(known.id);
        if (!given || known.option != SWITCH_PLAIN || !Contains(wanted, known)) continue;
        arguments.push_back(std::string("-") + known.name);
        if (known.kind != SWITCH_FLAG) arguments.push_back(StrToUtf8(given->text));
    }
    return arguments;
}

void ParamReset() { s_given.clear(); }

bool ParamGetFlag(EParamFlag flag) { return Find(flag); }

const std::u16string& ParamGetString(EParamString string) {
    static const std::u16string none;
    const Given* given = Find(string);
    return given ? given->text : none;
}

uint32_t ParamGetValue(EParamValue value) {
    if (const Given* given = Find(value)) return given->value;
    return value == PARAM_VALUE_MAP ? PARAM_NO_MAP : 0;
}
