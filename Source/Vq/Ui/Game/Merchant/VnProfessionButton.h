// A radio button with a profession's sign, and the messages of CtlBtn.h. On the interactive thread.
//
//     Create(code, VnProfessionButtonProc(profession), CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_GROUP);
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstChar.h"

// The professions in the order of their buttons.
constexpr ECharProfession VN_PROFESSIONS[] = {
    CHAR_PROFESSION_MASON,      CHAR_PROFESSION_DROVER, CHAR_PROFESSION_GLAZIER, CHAR_PROFESSION_LAMPLIGHTER,
    CHAR_PROFESSION_KILNWRIGHT, CHAR_PROFESSION_WEAVER, CHAR_PROFESSION_FOWLER,  CHAR_PROFESSION_TIDEWARDEN,
    CHAR_PROFESSION_BELLRINGER, CHAR_PROFESSION_CUTLER};
// CHAR_PROFESSION_NONE stands for what anybody can use.
extern const TFrameProc<ECharProfession> VnProfessionButtonProc;
