// Events tell whoever registered what happened: the player's input (see Input.h), the passing of time and the
// messages of other threads. Handlers and timers belong to the calling thread's event context and run on its
// thread.
//
//     m_onKey = EventRegister(INPUT_KEY_DOWN, [this](const InputKey& key) { return Press(key.key); });
//     m_onTick = EventRegister(EVENT_TICK, [this] { Update(); });
//     m_walk = EventTimerAdd(0.2f, [this] { StartWalking(); });
//     EventPost(NET_EVENT_FRIEND, answer);                               // from any thread
//     m_onFriend = EventRegister(NET_EVENT_FRIEND, [this](const NetFriend& answer) { Take(answer); });
//
// What these return ends the registration or the timer when it goes; either may also outlive the context.
// A handler may register, end and replace handlers and timers, itself among them.
#pragma once

#include <functional>
#include <memory>

#include "Base/Os/Window/Input.h"
#include "Net/Msg/MsgCodec.h"

// Input events and those of the loop itself are of one kind: an id below EVENTS and the type of the record.
template <class Record>
using TEvent = TInput<Record>;
constexpr size_t EVENTS = 46;

// One turn of the loop.
struct EventStep {
    uint32_t number;     // counts the context's steps from 0
    uint32_t elapsedMs;  // since the step before, at most 600,000
};

// Once, before everything else.
inline constexpr TEvent<InputNothing> EVENT_START{0};
// Each step: after the input the state moves on, then, after messages and timers, it is drawn.
inline constexpr TEvent<EventStep> EVENT_TICK{1};
inline constexpr TEvent<EventStep> EVENT_RENDER{2};
// Once, as the last event.
inline constexpr TEvent<InputNothing> EVENT_QUIT{6};

class EventHandlerNode;
class EventTimerNode;

struct EventNodeClose {
    void operator()(EventHandlerNode* node) const;
    void operator()(EventTimerNode* node) const;
};
using EventHandler = std::unique_ptr<EventHandlerNode, EventNodeClose>;
using EventTimer = std::unique_ptr<EventTimerNode, EventNodeClose>;

// True when the event is handled, which keeps it from the handlers behind.
using EventFunction = std::function<bool(const void* record)>;
[[nodiscard]] EventHandler EventRegisterFunction(uint8_t eventId, EventFunction function, int priority);

// Calls a handler, which takes the record or nothing and returns whether the event is handled or nothing.
template <class Record, class Function>
bool EventCall(Function& function, const Record& record) {
    constexpr bool takesRecord = std::is_invocable_v<Function&, const Record&>;
    static_assert(takesRecord || std::is_invocable_v<Function&>, "the handler takes another event's record");
    const auto call = [&]() -> decltype(auto) {
        if constexpr (takesRecord)
            return function(record);
        else
            return function();
    };
    if constexpr (std::is_void_v<decltype(call())>) {
        call();
        return false;
    } else {
        static_assert(std::is_same_v<decltype(call()), bool>, "a handler returns nothing or a bool");
        return call();
    }
}

// Handlers of a higher priority run first, equal ones in the order of registration.
template <class Record, class Function>
[[nodiscard]] EventHandler EventRegister(TEvent<Record> event, Function function, int priority = 0) {
    return EventRegisterFunction(
        event.id,
        [function = std::move(function)](const void* record) mutable {
            return EventCall(function, *static_cast<const Record*>(record));
        },
        priority);
}

// Calls the function once, after the given time. A timer that is due at once runs in this step, but one that
// another timer adds runs in the next.
[[nodiscard]] EventTimer EventTimerAdd(float seconds, std::function<void()> function);

// Messages cross threads and live in event files as bytes. Each module numbers its own and gives each a
// record, which consists of what Net/Msg/Msg.h lists:
//
//     inline constexpr TEventMessage<NetFriend> NET_EVENT_FRIEND{38};
template <class T>
struct TEventMessage {
    uint32_t id;
};

// For who passes on every message. The data lives as long as the call.
struct EventMessage {
    uint32_t id;
    std::span<const std::byte> data;

    // Nothing, with a line in the log, for what only a forged event file can hold.
    template <class Record>
    std::optional<Record> Read() const {
        std::optional<Record> record = MsgDecodeRecord<Record>(data);
        if (!record) ReportDamage();
        return record;
    }

private:
    void ReportDamage() const;
};
inline constexpr TEvent<EventMessage> EVENT_MESSAGE{36};

template <class Record, class Function>
[[nodiscard]] EventHandler EventRegister(TEventMessage<Record> message, Function function, int priority = 0) {
    const auto call = [id = message.id, function = std::move(function)](const EventMessage& posted) mutable {
        if (posted.id != id) return false;
        const std::optional<Record> record = posted.Read<Record>();
        return record && EventCall(function, *record);
    };
    return EventRegister(EVENT_MESSAGE, call, priority);
}

// Any thread may post to the interactive context, which gets the message in its next step. Nothing happens
// when there is none, or when it plays back an event file, since that brings what its session got.
void EventPostBytes(uint32_t messageId, std::span<const std::byte> data);

template <class Record>
void EventPost(TEventMessage<Record> message, const std::type_identity_t<Record>& record) {
    EventPostBytes(message.id, MsgEncodeRecord(record));
}

// Ends the program: each context quits at the end of its step. A signal handler may call it too.
void EventQuit();
// For what waits before a context runs.
bool EventIsQuitting();
// Whether the thread's context plays back an event file.
bool EventIsPlayback();
// Frames per second of the interactive context; 0 is as fast as it goes.
void EventSetFrameRate(uint32_t framesPerSecond);
// Remembered for the crash report.
void EventSetMapId(uint32_t mapId);
