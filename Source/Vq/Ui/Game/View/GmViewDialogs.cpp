// The floating dialogs, the touch menu that replaces them, and the items of the start menu.
#include "Base/Rtl/Find.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Text.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Panels/GmChatMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmPartyMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/Panels/GmTradeMsg.h"
#include "Vq/Ui/Game/StartMenu/GmMobileMenu.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Game/View/GmViewRecord.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

void Remember(const GmDialogBase& dialog, bool isOpen) {
    if (dialog.options & DLG_OPTION_REMEMBERED) PrefSetWindowVisible(dialog.pref, isOpen);
}

void SetCaptions(FrameId frame, const GmDialogBase& dialog) {
    if (dialog.title != TEXT_ID_NONE) FrameSetTitle(frame, TextEncodeId(dialog.title));
    if (dialog.key != CONST_KEY_NONE) FrameSetHotkeyText(frame, UiInputGetKeyName(dialog.key));
}

void ApplyForm(const GmView& view) {
    TArray<FrameFormControl> controls;
    for (const GmDialogRow& row : view.panels.dialogs) {
        const GmDialogPlace& place = row.dialog->place;
        if (!place.anchors) continue;
        controls.Add({.position = {place.x, place.y},
                      .size = {place.width, place.height},
                      .flags = place.anchors,
                      .name = std::u16string(row.dialog->name)});
    }
    FrameRegisterForm(view.frame, u"GmView-Dialog", {768, 576}, controls);
    if (GmViewIsTouchLayout()) FrameSetForm(view.frame, u"GmView-Dialog-Touch");
}

// A window that was dragged too small would keep a size at which nothing in it can be used.
void SetLeastSize(FrameId frame, const GmDialogPlace& place) {
    const auto choose = [](uint32_t own, uint32_t least, int32_t length) {
        return own ? own : least ? least : static_cast<uint32_t>(length / 2);
    };
    const Coord2u own = FrameGetDefaultSize(frame);
    FrameSetDefaultSize(
        frame, {choose(own.x, place.least.x, place.width), choose(own.y, place.least.y, place.height)});
}

FrameId CreateDialog(GmView& view, const GmDialogBase& dialog, const void* record) {
    const GmDialogRow* row = FindBy(view.panels.dialogs, &GmDialogRow::dialog, &dialog);
    ASSERT(row);  // Vq/Main/Panels.cpp lists it
    const FrameId frame = view.children.Replace(dialog, row->make(record), {dialog.styles, 0, dialog.name});
    FrameSetGamepadFlags(frame, FRAME_GAMEPAD_FLAG_DIALOG | FRAME_GAMEPAD_FLAG_SCOPE, 0);
    if (!view.children.IsHidden(dialog) && !(dialog.options & DLG_OPTION_HUD)) FrameGamepadRegister(frame);

    const bool canPin = dialog.pref != PREF_WINDOWS && PrefGetFlag(PREF_FLAG_DIALOG_PINNING);
    FrameAddClass(
        frame, UiCtlDlgProc().WithFlags(canPin ? dialog.windowFlags : dialog.windowFlags & ~UI_CTL_DLG_PIN));
    SetCaptions(frame, dialog);
    if (dialog.windowFlags & (UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y)) SetLeastSize(frame, dialog.place);
    ApplyForm(view);
    if (dialog.pref != PREF_WINDOWS)
        GmViewApplyWindowPref(frame, dialog.windowFlags & UI_CTL_DLG_SIZE_X,
                              dialog.windowFlags & UI_CTL_DLG_SIZE_Y, dialog.pref);
    return frame;
}

// On a handheld the inventory opens together with all bags.
bool GoesWithAllBags(const GmDialogBase& dialog) {
    return &dialog == &DLG_INVENTORY && NetGameClientPlatformIsSteamDeck();
}

void OpenMobileMenu(GmView& view, const GmDialogBase& page) {
    constexpr uint32_t styles = FRAME_STYLE_POPUP | FRAME_STYLE_MEASURED;
    const FrameId menu =
        view.children.Create(CONTROL_MOBILE_MENU, GmMobileMenuProc(&page), {styles, 7, u"MobileMenu"});
    FrameGamepadRegister(menu);
    FrameSetForm(view.frame, u"GmView-Popup");
}

// What opens in the touch layout instead of the dialog. The inventory stays a window while things can be
// dragged between it and another one.
const GmDialogBase* GetPage(const GmView& view, const GmDialogBase& dialog) {
    if (!GmViewIsTouchLayout()) return nullptr;
    if (&dialog == &DLG_INV_AGGREGATE) return &DLG_INVENTORY;
    if (&dialog == &DLG_DECK_BUILDER) return &DLG_ATTRIBUTES;
    const bool isForDragging =
        &dialog == &DLG_INVENTORY && (view.children.Has(DLG_TRADE) || view.children.Has(DLG_INV_ACCOUNT));
    return dialog.options & DLG_OPTION_PAGE && !isForDragging ? &dialog : nullptr;
}

