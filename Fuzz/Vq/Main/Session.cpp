// Recordings of any content, played back by the whole client: another beginning, and then any input, answers
// and messages, also of the client's own threads. It neither breaks nor changes a file outside the playback's
// folder.
#include "Vq/Main/Session.h"

#include <filesystem>

#include "Base/Os/Exe.h"
#include "Base/Os/Seal.h"
#include "Fuzz/Fuzz.h"
#include "Net/Auth/AuthRequests.h"
#include "Net/FileCli/FileIndex.h"
#include "Tests/Vq/ClientStage/ClientStage.h"
#include "Vq/Diag/Diag.h"
#include "Vq/Download/Downloader.h"
#include "Vq/Net/Cli/NetPoster.h"
#include "Vq/Param/Param.h"
#include "Vq/Protocol/All/GameMsgDefs.h"

namespace {

constexpr auto NOTICES = MsgListDefs<MSG_CHANNEL_AUTH, MSG_DIRECTION_TO_CLIENT, 0, 0x1ff>();

// What threads post beside the notices, whose codes are the numbers of their events.
template <class Record>
constexpr MsgDef DefOf(TEventMessage<Record> event) {
    return {{MSG_CHANNEL_AUTH, MSG_DIRECTION_TO_CLIENT, static_cast<uint16_t>(event.id), ""},
            &TMsgCodec<Record>::FIELD};
}
constexpr MsgDef POSTED[] = {
    DefOf(NET_EVENT_GAME_CONNECT),
    DefOf(NET_EVENT_GAME_CLOSED),
    DefOf(NET_EVENT_LOGIN_STATE),
    DefOf(NET_EVENT_CHOOSE_GAME_ACCOUNT),
    DefOf(NET_EVENT_SECOND_FACTOR),
    DefOf(NET_EVENT_ANNOUNCEMENTS),
    DefOf(NET_EVENT_CHARACTER_PAID_RENAME),
    DefOf(NET_EVENT_CREDENTIAL_READ),
    DefOf(NET_EVENT_CREDENTIAL_WRITE),
    DefOf(NET_EVENT_CREDENTIAL_DELETE),
    DefOf(NET_EVENT_PLATFORM_LINK),
    DefOf(NET_EVENT_PLATFORM_TICKET),
    DefOf(NET_EVENT_STORED),
    DefOf(NET_POSTED_PING),
    DefOf(NET_POSTED_LOGGED_OUT),
    DefOf(DOWNLOAD_EVENT_REPORT),
    DefOf(DOWNLOAD_EVENT_DAMAGE),
    DefOf(DIAG_EVENT_DONE),
};

enum ECommand { STEP, INPUT, AUTH_MESSAGE, GAME_MESSAGE, NOTICE, POSTED_RECORD, MESSAGES, ANSWERS, COMMANDS };
constexpr uint32_t STEP_UNIT_MS = 10;

const std::vector<std::string> SWITCHES = {"-email", "player1@example.com"};

std::span<const std::byte> Take(std::span<const std::byte>& input, size_t count) {
    const auto taken = input.first(std::min(count, input.size()));
    input = input.subspan(taken.size());
    return taken;
}
uint8_t Choose(std::span<const std::byte>& input) {
    const auto taken = Take(input, 1);
    return taken.empty() ? 0 : std::to_integer<uint8_t>(taken[0]);
}
uint16_t ChooseWide(std::span<const std::byte>& input) {
    const uint8_t low = Choose(input);
    return static_cast<uint16_t>(low | Choose(input) << 8);
}

void Post(EventStepData& step, uint32_t id, std::span<const std::byte> message) {
    const uint32_t header[] = {id, static_cast<uint32_t>(message.size())};
    step.messages.Append(std::as_bytes(std::span(header)));
    step.messages.Append(message);
}

void Do(ECommand command, std::span<const std::byte>& input, EventStepData& step) {
    const auto generate = [&](const MsgDef& def) {
        ByteArray message;
        MsgGenerate(def, input, message);
        return message;
    };
    const auto chooseOf = [&](std::span<const MsgDef* const> defs) -> const MsgDef& {
        return *defs[ChooseWide(input) % defs.size()];
    };
    const auto postRecord = [&](const MsgDef& def) {
        const ByteArray message = generate(def);
        Post(step, def.id.code, std::span(message).subspan(MSG_CODE_BYTES));
    };
    switch (command) {
        case INPUT: {
            ByteCursor cursor(input);
            if (std::optional<InputEvent> event = InputRead(cursor)) step.input.Add(std::move(*event));
            input = input.subspan(cursor.Position());
            return;
        }
        case AUTH_MESSAGE: return Post(step, NET_POSTED_AUTH_MESSAGE, generate(chooseOf(NOTICES)));
        case GAME_MESSAGE:
            return Post(step, NET_POSTED_GAME_MESSAGES,
                        generate(chooseOf(GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT))));
        case NOTICE: return postRecord(chooseOf(NOTICES));
        case POSTED_RECORD: return postRecord(POSTED[ChooseWide(input) % std::size(POSTED)]);
        case MESSAGES: return step.messages.Append(Take(input, ChooseWide(input)));
        case ANSWERS: return step.answers.Append(Take(input, ChooseWide(input)));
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
        step.elapsedMs = Choose(input) * STEP_UNIT_MS;
        recorder->Write(step);
        step = {};
    }
    recorder->Write(step);
}

