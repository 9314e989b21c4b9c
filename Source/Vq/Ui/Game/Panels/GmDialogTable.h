// What is known of each floating dialog. Constant.
#pragma once

#include <optional>

#include "Engine/Text/CodedString.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

// A remembered dialog needs a `pref`. It comes back with the next view if its item of the start menu is
// available; one without an item needs DLG_OPTION_REOPENS too.
enum EGmDialogOptions : uint32_t {
    DLG_OPTION_REMEMBERED = 0x1,
    DLG_OPTION_REOPENS = 0x2,
    DLG_OPTION_NO_GAMEPAD = 0x4,
};

struct GmDialogInfo {
    EGmDialog dialog;
    std::u16string_view name;  // of its frame, for forms and tests
    uint32_t windowFlags;      // flags of UiCtlDlgProc
    uint32_t styles;
    uint32_t options = 0;
    TextId title = TEXT_ID_NONE;
    uint32_t hotKey = CONST_KEY_NONE;
    EStartMenuItem menuItem = START_MENU_ITEMS;
    EPrefWindow pref = PREF_WINDOWS;
    EMobilePage page = MOBILE_PAGE_NONE;  // takes the dialog's place in the touch layout
};

const GmDialogInfo& GmDialogGetInfo(EGmDialog dialog);
// The one that the page shows. The options aren't one of them.
std::optional<EGmDialog> GmDialogFind(EMobilePage page);