EPrefWindow GetPlacementPref(const GmView& view, uint32_t code) {
    if (code == CONTROL_PARTY_MAIN) return PREF_WINDOW_PARTY;
    if (code == GmChildCode(DLG_MERCHANT)) return PREF_WINDOW_MERCHANT;
    for (const GmDialogRow& row : view.panels.dialogs)
        if (code == GmChildCode(*row.dialog)) return row.dialog->pref;
    return PREF_WINDOWS;
}

void SavePlacement(const GmView& view, FrameId frame) {
    if (GmViewIsTouchLayout() || FrameGetParent(frame) != view.frame) return;
    if (const EPrefWindow pref = GetPlacementPref(view, FrameGetChildCode(frame)); pref != PREF_WINDOWS)
        PrefSetWindow(pref, UiPrefFromPlacement(FrameGetPlacement(frame), PrefIsWindowVisible(pref)));
}

}  // namespace

FrameId GmView::Open(const GmDialogBase& dialog, const void* record) {
    Remember(dialog, true);
    if (GoesWithAllBags(dialog)) {
        OpenDialog(DLG_INV_AGGREGATE, true);
        constexpr bool goesWithAllBags = true;
        return CreateDialog(*this, dialog, &goesWithAllBags);
    }
    const FrameId open = children.Get(dialog);
    if (!open || record) return CreateDialog(*this, dialog, record);
    FrameActivate(open);
    if (!(dialog.options & DLG_OPTION_HUD)) FrameGamepadRegister(open);
    return open;
}

void GmView::CloseDialog(const GmDialogBase& dialog) {
    if (GoesWithAllBags(dialog)) CloseDialog(DLG_INV_AGGREGATE);
    Remember(dialog, false);
    children.Destroy(dialog);
}

void GmView::Toggle(const GmDialogBase& dialog, const void* record) {
    if (children.Has(dialog)) return CloseDialog(dialog);
    if (const GmDialogBase* page = GetPage(*this, dialog)) {
        if (children.Has(CONTROL_MOBILE_MENU)) return children.Destroy(CONTROL_MOBILE_MENU);
        return OpenMobileMenu(*this, *page);
    }
    Open(dialog, record);
}

bool GmViewCloseDialogs(GmView& view, bool isEscape) {
    bool hasClosed = false;
    for (const GmDialogRow& row : view.panels.dialogs) {
        const FrameId frame = view.children.Get(*row.dialog);
        if (!frame || row.dialog == &DLG_TRADE || (isEscape && row.dialog->options & DLG_OPTION_HUD))
            continue;
        if (isEscape) FrameGamepadUnregister(frame);
        if (UiCtlDlgIsPinned(frame)) continue;
        FrameClose(frame);
        hasClosed = true;
    }
    view.children.Send(CONTROL_CHAT, CHAT_MSG_CLOSE);
    return hasClosed;
}

void GmView::EndTalk() {
    for (const GmDialogRow& row : panels.dialogs)
        if (row.dialog->options & DLG_OPTION_TALK) CloseDialog(*row.dialog);
}

void GmView::BeginTalk(AgentId agent) {
    EndTalk();
    npcDialogAgent = agent;
}

void GmViewReopenDialogs(GmView& view) {
    for (const auto& [dialog, make] : view.panels.dialogs) {
        if (!(dialog->options & DLG_OPTION_REMEMBERED) || !PrefIsWindowVisible(dialog->pref)) continue;
        if (dialog->menu.place ? GmStartMenuIsItemAvailable(dialog->menu) : dialog->options & DLG_OPTION_HUD)
            view.OpenDialog(*dialog);
    }
}

void GmViewStartMenuItem(GmView& view, const GmMenuItem& item) {
    if (!GmStartMenuIsItemAvailable(item)) return;
    if (&item == &START_MENU_GAME_MENU) return FrameBroadcastMsg(UI_MSG_SHOW_GAME_MENU);
    if (&item == &START_MENU_OPTIONS) return FrameBroadcastMsg(UI_MSG_TOGGLE_OPTIONS);
    for (const GmDialogRow& row : view.panels.dialogs)
        if (&row.dialog->menu == &item) return view.ToggleDialog(*row.dialog);
    FrameSendMsg(view.frame, GM_VIEW_MSG_TOGGLE, &item);
}

void GmViewListenToDialogs(GmView& view) {
    for (const GmDialogRow& row : view.panels.dialogs) {
        const GmDialogBase& dialog = *row.dialog;
        view.On(dialog, FRAME_NOTIFY_CLOSE, [&] { view.CloseDialog(dialog); });
        if (dialog.opensOn)
            view.Listen(dialog.opensOn, [&](FrameMsg& msg) {
                view.Open(dialog, dialog.takesRecord ? msg.GetData() : nullptr);
            });
    }
    view.On(UI_MSG_DIALOG_PLACED, [&](FrameId frame) { SavePlacement(view, frame); });
    view.On(FRAME_MSG_KEY_REMAP, [&] {
        for (const GmDialogRow& row : view.panels.dialogs)
            if (const FrameId frame = view.children.Get(*row.dialog)) SetCaptions(frame, *row.dialog);
    });
}
