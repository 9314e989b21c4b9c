#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "Base/Rtl/Recall.h"
#include "Base/Rtl/Str.h"
#include "Engine/Event/EventContext.h"

namespace {

struct HandClock final : IClock {
    uint32_t GetMs() override { return ms; }
    uint64_t GetFileTime() override { return 1000 + ms; }

    uint32_t ms = 0xffff'fff0;  // wraps soon
};

struct Answer {
    uint32_t number;
};
struct Line {
    TMsgText<16> text;
};
constexpr TEventMessage<Answer> MSG_ANSWER{7};
constexpr TEventMessage<Line> MSG_LINE{8};

// A context that is stepped by hand, and a diary of what happened in it.
struct Loop {
    explicit Loop(EventContextDesc desc = {}) : context(Complete(std::move(desc))), scope(context) {}

    EventContextDesc Complete(EventContextDesc desc) {
        while (InputPoll()) {
        }
        desc.interactive = true;
        desc.clock = &clock;
        return desc;
    }
    bool Step(uint32_t ms = 10) {
        clock.ms += ms;
        return context.Step();
    }
    void Note(const std::string& text) { diary += text + ' '; }

    HandClock clock;
    EventContext context;
    EventScope scope;
    std::string diary;
};

}  // namespace

TEST(Event, DeliversAStepInItsOrder) {
    Loop loop;
    const auto note = [&](const char* text) { return [&loop, text] { loop.Note(text); }; };
    const EventHandler handlers[] = {
        EventRegister(EVENT_QUIT, note("quit")),
        EventRegister(EVENT_RENDER, note("render")),
        EventRegister(MSG_ANSWER, note("message")),
        EventRegister(INPUT_KEY_DOWN, note("key")),
        EventRegister(EVENT_START, note("start")),
        EventRegister(EVENT_TICK,
                      [&](const EventStep& step) { loop.Note(StrPrintf("%u ms", step.elapsedMs)); }),
    };
    const EventTimer timer = EventTimerAdd(0, note("timer"));
    EventPost(MSG_ANSWER, {1});
    InputPost(INPUT_KEY_DOWN, {KEY_A, 0, 0});

    EXPECT_TRUE(loop.Step(16));
    EXPECT_TRUE(loop.Step(700'000));
    EventQuit();
    EXPECT_FALSE(loop.Step(0));
    EXPECT_EQ(loop.diary, "start key 16 ms message timer render 600000 ms render 0 ms quit ");
}

TEST(Event, RunsHandlersByPriorityUntilOneHandlesIt) {
    Loop loop;
    const auto note = [&](const char* text, bool handled) {
        return [&loop, text, handled] {
            loop.Note(text);
            return handled;
        };
    };
    EventHandler low = EventRegister(EVENT_TICK, note("low", false), -1);
    EventHandler first = EventRegister(EVENT_TICK, note("first", false));
    EventHandler second = EventRegister(EVENT_TICK, note("second", false));
    EventHandler high = EventRegister(EVENT_TICK, note("high", false), 1);
    loop.Step();
    second = EventRegister(EVENT_TICK, note("handler", true));
    loop.Step();
    EXPECT_EQ(loop.diary, "high first second low high first handler ");
}

TEST(Event, HandlersComeAndGoWhileTheyRun) {
    Loop loop;
    EventHandler added, victim, self;
    std::string captured(100, 'x');
    self = EventRegister(EVENT_TICK, [&, captured] {
        victim.reset();
        self = EventRegister(
            EVENT_TICK, [&] { loop.Note("self again"); }, 1);
        added = EventRegister(EVENT_TICK, [&] { loop.Note("added"); });
        loop.Note(std::to_string(captured.size()));  // the closure lives until it is done
    });
    victim = EventRegister(EVENT_TICK, [&] { loop.Note("victim"); });
    const EventHandler last = EventRegister(EVENT_TICK, [&] { loop.Note("last"); });
    loop.Step();
    loop.Step();
    EXPECT_EQ(loop.diary, "100 last added self again last added ");
}

TEST(Event, TimersRunOnceInTheOrderOfTheirTimes) {
    Loop loop;
    const auto note = [&](const char* text) { return [&loop, text] { loop.Note(text); }; };
    const EventTimer timers[] = {EventTimerAdd(0.03f, note("c")), EventTimerAdd(0.015f, note("a")),
                                 EventTimerAdd(0.02f, note("b1")), EventTimerAdd(0.02f, note("b2")),
                                 EventTimerAdd(1e20f, note("never"))};
    EventTimer removed = EventTimerAdd(0.02f, note("removed"));
    std::function<void()> repeat;
    EventTimer repeating = EventTimerAdd(
        0, repeat = [&] {
            loop.Note("again");
            repeating = EventTimerAdd(0, repeat);
        });
    removed.reset();
    for (int i = 0; i < 3; ++i) {
        loop.Step();
        loop.Note("|");
    }
    EXPECT_EQ(loop.diary, "again | again a b1 b2 | again c | ");
}

TEST(Event, OutlivesItsContext) {
    EventHandler handler;
    EventTimer timer, spent;
    {
        Loop loop;
        handler = EventRegister(EVENT_TICK, [] {});
        timer = EventTimerAdd(5, [] {});
        spent = EventTimerAdd(0, [] {});
        loop.Step();
    }
    EventPost(MSG_ANSWER, {1});
    Loop loop;
    const EventHandler answer = EventRegister(MSG_ANSWER, [&] { loop.Note("left over"); });
    loop.Step();
    EXPECT_EQ(loop.diary, "");
}

TEST(Event, GetsTheMessagesOfAllThreads) {
    constexpr uint32_t threadCount = 4, messageCount = 5000;
    Loop loop;
    uint32_t next[threadCount] = {};
    uint32_t lineCount = 0;
    const EventHandler answers = EventRegister(MSG_ANSWER, [&](const Answer& answer) {
        EXPECT_EQ(answer.number % messageCount, next[answer.number / messageCount]++);
    });
    const EventHandler lines = EventRegister(MSG_LINE, [&](const Line& line) {
        EXPECT_EQ(line.text.View(), u"Grüße");
        ++lineCount;
    });
    std::vector<std::jthread> threads;
    for (uint32_t thread = 0; thread < threadCount; ++thread)
        threads.emplace_back([=] {
            for (uint32_t i = 0; i < messageCount; ++i) EventPost(MSG_ANSWER, {thread * messageCount + i});
            EventPost(MSG_LINE, {u"Grüße"});
        });
    while (lineCount < threadCount) loop.Step();
    for (const uint32_t count : next) EXPECT_EQ(count, messageCount);
}

TEST(Event, ChildrenTakePart) {
    Loop loop;
    EventHandler own = EventRegister(EVENT_TICK, [&] {
        loop.Note("parent");
        return true;
    });
    auto child = std::make_unique<EventContext>(loop.context);
    EventHandler tick;
    EventTimer timer;
    {
        const EventScope scope(*child);
        tick = EventRegister(EVENT_TICK,
                             [&] { loop.Note(&EventContextGet() == child.get() ? "child" : "lost"); });
        timer = EventTimerAdd(0.015f, [&] { loop.Note("timer"); });
    }
    loop.Step();
    loop.Step();
    child.reset();
    loop.Step();
    EXPECT_EQ(loop.diary, "parent child parent child timer parent ");
}

namespace {

struct Recording : testing::Test {
    // Lives a session whose course hangs on everything that a handler can ask for, and returns its diary.
    std::string Live(EventContextDesc desc, int wobble = 0) {
        const bool isPlayback = desc.player != nullptr;
        Loop loop(std::move(desc));
        EventTimer timer;
        const EventHandler handlers[] = {
            EventRegister(EVENT_TICK,
                          [&](const EventStep& step) {
                              loop.Note(StrPrintf("%u:%u/%u/%u", step.number, TimeGetMs(), TimeGetFileTime(),
                                                  step.elapsedMs));
                              if (RandomGetRange(0, 3) == wobble)
                                  timer = EventTimerAdd(0.01f, [&] { loop.Note("timer"); });
                              // What has come since is there at once.
                              if (Recall(isPlayback || step.number > 50)) loop.Note("file");
                          }),
            EventRegister(INPUT_CHAR,
                          [&](const InputChar& c) { loop.Note(StrPrintf("char %u", c.character)); }),
            EventRegister(INPUT_IME_COMPOSITION,
                          [&](const ImeComposition& text) { loop.Note(StrToUtf8(text.text)); }),
            EventRegister(MSG_LINE, [&](const Line& line) { loop.Note(StrToUtf8(line.text)); }),
            EventRegister(INPUT_KEY_DOWN, [&] { loop.Note(EventIsKeyDown(KEY_A) ? "A" : "other"); }),
            EventRegister(EVENT_QUIT, [&] { loop.Note("quit"); }),
        };
        // A playback lives among other events and at another speed.
        for (int i = 0; i < 200; ++i) {
            if (!isPlayback) {
                if (i % 7 == 0) InputPost(INPUT_CHAR, {uint32_t(i), 0, 0});
                if (i % 11 == 0) InputPost(INPUT_KEY_DOWN, {i % 2 ? KEY_A : KEY_Z, 0, 0});
                if (i == 30) InputPost(INPUT_IME_COMPOSITION, {0, 0, 1, 0, u"漢字", {}});
            }
            if (i % 5 == 0) EventPost(MSG_LINE, {isPlayback ? u"playback" : u"live"});
            if (i == 199) EventQuit();
            if (!loop.Step(isPlayback ? 1 : uint32_t(i % 23))) break;
        }
        hasDiverged = !loop.context.GetPlayback();
        return loop.diary;
    }
    std::string Record() {
        auto recorder = EventRecorder::Create(path, std::as_bytes(std::span("settings")));
        EXPECT_TRUE(recorder) << recorder.Error();
        return Live({.recorder = std::move(*recorder)});
    }
    std::string Play(int wobble = 0) {
        auto player = EventPlayer::Open(path);
        EXPECT_TRUE(player) << player.Error();
        return Live({.player = std::move(*player)}, wobble);
    }
    ~Recording() override { std::filesystem::remove(path); }

    const std::string path = testing::TempDir() + "session.evtr";
    bool hasDiverged = false;
};

}  // namespace

TEST_F(Recording, PlaysBackTheSameSession) {
    const std::string session = Record();
    EXPECT_NE(session.find("漢字"), std::string::npos);
    EXPECT_NE(session.find("timer"), std::string::npos);
    EXPECT_NE(session.find("file"), std::string::npos);
    EXPECT_EQ(Play(), session);
    EXPECT_FALSE(hasDiverged);
    EXPECT_EQ(std::filesystem::status(path).permissions(), std::filesystem::perms(0600));
}

TEST_F(Recording, LeavesOutWhatIsTypedIntoAMaskedBoxOrNowhere) {
    // Tab goes from a plain box to the masked one, then to a button and back, and the player is quicker than
    // the frames.
    const auto type = [](EventContextDesc desc) {
        Loop loop(std::move(desc));
        EventAddMaskedBox();
        uint32_t typing = EVENT_TYPING_PLAIN;
        EventSetTyping(EVENT_TYPING_PLAIN);
        const EventHandler handlers[] = {
            EventRegister(INPUT_KEY_DOWN,
                          [&](const InputKey& key) {
                              if (key.key == KEY_TAB) EventSetTyping(EEventTyping(++typing % 3));
                          }),
            EventRegister(INPUT_CHAR, [&](const InputChar& c) { loop.diary += char(c.character); }),
            EventRegister(INPUT_KEY_UP, [&](const InputKey& key) { loop.diary += char(key.key); }),
        };
        for (const char c : std::string_view("a\tpw\tp w\tb")) {
            InputPost(INPUT_KEY_DOWN, {c == '\t' ? KEY_TAB : uint32_t(StrCharToUpper(c)), 0, 0});
            if (c != '\t') InputPost(INPUT_CHAR, {uint32_t(c), 0, 0});
        }
        for (const uint32_t key : {'W', 'B'}) InputPost(INPUT_KEY_UP, {key, 0, 0});
        for (int step = 0; step < 6 && loop.Step();) ++step;
        return loop.diary;
    };
    EXPECT_EQ(type({.recorder = *EventRecorder::Create(path, {})}), "apwp wbWB");
    EXPECT_EQ(type({.player = *EventPlayer::Open(path)}), "a000 0b0B");
}

TEST_F(Recording, TellsWhenThePlaybackGoesAnotherWay) {
    Record();
    Play(1);
    EXPECT_TRUE(hasDiverged);
}

TEST_F(Recording, HoldsNoMessageThatReachesBeyondItself) {
    const auto recorder = *EventRecorder::Create(path, {});
    recorder->Start({});
    EventStepData step;
    const auto post = [&](std::initializer_list<uint16_t> line) {
        const uint32_t header[] = {MSG_LINE.id, static_cast<uint32_t>(line.size() * sizeof(uint16_t))};
        step.messages.Append(std::as_bytes(std::span(header)));
        step.messages.Append(std::as_bytes(std::span(line.begin(), line.size())));
    };
    post({});
    post({1});
    post({0xffff, 'a'});
    post({1, 'a', 'b'});
    post({1, 'c'});
    recorder->Write(step);
    EXPECT_FALSE(EventRecorder::Create(path, {}));  // what is being written isn't emptied

    Loop loop({.player = *EventPlayer::Open(path)});
    const EventHandler handler =
        EventRegister(MSG_LINE, [&](const Line& line) { loop.Note(StrToUtf8(line.text)); });
    loop.Step();
    EXPECT_EQ(loop.diary, "c ");
}

TEST_F(Recording, EndsWhereTheFileIsDamaged) {
    const std::string session = Record();
    const auto size = std::filesystem::file_size(path);
    std::filesystem::resize_file(path, size / 2);
    std::string half = Play();
    ASSERT_TRUE(half.ends_with("quit "));
    half.resize(half.size() - 5);
    EXPECT_TRUE(session.starts_with(half));
    EXPECT_GT(half.size(), session.size() / 4);
    EXPECT_TRUE(hasDiverged);

    Record();
    std::fstream(path, std::ios::in | std::ios::out | std::ios::binary)
        .seekp(static_cast<std::streamoff>(size / 3))
        .put('\xA5');
    EXPECT_LT(Play().size(), half.size());
    EXPECT_TRUE(hasDiverged);

    std::filesystem::resize_file(path, 20);
    EXPECT_FALSE(EventPlayer::Open(path));
    std::ofstream(path) << "something else altogether";
    EXPECT_FALSE(EventPlayer::Open(path));
}
