#include "Engine/Frame/FrameEngine.h"

#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/Form/FrameFormTable.h"
#include "Engine/Frame/FrameCapture.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Frame/Text/FrameTextStyle.h"

namespace {

constexpr float DRAWN_SECONDS_MAX = 1;
constexpr uint32_t CLEAR_COLOR = 0;

// Evens out the lengths of steps, so that movement doesn't jitter. What it holds back it pays out later.
class CStepSmoother {
public:
    float Smooth(float raw) {
        if (raw >= HITCH_SECONDS) return raw + std::exchange(m_owed, 0.0f);
        m_average += (raw - m_average) * WEIGHT;
        const float smoothed = m_average + m_owed * WEIGHT;
        m_owed += raw - smoothed;
        return smoothed;
    }

private:
    static constexpr float HITCH_SECONDS = 0.25f, WEIGHT = 0.125f;

    float m_average = 0.03f;
    float m_owed = 0;
};

class CEngine {
public:
    explicit CEngine(const HGrDevice& device) : m_device(device) {}

private:
    void Tick(const EventStep& step) {
        const float raw = static_cast<float>(step.elapsedMs) / 1000;
        m_time = {m_smoother.Smooth(raw), raw};
        if (m_time.seconds <= 0) return;
        IFrameFlushDead();
        IFrameBroadcast(FRAME_MSG_UPDATE, m_time);
    }

    void Render(const EventStep& step) {
        if (m_time.seconds <= 0) return;
        IFrameBroadcast(FRAME_MSG_RENDER, {m_time.seconds, m_time.rawSeconds, step});
        IFrameTimersAdvance(m_time.rawSeconds);
        if (!IFrameScreenHasSize()) {
            m_unseenSeconds += m_time.seconds;
            return;
        }
        const float unseen = std::exchange(m_unseenSeconds, 0.0f);
        Draw(std::min(unseen > 0 ? unseen : m_time.seconds, DRAWN_SECONDS_MAX), step.elapsedMs);
    }

    void Draw(float seconds, uint32_t elapsedMs) {
        if (GrFontTakeArrivals()) IFrameRelayoutAll();
        IFrameLayoutPass();
        IFrameInputUpdate(elapsedMs);
        GrDeviceValidate();
        IFrameBroadcast(FRAME_MSG_PREPARE, seconds);
        IFrameContentPass(seconds);
        IFrameCursorUpload();
        // Otherwise the lowest frame covers the screen.
        if (IFrameScreenTakeChange())
            GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH | GR_CLEAR_STENCIL, CLEAR_COLOR);
        IFrameDrawPass(seconds);
        IFrameCursorDraw();
        if (m_capture) m_capture->WritePicture();
        IFrameBroadcast(FRAME_MSG_END_FRAME);
        GrDeviceEndFrame();
    }

    HGrDevice m_device;
    std::unique_ptr<CFrameCapture> m_capture = CFrameCapture::Start();
    CStepSmoother m_smoother;
    FrameMsgUpdate m_time = {};
    float m_unseenSeconds = 0;

    EventHandler m_onTick = EventRegister(EVENT_TICK, [this](const EventStep& step) { Tick(step); });
    EventHandler m_onRender = EventRegister(EVENT_RENDER, [this](const EventStep& step) { Render(step); });
    EventHandler m_onMessage = EventRegister(
        EVENT_MESSAGE, [](const EventMessage& posted) { IFrameBroadcast(FRAME_MSG_NET, {posted}); });
};

std::unique_ptr<CEngine> s_engine;

}  // namespace

void FrameInit(const HGrDevice& device) {
    ASSERT(!s_engine);
    ASSERT(device);
    s_engine = std::make_unique<CEngine>(device);
    IFrameScreenStart();
    IFrameCreateRoot();
    IFrameInputStart();
}

void FrameShutdown() {
    if (!s_engine) return;
    IFrameDestroyRoot();
    IFrameInputStop();
    IFrameDrawFreeCommands();
    IFrameDrawFreeOrder();
    FrameFreeModelCache();
    IFrameFormShutdown();
    IFrameTextStyleShutdown();
    IFrameFontShutdown();
    IFrameStateReset();
    IFrameScreenStop();
    s_engine.reset();
}
