// The mission's clock, its progress bars and its score boxes.
#include "Vq/Mission/Cli/MissionScores.h"
#include "Vq/Mission/Cli/MsContext.h"

namespace {

void AnnounceClock(const MsClock& clock) {
    FrameBroadcastMsg(UI_MSG_MISSION_CLOCK, {clock.isTip, clock.hidesTime, clock.caption});
}

void OnClockRemove(const MissionMsgClockRemove&) {
    if (std::exchange(MsGetGame().clock, {})) FrameBroadcastMsg(UI_MSG_MISSION_CLOCK_REMOVED);
}

void OnClockStart(const MissionMsgClockStart& message) {
    OnClockRemove({});
    AnnounceClock(MsGetGame().clock.emplace(
        CMsnTimer(message.durationMs, message.elapsedMs), message.flags & MissionMsgClockStart::AS_TIP,
        message.flags & MissionMsgClockStart::HIDES_TIME, CodedString(GameMsgGetCoded(message.caption))));
}

void OnClockTime(const MissionMsgClockTime& message) {
    std::optional<MsClock>& clock = MsGetGame().clock;
    if (!clock) return;
    CMsnTimer& timer = clock->timer;
    const auto aheadMs = static_cast<int32_t>(timer.GetElapsedMs() - message.elapsedMs);
    // A running clock is only corrected if it is ahead.
    if (timer.IsRunning() ? aheadMs <= 0 : aheadMs == 0) return;
    if (timer.IsRunning())
        timer.Run(message.elapsedMs);
    else
        timer.Stop(message.elapsedMs);
    AnnounceClock(*clock);
}

void OnClockStop(const MissionMsgClockStop& message) {
    if (auto& clock = MsGetGame().clock) clock->timer.Stop(message.elapsedMs);
}

void OnClockCaption(const MissionMsgClockCaption& message) {
    std::optional<MsClock>& clock = MsGetGame().clock;
    if (!clock) return;
    clock->isTip = message.isTip;
    clock->caption = GameMsgGetCoded(message.caption);
    AnnounceClock(*clock);
}

void SetState(MissionProgressBar& bar, const MissionMsgBarState& state) {
    bar.state = state;
    bar.state.value = std::clamp(state.value, 0.0f, 1.0f);
}

MissionProgressBar* ExpectBar(uint32_t id) {
    MissionProgressBar* bar = MsGetGame().bars.Find(id);
    if (!bar) MsRefuse("There is no progress bar %u", id);
    return bar;
}

void OnBarAdd(const MissionMsgBarAdd& message) {
    MissionProgressBar* bar =
        MsGetGame().bars.Add({message.bar, CodedString(GameMsgGetCoded(message.caption)),
                              CodedString(GameMsgGetCoded(message.tooltip))});
    if (!bar) return MsRefuse("There is a progress bar %u already", *message.bar);
    SetState(*bar, message.state);
    FrameBroadcastMsg(UI_MSG_MISSION_PROGRESS_ADDED, message.bar);
}

void OnBarChange(const MissionMsgBarChange& message) {
    MissionProgressBar* bar = ExpectBar(message.bar);
    if (!bar) return;
    SetState(*bar, message.state);
    FrameBroadcastMsg(UI_MSG_MISSION_PROGRESS_CHANGED, message.bar);
}

void OnBarTexts(const MissionMsgBarTexts& message) {
    MissionProgressBar* bar = ExpectBar(message.bar);
    if (!bar) return;
    bar->caption = GameMsgGetCoded(message.caption);
    bar->tooltip = GameMsgGetCoded(message.tooltip);
    FrameBroadcastMsg(UI_MSG_MISSION_PROGRESS_CHANGED, message.bar);
}

void OnBarRemove(const MissionMsgBarRemove& message) {
    if (!ExpectBar(message.bar)) return;
    FrameBroadcastMsg(UI_MSG_MISSION_PROGRESS_REMOVED, message.bar);
    MsGetGame().bars.Remove(message.bar);
}

CMsnTimer* FindScoreTimer(uint32_t box) {
    MsnScore* score = MsGetGame().scores.Find(box);
    return score && score->timer ? &*score->timer : nullptr;
}

void OnScoreSet(const MissionMsgScoreSet& message) {
    MsnScore& score = *MsGetGame().scores.FindOrAdd(message.box);
    score = {.box = message.box,
             .flags = message.flags,
             .label = CodedString(GameMsgGetCoded(message.label)),
             .value = CodedString(GameMsgGetCoded(message.value)),
             .labelColor = message.labelColor,
             .valueColor = message.valueColor,
             .icon = message.icon,
             .iconColorId = message.iconColorId};
    if (message.flags & SCORE_FLAG_TIMER) score.timer.emplace(message.limitMs);
    FrameBroadcastMsg(UI_MSG_MISSION_SCORE, {message.box, &score});
}

void OnScoreRemove(const MissionMsgScoreRemove& message) {
    MsGetGame().scores.Remove(message.box);
    FrameBroadcastMsg(UI_MSG_MISSION_SCORE_REMOVED, message.box);
}

void OnScoreResume(const MissionMsgScoreResume& message) {
    if (CMsnTimer* timer = FindScoreTimer(message.box)) timer->Run(timer->GetElapsedMs());
}

void OnScoreStop(const MissionMsgScoreStop& message) {
    if (CMsnTimer* timer = FindScoreTimer(message.box); timer && timer->IsRunning())
        timer->Stop(message.elapsedMs);
}

}  // namespace

void MsDisplayListen() {
    MsgChannelRegister(MsgHandlers<OnClockStart, OnClockTime, OnClockStop, OnClockCaption, OnClockRemove,
                                   OnBarAdd, OnBarChange, OnBarTexts, OnBarRemove, OnScoreSet, OnScoreRemove,
                                   OnScoreResume, OnScoreStop>());
}

std::optional<uint32_t> MissionCliGetClock() {
    const std::optional<MsClock>& clock = MsGetGame().clock;
    if (!clock) return std::nullopt;
    return clock->timer.GetShownMs();
}

void MissionCliAnnounceClock() {
    if (const std::optional<MsClock>& clock = MsGetGame().clock) AnnounceClock(*clock);
}

const MsnScore* MissionCliFindScore(uint32_t box) { return MsGetGame().scores.Find(box); }

uint32_t MissionCliGetScore(uint32_t box) {
    const CMsnTimer* timer = FindScoreTimer(box);
    return timer ? timer->GetShownMs() : 0;
}

const MissionProgressBar* MissionCliGetProgressBar(uint32_t id) { return MsGetGame().bars.Find(id); }

void MissionCliUpdateProgress(float seconds) {
    auto& bars = MsGetGame().bars;
    for (const MissionProgressBar& bar : bars.GetAll()) {
        MissionMsgBarState& state = bars.Find(bar.id)->state;
        state.value = std::clamp(state.value + seconds * state.ratePerSecond, 0.0f, 1.0f);
    }
}
