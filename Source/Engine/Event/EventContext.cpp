#include "Engine/Event/EventContext.h"

#include <atomic>
#include <cmath>
#include <mutex>

#include "Base/Os/Crash.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr uint32_t STEP_ELAPSED_MAX_MS = 600'000;
constexpr float TIMER_MAX_SECONDS = 1e9f;

thread_local EventContext* t_current;

// What is closed while handlers run may be what runs, so it stays until they are done.
thread_local uint32_t t_runningDepth;
thread_local TArray<std::shared_ptr<void>> t_closed;

struct RunningScope {
    RunningScope() { ++t_runningDepth; }
    ~RunningScope() {
        if (!--t_runningDepth) {
            // Destroying one may close others.
            const auto closed = std::exchange(t_closed, {});
        }
    }
};

template <class Node>
void CloseNode(Node* node) {
    if (t_runningDepth)
        t_closed.Add(std::shared_ptr<void>(node, [](void* closed) { delete static_cast<Node*>(closed); }));
    else
        delete node;
}

std::atomic<bool> s_quit;
std::atomic<uint32_t> s_rootCount;

struct Posted {
    std::mutex mutex;
    bool isWanted = false;
    ByteArray messages;
} s_posted;

class MachineClock final : public IClock {
    uint32_t GetMs() override { return TimeGetRealMs(); }
    uint64_t GetFileTime() override {
        const CPropScope noContext(nullptr);
        return TimeGetFileTime();
    }
} s_machineClock;

void SetMessagesWanted(bool isWanted) {
    const std::scoped_lock lock(s_posted.mutex);
    s_posted.isWanted = isWanted;
    s_posted.messages.Clear();
}

}  // namespace

EventContext::EventContext(EventContextDesc desc)
    : m_root(*this),
      m_interactive(desc.interactive),
      m_clock(desc.clock ? desc.clock : &s_machineClock),
      m_recorder(std::move(desc.recorder)),
      m_player(std::move(desc.player)) {
    ++s_rootCount;
    if (m_interactive) SetMessagesWanted(!m_player);
    const EventFileStart start = m_player ? m_player->GetStart()
                                          : EventFileStart{.randomSeed = TimeGetRealNs(),
                                                           .fileTime = m_clock->GetFileTime(),
                                                           .timeMs = m_clock->GetMs()};
    if (m_recorder) m_recorder->Start(start);
    m_fileTime = start.fileTime;
    m_timeMs = start.timeMs;
    if (m_player) m_recorded = ByteCursor(m_player->GetAnswers());
    CreateModules(start.randomSeed);
}

EventContext::EventContext(EventContext& parent) : m_root(parent.m_root), m_parent(&parent) {
    const auto free = std::ranges::find(parent.m_children, nullptr);
    if (free != parent.m_children.end())
        *free = this;
    else
        parent.m_children.Add(this);
    CreateModules(parent.m_modules->GetRandom().GetUnsigned());
}

void EventContext::CreateModules(uint64_t randomSeed) {
    const EventScope scope(*this);
    IClock* clock = this;
    m_modules = std::make_unique<PropContext>(m_root.m_interactive, clock, randomSeed);
}

EventContext::~EventContext() {
    if (m_interactive) SetMessagesWanted(false);
    {
        const EventScope scope(*this);
        m_modules.reset();
    }
    for (HandlerList& list : m_handlers)
        for (EventHandlerNode& node : list) node.context = nullptr;
    while (EventTimerNode* timer = m_timers.Pop()) timer->context = nullptr;

    if (m_parent) {
        std::ranges::replace(m_parent->m_children, this, nullptr);
    } else if (!--s_rootCount) {
        s_quit = false;
    }
}

void EventContext::Run() {
    do {
        if (!m_player) m_limiter.Wait(m_frameRate);
    } while (Step());
}

