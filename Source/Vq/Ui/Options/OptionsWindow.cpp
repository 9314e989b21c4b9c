#include "Base/Os/Exe.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Msg/UiMsgOptions.h"
#include "Vq/Ui/Options/Assets.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Options/Options.h"
#include "Vq/Ui/Pref/UiPref.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

enum EPage : uint32_t { PAGE_GENERAL, PAGE_GRAPHICS, PAGE_SOUND, PAGE_KEYS, PAGE_LAYOUT, PAGE_GAMEPAD };

struct Page {
    EPage code;
    TextId caption;
    const TFrameProc<>& proc;
    bool isOfGame = false;  // only during a game; fits itself into the window instead of scrolling
};
constexpr Page PAGES[] = {
    {PAGE_GENERAL, TEXT_OPT_TAB_GENERAL.id, DlgOptGeneralProc},
    {PAGE_GRAPHICS, TEXT_OPT_TAB_GRAPHICS.id, DlgOptGrProc},
    {PAGE_SOUND, TEXT_OPT_TAB_SOUND.id, DlgOptSoundProc},
    {PAGE_KEYS, TEXT_OPT_TAB_KEYS.id, DlgKeyProc, true},
    {PAGE_LAYOUT, TEXT_OPT_TAB_LAYOUT.id, DlgCustomizeProc, true},
    {PAGE_GAMEPAD, TEXT_OPT_TAB_GAMEPAD.id, DlgOptGamepadProc},
};

uint32_t s_lastPage = PAGE_GENERAL;

class COptionsWindow final : public CUiPanel {
    enum { BUILD, TABS };
    static constexpr Coord2u LEAST_SIZE = {540, 400};

public:
    void OnFrameCreate() {
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
        AddText(BUILD, TextEncodeId(TEXT_OPT_BUILD, ProgramGetBuild(), ProgramGetShortName()),
                {.fontFlags = GR_FONT_FLAG_SHADOW});

        const FrameId tabs = Create(TABS, UiCtlTabPageProc(), CTL_PAGE_STYLE_MULTI_ROW);
        for (const Page& page : PAGES)
            if (page.code != PAGE_GAMEPAD || FeatureEnabled(FEATURE_GAMEPAD)) AddPage(page);
        const uint32_t first = HasStyle(UI_OPTIONS_STYLE_LAYOUT_PAGE) ? PAGE_LAYOUT : s_lastPage;
        if (CtlPageIsTabEnabled(tabs, first)) CtlPageShowPage(tabs, first);
        OnPageShown();
        if (!HasStyle(FRAME_STYLE_POPUP)) return;
        RestorePlace();
        if (!IsPregame()) return FrameRegisterMsg(m_frame, UI_MSG_LOGIN_ENTERED, UI_MSG_SELECTION_ENTERED);
        // The screens before the game have a button that leads back, and these keys click it with priority.
        for (const uint32_t key : {uint32_t{KEY_ESCAPE}, uint32_t{UI_KEY_CANCEL}})
            FrameRegisterHotKey(m_frame, key, FRAME_KEY_PRIORITY);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TABS, CTL_PAGE_NOTIFY_SHOWN, [&](uint32_t page) {
            if (!HasStyle(UI_OPTIONS_STYLE_LAYOUT_PAGE)) s_lastPage = page;
            OnPageShown();
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(BUILD));
        margins.Place(Child(TABS), FRAME_MARGINS_FILL);
    }

    void OnMessage(FrameMsg& msg) override {
        // The pages for keys and the HUD belong to the game that has ended.
        msg.On(UI_MSG_LOGIN_ENTERED, [&] { FrameDestroy(m_frame); });
        msg.On(UI_MSG_SELECTION_ENTERED, [&] { FrameDestroy(m_frame); });

        // The window's rectangle is up to date only after the next layout.
        const auto storeSoon = [&] { FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE); };
        msg.On(FRAME_MSG_MOVE_END, storeSoon);
        msg.On(FRAME_MSG_RESIZE_END, storeSoon);
        msg.On(FRAME_MSG_PREPARE, [&] {
            FrameUnregisterMsg(m_frame, FRAME_MSG_PREPARE);
            StorePlace();
        });
    }

private:
    bool IsPregame() const { return HasStyle(UI_OPTIONS_STYLE_PREGAME); }
    EPrefWindow GetPref() const { return IsPregame() ? PREF_WINDOW_OPTIONS_PREGAME : PREF_WINDOW_OPTIONS; }

    void AddPage(const Page& page) const {
        const FrameId tabs = Child(TABS);
        const CodedView caption = TextEncodeId(page.caption);
        if (!page.isOfGame) {
            CtlPageAddPage(tabs, caption, CTL_VIEW_STYLE_SCROLL_ON_RIGHT, page.code,
                           UiCtlViewProc({0, page.proc()}));
        } else if (IsPregame()) {
            CtlPageAddPage(tabs, caption, 0, page.code, {});
            CtlPageDisableTab(tabs, page.code);
        } else {
            CtlPageAddPage(tabs, caption, 0, page.code, page.proc());
        }
    }

    void OnPageShown() const {
        FrameBroadcastMsg(UI_MSG_CUSTOMIZE_ACTIVE, CtlPageGetCurrent(Child(TABS)) == PAGE_LAYOUT);
        // The outlines are popups too, and mustn't cover this window.
        FrameActivate(m_frame);
    }

    void RestorePlace() const {
        FrameSetDefaultSize(m_frame, LEAST_SIZE);
        const PrefWindow& window = PrefGetWindow(GetPref());
        if ((window.flags & ~PREF_WINDOW_VISIBLE) != (PREF_WINDOW_LEFT | PREF_WINDOW_TOP)) return;
        // The place may have been stored on a larger screen, and the size grip must stay within reach.
        FramePlacement placement = UiPrefToPlacement(window);
        placement.right = std::min(placement.right, placement.left + FrameGetScreenSize().x);
        placement.bottom = std::min(placement.bottom, placement.top + FrameGetScreenSize().y);
        FrameSetPlacement(m_frame, placement);
    }

    void StorePlace() const {
        const auto [position, size, parentSize, flags] = FrameGetPosSize(m_frame);
        const FramePlacement placement = {.flags = FRAME_PLACE_LEFT | FRAME_PLACE_TOP,
                                          .left = position.x,
                                          .bottom = parentSize.y - position.y,
                                          .right = position.x + size.x,
                                          .top = parentSize.y - position.y - size.y};
        PrefSetWindow(GetPref(), UiPrefFromPlacement(placement, PrefIsWindowVisible(GetPref())));
    }
};

}  // namespace

constinit const TFrameProc<> OptionsWindowProc = FrameProcOf<COptionsWindow>("OptionsWindow");
