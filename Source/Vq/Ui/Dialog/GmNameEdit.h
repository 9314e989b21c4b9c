// A dialog that deletes something only after the player has typed its name. Add UiCtlDlgProc for its window.
// On the interactive thread.
//
//     Create(ASK, GmNameEditProc({name, CodedString(prompt), CodedString(caption)}), FRAME_STYLE_POPUP);
//     notify.On(ASK, NAME_EDIT_NOTIFY_ACCEPTED, [&](std::u16string_view name) { Delete(name); });
//
// For another dialog of this kind: create the four children with GmNameEditCreate, and hand the dialog's
// notifications and margins to the other two functions.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

enum : uint32_t { NAME_EDIT_PROMPT, NAME_EDIT_BOX, NAME_EDIT_CONFIRM, NAME_EDIT_CANCEL };  // child codes

// The dialog is destroyed after either notification.
inline constexpr TFrameNotify<std::u16string_view> NAME_EDIT_NOTIFY_ACCEPTED;
inline constexpr TFrameNotify<> NAME_EDIT_NOTIFY_CANCELLED;

struct GmNameEdit {
    std::u16string name;
    CodedString prompt, confirmCaption;
    bool isExact = false;  // tells capitals from small letters
};
extern const TFrameProc<GmNameEdit> GmNameEditProc;

// The styles are added to the edit box's usual ones.
void GmNameEditCreate(FrameId dialog, CodedView prompt, CodedView confirmCaption, uint32_t boxStyles = 0);
// Further blanks make no difference, and neither do capitals unless it is exact.
void GmNameEditValidate(FrameId dialog, std::u16string_view name, FrameNotifyMsg& notify,
                        bool isExact = false);
void GmNameEditLayout(FrameId dialog, CFrameMargins& margins);
