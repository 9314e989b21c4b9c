#include "Vq/Main/Session.h"

#include "Base/File/File.h"
#include "Base/Rtl/Str.h"
#include "Vq/Param/Param.h"
#include "Vq/Pref/PrefStore.h"

namespace {

struct Start {
    std::vector<std::string> arguments;
    std::string profile;
};

ByteArray Write(const Start& start) {
    ByteWriter writer;
    writer.Write(static_cast<uint32_t>(start.arguments.size()));
    for (const std::string& argument : start.arguments) writer.WriteString(argument);
    writer.WriteString(start.profile);
    return writer.Take();
}

std::optional<Start> Read(std::span<const std::byte> settings) {
    ByteCursor cursor(settings);
    Start start;
    for (uint32_t count = cursor.Read<uint32_t>().value_or(0); count; --count) {
        auto argument = cursor.ReadString<char>();
        if (!argument) return {};
        start.arguments.push_back(std::move(*argument));
    }
    auto profile = cursor.ReadString<char>();
    if (!profile) return {};
    start.profile = std::move(*profile);
    return start;
}

Result<std::string> ReadProfile() {
    if (!FileExists(PREF_FILE)) return std::string();
    if (ParamGetFlag(PARAM_FLAG_PREFRESETLOCAL)) {
        TRY(FileDelete(PREF_FILE));
        return std::string();
    }
    const auto bytes = TRY(FileRead(PREF_FILE));
    return std::string(reinterpret_cast<const char*>(bytes.data()), bytes.Count());
}

}  // namespace

Result<Session> SessionOpen() {
    Session session;
    Start start;
    if (const std::u16string& path = ParamGetString(PARAM_STRING_PLAYBACK); !path.empty()) {
        auto player = TRY(EventPlayer::Open(StrToUtf8(path)));
        auto recorded = Read(player->GetSettings());
        if (!recorded) return Fail("The settings in '%s' are damaged", path);
        start = std::move(*recorded);
        std::vector<char*> arguments;
        for (std::string& argument : start.arguments) arguments.push_back(argument.data());
        TRY(ParamParse(arguments));
        session.player = std::move(player);
    } else {
        auto profile = TRY(ReadProfile());
        start = {ParamGetArguments(), std::move(profile)};
    }
    PrefLoadProfile(StrFromUtf8(start.profile));

    if (const std::u16string& path = ParamGetString(PARAM_STRING_RECORD); !path.empty()) {
        auto recorder = TRY(EventRecorder::Create(StrToUtf8(path), Write(start)));
        session.recorder = std::move(recorder);
    }
    return session;
}