bool EventContext::Step() {
    ASSERT(!m_parent);
    const EventScope scope(*this);
    if (!TakeStep()) {
        Dispatch(EVENT_QUIT, {});
        return false;
    }
    m_timeMs += m_step.elapsedMs;
    m_fileTime = m_step.fileTime;
    m_inputState.lockedKeys = m_step.lockedKeys;

    const EventStep step = {.number = m_stepNumber++,
                            .elapsedMs = std::min(m_step.elapsedMs, STEP_ELAPSED_MAX_MS)};
    if (!step.number) Dispatch(EVENT_START, {});
    for (const InputEvent& event : m_step.input) {
        m_inputState.Update(event);
        std::visit([&](const auto& record) { DispatchRecord(event.id, &record); }, event.record);
    }
    Dispatch(EVENT_TICK, step);
    DispatchMessages(m_step.messages);
    RunTimers();
    if (s_quit || (m_player && m_player->IsAtEnd())) {
        Dispatch(EVENT_QUIT, {});
        return false;
    }
    Dispatch(EVENT_RENDER, step);
    return true;
}

// Fills m_step. False when the playback is over.
bool EventContext::TakeStep() {
    m_step.input.Clear();
    m_step.messages.Clear();
    if (m_interactive)
        while (std::optional<InputEvent> event = InputPoll()) m_step.input.Add(std::move(*event));

    if (m_recorder && !m_player) m_secrets.HoldBackTyping(m_step.input);

    const uint32_t fingerprint = GetFingerprint();
    if (!m_player) {
        TakeLiveStep();
        std::swap(m_step.answers, m_answers);
    } else {
        // During a playback, the live input can only close the window.
        for (const InputEvent& event : m_step.input)
            if (event.Get(INPUT_WINDOW_CLOSE)) s_quit = true;
        const bool hasStep = m_player->Read(m_step);
        if (m_playback && m_player->IsDamaged())
            m_playback = ::Fail("The recording is damaged or cut short behind step %u", m_stepNumber);
        if (!hasStep) return false;
        m_recorded = ByteCursor(m_player->GetAnswers());
        if (m_playback && (m_step.fingerprint != fingerprint || m_step.answers != m_answers)) {
            m_playback = ::Fail("The playback differs from its session since step %u", m_stepNumber);
            LogWrite(LOG_ERROR, m_playback.Error());
        }
    }
    m_step.fingerprint = fingerprint;
    m_answers.Clear();
    // Before the handlers run: the step may be the one that crashes.
    if (m_recorder) RecordStep();
    return true;
}

void EventContext::RecordStep() {
    TArray<InputEvent> disguised = m_secrets.Disguise(m_step.input, m_inputState.GetTypingToRecord());
    std::swap(m_step.input, disguised);
    m_recorder->Write(m_step);
    std::swap(m_step.input, disguised);
}

void EventContext::TakeLiveStep() {
    m_step.elapsedMs = m_clock->GetMs() - static_cast<uint32_t>(m_timeMs);
    m_step.fileTime = m_clock->GetFileTime();
    if (!m_interactive) return;
    m_step.lockedKeys = EventGetLockedKeys();
    const std::scoped_lock lock(s_posted.mutex);
    std::swap(m_step.messages, s_posted.messages);
}

// Behind the recording's end the answers are those of now.
void EventContext::Recall(std::span<std::byte> answer) {
    if (const auto recorded = m_recorded.ReadBytes(answer.size()))
        std::ranges::copy(*recorded, answer.data());
    if (m_recorder || m_player) m_answers.Append(answer);
}

void EventContext::Fail(std::string reason) {
    // What comes after a first difference only follows from it.
    if (m_playback) m_playback = Failure{std::move(reason)};
    m_player->End();
}

// Differs, most likely, once handlers did something else than in another run.
uint32_t EventContext::GetFingerprint() const {
    CContextRandom random = m_modules->GetRandom();
    uint32_t fingerprint = random.GetUnsigned() + m_timersRun * 0x9e37'79b9;
    for (const EventContext* child : m_children)
        if (child) fingerprint = fingerprint * 31 + child->GetFingerprint();
    return fingerprint;
}

void EventContext::DispatchMessages(std::span<const std::byte> messages) {
    ByteCursor cursor(messages);
    while (!cursor.IsAtEnd()) {
        const auto id = cursor.Read<uint32_t>();
        const auto size = cursor.Read<uint32_t>();
        const auto data = cursor.ReadBytes(size.value_or(0));
        // Only a damaged event file can end up here.
        if (!size || !data) return LogPrintf(LOG_ERROR, "Posted message cut short");
        Dispatch(EVENT_MESSAGE, {*id, *data});
    }
}

