// The floating dialogs, the touch menu that replaces them, and the items of the start menu.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Text/Text.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Game/Panels/GmDialogTable.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/StartMenu/GmMobileMenu.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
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
    if (info.hotKey != CONST_KEY_NONE) FrameSetHotkeyText(frame, UiInputGetKeyName(info.hotKey));
}

FrameId CreateDialog(GmView& view, EGmDialog dialog, const std::any& parameter) {
    ASSERT(view.panels.dialogs[dialog]);  // Vq/Main/Panels.cpp names it
    const GmDialogInfo& info = GmDialogGetInfo(dialog);
    const FrameId frame =
        view.children.Replace(dialog, view.panels.dialogs[dialog](parameter), {info.styles, 0, info.name});
    FrameSetGamepadFlags(frame, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_SCOPE, 0);
    if (!view.children.IsHidden(dialog) && !(info.options & DLG_OPTION_NO_GAMEPAD))
        FrameGamepadRegister(frame);

    const bool canPin = info.pref != PREF_WINDOWS && PrefGetFlag(PREF_FLAG_DIALOG_PINNING);
    FrameAddClass(frame,
                  UiCtlDlgProc().WithFlags(canPin ? info.windowFlags : info.windowFlags & ~UI_CTL_DLG_PIN));
    SetCaptions(frame, info);
    FrameSetForm(view.frame, u"GmView-Dialog");
    if (GmViewIsTouchLayout()) FrameSetForm(view.frame, u"GmView-Dialog-Touch");
    if (info.pref != PREF_WINDOWS)
        GmViewApplyWindowPref(frame, info.windowFlags & UI_CTL_DLG_SIZE_X,
                              info.windowFlags & UI_CTL_DLG_SIZE_Y, info.pref);
    // These dialogs have places of their own: questions in the middle, menus beside what opened them, and the
    // heroes' commanders in a row. The player's pet has its commander below the party, if there is room.
    const bool hasOwnPlace =
        info.styles & FRAME_STYLE_MODAL || !info.windowFlags ||
        (info.windowFlags & UI_CTL_DLG_NO_CLOSE_KEYS && dialog != DLG_PET_COMMANDER_PLAYER);
    if (!hasOwnPlace) view.places.Add(GmChildCode(dialog));
    return frame;
}

// On a handheld the inventory opens together with all bags.
bool GoesWithAllBags(EGmDialog dialog) {
    return dialog == DLG_INVENTORY && NetGameClientPlatformIsSteamDeck();
}

void OpenMobileMenu(GmView& view, EMobilePage page) {
    constexpr uint32_t styles = FRAME_STYLE_POPUP | FRAME_STYLE_MEASURED;
    const FrameId menu =
        view.children.Create(CONTROL_MOBILE_MENU, GmMobileMenuProc(page), {styles, 7, u"MobileMenu"});
    FrameGamepadRegister(menu);
    FrameSetForm(view.frame, u"GmView-Dialog");
}

// Whether the dialog opens as a page in the touch layout. The inventory doesn't while things can be dragged
// between it and another window.
bool OpensAsPage(const GmView& view, EGmDialog dialog) {
    const bool isForDragging =
        dialog == DLG_INVENTORY && (view.children.Has(DLG_TRADE) || view.children.Has(DLG_INV_ACCOUNT));
    return GmViewIsTouchLayout() && GmDialogGetInfo(dialog).page != MOBILE_PAGE_NONE && !isForDragging;
}

EPrefWindow GetPlacementPref(uint32_t code) {
    if (code == CONTROL_PARTY_MAIN) return PREF_WINDOW_PARTY;
    if (code == GmChildCode(DLG_MERCHANT)) return PREF_WINDOW_MERCHANT;
    const auto dialog = std::ranges::find(ALL_DIALOGS, code, [](GmChildCode each) { return each.code; });
    return dialog == ALL_DIALOGS.end() ? PREF_WINDOWS : GmDialogGetInfo(*dialog).pref;
}

void SavePlacement(const GmView& view, FrameId frame) {
    if (GmViewIsTouchLayout() || FrameGetParent(frame) != view.frame) return;
    if (const EPrefWindow pref = GetPlacementPref(FrameGetChildCode(frame)); pref != PREF_WINDOWS)
        PrefSetWindow(pref, UiPrefFromPlacement(FrameGetPlacement(frame), PrefIsWindowVisible(pref)));
}

}  // namespace

