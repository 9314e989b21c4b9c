// The loop behind Event.h. A context has its handlers, timers, modules' state and clock; the interactive one
// also gets the player's input and what other threads post. Everything runs on the thread that steps it.
//
//     EventContext context({.interactive = true});
//     const EventScope scope(context);               // Event.h's functions mean this context
//     ... create modules, which register handlers
//     context.Run();
//
// Each step takes what came from outside at once, before any handler runs, and the context's time stands
// still until the next. What else handlers can learn goes through Base/Rtl/Recall.h. So writing both down
// records a session, and feeding them in again repeats it.
#pragma once

#include <array>

#include "Base/Os/FrameLimiter.h"
#include "Base/Rtl/List.h"
#include "Base/Rtl/PriQ.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Recall.h"
#include "Engine/Event/Event.h"
#include "Engine/Event/EventFile.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Event/EventSecrets.h"

class EventContext;

class EventHandlerNode {
public:
    EventContext* context;  // null once that is gone
    EventFunction function;
    uint8_t eventId;
    int priority;
    TLink<EventHandlerNode> link;
};

// When a timer is due, in the context's milliseconds; equal ones go by their number.
struct EventTimerDue {
    uint64_t ms;
    uint64_t number;

    auto operator<=>(const EventTimerDue&) const = default;
};

class EventTimerNode {
public:
    EventContext* context;  // null once it ran
    std::function<void()> function;
    TPriQEntry<EventTimerNode, EventTimerDue> entry;
};

struct EventContextDesc {
    bool interactive = false;
    IClock* clock = nullptr;  // borrowed; the machine's time by default
    std::unique_ptr<EventRecorder> recorder = nullptr;
    std::unique_ptr<EventPlayer> player = nullptr;
};

class EventContext final : IClock, IRecall {
public:
    explicit EventContext(EventContextDesc desc = {});
    // A child has handlers, timers and modules' state of its own. It takes part in its parent's steps and
    // gets each event after the parent's handlers. The parent outlives it.
    explicit EventContext(EventContext& parent);
    ~EventContext();
    EventContext(const EventContext&) = delete;
    EventContext& operator=(const EventContext&) = delete;

    // Steps at the frame rate until something quits, or the playback ends.
    void Run();
    // Runs one step at once. False when it was the last.
    bool Step();

    bool IsPlayback() const { return m_root.m_player != nullptr; }
    // Fails when a playback went another way than its session, or couldn't follow it to the end.
    const Result<void>& GetPlayback() const { return m_playback; }
    void SetFrameRate(uint32_t framesPerSecond) { m_root.m_frameRate = framesPerSecond; }
    EventInputState& GetInputState() { return m_root.m_inputState; }

    EventHandler Register(uint8_t eventId, EventFunction function, int priority);
    void Unregister(EventHandlerNode& node);
    EventTimer AddTimer(float seconds, std::function<void()> function);
    void RemoveTimer(EventTimerNode& node) { m_timers.Remove(node); }

private:
    friend class EventScope;
    using HandlerList = TList<EventHandlerNode, &EventHandlerNode::link>;

    // A walk through a handler list, which goes on when handlers come and go.
    struct Walk {
        EventHandlerNode* next;
        Walk* outer;
    };

    uint32_t GetMs() override { return static_cast<uint32_t>(m_root.m_timeMs); }
    uint64_t GetFileTime() override { return m_root.m_fileTime; }

    void Recall(std::span<std::byte> answer) override;
    void Fail(std::string reason) override;

    void CreateModules(uint64_t randomSeed);
    bool TakeStep();
    void TakeLiveStep();
    void RecordStep();
    uint32_t GetFingerprint() const;
    void DispatchMessages(std::span<const std::byte> messages);
    template <class Record>
    void Dispatch(TEvent<Record> event, const std::type_identity_t<Record>& record) {
        DispatchRecord(event.id, &record);
    }
    void DispatchRecord(uint8_t eventId, const void* record);
    void RunTimers();

    EventContext& m_root;
    EventContext* const m_parent = nullptr;
    TArray<EventContext*> m_children;  // null where one went
    std::array<HandlerList, EVENTS> m_handlers;
    Walk* m_walk = nullptr;
    TPriQ<EventTimerNode, &EventTimerNode::entry> m_timers;
    uint64_t m_timersAdded = 0;
    uint32_t m_timersRun = 0;
    std::unique_ptr<PropContext> m_modules;

    // What only the root uses.
    const bool m_interactive = false;
    IClock* const m_clock = nullptr;
    const std::unique_ptr<EventRecorder> m_recorder;
    const std::unique_ptr<EventPlayer> m_player;
    Result<void> m_playback;
    EventInputState m_inputState;
    CEventSecrets m_secrets;
    FrameLimiter m_limiter;
    uint32_t m_frameRate = 60;
    uint32_t m_stepNumber = 0;
    EventStepData m_step;
    ByteArray m_answers;        // since the step began
    ByteCursor m_recorded{{}};  // those that the playback still has to give
    uint64_t m_timeMs = 0;
    uint64_t m_fileTime = 0;
};

// Makes a context the one that Event.h's functions and the modules of this thread use.
class EventScope {
public:
    explicit EventScope(EventContext& context);
    ~EventScope();
    EventScope(const EventScope&) = delete;
    EventScope& operator=(const EventScope&) = delete;

private:
    EventContext* m_previous;
    CPropScope m_modules;
    CRecallScope m_recall;
};

// The thread's context; there must be one.
EventContext& EventContextGet();
