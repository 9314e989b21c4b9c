// The signs of professions: a tool or a product of each.
#include "Sandbox/Content/Skin/SkinParts.h"
#include "Sandbox/Content/Skin/SkinSigns.h"

namespace {

// Signs extend from −1 to 1, with y pointing down.

Sdf Hammer() {
    const Sdf hammer =
        SdfBox({-0.7f, -0.95f, 0.7f, -0.4f}, 0.1f) | SdfBox({-0.14f, -0.5f, 0.14f, 0.95f}, 0.08f);
    return SdfPlaced(hammer, {0, 0}, 0.95f, 0.6f);
}
Sdf Crook() {
    const Sdf hook = SdfRing({0.1f, -0.5f}, 0.36f, 0.11f) - SdfBox({-0.6f, -0.45f, 0.1f, 0.2f});
    return hook | SdfLine({0.46f, -0.5f}, {0.2f, 0.95f}, 0.11f) | SdfCircle({-0.25f, -0.42f}, 0.12f);
}
Sdf Window() {
    const Sdf pane = SdfPolygon({{0, -1}, {0.72f, -0.4f}, {0.72f, 0.95f}, {-0.72f, 0.95f}, {-0.72f, -0.4f}});
    Sdf leads = SdfLine({0, -1.2f}, {0, 1.2f}, 0.05f);
    for (const float y : {-0.25f, 0.35f}) leads = leads | SdfLine({-1, y}, {1, y}, 0.05f);
    return pane - leads;
}
Sdf Lantern() {
    const Sdf glass = SdfPolygon({{-0.48f, -0.35f}, {0.48f, -0.35f}, {0.34f, 0.6f}, {-0.34f, 0.6f}});
    return (glass - SdfPlaced(SdfCircle({}, 1), {0, 0.14f}, 0.2f)) |
           SdfPolygon({{0, -0.85f}, {0.58f, -0.42f}, {-0.58f, -0.42f}}) |
           SdfBox({-0.44f, 0.68f, 0.44f, 0.88f}, 0.04f) | SdfRing({0, -0.88f}, 0.13f, 0.05f);
}
Sdf Flame() {
    return SdfPolygon({{0.05f, -1},
                       {0.38f, -0.4f},
                       {0.62f, -0.55f},
                       {0.72f, 0.2f},
                       {0.45f, 0.8f},
                       {0, 0.98f},
                       {-0.48f, 0.8f},
                       {-0.72f, 0.25f},
                       {-0.5f, -0.25f},
                       {-0.3f, -0.05f}}) -
           SdfPolygon({{0.02f, 0}, {0.3f, 0.5f}, {0, 0.8f}, {-0.28f, 0.5f}});
}
Sdf Spool() {
    Sdf spool = SdfBox({-0.62f, -0.92f, 0.62f, -0.66f}, 0.08f) | SdfBox({-0.62f, 0.66f, 0.62f, 0.92f}, 0.08f);
    for (const float y : {-0.45f, -0.15f, 0.15f, 0.45f})
        spool = spool | SdfLine({-0.42f, y + 0.06f}, {0.42f, y - 0.06f}, 0.1f);
    return spool;
}
Sdf Feather() {
    const Sdf vane = SdfPolygon({{0, -1},
                                 {0.34f, -0.55f},
                                 {0.36f, 0.1f},
                                 {0.1f, 0.55f},
                                 {-0.1f, 0.55f},
                                 {-0.36f, 0.1f},
                                 {-0.34f, -0.55f}});
    const Sdf notch =
        SdfLine({0.05f, 0.2f}, {0.5f, -0.05f}, 0.04f) | SdfLine({-0.05f, -0.1f}, {-0.5f, -0.35f}, 0.04f);
    return SdfPlaced((vane - notch) | SdfLine({0, 0.4f}, {0, 1}, 0.06f), {}, 0.98f, 0.6f);
}
Sdf Wave() {
    Sdf waves = SdfCircle({}, 0.001f);
    for (const float y : {-0.45f, 0.1f, 0.65f})
        for (const float x : {-0.66f, 0.0f, 0.66f})
            waves = waves | (SdfRing({x, y}, 0.33f, 0.1f) - SdfBox({x - 0.5f, y, x + 0.5f, y + 0.6f}));
    return waves;
}
Sdf Knife() {
    const Sdf knife = SdfPolygon({{-0.05f, -1}, {0.24f, -0.55f}, {0.24f, 0.25f}, {-0.12f, 0.25f}}) |
                      SdfBox({-0.34f, 0.25f, 0.4f, 0.4f}, 0.04f) | SdfBox({-0.12f, 0.4f, 0.2f, 1}, 0.08f);
    return SdfPlaced(knife, {}, 0.98f, 0.6f);
}

constexpr PaintColor TILE = PaintRgb(0xA8643A), MOSS = PaintRgb(0x5E7A3A), SMOKE = PaintRgb(0x5B6472);

}  // namespace

// In the order of the button's cells.
void PaintVnProfessions(CCanvas& canvas) {
    const std::pair<Sdf, PaintColor> signs[] = {
        {Hammer(), TILE},
        {Crook(), MOSS},
        {Flame(), SKIN_GARNET},
        {Spool(), SKIN_AMETHYST},
        {Lantern(), SKIN_AMBER},
        {Window(), SKIN_JADE},
        {Feather(), SKIN_TURQUOISE},
        {Wave(), SKIN_LAPIS},
        {SkinBell(), PaintRgb(0xB08A2E)},
        {Knife(), SMOKE},
        {SkinPerson(), SKIN_ASH},
    };
    uint32_t cell = 0;
    for (const auto& [sign, color] : signs)
        for (const ESkinState state : {SKIN_NORMAL, SKIN_PRESSED}) {
            CSkin skin(canvas, cell++);
            SkinButton(skin, skin.Center(SdfCircle({}, 1), 14), state, color)
                .Emblem(skin.Center(sign, state == SKIN_PRESSED ? 8.0f : 8.6f), SKIN_SILVER);
        }
}

void PaintVnProfessionCheck(CCanvas& canvas) {
    CSkin skin(canvas);
    const Sdf ring = skin.Center(SdfRing({}, 0.93f, 0.09f), 15);
    skin.Halo(ring, SKIN_CANDLE, 3).Emblem(ring, SKIN_GOLD);
}
