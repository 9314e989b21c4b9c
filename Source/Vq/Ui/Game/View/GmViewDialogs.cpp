// The floating dialogs, the touch menu that stands in for them, and the start menu's items.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Text/Text.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Game/Panels/GmDialogTable.h"
#include "Vq/Ui/Game/View/IGmView.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr auto ALL_DIALOGS = [] {
    std::array<EGmDialog, DLGS> all;
    for (uint32_t i = 0; i < DLGS; ++i) all[i] = EGmDialog{i};
    return all;
}();

void Remember(const GmDialogInfo& info, bool isOpen) {
    if (info.options & DLG_OPTION_REMEMBERED) PrefSetWindowVisible(info.pref, isOpen);
}

void SetCaptions(FrameId frame, const GmDialogInfo& info) {
    if (info.title != TEXT_ID_NONE) FrameSetTitle(frame, TextEncodeId(info.title));
    if (info.hotKey == CONST_KEY_TERM) return;
    const TArray<uint32_t> keys = FrameEnumKeyRemap(info.hotKey);
    FrameSetHotkeyText(frame, keys.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : ConstKeyGetName(keys[0]));
}

FrameId CreateDialog(GmView& view, EGmDialog dialog, const std::any& parameter) {
    const GmDialogInfo& info = GmDialogGetInfo(dialog);
    const uint32_t code = DialogGetCode(dialog);
    const FrameId frame =
        view.children.Replace(code, view.panels.dialogs[dialog](parameter), {info.styles, 0, info.name});
    if (!frame) return {};
    FrameSetGamepadFlags(frame, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_SCOPE, 0);
    if (!view.children.IsHidden(code) && !(info.options & DLG_OPTION_NO_GAMEPAD)) FrameGamepadRegister(frame);

    const bool canPin = info.pref != PREF_WINDOWS && PrefGetFlag(PREF_FLAG_DIALOG_PINNING);
    FrameAddClass(frame,
                  UiCtlDlgProc().WithFlags(canPin ? info.windowFlags : info.windowFlags & ~UI_CTL_DLG_PIN));
    SetCaptions(frame, info);
    FrameSetForm(view.frame, u"GmView-Dialog");
    if (info.pref != PREF_WINDOWS)
        GmViewApplyWindowPref(frame, info.windowFlags & UI_CTL_DLG_SIZE_X,
                              info.windowFlags & UI_CTL_DLG_SIZE_Y, info.pref);
    return frame;
}

// On a handheld the inventory and all bags are one.
bool GoesWithAllBags(EGmDialog dialog) {
    return dialog == DLG_INVENTORY && NetGameClientPlatformIsSteamDeck();
}

EPrefWindow GetPlacementPref(uint32_t code) {
    if (code == CONTROL_PARTY_MAIN) return PREF_WINDOW_PARTY;
    if (code == DialogGetCode(DLG_VENDOR)) return PREF_WINDOW_VENDOR;
    const uint32_t dialog = code - CONTROL_DIALOG_FIRST;
    return dialog < DLGS ? GmDialogGetInfo(EGmDialog{dialog}).pref : PREF_WINDOWS;
}

void SavePlacement(const GmView& view, FrameId frame) {
    if (GmViewIsTouchLayout() || FrameGetParent(frame) != view.frame) return;
    if (const EPrefWindow pref = GetPlacementPref(FrameGetChildCode(frame)); pref != PREF_WINDOWS)
        PrefSetWindow(pref, UiPrefFromPlacement(FrameGetPlacement(frame), PrefIsWindowVisible(pref)));
}

}  // namespace

bool GmViewHasDialog(GmView& view, EGmDialog dialog) {
    return view.children.IsBuilt(DialogGetCode(dialog), static_cast<bool>(view.panels.dialogs.at(dialog)));
}

FrameId GmViewOpenDialog(GmView& view, EGmDialog dialog, const std::any& parameter) {
    if (!GmViewHasDialog(view, dialog)) return {};
    const GmDialogInfo& info = GmDialogGetInfo(dialog);
    Remember(info, true);
    if (GoesWithAllBags(dialog)) {
        GmViewOpenDialog(view, DLG_INV_AGGREGATE, true);
        return CreateDialog(view, dialog, true);
    }
    const FrameId frame = DialogGetFrame(view, dialog);
    if (!frame || parameter.has_value()) return CreateDialog(view, dialog, parameter);
    FrameActivate(frame);
    if (!(info.options & DLG_OPTION_NO_GAMEPAD)) FrameGamepadRegister(frame);
    return frame;
}

void GmViewCloseDialog(GmView& view, EGmDialog dialog) {
    if (!view.panels.dialogs.at(dialog)) return;
    if (GoesWithAllBags(dialog)) GmViewCloseDialog(view, DLG_INV_AGGREGATE);
    Remember(GmDialogGetInfo(dialog), false);
    view.children.Destroy(DialogGetCode(dialog));
}

