#include <cmath>

#include "Engine/Frame/IFrame.h"

namespace {

TList<Frame, &Frame::timerLink> s_frames;  // that have timers; the one that last got one first
uint64_t s_timerCount = 0;

// The newest first. Handlers change the array, so each step looks for the next older one by its number.
void Advance(Frame& frame, float seconds, uint64_t before) {
    for (;;) {
        const auto newer = std::ranges::lower_bound(frame.timers, before, {}, &FrameTimer::number);
        if (newer == frame.timers.begin()) return;
        const auto index = static_cast<size_t>(newer - frame.timers.begin()) - 1;
        FrameTimer& timer = frame.timers[index];
        before = timer.number;
        timer.elapsed += seconds;
        if (timer.elapsed < timer.period) continue;
        const FrameMsgTimer fired = {timer.code, timer.elapsed};
        frame.timers.RemoveAt(index);
        if (frame.timers.IsEmpty()) frame.timerLink.Unlink();
        IFrameSend(frame, FRAME_MSG_TIMER, fired);
    }
}

}  // namespace

// Timers that are set meanwhile begin with the next step. Their frame's older ones go on all the same, or a
// frame that gets a timer from another in every step would never see one fire.
void IFrameTimersAdvance(float seconds) {
    const uint64_t firstNew = s_timerCount;
    for (Frame& frame : CFrameWalk(s_frames)) Advance(frame, seconds, firstNew);
}

void FrameSetTimer(FrameId frameId, uint32_t code, float seconds) {
    ASSERT(seconds >= 0 && std::isfinite(seconds));
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->timers.Add({s_timerCount++, code, seconds, 0});
    s_frames.LinkHead(*frame);
}

void FrameRestartTimer(FrameId frame, uint32_t code, float seconds) {
    FrameKillTimer(frame, code);
    FrameSetTimer(frame, code, seconds);
}

void FrameKillTimer(FrameId frameId, uint32_t code) {
    Frame* frame = IFrameGet(frameId);
    if (!frame) return;
    frame->timers.RemoveIf([&](const FrameTimer& timer) { return timer.code == code; });
    if (frame->timers.IsEmpty()) frame->timerLink.Unlink();
}

bool FrameHasTimers(FrameId frameId) {
    const Frame* frame = IFrameGet(frameId);
    return frame && !frame->timers.IsEmpty();
}
