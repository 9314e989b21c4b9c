// The root's part for the window: buttons that replace a missing frame, and a scale that suits the window's
// size.
#include "Base/Os/Window/Window.h"
#include "Base/Rtl/Recall.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Event/EventInput.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Display/DisplayChoice.h"
#include "Vq/Ui/Display/UiDisplay.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiRoot.h"
#include "Vq/Ui/Settings/UiSettings.h"

namespace {

constexpr uint32_t BUTTONS[] = {ROOT_BTN_EXIT, ROOT_BTN_RESTORE, ROOT_BTN_MINIMIZE};
constexpr uint32_t BUTTON_LENGTH = 21;

class CCaptionButton final : public CFrameClass {
public:
    struct Shared {
        HFrameImageList images =
            FrameImageListCreateFromArt({}, {BUTTON_LENGTH, BUTTON_LENGTH}, PICTURE_CAPTION_BUTTONS.dims,
                                        PICTURE_CAPTION_BUTTONS, 2 * std::size(BUTTONS));
    };
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel& model) override {
        Stop();
        if (draw.element != FRAME_ELEMENT_BACKGROUND) return;
        const uint32_t image = 2 * (FrameGetChildCode(m_frame) - ROOT_BTN_EXIT) + CtlBtnIsPushed(m_frame);
        model = FrameAddImage(m_frame, draw.rect, FrameGetShared<Shared>().images, image, draw.layer);
    }
};
constinit const TFrameProc<> UiArtBtnProc = FrameProcOf<CCaptionButton>("UiArtBtn");

bool LacksWindowFrame() {
    if (NetGameClientPlatformIsSteamDeck() || UiGetPlatformProfile()) return false;
    return Recall(GrDeviceGetModeMetric(GR_MODE_WINDOWED, GR_METRIC_WINDOW_STYLE) != GR_WINDOW_FRAMED);
}

class CRootWindow final : public CFrameClass {
public:
    void OnFrameCreate() {
        Create(ROOT_BTN_EXIT, UiArtBtnProc(), CTL_BTN_STYLE_PUSH_LIKE, u"BtnExit");
        Create(ROOT_BTN_RESTORE, UiArtBtnProc(), CTL_BTN_STYLE_PUSH_LIKE, u"BtnRestore");
        Create(ROOT_BTN_MINIMIZE, UiArtBtnProc(), CTL_BTN_STYLE_PUSH_LIKE, u"BtnMin");
        FrameSetForm(m_frame, u"UiRoot");
        FrameRegisterMsg(m_frame, FRAME_MSG_SCREEN_CHANGED);
    }

    void OnFrameLayout(const FrameMsgLayout&) override {
        for (const uint32_t button : BUTTONS) FrameShow(Child(button), LacksWindowFrame());
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROOT_BTN_EXIT, CTL_BTN_NOTIFY_CLICKED, EventQuit);
        notify.On(ROOT_BTN_RESTORE, CTL_BTN_NOTIFY_CLICKED, [&] {
            // Whether full screen or frameless, the window becomes one that the player can move.
            DisplayApplyChoice({.mode = GR_MODE_WINDOWED, .antialias = DisplayGetChoice().antialias});
            FrameInvalidateLayout(m_frame);
        });
        notify.On(ROOT_BTN_MINIMIZE, CTL_BTN_NOTIFY_CLICKED, [] {
            // A playback mustn't minimise its viewer's window.
            if (IWindow* window = GrDeviceGetWindow(); window && !EventIsPlayback()) window->Minimize();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(FRAME_MSG_SCREEN_CHANGED, [] {
            if (EventGetLastWindowSize().x) UiSettingsApplyScale();
        });
    }
};

}  // namespace

constinit const TFrameProc<> UiRootWindowProc = FrameProcOf<CRootWindow>("UiRootWindow");
