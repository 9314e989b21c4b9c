#include "Vq/Ui/Fonts/UiFonts.h"

#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Frame/Text/FrameTextStyle.h"
#include "Vq/Const/ConstTxtStyle.h"

void UiFontsDefine() {
    const auto ranges = ConstFontGetRanges();
    for (uint32_t i = 0; i < CONST_FONTS; ++i) {
        const ConstFont& font = ConstFontGet(i);
        FrameFontDesc desc = {
            .flags = font.flags, .cellSize = font.cellSize, .baselineOffset = font.baselineOffset};
        for (size_t range = 0; range < ranges.size(); ++range)
            desc.files.Add({ranges[range].first, ranges[range].end, font.files[range]});
        FrameDefineFont(font.set, font.sizeStep, font.fontIndex, std::move(desc));
    }
    for (uint32_t i = 0; i < TEXT_STYLES; ++i) {
        const auto& [id, font, flags, color, name] = ConstTxtStyleGet(i);
        const uint32_t argb = 0xFF000000 | color.r << 16 | color.g << 8 | color.b;
        FrameDefineTextStyle(id, {font, flags, argb, std::u16string(name)});
    }
}
