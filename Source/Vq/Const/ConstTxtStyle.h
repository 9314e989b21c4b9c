// The game's text styles. The interface defines them in the frame engine when it starts. Constant: any thread
// may call.
//
//     FrameSetTextStyle(heading, TEXT_STYLE_HEADER1);
#pragma once

#include <string_view>

#include "Base/Services/Color.h"
#include "Vq/Const/ConstFont.h"

enum EConstTxtStyle : int32_t {
    TEXT_STYLE_BODY,
    TEXT_STYLE_EMPHASIS,
    TEXT_STYLE_DEEMPHASIS,
    // Captions of controls. "_" marks the accelerator key.
    TEXT_STYLE_LABEL,
    TEXT_STYLE_LABEL_DISABLED,
    TEXT_STYLE_LABEL_BRIGHT,
    TEXT_STYLE_TITLE,
    TEXT_STYLE_HEADER1,
    TEXT_STYLE_HEADER2,
    TEXT_STYLE_BANNER_SUB,
    TEXT_STYLE_BANNER,
    TEXT_STYLE_SMALL,
    // Dark text for light backgrounds.
    TEXT_STYLE_DARK_BODY,
    TEXT_STYLE_DARK_HEADER1,
    TEXT_STYLE_DARK_HEADER2,
    TEXT_STYLES,
};

struct ConstTxtStyle {
    EConstTxtStyle id;
    EConstFont font;
    uint32_t flags;  // EGrFontFlags
    ColorRgb color;
    std::u16string_view name = {};  // the name for markup
};
const ConstTxtStyle& ConstTxtStyleGet(uint32_t index);
