// The symbols of keys, gamepad buttons, input methods and control schemes.
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Skin/SkinParts.h"

namespace {

// Text with this height, or smaller if that is too wide.
void Engrave(CSkin& skin, std::string_view text, float height, float width) {
    const float scale = std::min(height / 2, width / (1.6f * static_cast<float>(text.size())));
    const Sdf letters = skin.Center(SkinLetters(text, 0.2f), scale);
    skin.Fill(SdfGrown(letters, 0.8f), SKIN_NIGHT, 0.7f).Fill(letters, SKIN_IVORY);
}

Coord2f GetWay(ESkinDirection direction) {
    const float turn = MATH_PI / 2 * static_cast<float>(direction);
    return {std::sin(turn), -std::cos(turn)};
}

}  // namespace

void PaintKeyGlyphs(CCanvas& canvas) {
    constexpr uint32_t digits = 10, functionKeys = 12;
    for (uint32_t cell = 0; cell < digits + functionKeys; ++cell) {
        CSkin skin(canvas, cell);
        SkinButton(skin, SkinCutBox(skin.Inside(2), 3.5f), SKIN_NORMAL, SKIN_SLATE * 1.3f);
        Engrave(skin,
                cell < digits ? StrPrintf("%u", (cell + 1) % digits) : StrPrintf("F%u", cell - digits + 1),
                10, 16);
    }
}

// The symbols show the position of a button, not its label, so they fit all gamepads. In the order of
// EGamepadButton.
void PaintGamepadGlyphs(CCanvas& canvas) {
    uint32_t cell = 0;
    const auto next = [&](float cut) {
        CSkin skin(canvas, cell++);
        return SkinButton(skin, SkinCutBox(skin.Inside(1.5f), cut), SKIN_NORMAL, SKIN_SLATE);
    };
    for (const ESkinDirection lit : {SKIN_DOWN, SKIN_RIGHT, SKIN_LEFT, SKIN_UP}) {
        CSkin skin = next(9);
        for (const ESkinDirection place : {SKIN_UP, SKIN_RIGHT, SKIN_DOWN, SKIN_LEFT})
            skin.Fill(SdfCircle(skin.GetMiddle() + GetWay(place) * 7, place == lit ? 5 : 3),
                      place == lit ? SKIN_CANDLE : SKIN_PEWTER.middle);
    }
    const auto named = [&](std::initializer_list<std::string_view> names, float cut) {
        for (const std::string_view name : names) {
            CSkin skin = next(cut);
            Engrave(skin, name, 13, 21);
        }
    };
    named({"L", "R"}, 3);
    named({"LT", "RT"}, 3);
    named({"L", "R"}, 10);
    for (const ESkinDirection way : {SKIN_LEFT, SKIN_RIGHT}) {
        CSkin skin = next(6);
        skin.Emblem(skin.Center(SkinChevron(way), 7), SKIN_SILVER);
    }
    for (const ESkinDirection way : {SKIN_DOWN, SKIN_LEFT, SKIN_UP, SKIN_RIGHT}) {
        CSkin skin = next(9);
        skin.Fill(SdfBox({5, 13, 27, 19}) | SdfBox({13, 5, 19, 27}), SKIN_PEWTER.middle)
            .Emblem(SdfPlaced(SkinArrow(way), skin.GetMiddle() + GetWay(way) * 7, 7), SKIN_GOLD);
    }
    named({"1", "2", "3", "4"}, 6);
    cell = canvas.GetCells().x * canvas.GetCells().y - 1;
    next(9).Fill(SdfLine({11, 16}, {21, 16}, 1.5f), SKIN_PEWTER.light);
}

// Off, the four languages, and the numbered modes of the two Chinese methods.
void PaintImeModes(CCanvas& canvas) {
    uint32_t cell = 0;
    const auto paint = [&](std::string_view text, const PaintColor& color) {
        CSkin skin(canvas, cell++);
        SkinButton(skin, SkinCutBox(skin.Inside(1), 2.5f), SKIN_NORMAL, color);
        Engrave(skin, text, 8, 13);
    };
    paint("A", SKIN_SLATE);
    for (const std::string_view language : {"KO", "TW", "CN", "JA"}) paint(language, SKIN_LAPIS);
    for (const uint32_t modes : {11, 8})
        for (uint32_t mode = 1; mode <= modes; ++mode) paint(StrPrintf("%u", mode), SKIN_LAPIS);
}

void PaintModeIcons(CCanvas& canvas) {
    const Sdf blade =
        SdfPolygon({{0, -1.15f}, {0.14f, -0.9f}, {0.12f, 0.5f}, {-0.12f, 0.5f}, {-0.14f, -0.9f}}) |
        SdfLine({-0.3f, 0.55f}, {0.3f, 0.55f}, 0.08f) | SdfLine({0, 0.5f}, {0, 1}, 0.08f);
    const Sdf road = SdfPolygon({{-0.12f, -0.9f}, {0.12f, -0.9f}, {0.75f, 0.8f}, {-0.75f, 0.8f}}) -
                     (SdfLine({0, -0.45f}, {0, -0.15f}, 0.04f) | SdfLine({0, 0.2f}, {0, 0.6f}, 0.07f));
    const Sdf heart = SdfCircle({-0.4f, -0.3f}, 0.48f) | SdfCircle({0.4f, -0.3f}, 0.48f) |
                      SdfPolygon({{-0.77f, 0}, {0, -0.3f}, {0.77f, 0}, {0, 0.92f}});
    const std::pair<Sdf, PaintColor> medals[] = {
        {SdfPlaced(blade, {}, 1, 0.7f) | SdfPlaced(blade, {}, 1, -0.7f), SKIN_LAPIS},
        {road, SKIN_JADE * 0.7f},
        {heart, SKIN_GARNET},
        {SdfStar(5, 1, 0.45f), SKIN_AMETHYST}};
    uint32_t cell = 0;
    for (const auto& [sign, color] : medals) {
        CSkin skin(canvas, cell++);
        SkinMedal(skin, sign, color);
    }
}

// They stand low in their cells, since these begin above the letters of their line.
void PaintBullets(CCanvas& canvas) {
    constexpr Coord2f middle = {5, 6.2f};
    CSkin(canvas, 0).Gem(middle, 3.8f, SKIN_AMBER, SKIN_GOLD);
    CSkin(canvas, 1).Gem(middle, 3.8f, SKIN_SLATE, SKIN_GOLD);
}
