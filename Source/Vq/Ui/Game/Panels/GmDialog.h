// A floating dialog of the game view: a constant in the header of its window, which says all that the view,
// its keys and its menus must know. One that other folders open stands in this folder, with the messages to
// it.
//
//     extern const TFrameProc<UiDyeOpen> GmDyeProc;
//     inline constexpr GmDialog<UiDyeOpen> DLG_DYE({
//         .name = u"Dye",
//         .title = TEXT_DLG_DYE,
//         .pref = PREF_WINDOW_DYE,
//     });
//
//     {DLG_DYE, &GmDyeProc},                                         a row of Vq/Main/Panels.cpp
//     GmViewGet().OpenDialog(DLG_DYE, {dye, cloth});                 whoever wants it open
#pragma once

#include "Base/Rtl/Assert.h"
#include "Engine/Frame/Form/FrameFormTable.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Game/Panels/GmMenuItem.h"

constexpr uint32_t GM_DIALOG_FIXED = UI_CTL_DLG_CLOSE | UI_CTL_DLG_TITLE | UI_CTL_DLG_PIN;
constexpr uint32_t GM_DIALOG_RESIZABLE = GM_DIALOG_FIXED | UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y;

enum EGmDialogOptions : uint32_t {
    // Comes back with the next view if it was open and its item of the menu is available. Needs a `pref`.
    DLG_OPTION_REMEMBERED = 0x1,
    // Stands like a part of the HUD: it comes back without an item, and neither Escape nor the gamepad goes
    // to it.
    DLG_OPTION_HUD = 0x2,
    DLG_OPTION_PAGE = 0x4,     // fills the screen in the touch layout
    DLG_OPTION_TALK = 0x8,     // closes when the player walks away from whom he talks to
    DLG_OPTION_OWN_KEY = 0x10  // its feature acts on the key; otherwise it opens and closes the dialog
};

// In a view of 768 × 576, until the player moves it. What is used together stands side by side, as far as
// there is room: the party at the right edge, the bags left of it and, left of them, what things are moved to
// and from; the log beside the tracker; lists of people left of the party. y goes down, and a length of 0 is
// the window's own.
struct GmDialogPlace {
    int32_t x = 0, y = 0, width = 0, height = 0;
    uint32_t anchors = FRAME_FORM_H_CENTER | FRAME_FORM_V_CENTER;  // 0: its feature places it
    Coord2u least = {};  // to which the player can shrink it; for 0, half its width or height
};

struct GmDialogInfo {
    std::u16string_view name;  // of its frame, for forms and tests
    TextId title = TEXT_ID_NONE;
    uint32_t windowFlags = GM_DIALOG_RESIZABLE;  // flags of UiCtlDlgProc
    uint32_t styles = FRAME_STYLE_POPUP;
    GmDialogPlace place = {};
    uint32_t options = 0;  // EGmDialogOptions
    uint32_t key = CONST_KEY_NONE;
    GmMenuItem menu = {};
    EPrefWindow pref = PREF_WINDOWS;  // keeps its place
};

// Known by its declaration, so there are no copies.
struct GmDialogBase : GmDialogInfo {
    constexpr GmDialogBase(const GmDialogInfo& info, bool itTakesRecord, FrameMsgId message)
        : GmDialogInfo(info), takesRecord(itTakesRecord), opensOn(message) {
        menu.key = key;
        // These don't compile, since the function behind an assertion is no constant.
        ASSERT(!(options & DLG_OPTION_REMEMBERED) || pref != PREF_WINDOWS);
        ASSERT(!menu.place || (menu.name != TEXT_ID_NONE && menu.pref != PREF_WINDOWS));
        ASSERT(!menu.place || (menu.place < GM_MENU_PLACES && menu.place % 10));
    }
    GmDialogBase(const GmDialogBase&) = delete;
    GmDialogBase& operator=(const GmDialogBase&) = delete;

    bool takesRecord;
    FrameMsgId opensOn;
};

// The record is what it may be opened with. A broadcast can open it too, with what that says.
template <class Record = FrameNothing>
struct GmDialog : GmDialogBase {
    constexpr explicit GmDialog(const GmDialogInfo& info, const TFrameMsg<Record>* itsOpensOn = nullptr)
        : GmDialogBase(info, !std::is_same_v<Record, FrameNothing>, itsOpensOn) {}
};
