// The bare body.
#include "Sandbox/Content/People/Outfits/Outfits.h"

namespace {

Finish Linen() { return FabricLeather(PaintRgb(0xC4B496)); }

// Muscles are bumps on the front and the back, light above and dark below.
Finish Muscled(const Body& body) {
    struct Muscle {
        Coord2f middle, radii;
        float height;
    };
    static constexpr Muscle FRONT[] = {{{3.3f, 54.4f}, {3.9f, 2.1f}, 1},
                                       {{1.3f, 50.2f}, {1.35f, 1.1f}, 0.4f},
                                       {{1.25f, 48.1f}, {1.3f, 1.1f}, 0.4f},
                                       {{1.2f, 45.8f}, {1.25f, 1.3f}, 0.3f},
                                       {{2.8f, 58.2f}, {2.4f, 0.5f}, 0.2f}};
    static constexpr Muscle BACK[] = {{{3.6f, 55}, {2.6f, 3}, 1}, {{1.5f, 48}, {1.4f, 5}, 0.6f}};
    return [strength = body.BySex(1, 0.3f)](const SurfacePoint& point) {
        const auto heightAt = [&](float up) {
            float height = 0;
            for (const auto& [middle, radii, top] :
                 point.normal.y > 0 ? std::span<const Muscle>(FRONT) : BACK)
                height +=
                    top * PaintStep(0.15f, 0.7f,
                                    LimbBump({point.position.x, FabricHeight(point) + up}, middle, radii));
            return height;
        };
        const float groove = PaintStep(0.7f, 0, point.position.x) * PaintStep(58, 55, FabricHeight(point));
        const float shade = 0.55f * (heightAt(0.3f) - heightAt(-0.3f)) + 0.15f * groove;
        PaintTexel texel = HeadPaintSkin(point);
        texel.color = PaintMix(texel.color, HEAD_SKIN_SHADE, strength * std::max(shade, -0.08f));
        return texel;
    };
}

Part Chest(const Body& body, bool) {
    const auto band = [top = body.BySex(0, 55)](const SurfacePoint& point) {
        return std::max(FabricHeight(point) - top, 51.2f - FabricHeight(point));
    };
    const auto [trunk, arm] = body.MakeChest();
    Part part;
    part.skin.Add(trunk, FabricOver(Muscled(body), Linen(), band)).Add(arm, HeadPaintSkin, 0.7f);
    return part;
}

Part Hands(const Body& body, bool) {
    Part part;
    part.skin.Add(body.MakeHand(), HeadPaintSkin);
    return part;
}

Part Legs(const Body& body, bool) {
    const auto shorts = [hem = body.BySex(31, 33.5f)](const SurfacePoint& point) {
        return hem - FabricHeight(point);
    };
    Part part;
    part.skin.Add(body.MakeLeg(),
                  FabricOver(HeadPaintSkin,
                             FabricEdged(Linen(), FabricLeather(PAINT_LEATHER), 1.1f, FABRIC_TOP), shorts));
    return part;
}

Part Feet(const Body& body, bool) {
    const auto sandal = [](const SurfacePoint& point) {
        const float height = FabricHeight(point);
        return std::min(
            {height - 0.6f, std::abs(height - 4.6f) - 0.5f, std::abs(point.position.y - 3.8f) - 0.7f});
    };
    Part part;
    part.skin.Add(body.MakeFoot(), FabricOver(HeadPaintSkin, FabricLeather(PAINT_LEATHER), sandal));
    return part;
}

}  // namespace

const Outfit OUTFIT_BARE = {"Bare", Feet, Legs, Hands, Chest, nullptr, {}};
