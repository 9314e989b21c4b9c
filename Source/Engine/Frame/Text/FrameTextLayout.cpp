#include "Engine/Frame/Text/FrameTextLayout.h"

#include <algorithm>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Frame/Text/FrameTextBreak.h"

namespace {

constexpr float LINE_GAP_PIXELS = 2;
// A rectangle taller than this asks for "as many lines as it takes".
constexpr float UNBOUNDED_HEIGHT = 4'194'303;
constexpr size_t UNBOUNDED_LINES = 1000;

// A font draws one of these at a time.
uint32_t KeepOneEffect(uint32_t flags) {
    constexpr uint32_t all =
        GR_FONT_FLAG_BOLD | GR_FONT_FLAG_OUTLINE | GR_FONT_FLAG_GLOW | GR_FONT_FLAG_SHADOW;
    for (const uint32_t effect : {GR_FONT_FLAG_BOLD, GR_FONT_FLAG_OUTLINE, GR_FONT_FLAG_GLOW})
        if (flags & effect) return (flags & ~all) | effect;
    return flags;
}

size_t GetLineLimit(float height, float lineHeight, float gap) {
    if (height > UNBOUNDED_HEIGHT) return UNBOUNDED_LINES;
    return static_cast<size_t>(std::max(MathRoundToInt((height + gap) / (lineHeight + gap)), 1));
}

// The result lasts until the next call.
const TArray<FrameLineFit>& BreakLines(const FrameFont& font, std::u16string_view text, const RectF& rect,
                                       uint32_t layoutFlags, float indent, float gap) {
    static TArray<FrameLineFit> s_lines;
    s_lines.Clear();
    const Coord2f room = MathRectIsValid(rect) ? rect.Size() : Coord2f{};
    if (layoutFlags & FRAME_TEXT_SINGLE_LINE) {
        if (!text.empty()) s_lines.Add(IFrameTextFitSingleLine(font, text, room.x - indent));
        return s_lines;
    }
    const size_t limit = GetLineLimit(room.y, font.height, gap);
    while (!text.empty() && s_lines.Count() < limit) {
        s_lines.Add(IFrameTextFitWrappedLine(font, text, room.x, std::exchange(indent, 0.0f)));
        text.remove_prefix(s_lines.Top().consumed);
    }
    return s_lines;
}

float GetFirstBaseline(const FrameFont& font, const RectF& rect, uint32_t layoutFlags, size_t lineCount,
                       float gap) {
    const auto lines = static_cast<float>(lineCount);
    const float pitch = font.height + gap;
    float y = rect.y1 - font.height;
    if (layoutFlags & FRAME_TEXT_BOTTOM)
        y = rect.y0 + pitch * (lines - 1);
    else if (layoutFlags & FRAME_TEXT_VCENTER)
        y = (rect.y0 + rect.y1) / 2 + (lines * pitch - gap) / 2 - font.height;
    return std::min(y + font.baselineOffset, rect.y1);
}

float GetLineLeft(const RectF& rect, uint32_t layoutFlags, float width) {
    if (layoutFlags & FRAME_TEXT_RIGHT) return rect.x1 - width;
    if (layoutFlags & FRAME_TEXT_CENTER) return (rect.x0 + rect.x1) / 2 - width / 2;
    return rect.x0;
}

}  // namespace

void IFrameTextLayOut(std::u16string_view text, RectF rect, const FrameTextFormat& format, float pixelSize,
                      const FrameTextLayoutParams& params, TArray<HGrModel>* models) {
    const FrameTextStyle& style = IFrameTextStyleGet(format.style);
    FrameFont font = IFrameFontGet(style.fontIndex, pixelSize);
    font.flags = KeepOneEffect(font.flags | style.fontFlags | format.fontFlags);
    const uint32_t color = format.color >> 24 ? format.color : style.color;
    const auto snap = [&](float value) { return MathRound(value / pixelSize) * pixelSize; };

    Coord2f pen = params.pen ? *params.pen : Coord2f{};
    if (params.pen) rect.y1 = std::max(rect.y1 + pen.y, rect.y0);
    text = StrUntilZero(text);
    const float gap = LINE_GAP_PIXELS * pixelSize, pitch = font.height + gap;
    const TArray<FrameLineFit>& lines = BreakLines(font, text, rect, format.layoutFlags, pen.x, gap);

    RectF bounds = {rect.x1, rect.y1, rect.x0, rect.y0};
    float y = snap(GetFirstBaseline(font, rect, format.layoutFlags, lines.Count(), gap));
    size_t start = 0;
    for (const FrameLineFit& line : lines) {
        float x = GetLineLeft(rect, format.layoutFlags, line.width);
        if (&line != lines.data()) {
            pen.y -= pitch;
        } else if (params.pen) {
            bounds.x0 = x;
            x += format.layoutFlags & FRAME_TEXT_CENTER ? pen.x / 2 : pen.x;
        }
        pen.x = x + line.width - rect.x0;
        x = snap(x);

        const RectF box = {x, y, x + line.width, y + font.height};
        bounds = MathRectUnion(bounds, box);
        if (params.lines) params.lines->Add({start, line.drawn, line.consumed, box});
        if (models)
            models->Add(GrFontBuildModel(font.handle, text.substr(start, line.drawn), font.height, {x, y, 0},
                                         color, font.flags));
        start += line.consumed;
        y = snap(y - pitch);
    }
    if (params.bounds) *params.bounds = bounds;
    if (params.chars) *params.chars = start;
    if (params.pen) *params.pen = pen;
}
