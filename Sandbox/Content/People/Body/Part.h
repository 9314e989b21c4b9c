// A part of a person that is being made: meshes with finishes, for the skin's texture and the dress's
// texture. A finish's alpha marks the areas that take dye.
//
//     Part boots;
//     boots.dress.Add(body.MakeFoot(fit), FabricLeather(TAN)).AddSingle(dagger, FabricMetal(PAINT_STEEL));
#pragma once

#include "Sandbox/Content/People/Body/Body.h"
#include "Sandbox/Content/People/PeopleFiles.h"
#include "Sandbox/Content/Shape/Sculpture.h"

constexpr ECompositeBlit PART_BLITS[] = {COMPOSITE_BLIT_SKIN, COMPOSITE_BLIT_DRESS};

// PartGetRect is a component's rectangle in a texture, and PartGetArea the part of it that the component's
// meshes use.
using PeopleRect = TRect<uint32_t>;
PeopleRect PartGetRect(ECompositeBlit blit, ECompositeComponent component);
PeopleRect PartGetArea(ECompositeBlit blit, ECompositeComponent component);

// Most cloth shows the same on both sides. Where its inside differs, each side is a mesh that hides its back.
enum ESheetSides : uint32_t { SHEET_ALIKE = 0x1, SHEET_OUTSIDE = 0x2, SHEET_INSIDE = 0x4 };

// Pieces that share one picture.
class CSheet {
public:
    explicit CSheet(float occlusion, bool isModelled = false)
        : m_occlusion(occlusion), m_isModelled(isModelled) {}

    // Adds a right half and its mirror image, which use the same texels. With a detail of 0, the mesh keeps
    // its texture coordinates.
    CSheet& Add(Mesh half, Finish finish, float detail = 1);
    CSheet& AddSingle(Mesh mesh, Finish finish, float detail = 1);
    // A half whose inside has a finish of its own.
    CSheet& AddLined(const Mesh& half, Finish outside, Finish inside);

    // The mesh of these ESheetSides, with texture coordinates in the component's rectangle.
    Mesh GetMesh(ECompositeBlit blit, ECompositeComponent component, uint32_t sides = SHEET_ALIKE) const;
    // The picture, with the rectangle's size. `beside` shades it.
    CCanvas Bake(ECompositeBlit blit, ECompositeComponent component, const Mesh& beside) const;

private:
    struct Piece {
        Mesh mesh;
        Finish finish;
        float detail;
        bool isHalf;
        ESheetSides side = SHEET_ALIKE;
    };
    CSculpture Sculpt(const PeopleRect& area) const;

    float m_occlusion;
    bool m_isModelled;
    TArray<Piece> m_pieces;
};

struct Part {
    // The skin's finish already has warm shadows, so it gets less baked shadow.
    CSheet skin = CSheet(0.35f), dress = CSheet(0.8f, true);
    // Whether a triangle of the bare part stays visible, given its centre on the right side.
    std::function<bool(const Coord3f&)> bares = {};

    const CSheet& Get(ECompositeBlit blit) const { return blit == COMPOSITE_BLIT_SKIN ? skin : dress; }
};
