// Combines a picture from photos of the sandbox's places and cut-outs of its people and things.
// Tools/TakePhotos.sh has their names. Lengths are in texels from the top left corner, and each layer covers
// those before it.
//
//     CCollage(canvas).View("Lagoon", {0, 0, 256, 256}).Figure("Admiral", {128, 240}, 200);
#pragma once

#include "Sandbox/Content/Skin/Skin.h"

class CCollage {
public:
    explicit CCollage(CCanvas& canvas) : m_skin(canvas) {}

    CSkin& Skin() { return m_skin; }
    // Limits the following layers to the shape.
    CCollage& Clip(Sdf shape);

    // Fills `place` with a photo. `focus` is the part of the photo that is kept, from 0 to 1 on each axis.
    CCollage& View(std::string_view name, const RectF& place, Coord2f focus = {0.5f, 0.5f}, float zoom = 1);
    // Rings of glazed tiles, brightest in the centre and along the rays.
    CCollage& Sunburst(Coord2f middle, float radius, const PaintColor& glaze);
    // Adds a colour with `strength`(position), for example dusk below a text, or light behind a figure.
    CCollage& Wash(const PaintColor& color, const std::function<float(Coord2f)>& strength);
    CCollage& Glow(Coord2f middle, float radius, const PaintColor& color, float strength = 0.6f);

    struct Pose {
        bool isMirrored = false;  // people look slightly to the left
        float radians = 0;
        float light = 1;  // lower for figures in the background; 0 gives a silhouette
    };
    // `height` is that of a man without a hat.
    CCollage& Figure(std::string_view name, Coord2f feet, float height, const Pose& pose);
    CCollage& Figure(std::string_view name, Coord2f feet, float height) {
        return Figure(name, feet, height, {});
    }
    CCollage& Thing(std::string_view name, Coord2f middle, float size, const Pose& pose);
    CCollage& Thing(std::string_view name, Coord2f middle, float size) {
        return Thing(name, middle, size, {});
    }

    // Golden letters centred at `at` on the baseline. They are made smaller if they are wider than `width`.
    CCollage& Title(std::u16string_view words, Coord2f at, float size, float width = 1024,
                    const SkinMetal& metal = SKIN_GOLD);

private:
    float GetCover(Coord2f at) const { return m_clip ? m_skin.Cover(m_clip(at)) : 1; }

    CSkin m_skin;
    Sdf m_clip;
};
