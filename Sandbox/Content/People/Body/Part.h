// A part of a person in the making: meshes, each with its finish, for the texture of the skin and that of the
// dress. A finish's alpha says where dye goes.
//
//     Part boots;
//     boots.dress.Add(body.MakeFoot(fit), FabricLeather(TAN)).AddSingle(dagger, FabricMetal(PAINT_STEEL));
#pragma once

#include "Sandbox/Content/People/Body/Body.h"
#include "Sandbox/Content/People/PeopleFiles.h"
#include "Sandbox/Content/Shape/Sculpture.h"

constexpr ECompositeBlit PART_BLITS[] = {COMPOSITE_BLIT_SKIN, COMPOSITE_BLIT_DRESS};

// What a component's picture covers of a texture, and the rectangle within that which its meshes use.
using PeopleRect = TRect<uint32_t>;
PeopleRect PartGetRect(ECompositeBlit blit, ECompositeComponent component);
PeopleRect PartGetArea(ECompositeBlit blit, ECompositeComponent component);

// What shares one picture.
class CSheet {
public:
    explicit CSheet(float occlusion, bool isModelled = false)
        : m_occlusion(occlusion), m_isModelled(isModelled) {}

    // A right half. The left one is its mirror image, and shows the same texels. A detail of 0
    // keeps the texture coordinates that it has.
    CSheet& Add(Mesh half, Finish finish, float detail = 1);
    CSheet& AddSingle(Mesh mesh, Finish finish, float detail = 1);

    // With texture coordinates in the component's rectangle of the texture.
    Mesh GetMesh(ECompositeBlit blit, ECompositeComponent component) const;
    // As large as that rectangle. `beside` throws shade on it.
    CCanvas Bake(ECompositeBlit blit, ECompositeComponent component, const Mesh& beside) const;

private:
    struct Piece {
        Mesh mesh;
        Finish finish;
        float detail;
        bool isHalf;
    };
    CSculpture Sculpt(const PeopleRect& area) const;

    float m_occlusion;
    bool m_isModelled;
    TArray<Piece> m_pieces;
};

struct Part {
    // Skin brings its own warm shade, and takes little of the baked grey.
    CSheet skin = CSheet(0.35f), dress = CSheet(0.8f, true);
    // Which triangles of the bare part a garment leaves to be seen, by their middles, on the right side.
    std::function<bool(const Coord3f&)> bares = {};

    const CSheet& Get(ECompositeBlit blit) const { return blit == COMPOSITE_BLIT_SKIN ? skin : dress; }
};
