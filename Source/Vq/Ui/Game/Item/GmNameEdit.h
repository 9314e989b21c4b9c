// For dialogs that delete something only after the player has typed its name. Such a dialog has the four
// children below, and hands these functions its notifications and margins. On the interactive thread.
//
//     void OnFrameCreate(const std::u16string& name) { GmNameEditCreate(m_frame, prompt, caption); }
//     void OnFrameNotify(FrameNotifyMsg& notify) override { GmNameEditValidate(m_frame, m_name, notify); }
//     void Arrange(CFrameMargins& margins) override { GmNameEditLayout(m_frame, margins); }
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

enum : uint32_t { NAME_EDIT_PROMPT, NAME_EDIT_BOX, NAME_EDIT_CONFIRM, NAME_EDIT_CANCEL };  // child codes

// The dialog is destroyed after either.
inline constexpr TFrameNotify<std::u16string_view> NAME_EDIT_NOTIFY_ACCEPTED{7};
inline constexpr TFrameNotify<> NAME_EDIT_NOTIFY_CANCELLED{8};

void GmNameEditCreate(FrameId dialog, CodedView prompt, CodedView confirmCaption);
// Capitals and further blanks make no difference.
void GmNameEditValidate(FrameId dialog, std::u16string_view name, FrameNotifyMsg& notify);
void GmNameEditLayout(FrameId dialog, CFrameMargins& margins);
