// A radio button with a profession's sign. It speaks CtlBtn.h. On the interactive thread.
//
//     Create(code, VnProfessionButtonProc(profession), CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_GROUP);
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstChar.h"

// CHAR_PROFESSION_NONE stands for what anybody can use.
extern const TFrameProc<ECharProfession> VnProfessionButtonProc;