void EventContext::DispatchRecord(uint8_t eventId, const void* record) {
    const RunningScope running;
    HandlerList& list = m_handlers[eventId];
    Walk walk = {list.Head(), m_walk};
    m_walk = &walk;
    while (EventHandlerNode* node = walk.next) {
        walk.next = list.Next(*node);
        if (node->function(record)) break;
    }
    m_walk = walk.outer;

    for (size_t i = 0; i < m_children.Count(); ++i) {
        if (!m_children[i]) continue;
        const EventScope scope(*m_children[i]);
        m_children[i]->DispatchRecord(eventId, record);
    }
}

EventHandler EventContext::Register(uint8_t eventId, EventFunction function, int priority) {
    ASSERT(eventId < EVENTS);
    auto* node = new EventHandlerNode{this, std::move(function), eventId, priority, {}};
    HandlerList& list = m_handlers[eventId];
    EventHandlerNode* before = list.Tail();
    while (before && before->priority < priority) before = list.Prev(*before);
    if (before)
        list.LinkAfter(*node, *before);
    else
        list.LinkHead(*node);
    return EventHandler(node);
}

void EventContext::Unregister(EventHandlerNode& node) {
    HandlerList& list = m_handlers[node.eventId];
    for (Walk* walk = m_walk; walk; walk = walk->outer)
        if (walk->next == &node) walk->next = list.Next(node);
    node.link.Unlink();
}

EventTimer EventContext::AddTimer(float seconds, std::function<void()> function) {
    ASSERT(seconds >= 0);
    const auto ms = static_cast<uint64_t>(std::ceil(std::min(seconds, TIMER_MAX_SECONDS) * 1000.0));
    auto* timer = new EventTimerNode{this, std::move(function), {}};
    m_timers.Add(*timer, {m_root.m_timeMs + ms, m_timersAdded++});
    return EventTimer(timer);
}

void EventContext::RunTimers() {
    const RunningScope running;
    const EventTimerDue end = {m_root.m_timeMs, m_timersAdded};
    while (!m_timers.IsEmpty() && m_timers.Top()->entry.GetPriority() < end) {
        EventTimerNode* timer = m_timers.Pop();
        timer->context = nullptr;
        ++m_timersRun;
        timer->function();
    }
    for (size_t i = 0; i < m_children.Count(); ++i) {
        if (!m_children[i]) continue;
        const EventScope scope(*m_children[i]);
        m_children[i]->RunTimers();
    }
}

EventScope::EventScope(EventContext& context)
    : m_previous(std::exchange(t_current, &context)),
      m_modules(context.m_modules.get()),
      m_recall(&context.m_root) {}

EventScope::~EventScope() { t_current = m_previous; }

EventContext& EventContextGet() {
    EventContext* context = t_current;
    ASSERT(context);
    return *context;
}

void EventNodeClose::operator()(EventHandlerNode* node) const {
    if (node->context) node->context->Unregister(*node);
    CloseNode(node);
}

void EventNodeClose::operator()(EventTimerNode* node) const {
    if (node->context) node->context->RemoveTimer(*node);
    CloseNode(node);
}

EventHandler EventRegisterFunction(uint8_t eventId, EventFunction function, int priority) {
    return EventContextGet().Register(eventId, std::move(function), priority);
}

EventTimer EventTimerAdd(float seconds, std::function<void()> function) {
    return EventContextGet().AddTimer(seconds, std::move(function));
}

void EventMessage::ReportDamage() const {
    LogPrintfThrottled(LOG_ERROR, "The posted message %u is damaged", id);
}

void EventPostBytes(uint32_t messageId, std::span<const std::byte> data) {
    ASSERT(data.size() <= UINT32_MAX);
    const uint32_t header[] = {messageId, static_cast<uint32_t>(data.size())};
    const std::scoped_lock lock(s_posted.mutex);
    if (!s_posted.isWanted) return;
    s_posted.messages.Append(std::as_bytes(std::span(header)));
    s_posted.messages.Append(data);
}

void EventQuit() { s_quit = true; }

bool EventIsQuitting() { return s_quit; }

bool EventIsPlayback() { return t_current && t_current->IsPlayback(); }

void EventSetFrameRate(uint32_t framesPerSecond) { EventContextGet().SetFrameRate(framesPerSecond); }

void EventSetMapId(uint32_t mapId) { EdPrintSection("Map", StrPrintf("%u", mapId)); }