// The input that gives the same steps.
ByteArray ReadRecording(const std::string& path) {
    ByteArray input = {std::byte{0}};
    const auto put = [&](ECommand command, std::span<const std::byte> bytes) {
        for (; !bytes.empty(); bytes = bytes.subspan(std::min<size_t>(bytes.size(), UINT16_MAX))) {
            const size_t size = std::min<size_t>(bytes.size(), UINT16_MAX);
            for (const size_t byte : {size_t{command}, size, size >> 8})
                input.Add(static_cast<std::byte>(byte));
            input.Append(bytes.first(size));
        }
    };
    const auto player = *EventPlayer::Open(path);
    for (EventStepData step; player->Read(step);) {
        for (const InputEvent& event : step.input) {
            ByteWriter writer;
            InputWrite(writer, event);
            input.Add(std::byte{INPUT});
            input.Append(writer.Bytes());
        }
        put(MESSAGES, step.messages);
        put(ANSWERS, step.answers);
        input.Add(std::byte{STEP});
        input.Add(static_cast<std::byte>(step.elapsedMs / STEP_UNIT_MS));
    }
    return input;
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
        : Playback(path), CClientStageGround({.switches = SWITCHES}, folder) {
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

// A player logs in and goes into the town; and every message once, there and at the log-in.
std::vector<ByteArray> FuzzSeeds() {
    const std::string path = std::filesystem::temp_directory_path() / StrPrintf("seed%u.evtr", getpid());
    {
        CClientStage stage({.switches = SWITCHES, .recording = path});
        stage.MakeCharacter(u"Ada Quill");
        stage.ui.ClickAt(stage.ui.Find("EditPassword").GetPoint());
        stage.ui.Type(NET_STAGE_PASSWORD);
        for (; UiGetState() != UI_STATE_GAME; stage.ui.Wait(0.5f)) stage.ui.Key(KEY_RETURN);
        stage.WaitForGame();
        stage.ui.Wait(1);
    }
    std::vector<ByteArray> seeds = {ReadRecording(path)};
    std::filesystem::remove(path);

    ByteArray messages;
    const auto put = [&](ECommand command, size_t choice, const MsgDef& def) {
        const std::array<std::byte, MSG_MAX_BYTES> zeros = {};
        std::span<const std::byte> left = zeros;
        ByteArray message;
        MsgGenerate(def, left, message);
        for (const size_t byte : {size_t{command}, choice, choice >> 8})
            messages.Add(static_cast<std::byte>(byte));
        messages.SetCount(messages.Count() + zeros.size() - left.size());
        for (const size_t byte : {size_t{STEP}, size_t{5}}) messages.Add(static_cast<std::byte>(byte));
    };
    for (size_t i = 0; i < NOTICES.Count(); ++i)
        for (const ECommand command : {AUTH_MESSAGE, NOTICE}) put(command, i, *NOTICES[i]);
    for (size_t i = 0; i < std::size(POSTED); ++i) put(POSTED_RECORD, i, POSTED[i]);
    for (ByteArray start : {ByteArray{std::byte{0}}, seeds[0]}) {
        start.Append(messages);
        seeds.push_back(std::move(start));
    }
    return seeds;
}
