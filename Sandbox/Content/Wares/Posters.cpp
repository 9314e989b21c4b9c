// The square posters of chapters, and of other entries with a story.
#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Collage/Collage.h"
#include "Sandbox/Content/Wares/Chapters.h"

namespace {

constexpr RectF POSTER = {8, 7, 246, 245};

class CPoster : public CCollage {
public:
    explicit CPoster(CCanvas& canvas) : CCollage(canvas) {
        Skin().Shadow(m_shape, 8, 0.8f);
        Clip(m_shape);
    }

    CPoster& Show(const WareChapter& chapter, bool isGilded) {
        if (isGilded)
            Sunburst({127, 90}, 260, SKIN_AMBER);
        else
            View(chapter.view, POSTER, {chapter.focus, 0.2f}, 1.15f);
        Wash(chapter.color * 0.6f, [](Coord2f at) { return 0.55f * PaintStep(20, 150, at.y); });
        if (chapter.second == "Giant")
            Glow({160, 100}, 130, SKIN_TURQUOISE, 0.5f).Thing("Giant", {160, 125}, 225, {.light = 0.8f});
        else
            Figure(chapter.second, {176, 275}, 200, {.light = 0.92f});
        Figure(chapter.hero, {86, 310}, 250, {.isMirrored = true});
        return *this;
    }

    // Shows views next to each other, in slanted strips.
    CPoster& Show(std::initializer_list<uint32_t> chapters) {
        constexpr float SLANT = 0.1f;
        const float width = POSTER.Width() / float(chapters.size());
        float x = POSTER.x0;
        for (const uint32_t number : chapters) {
            const WareChapter& chapter = WARE_CHAPTERS[number];
            const bool isFirst = x == POSTER.x0;
            const Sdf edge = [=](Coord2f at) { return x + SLANT * (110 - at.y) - at.x; };
            Clip(isFirst ? m_shape : m_shape & edge)
                .View(chapter.view, {x - 15, POSTER.y0, x + width + 15, POSTER.y1},
                      {0.2f + 0.6f * chapter.focus, 0.2f}, 1.15f)
                .Figure(chapter.hero, {x + width / 2, 190 + width}, 140 + width * 0.85f,
                        {.isMirrored = x < 100});
            if (!isFirst) Skin().Emblem(SdfOutline(edge, 1.2f) & m_shape, SKIN_BRASS);
            x += width;
        }
        Clip(m_shape);
        return *this;
    }

    CSkin& Finish(std::u16string_view numbers, const PaintColor& color, bool isGilded = false) {
        Wash(PaintMix(SKIN_NIGHT, color, 0.25f),
             [](Coord2f at) { return 0.94f * PaintStep(150, 205, at.y); });
        Title(u"TESSARINE", {127, 208}, 30, 190).Title(numbers, {127, 232}, 20, 190, SKIN_SILVER);
        CSkin& skin = Skin().InnerGlow(m_shape, isGilded ? SKIN_CANDLE : SKIN_NIGHT, 18, 0.7f);
        skin.Rim(m_shape, isGilded ? SKIN_GOLD : SKIN_BRASS, isGilded ? 6 : 3);
        for (const float y : {POSTER.y0 + 4, POSTER.y1 - 4})
            for (const float x : {POSTER.x0 + 4, POSTER.x1 - 4})
                skin.Gem({x, y}, isGilded ? 10 : 7.5f, color * 1.5f, isGilded ? SKIN_GOLD : SKIN_BRASS);
        return skin;
    }

private:
    const Sdf m_shape = SkinCutBox(POSTER, 7);
};

CSkin PaintChapter(CCanvas& canvas, uint32_t number, bool isGilded = false) {
    const WareChapter& chapter = WARE_CHAPTERS[number];
    return CPoster(canvas).Show(chapter, isGilded).Finish(chapter.number, chapter.color, isGilded);
}

void PaintEdition(CCanvas& canvas, uint32_t number, EEmblem emblem, bool isGilded) {
    CSkin skin = PaintChapter(canvas, number, isGilded);
    WarePaintBadge(skin, {214, 40}, 22, EmblemGetShape(emblem), SKIN_GARNET);
}

void PaintWithSequel(CCanvas& canvas, uint32_t number) {
    CPoster(canvas)
        .Show({number, STORE_CHAPTERS})
        .Finish(StrPrintf(u"%s · IV", WARE_CHAPTERS[number].number), WARE_CHAPTERS[number].color);
}

void PaintTales(CCanvas& canvas) {
    CPoster poster(canvas);
    poster.View("Kilns", POSTER, {0.2f, 0.5f})
        .Wash(PaintRgb(0x1C0C20), [](Coord2f) { return 0.5f; })
        .Glow({128, 170}, 150, SKIN_AMBER, 0.6f)
        .Figure("Hearth", {86, 305}, 240, {.isMirrored = true})
        .Figure("Ember", {174, 300}, 225);
    poster.Finish({}, SKIN_AMBER * 0.7f);
}

void PaintGlimpse(CCanvas& canvas) {
    CPoster poster(canvas);
    poster.View("Terrace", POSTER, {0.8f, 0.2f}, 1.15f)
        .Thing("Giant", {150, 135}, 250, {.light = 0.22f})
        .Glow({72, 105}, 110, SKIN_AMBER, 0.55f)
        .Thing("Lantern", {72, 130}, 170, {.radians = 0.12f});
    poster.Finish(u"IV", WARE_CHAPTERS[STORE_CHAPTERS].color);
}

}  // namespace

bool WarePaintPoster(CCanvas& canvas, uint32_t index) {
    switch (index) {
        case 0: PaintChapter(canvas, 1); break;
        case 7: PaintChapter(canvas, 2); break;
        case 14: PaintChapter(canvas, 3); break;
        case 17: PaintChapter(canvas, 4); break;
        case 6: PaintEdition(canvas, 1, EMBLEM_HAMMERS, false); break;
        case 13: PaintEdition(canvas, 2, EMBLEM_HAMMERS, false); break;
        case 15: PaintEdition(canvas, 3, EMBLEM_HAMMERS, false); break;
        case 31: PaintEdition(canvas, 1, EMBLEM_SUN, true); break;
        case 43: PaintEdition(canvas, 1, EMBLEM_CROWN, true); break;
        case 16: PaintGlimpse(canvas); break;
        case 18: CPoster(canvas).Show({1, 4}).Finish(u"I · IV", SKIN_JADE * 0.7f); break;
        case 63: CPoster(canvas).Show({1, 2, 3}).Finish(u"I · II · III", SKIN_LAPIS); break;
        case 67: CPoster(canvas).Show({1, 2, 3, 4}).Finish(u"I · II · III · IV", SKIN_LAPIS, true); break;
        case 64:
        case 65:
        case 66: PaintWithSequel(canvas, index - 63); break;
        case 56: PaintTales(canvas); break;
        default: return false;
    }
    return true;
}
