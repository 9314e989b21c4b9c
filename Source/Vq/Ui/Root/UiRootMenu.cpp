// The game menu, and the way to the options window.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/Feature.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Msg/UiMsgMission.h"
#include "Vq/Ui/Root/Assets.h"
#include "Vq/Ui/Root/IUiRoot.h"

namespace {

enum EMenuChild : uint32_t { MENU_TEXT, MENU_RESUME, MENU_SELECTION, MENU_LOG_OUT, MENU_QUIT };
constexpr TFrameNotify<EMenuChild> MENU_NOTIFY_CHOSEN;

class CGameMenu final : public CUiPanel {
public:
    static FrameRecipe Base() { return UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE); }

    void OnFrameCreate(EUiState state) {
        const auto add = [&](EMenuChild code, TextId text, uint32_t role = 0) {
            AddButton(code, text, {.styles = CTL_BTN_STYLE_WIDTH_6 | role});
        };
        AddText(MENU_TEXT, TEXT_GAME_MENU);
        add(MENU_RESUME, TEXT_GAME_MENU_RESUME, CTL_BTN_STYLE_CANCEL);
        if (state == UI_STATE_GAME) add(MENU_SELECTION, TEXT_GAME_MENU_SELECTION);
        add(MENU_LOG_OUT, TEXT_GAME_MENU_LOG_OUT, CTL_BTN_STYLE_DEFAULT);
        add(MENU_QUIT, TEXT_GAME_MENU_QUIT, UI_CTL_BTN_STYLE_FESTIVE);
        FrameRegisterMsg(m_frame, UI_MSG_LOGIN_ENTERED, UI_MSG_SELECTION_ENTERED);
    }
    void OnMessage(FrameMsg& msg) override {
        // The game that it belongs to has ended, perhaps with its line.
        msg.On(UI_MSG_LOGIN_ENTERED, [&] { FrameDestroy(m_frame); });
        msg.On(UI_MSG_SELECTION_ENTERED, [&] { FrameDestroy(m_frame); });
    }
    void BuildLayout(Ui::CLayout& layout) override {
        layout.Column(PLACE_CENTER, PLACE_TOP, [&] {
            layout.AddChild(MENU_TEXT, PLACE_CENTER).SetSpacing({10, 10, 10, 10});
            for (uint32_t button = MENU_RESUME; button <= MENU_QUIT; ++button)
                layout.AddChild(button, PLACE_FILL).SetDims({150, 0}, DIMS_AT_LEAST);
        });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (notify.childCode != MENU_TEXT)
            notify.On(CTL_BTN_NOTIFY_CLICKED,
                      [&] { FrameNotify(m_frame, MENU_NOTIFY_CHOSEN, EMenuChild{notify.childCode}); });
    }
};
constinit const TFrameProc<EUiState> UiGameMenuProc = FrameProcOf<CGameMenu>("UiGameMenu");

bool CanLeave(EUiState state) {
    return state != UI_STATE_PREGAME_LOGIN && state != UI_STATE_LOADING && state != UI_STATE_GAME_LEAVING;
}

void GiveGamepad(FrameId window) {
    FrameSetGamepadFlags(window, FRAME_GAMEPAD_FLAG_DIALOG, 0);
    FrameGamepadRegister(window);
}

class CRootMenu final : public CFrameClass {
public:
    void OnFrameCreate() {
        for (const uint32_t command : {CONST_KEY_GAME_MENU, CONST_KEY_PANEL_OPTIONS, CONST_KEY_PANEL_LAYOUT})
            FrameRegisterHotKey(m_frame, command, FRAME_KEY_ANY_MODIFIERS);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_GAME_CONNECTING, UI_MSG_SHOW_GAME_MENU,
                         UI_MSG_TOGGLE_OPTIONS);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        // Broadcast, since other frames follow these messages too.
        if (key.key == CONST_KEY_GAME_MENU) FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
        if (key.key == CONST_KEY_PANEL_OPTIONS) FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
        if (key.key == CONST_KEY_PANEL_LAYOUT && UiGetState() == UI_STATE_GAME)
            ToggleOptions(UI_OPTIONS_STYLE_LAYOUT_PAGE);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ROOT_GAME_MENU, MENU_NOTIFY_CHOSEN, [&](EMenuChild choice) {
            FrameDestroy(Child(ROOT_GAME_MENU));
            if (choice != MENU_RESUME) Leave(choice);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_SHOW_GAME_MENU, [&] { ShowMenu(); });
        msg.On(UI_MSG_TOGGLE_OPTIONS, [&] { ToggleOptions(0); });
        msg.On(UI_MSG_MISSION_GAME_CONNECTING, [&] {
            FrameDestroy(Child(ROOT_GAME_MENU));
            FrameDestroy(Child(ROOT_OPTIONS));
        });
    }

private:
    void Leave(EMenuChild choice) const {
        if (choice == MENU_QUIT) return EventQuit();
        // The screen behind the menu may have changed since it opened.
        if (!CanLeave(UiGetState())) return;
        if (choice == MENU_LOG_OUT) {
            PrefSetValue(PREF_VALUE_LAST_LOGIN_METHOD, 0);
            PrefSetFlag(PREF_FLAG_PLATFORM_AUTO_LOGIN, false);
        }
        FrameBroadcastMsg(UI_MSG_GAME_LEAVE,
                          choice == MENU_LOG_OUT ? UI_LEAVE_TO_LOGIN : UI_LEAVE_TO_SELECTION);
        FrameDestroy(Child(ROOT_OPTIONS));
    }

    void ShowMenu() {
        const EUiState state = UiGetState();
        if (!CanLeave(state) || state == UI_STATE_ACCOUNT_EDIT || Child(ROOT_GAME_MENU)) return;
        GiveGamepad(Create(ROOT_GAME_MENU, UiGameMenuProc(state), FRAME_STYLE_POPUP | FRAME_STYLE_MODAL));
    }

    void ToggleOptions(uint32_t styles) {
        const EUiState state = UiGetState();
        if (state == UI_STATE_LOADING || state == UI_STATE_NONE || !UiScreensGet().options) return;
        if (Child(ROOT_OPTIONS)) return FrameDestroy(Child(ROOT_OPTIONS));
        if (state != UI_STATE_GAME) styles |= UI_OPTIONS_STYLE_PREGAME;

        const FrameId window =
            Create(ROOT_OPTIONS, (*UiScreensGet().options)(), FRAME_STYLE_POPUP | styles, u"Options");
        FrameAddClass(window,
                      UiCtlDlgProc().WithFlags(
                          UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE | UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y |
                          (FeatureEnabled(FEATURE_MOBILE_HUD) ? UI_CTL_DLG_FILL_SCREEN : 0)));
        FrameSetTitle(window, TextEncodeId(TEXT_OPTIONS));
        FrameSetHotkeyText(window, UiInputGetKeyName(CONST_KEY_PANEL_OPTIONS));
        FrameSetForm(m_frame, u"UiOptions");
        GiveGamepad(window);
    }
};

}  // namespace

constinit const TFrameProc<> UiRootMenuProc = FrameProcOf<CRootMenu>("UiRootMenu");
