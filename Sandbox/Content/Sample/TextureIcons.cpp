#include "Sandbox/Content/Paint/Canvas.h"

void PaintSampleIcons(CCanvas& canvas) {
    uint32_t number = 0;
    const auto icon = [&] { return canvas.Brush(number++); };

    // sword, shield, axe, bow
    icon()
        .Draw(SdfPolygon({{0.72f, -0.78f},
                          {0.78f, -0.72f},
                          {0.70f, -0.42f},
                          {-0.25f, 0.45f},
                          {-0.45f, 0.25f},
                          {0.42f, -0.70f}}),
              PAINT_STEEL)
        .Mark(SdfLine({-0.25f, 0.25f}, {0.60f, -0.60f}, 0.02f), PAINT_INK, 0.35f)
        .Draw(SdfLine({-0.62f, 0.08f}, {-0.08f, 0.62f}, 0.07f), PAINT_GOLD)
        .Draw(SdfLine({-0.42f, 0.42f}, {-0.62f, 0.62f}, 0.07f), PAINT_LEATHER)
        .Draw(SdfCircle({-0.72f, 0.72f}, 0.10f), PAINT_GOLD);
    const auto shield = [](float size) {
        return SdfGrown(SdfPolygon({{-size, -size},
                                    {0, -size * 1.12f},
                                    {size, -size},
                                    {size * 0.95f, size * 0.25f},
                                    {size * 0.55f, size * 0.85f},
                                    {0, size * 1.2f},
                                    {-size * 0.55f, size * 0.85f},
                                    {-size * 0.95f, size * 0.25f}}),
                        0.06f);
    };
    icon()
        .Draw(shield(0.66f), PAINT_STEEL)
        .Draw(shield(0.46f), PAINT_BLUE)
        .Draw(SdfStar(4, 0.34f, 0.12f), PAINT_GOLD);
    icon()
        .Draw(SdfLine({-0.55f, 0.80f}, {0.30f, -0.70f}, 0.07f), PAINT_LEATHER)
        .Draw(SdfPolygon({{0.05f, -0.50f},
                          {0.35f, -0.85f},
                          {0.80f, -0.62f},
                          {0.82f, -0.05f},
                          {0.58f, 0.22f},
                          {0.42f, -0.12f},
                          {-0.02f, -0.28f}}),
              PAINT_STEEL);
    icon()
        .Mark(SdfLine({-0.62f, -0.72f}, {0.72f, 0.62f}, 0.018f), PAINT_PAPER)
        .Draw(SdfRing({-0.55f, 0.55f}, 1.22f, 0.06f) - SdfPolygon({{-2.0f, -2.1f}, {2.1f, 2.0f}, {-2, 2}}),
              PAINT_LEATHER)
        .Draw(SdfLine({-0.60f, 0.60f}, {0.50f, -0.50f}, 0.03f), PAINT_PAPER)
        .Draw(SdfPolygon({{0.76f, -0.76f}, {0.60f, -0.36f}, {0.36f, -0.60f}}), PAINT_STEEL);

    // potion, apple, scroll, key
    icon()
        .Draw(SdfCircle({0, 0.25f}, 0.55f) |
                  SdfPolygon({{-0.17f, -0.62f}, {0.17f, -0.62f}, {0.17f, 0}, {-0.17f, 0}}),
              {0.72f, 0.84f, 0.88f})
        .Mark(SdfCircle({0, 0.25f}, 0.46f) - SdfPolygon({{-1, -1}, {1, -1}, {1, 0.08f}, {-1, 0.14f}}),
              PAINT_RED)
        .Mark(SdfCircle({-0.20f, 0.30f}, 0.06f) | SdfCircle({0.12f, 0.44f}, 0.04f), {1, 0.55f, 0.5f})
        .Mark(SdfLine({-0.36f, 0.10f}, {-0.28f, -0.05f}, 0.04f), {1, 1, 1}, 0.8f)
        .Draw(SdfLine({-0.08f, -0.72f}, {0.08f, -0.72f}, 0.12f), PAINT_LEATHER);
    icon()
        .Draw(SdfLine({0.02f, -0.35f}, {0.14f, -0.78f}, 0.04f), PAINT_LEATHER)
        .Draw(SdfCircle({-0.22f, 0.12f}, 0.48f) | SdfCircle({0.22f, 0.12f}, 0.48f) |
                  SdfCircle({0, 0.25f}, 0.48f),
              PAINT_RED)
        .Draw(SdfPolygon({{0.14f, -0.55f}, {0.36f, -0.80f}, {0.70f, -0.76f}, {0.50f, -0.52f}}), PAINT_GREEN)
        .Mark(SdfCircle({-0.34f, -0.08f}, 0.10f), {1, 0.9f, 0.85f}, 0.7f);
    icon()
        .Draw(SdfPolygon({{-0.52f, -0.62f}, {0.52f, -0.62f}, {0.52f, 0.62f}, {-0.52f, 0.62f}}), PAINT_PAPER)
        .Mark(SdfLine({-0.34f, -0.28f}, {0.34f, -0.28f}, 0.025f) |
                  SdfLine({-0.34f, -0.10f}, {0.26f, -0.10f}, 0.025f) |
                  SdfLine({-0.34f, 0.08f}, {0.34f, 0.08f}, 0.025f) |
                  SdfLine({-0.34f, 0.26f}, {0.10f, 0.26f}, 0.025f),
              PAINT_INK, 0.75f)
        .Draw(SdfLine({-0.60f, -0.64f}, {0.60f, -0.64f}, 0.12f), PAINT_PAPER)
        .Draw(SdfLine({-0.60f, 0.64f}, {0.60f, 0.64f}, 0.12f), PAINT_PAPER)
        .Draw(SdfCircle({0.34f, 0.34f}, 0.13f), PAINT_RED);
    icon().Draw(SdfLine({-0.20f, 0.20f}, {0.62f, -0.62f}, 0.07f) |
                    SdfLine({0.42f, -0.42f}, {0.62f, -0.22f}, 0.06f) |
                    SdfLine({0.60f, -0.60f}, {0.76f, -0.44f}, 0.06f) | SdfRing({-0.42f, 0.42f}, 0.28f, 0.09f),
                PAINT_GOLD);

    // coins, gem, ring, star
    icon()
        .Draw(SdfCircle({0.30f, 0.36f}, 0.38f), PAINT_GOLD)
        .Draw(SdfCircle({-0.34f, 0.26f}, 0.38f), PAINT_GOLD)
        .Draw(SdfCircle({0.02f, -0.24f}, 0.44f), PAINT_GOLD)
        .Mark(SdfRing({0.02f, -0.24f}, 0.33f, 0.02f), PAINT_INK, 0.5f)
        .Mark(SdfPolygon({{0.02f, -0.46f}, {0.18f, -0.24f}, {0.02f, -0.02f}, {-0.14f, -0.24f}}), PAINT_INK,
              0.5f);
    icon()
        .Draw(SdfPolygon({{-0.45f, -0.55f}, {0.45f, -0.55f}, {0.78f, -0.12f}, {0, 0.75f}, {-0.78f, -0.12f}}),
              {0.20f, 0.75f, 0.62f})
        .Mark(SdfPolygon({{-0.45f, -0.55f}, {0, -0.55f}, {-0.26f, -0.12f}, {-0.78f, -0.12f}}), {1, 1, 1},
              0.45f)
        .Mark(SdfPolygon({{-0.26f, -0.12f}, {0.26f, -0.12f}, {0, 0.75f}}), {1, 1, 1}, 0.25f)
        .Mark(SdfPolygon({{0.45f, -0.55f}, {0.78f, -0.12f}, {0.26f, -0.12f}, {0, -0.55f}}), PAINT_INK, 0.12f);
    icon()
        .Draw(SdfRing({0, 0.22f}, 0.46f, 0.09f), PAINT_GOLD)
        .Draw(SdfPolygon({{-0.20f, -0.66f}, {0.20f, -0.66f}, {0.32f, -0.46f}, {0, -0.14f}, {-0.32f, -0.46f}}),
              PAINT_RED)
        .Mark(SdfPolygon({{-0.20f, -0.66f}, {0, -0.66f}, {-0.10f, -0.46f}, {-0.32f, -0.46f}}), {1, 1, 1},
              0.45f);
    icon().Draw(SdfGrown(SdfStar(5, 0.78f, 0.36f), 0.04f), {0.98f, 0.82f, 0.30f});

    // heart, flame, lightning, skull
    icon()
        .Draw(SdfCircle({-0.32f, -0.22f}, 0.36f) | SdfCircle({0.32f, -0.22f}, 0.36f) |
                  SdfPolygon({{-0.64f, -0.05f}, {0, -0.30f}, {0.64f, -0.05f}, {0, 0.72f}}),
              PAINT_RED)
        .Mark(SdfCircle({-0.40f, -0.34f}, 0.10f), {1, 1, 1}, 0.6f);
    const auto flame = [](Coord2f at, float size) {
        TArray<Coord2f> corners = {{0.05f, -1},     {0.35f, -0.45f},  {0.55f, -0.55f}, {0.72f, 0.05f},
                                   {0.60f, 0.55f},  {0.28f, 0.80f},   {-0.28f, 0.80f}, {-0.60f, 0.55f},
                                   {-0.70f, 0.05f}, {-0.45f, -0.30f}, {-0.28f, -0.12f}};
        for (Coord2f& corner : corners) corner = at + corner * size;
        return SdfGrown(SdfPolygon(std::move(corners)), 0.05f * size);
    };
    icon()
        .Draw(flame({0, 0.08f}, 0.82f), {0.92f, 0.30f, 0.08f})
        .Mark(flame({0, 0.30f}, 0.55f), {1.0f, 0.66f, 0.12f})
        .Mark(flame({0, 0.48f}, 0.30f), {1.0f, 0.95f, 0.60f});
    icon().Draw(SdfPolygon({{0.22f, -0.85f},
                            {-0.50f, 0.10f},
                            {-0.06f, 0.10f},
                            {-0.26f, 0.85f},
                            {0.50f, -0.16f},
                            {0.06f, -0.16f}}),
                {0.55f, 0.80f, 1});
    icon()
        .Draw(SdfCircle({0, -0.14f}, 0.60f) |
                  SdfPolygon({{-0.34f, 0.20f}, {0.34f, 0.20f}, {0.30f, 0.70f}, {-0.30f, 0.70f}}),
              PAINT_BONE)
        .Mark(SdfCircle({-0.25f, -0.06f}, 0.17f) | SdfCircle({0.25f, -0.06f}, 0.17f) |
                  SdfPolygon({{0, 0.14f}, {0.10f, 0.32f}, {-0.10f, 0.32f}}),
              PAINT_INK)
        .Mark(SdfLine({-0.12f, 0.48f}, {-0.12f, 0.68f}, 0.02f) |
                  SdfLine({0.12f, 0.48f}, {0.12f, 0.68f}, 0.02f) | SdfLine({0, 0.48f}, {0, 0.68f}, 0.02f),
              PAINT_INK, 0.8f);
}
