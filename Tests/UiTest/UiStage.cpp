#include "Tests/UiTest/UiStage.h"

#include <thread>

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameEngine.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Gles3/Gles3Driver.h"
#include "Vq/Const/ConstText.h"
#include "Vq/Ui/Cursors/UiCursors.h"
#include "Vq/Ui/Fonts/UiFonts.h"

namespace {

// The engine leaves it to the lowest frame to cover the last picture.
class CBackdrop final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameSetLayer(m_frame, INT32_MIN);
        FrameIgnoreMouse(m_frame);
        FrameSetHideWithUi(m_frame, false);
    }
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel&) override {
        constexpr uint32_t moss = 0xFF44523E;
        FrameAddColor(m_frame, draw.rect, moss, draw.layer);
    }
};
constinit const TFrameProc<> BackdropProc = FrameProcOf<CBackdrop>("Backdrop");

}  // namespace

EventContextDesc CUiStage::DescribeContext(const UiTestDesc& desc) {
    TextContextRegister();
    return {.interactive = true,
            .clock = this,
            .recorder = desc.recordTo.empty() ? nullptr : *EventRecorder::Create(desc.recordTo, {}),
            .player = desc.playFrom.empty() ? nullptr : *EventPlayer::Open(desc.playFrom)};
}

CUiStage::CUiStage(const UiTestDesc& desc) : m_context(DescribeContext(desc)) {
    PropContextGet()->GetRandom().Init(1);
    ConstTextRegisterFiles();

    static CGles3Driver realDriver;
    IDdiDriver* const blind = desc.driver ? desc.driver : &m_recorder;
    DdiDriverRegister(GR_INTERFACE_GLES3, desc.draws ? &realDriver : blind);
    m_device = GrDeviceCreate(GR_INTERFACE_GLES3);
    ASSERT(m_device);
    GrDeviceSetMode(GR_MODE_HIDDEN);
    GrTextureLimitUpdates(false);
    Resize(desc.size);
    InputPost(INPUT_WINDOW_DPI, {desc.dpi, desc.dpi});

    FrameInit(m_device);
    UiFontsDefine();
    FrameSetDpiScaling(true);
    Step(CUiPlayer::STEP_MS);
    UiCursorsDefine();
    FrameEnableGamepad();
    UiCursorsDefineGamepad();
    if (desc.draws) m_backdrop = FrameCreate({}, FRAME_STYLE_FILL_PARENT, 0, BackdropProc());
}

CUiStage::~CUiStage() {
    FrameShutdown();
    m_device.Close();
    DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    GrTextureLimitUpdates(true);
    // A playback leaves what was posted in the queue.
    while (InputPoll()) {
    }
}

void CUiStage::Step(uint32_t ms) {
    TextCacheAdvance(ms);
    UiStageLoadTexts();
    GrTextureFinishLoads();
    m_recorder.Clear();
    m_ms += ms;
    m_context.Step();
    TextBuffersTrim();
}

void CUiStage::Resize(Coord2u pixels) {
    InputPost(INPUT_WINDOW_SIZE, pixels);
    if (!pixels.x || !pixels.y) return;
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_WIDTH, pixels.x);
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_HEIGHT, pixels.y);
}

bool CUiStage::IsOwn(FrameId frame) const {
    return frame == m_backdrop || FrameGetChildCode(frame) == FRAME_CODE_GAMEPAD_CURSOR;
}

void UiStageLoadTexts() {
    // A text that never comes is named in the log.
    constexpr uint32_t patienceMs = 30'000;
    for (uint32_t ms = 0; ms < patienceMs && TextCacheIsLoading(); ++ms) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        TextCacheAdvance(1);
    }
}
