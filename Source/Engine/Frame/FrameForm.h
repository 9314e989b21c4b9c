// Lays a frame's children out by a form (Form/FrameFormTable.h). It takes the children that are there, so
// they are created first. No frame means the root. On the interactive thread.
//
//     Create(CONFIRM, UiCtlBtnProc(caption), 0, u"Confirm");
//     FrameSetForm(m_frame, u"DlgRename");
#pragma once

#include "Engine/Frame/Form/FrameFormTable.h"
#include "Engine/Frame/Msg/FrameId.h"

// A form that no file has brought does nothing, and is noted in the log.
void FrameSetForm(FrameId frame, std::u16string_view formName);
// From a table, unless there is a form of that name already.
void FrameRegisterForm(FrameId frame, std::u16string_view formName, Coord2i size,
                       std::span<const FrameFormControl> controls);
