#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Skin/Skin.h"

namespace {

// Strokes through the points of a grid with 4 columns and 6 rows. Each point is given as its column and its
// row.
constexpr std::string_view DIGITS[] = {
    "103041453616050110",          "112026 1636", "01103041420646",
    "01103041423323 334445361605", "36300444",    "400002324345361605",
    "30100105163645443303",        "004016",      "13020110304142331304051636454433",
    "16364541301001021343",
};
constexpr std::string_view CAPITALS[] = {
    "062046 1434",
    "06003041423303 3344453606",
    "4130100105163645",
    "00304145360600",
    "40000646 0333",
    "400006 0333",
    "41301001051636454323",
    "0006 4046 0343",
    "2026 1030 1636",
    "4045361605",
    "0006 4004 1346",
    "000646",
    "0600234046",
    "06004640",
    "103041453616050110",
    "06003041423303",
    "103041453616050110 2446",
    "06003041423303 2346",
    "413010010213334445361605",
    "0040 2026",
    "000516364540",
    "002640",
    "0016223640",
    "0046 4006",
    "002340 2326",
    "00400646",
};

Sdf Turn(const Sdf& upwards, ESkinDirection direction) {
    return SdfPlaced(upwards, {}, 1, MATH_PI / 2 * static_cast<float>(direction));
}

}  // namespace

Sdf SkinCutBox(const RectF& rect, float cut) {
    return [=](Coord2f at) {
        const float x = std::max(rect.x0 - at.x, at.x - rect.x1),
                    y = std::max(rect.y0 - at.y, at.y - rect.y1);
        return std::max({x, y, (x + y + cut) * 0.7071f});
    };
}

Sdf SkinLozenge(Coord2f middle, Coord2f radii) {
    return SdfPolygon({middle - Coord2f{radii.x, 0}, middle - Coord2f{0, radii.y},
                       middle + Coord2f{radii.x, 0}, middle + Coord2f{0, radii.y}});
}

Sdf SkinTick() {
    return SdfPolygon(
        {{-0.95f, 0.1f}, {-0.6f, -0.25f}, {-0.22f, 0.2f}, {0.75f, -0.95f}, {1, -0.72f}, {-0.2f, 0.9f}});
}

Sdf SkinCross() {
    return SdfLine({-0.75f, -0.75f}, {0.75f, 0.75f}, 0.25f) |
           SdfLine({-0.75f, 0.75f}, {0.75f, -0.75f}, 0.25f);
}

Sdf SkinArrow(ESkinDirection direction) {
    return Turn(SdfPolygon({{0, -0.7f}, {1, 0.55f}, {-1, 0.55f}}), direction);
}

Sdf SkinChevron(ESkinDirection direction) {
    return Turn(SdfPolygon({{0, -0.7f}, {1, 0.2f}, {1, 0.8f}, {0, 0}, {-1, 0.8f}, {-1, 0.2f}}), direction);
}

Sdf SkinLetters(std::string_view text, float weight) {
    constexpr float step = 0.27f, advance = 1.6f;
    TArray<std::pair<Coord2f, Coord2f>> lines;
    float middle = -advance * static_cast<float>(text.size() - 1) / 2;
    for (const char letter : text) {
        const std::string_view strokes = letter >= '0' && letter <= '9'   ? DIGITS[letter - '0']
                                         : letter >= 'A' && letter <= 'Z' ? CAPITALS[letter - 'A']
                                                                          : "";
        const auto point = [&](size_t at) {
            return Coord2f{middle + static_cast<float>(strokes[at] - '2') * step,
                           static_cast<float>(strokes[at + 1] - '3') / 3};
        };
        for (size_t at = 0; at + 3 < strokes.size(); at += strokes[at + 2] == ' ' ? 3 : 2)
            if (strokes[at + 2] != ' ') lines.Add({point(at), point(at + 2)});
        middle += advance;
    }
    return [=](Coord2f at) {
        float distanceSq = INFINITY;
        for (const auto& [from, to] : lines)
            distanceSq = std::min(distanceSq, MathSegmentDistSq2d(at, from, to));
        return std::sqrt(distanceSq) - weight;
    };
}
