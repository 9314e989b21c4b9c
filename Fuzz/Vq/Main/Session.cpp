// Recordings of any content, played back by the whole client: another beginning, and then any input, answers
// and messages of the servers. It neither breaks nor changes a file outside the playback's folder.
#include "Vq/Main/Session.h"

#include <filesystem>

#include "Base/Os/Exe.h"
#include "Base/Os/Seal.h"
#include "Fuzz/Fuzz.h"
#include "Net/Auth/AuthRequests.h"
#include "Net/FileCli/FileIndex.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Net/Cli/NetPoster.h"
#include "Vq/Param/Param.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

namespace {

constexpr auto NOTICES = MsgListDefs<MSG_CHANNEL_AUTH, MSG_DIRECTION_TO_CLIENT, 0, 0x1ff>();

enum ECommand { STEP, INPUT, AUTH_MESSAGE, GAME_MESSAGE, ANSWERS, COMMANDS };

std::span<const std::byte> Take(std::span<const std::byte>& input, size_t count) {
    const auto taken = input.first(std::min(count, input.size()));
    input = input.subspan(taken.size());
    return taken;
}
uint8_t Choose(std::span<const std::byte>& input) {
    const auto taken = Take(input, 1);
    return taken.empty() ? 0 : std::to_integer<uint8_t>(taken[0]);
}

void Post(EventStepData& step, uint32_t id, std::span<const std::byte> message) {
    const uint32_t header[] = {id, static_cast<uint32_t>(message.size())};
    step.messages.Append(std::as_bytes(std::span(header)));
    step.messages.Append(message);
}

void Do(ECommand command, std::span<const std::byte>& input, EventStepData& step) {
    const auto generate = [&](std::span<const MsgDef* const> defs) {
        ByteArray message;
        MsgGenerate(*defs[(Choose(input) | Choose(input) << 8) % defs.size()], input, message);
        return message;
    };
    switch (command) {
        case INPUT: {
            ByteCursor cursor(input);
            if (std::optional<InputEvent> event = InputRead(cursor)) step.input.Add(std::move(*event));
            input = input.subspan(cursor.Position());
            return;
        }
        case AUTH_MESSAGE: return Post(step, NET_POSTED_AUTH_MESSAGE, generate(NOTICES));
        case GAME_MESSAGE:
            return Post(step, NET_POSTED_GAME_MESSAGES, generate(GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT)));
        case ANSWERS: return step.answers.Append(Take(input, Choose(input)));
        default: return;
    }
}

void WriteRecording(const std::string& path, std::span<const std::byte> input) {
    const size_t startBytes = Choose(input);
    const auto recorder = *EventRecorder::Create(path, Take(input, startBytes));
    recorder->Start({.randomSeed = 1, .fileTime = TimeSecondsToFileTime(600'000'000), .timeMs = 0});
    EventStepData step;
    step.input = {{INPUT_WINDOW_SIZE.id, Coord2u{1280, 720}}, {INPUT_WINDOW_DPI.id, Coord2u{96, 96}}};
    while (!input.empty()) {
        const auto command = static_cast<ECommand>(Choose(input) % COMMANDS);
        if (command != STEP) {
            Do(command, input, step);
            continue;
        }
        step.elapsedMs = Choose(input) * 4;
        recorder->Write(step);
        step = {};
    }
    recorder->Write(step);
}

struct Playback {
    explicit Playback(const std::string& path)
        : context({.interactive = true, .player = std::move(*EventPlayer::Open(path))}) {}

    EventContext context;
    const EventScope scope{context};
};

class CClient : private Playback, private CClientStageGround {
public:
    CClient(const std::string& path, const std::string& folder)
        : Playback(path), CClientStageGround({}, folder) {
        static CNetLoop loop(NET_LOOP_STEPPED);
        ASSERT(m_modules.Start({loop, {}, ModulesGetScreens(), m_screen}));
    }
    void Run() { context.Run(); }

private:
    ModuleRun m_modules;
};

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    static const CContentArchive content;
    static const bool isReady = (ModulesRegisterState(), true);
    ASSERT(isReady);
    const std::string root = std::filesystem::temp_directory_path() / StrPrintf("playback%u", getpid());
    const std::string folder = root + "/own", path = root + "/session.evtr";
    std::filesystem::create_directories(folder);
    WriteRecording(path, input);
    setenv("TESSARINE_HOME", folder.c_str(), 1);
    {
        const COsSeal seal({folder, "Build"});  // where the sandbox's content is made
        std::string playback[] = {"-playback", path};
        char* const arguments[] = {playback[0].data(), playback[1].data()};
        ASSERT(ParamParse(arguments));
        ASSERT(!SessionOpen(root + "/none"));  // for want of game data, if not before
        CClient(path, folder).Run();
    }
    ASSERT(std::distance(std::filesystem::directory_iterator(root), {}) == 2);
    std::filesystem::remove_all(root);
    for (FileId file = 1; file < FILE_ID_SERVED_FIRST; ++file)
        if (FileExists(file)) ASSERT(FileDelete(file));
}

// Every message once, and between them time.
std::vector<ByteArray> FuzzSeeds() {
    ByteArray session = {std::byte{0}};
    for (size_t notice = 0; notice < NOTICES.Count(); ++notice)
        for (const size_t choice : {size_t{AUTH_MESSAGE}, notice, size_t{0}, size_t{STEP}, size_t{5}})
            session.Add(static_cast<std::byte>(choice));
    return {session};
}