FrameId GmView::OpenDialog(EGmDialog dialog, const std::any& parameter) {
    const GmDialogInfo& info = GmDialogGetInfo(dialog);
    Remember(info, true);
    if (GoesWithAllBags(dialog)) {
        OpenDialog(DLG_INV_AGGREGATE, true);
        return CreateDialog(*this, dialog, true);
    }
    const FrameId open = children.Get(dialog);
    if (!open || parameter.has_value()) return CreateDialog(*this, dialog, parameter);
    FrameActivate(open);
    if (!(info.options & DLG_OPTION_NO_GAMEPAD)) FrameGamepadRegister(open);
    return open;
}

void GmView::CloseDialog(EGmDialog dialog) {
    if (GoesWithAllBags(dialog)) CloseDialog(DLG_INV_AGGREGATE);
    Remember(GmDialogGetInfo(dialog), false);
    children.Destroy(dialog);
}

void GmView::ToggleDialog(EGmDialog dialog, const std::any& parameter) {
    if (children.Has(dialog)) return CloseDialog(dialog);
    if (OpensAsPage(*this, dialog)) {
        if (children.Has(CONTROL_MOBILE_MENU)) return children.Destroy(CONTROL_MOBILE_MENU);
        return OpenMobileMenu(*this, GmDialogGetInfo(dialog).page);
    }
    OpenDialog(dialog, parameter);
}

bool GmViewCloseDialogs(GmView& view, bool isEscape) {
    bool hasClosed = isEscape && FrameBroadcastMsg(UI_MSG_PARTY_INVITES_FOCUS, false);
    for (const EGmDialog dialog : ALL_DIALOGS) {
        const FrameId frame = view.children.Get(dialog);
        if (!frame || dialog == DLG_TRADE || (isEscape && dialog == DLG_PARTY_MINIONS)) continue;
        if (isEscape) FrameGamepadUnregister(frame);
        if (UiCtlDlgIsPinned(frame)) continue;
        FrameClose(frame);
        hasClosed = true;
    }
    // By gamepad, only aiming would bring it back.
    if (!isEscape) view.children.Send(CONTROL_CHAT, CHAT_MSG_CLOSE);
    return hasClosed;
}

void GmView::EndTalk() {
    for (const EGmDialog dialog : {DLG_NPC_INTERACT, DLG_PARTY_CONTEXT_MENU, DLG_MERCHANT_TALK})
        CloseDialog(dialog);
}

void GmView::BeginTalk(AgentId agent) {
    EndTalk();
    npcDialogAgent = agent;
}

void GmViewReopenDialogs(GmView& view) {
    for (const EGmDialog dialog : ALL_DIALOGS) {
        const GmDialogInfo& info = GmDialogGetInfo(dialog);
        if (!(info.options & DLG_OPTION_REMEMBERED) || !PrefIsWindowVisible(info.pref) ||
            OpensAsPage(view, dialog))
            continue;
        // A match's scores can still be looked at in the town, but don't follow the player there.
        if (dialog == DLG_SCORE_CHART && MissionCliIsInOutpost()) continue;
        if (info.menuItem == START_MENU_ITEMS ? info.options & DLG_OPTION_REOPENS
                                              : GmStartMenuIsItemAvailable(info.menuItem))
            view.OpenDialog(dialog);
    }
}

void GmViewStartMenuItem(GmView& view, EStartMenuItem item) {
    if (item >= START_MENU_ITEMS || !GmStartMenuIsItemAvailable(item)) return;
    switch (item) {
        case START_MENU_GAME_MENU: return FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
        case START_MENU_OPTIONS: return FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
        case START_MENU_LEAVE_OBSERVER:
        case START_MENU_PARTY:
        case START_MENU_WORLD_MAP: return FrameSendMsg(view.frame, GM_VIEW_MSG_TOGGLE, item);
        default:
            for (const EGmDialog dialog : ALL_DIALOGS)
                if (GmDialogGetInfo(dialog).menuItem == item) view.ToggleDialog(dialog);
    }
}

void GmViewListenToDialogs(GmView& view) {
    for (const EGmDialog dialog : ALL_DIALOGS)
        view.On(dialog, FRAME_NOTIFY_CLOSE, [&, dialog] { view.CloseDialog(dialog); });
    view.On(UI_MSG_DIALOG_PLACED, [&](FrameId frame) { SavePlacement(view, frame); });
    view.On(FRAME_MSG_KEY_REMAP, [&] {
        for (const EGmDialog dialog : ALL_DIALOGS)
            if (const FrameId frame = view.children.Get(dialog)) SetCaptions(frame, GmDialogGetInfo(dialog));
    });
}