void GmViewToggleDialog(GmView& view, EGmDialog dialog, const std::any& parameter) {
    const EMobilePage page = GmDialogGetInfo(dialog).page;
    if (GmViewIsTouchLayout() && page != MOBILE_PAGE_NONE) {
        if (view.children.Has(CONTROL_MOBILE_MENU)) return view.children.Destroy(CONTROL_MOBILE_MENU);
        return GmViewOpenMobileMenu(view, page);
    }
    if (DialogGetFrame(view, dialog)) return GmViewCloseDialog(view, dialog);
    GmViewOpenDialog(view, dialog, parameter);
}

void GmViewOpenMobileMenu(GmView& view, EMobilePage page) {
    constexpr uint32_t styles = FRAME_STYLE_POPUP | FRAME_STYLE_PARENT_LAYOUT | FRAME_STYLE_PARENT_SIZE;
    FrameId menu = view.children.Get(CONTROL_MOBILE_MENU);
    if (menu)
        FrameActivate(menu);
    else if (view.children.IsBuilt(CONTROL_MOBILE_MENU, GmPanelsHas(page)))
        menu = view.children.Create(CONTROL_MOBILE_MENU, view.panels.mobileMenu(page),
                                    {styles, 7, u"MobileMenu"});
    if (!menu) return;
    FrameGamepadRegister(menu);
    FrameSetForm(view.frame, u"GmView-Dialog");
}

bool GmViewCloseDialogs(GmView& view, bool isEscape) {
    bool hasClosed = false;
    for (const EGmDialog dialog : ALL_DIALOGS) {
        const FrameId frame = DialogGetFrame(view, dialog);
        if (!frame || dialog == DLG_TRADE || (isEscape && dialog == DLG_PARTY_MINIONS)) continue;
        if (isEscape) FrameGamepadUnregister(frame);
        if (UiCtlDlgIsPinned(frame)) continue;
        FrameClose(frame);
        hasClosed = true;
    }
    view.children.Send(CONTROL_CHAT, CHAT_MSG_CLOSE);
    return hasClosed;
}

void GmViewCloseNpcDialogs(GmView& view) {
    for (const EGmDialog dialog : {DLG_NPC_INTERACT, DLG_PARTY_CONTEXT_MENU, DLG_VENDOR_TALK})
        GmViewCloseDialog(view, dialog);
}

void GmViewReopenDialogs(GmView& view) {
    for (const EGmDialog dialog : ALL_DIALOGS) {
        const GmDialogInfo& info = GmDialogGetInfo(dialog);
        if (!(info.options & DLG_OPTION_REMEMBERED) || !PrefIsWindowVisible(info.pref)) continue;
        if (info.menuItem == START_MENU_ITEMS ? info.options & DLG_OPTION_REOPENS
                                              : GmViewIsAvailable(view, info.menuItem))
            GmViewOpenDialog(view, dialog);
    }
}

void GmViewApplyWindowPref(FrameId frame, bool keepsWidth, bool keepsHeight, EPrefWindow pref) {
    if (GmViewIsTouchLayout()) return;
    FrameSetPlacement(frame, UiPrefToPlacement(PrefGetWindow(pref)));
    if (!keepsWidth) FrameSetWidth(frame, 0);
    if (!keepsHeight) FrameSetHeight(frame, 0);
}

bool GmViewIsAvailable(const GmView& view, EStartMenuItem item) {
    const auto& isAvailable = view.panels.startMenuItems.isAvailable;
    return !isAvailable || isAvailable(item);
}

void GmViewStartMenuItem(GmView& view, EStartMenuItem item) {
    if (item >= START_MENU_ITEMS || !GmViewIsAvailable(view, item)) return;
    switch (item) {
        case START_MENU_GAME_MENU: return FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
        case START_MENU_OPTIONS: return FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
        case START_MENU_WORLD_MAP: return GmViewToggleWorldMap(view);
        case START_MENU_LEAVE_OBSERVER: return GmViewConfirmLeaveObserver(view);
        case START_MENU_PARTY: return GmViewTogglePartyWindow(view);
        default:
            for (const EGmDialog dialog : ALL_DIALOGS)
                if (GmDialogGetInfo(dialog).menuItem == item) GmViewToggleDialog(view, dialog);
    }
}

void GmViewListenToDialogs(GmView& view) {
    for (const EGmDialog dialog : ALL_DIALOGS)
        view.On(DialogGetCode(dialog), FRAME_NOTIFY_CLOSE, [&, dialog] { GmViewCloseDialog(view, dialog); });
    view.On(UI_MSG_DIALOG_PLACED, [&](FrameId frame) { SavePlacement(view, frame); });
    view.On(FRAME_MSG_KEY_REMAP, [&] {
        for (const EGmDialog dialog : ALL_DIALOGS)
            if (const FrameId frame = DialogGetFrame(view, dialog))
                SetCaptions(frame, GmDialogGetInfo(dialog));
    });
}
