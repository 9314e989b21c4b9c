#include "Engine/Frame/Text/FrameTextStyle.h"

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Str.h"

static TArray<FrameTextStyle> s_styles;

void FrameDefineTextStyle(int32_t number, FrameTextStyle style) {
    const uint32_t alpha = style.color >> 24;
    ASSERT(number >= 0 && alpha);
    const auto index = static_cast<size_t>(number);
    if (index >= s_styles.Count()) s_styles.SetCount(index + 1);
    s_styles[index] = std::move(style);
}

int32_t FrameFindTextStyle(std::u16string_view name) {
    for (size_t i = 0; i < s_styles.Count(); ++i)
        if (!name.empty() && !StrCmpI(s_styles[i].name, name)) return static_cast<int32_t>(i);
    return FRAME_TEXT_STYLE_DEFAULT;
}

const FrameTextStyle& IFrameTextStyleGet(int32_t number) {
    static const FrameTextStyle builtIn;
    if (s_styles.IsEmpty()) return builtIn;
    return s_styles[std::min<size_t>(static_cast<uint32_t>(number), s_styles.Count() - 1)];
}

void IFrameTextStyleShutdown() { s_styles.Free(); }
