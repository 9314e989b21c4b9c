#include "Engine/Frame/Text/FrameFont.h"

#include <algorithm>

#include "Base/Rtl/Math.h"

namespace {

constexpr float GROWTH_PER_STEP = 0.15f;    // beyond the last defined one
constexpr float SHRINKAGE_PER_STEP = 0.1f;  // below the first
constexpr float DEFAULT_HEIGHT = 14;

using SizeTable = TArray<FrameFontDesc>;  // by font index
using FontSet = TArray<SizeTable>;        // by size step

struct Fonts {
    TArray<FontSet> sets;
    TArray<FrameFont> cache;  // by font index, in pixels
    uint32_t set = 0;
    int32_t dpiStep = 0;
    int32_t uiScaleStep = 0;
    int32_t textSizeStep = 0;
} s_fonts;

template <class T>
T& GrowTo(TArray<T>& array, size_t index) {
    if (index >= array.Count()) array.SetCount(index + 1);
    return array[index];
}

struct SizeChoice {
    const SizeTable* table = nullptr;
    float extraScale = 1;

    uint32_t GetFirstHeight() const { return table && !table->IsEmpty() ? (*table)[0].cellSize.y : 0; }
};

SizeChoice ChooseSize(uint32_t setIndex, int32_t step) {
    const TArray<FontSet>& sets = s_fonts.sets;
    if (setIndex >= sets.Count() || sets[setIndex].IsEmpty()) setIndex = 0;
    if (sets.IsEmpty() || sets[setIndex].IsEmpty()) return {};
    const FontSet& set = sets[setIndex];
    const auto wanted = static_cast<size_t>(std::max(step, 0));
    const size_t taken = std::min(wanted, set.Count() - 1);
    return {&set[taken], 1 + GROWTH_PER_STEP * static_cast<float>(wanted - taken)};
}

FrameFont Create(const FrameFontDesc& desc, float extraScale) {
    const HGrFont font = desc.files.IsEmpty() ? GrFontCreateDefault() : GrFontCreate(desc.cellSize);
    for (const auto& [first, end, path] : desc.files)
        if (!path.IsEmpty()) GrFontAddRange(font, first, end, path);
    return {font, desc.flags, std::trunc(static_cast<float>(desc.cellSize.y) * extraScale),
            static_cast<float>(desc.baselineOffset) * extraScale};
}

FrameFont GetInPixels(size_t index) {
    if (const FrameFont& cached = GrowTo(s_fonts.cache, index); cached.handle) return cached;
    const auto [table, extraScale] =
        ChooseSize(s_fonts.set, s_fonts.dpiStep + s_fonts.uiScaleStep + s_fonts.textSizeStep);
    FrameFont font;
    if (table && index < table->Count() && (*table)[index].cellSize.y)
        font = Create((*table)[index], extraScale);
    else if (index)
        font = GetInPixels(index - 1);
    else
        font = {GrFontCreateDefault(), 0, DEFAULT_HEIGHT, 0};
    return s_fonts.cache[index] = font;
}

template <class T>
void Select(T& selection, T value) {
    if (std::exchange(selection, value) != value) s_fonts.cache.Clear();
}

}  // namespace

void FrameDefineFont(uint32_t set, uint32_t sizeStep, uint32_t fontIndex, FrameFontDesc desc) {
    ASSERT(desc.cellSize.y);
    FrameFontDesc& slot = GrowTo(GrowTo(GrowTo(s_fonts.sets, set), sizeStep), fontIndex);
    ASSERT(slot.files.IsEmpty());
    slot = std::move(desc);
    s_fonts.cache.Clear();
}

float FrameGetFontScale() { return IFrameFontGetScale(s_fonts.uiScaleStep); }

float IFrameFontGetScale(int32_t uiScaleStep) {
    const int32_t scale = s_fonts.dpiStep + uiScaleStep;
    ASSERT(scale > -10);
    if (scale < 0) return 1 + SHRINKAGE_PER_STEP * static_cast<float>(scale);
    const SizeChoice base = ChooseSize(0, 0), chosen = ChooseSize(s_fonts.set, scale);
    if (base.table == chosen.table || !base.GetFirstHeight() || !chosen.GetFirstHeight())
        return chosen.extraScale;
    return std::trunc(chosen.extraScale * static_cast<float>(chosen.GetFirstHeight())) /
           static_cast<float>(base.GetFirstHeight());
}

FrameFont IFrameFontGet(uint32_t fontIndex, float pixelSize) {
    FrameFont font = GetInPixels(fontIndex);
    font.height *= pixelSize;
    font.baselineOffset = MathRound(font.baselineOffset / pixelSize) * pixelSize;
    return font;
}

void IFrameFontSetSet(uint32_t set) { Select(s_fonts.set, set); }
void IFrameFontSetUiScaleStep(int32_t step) { Select(s_fonts.uiScaleStep, step); }
void IFrameFontSetTextSizeStep(int32_t step) { Select(s_fonts.textSizeStep, step); }

void IFrameChooseDpiFontStep(float displayScale) {
    const auto baseHeight = static_cast<float>(ChooseSize(0, 0).GetFirstHeight());
    const auto steps = static_cast<int32_t>(baseHeight ? s_fonts.sets[0].Count() : 0);
    int32_t best = 0;
    float bestError = std::abs(1 - displayScale);
    for (int32_t step = 1; step < steps; ++step) {
        const float ratio = static_cast<float>(ChooseSize(0, step).GetFirstHeight()) / baseHeight;
        if (const float error = std::abs(ratio - displayScale); error < bestError) {
            best = step;
            bestError = error;
        }
        if (ratio > displayScale) break;
    }
    Select(s_fonts.dpiStep, best);
}

void IFrameFontShutdown() { s_fonts = {}; }
