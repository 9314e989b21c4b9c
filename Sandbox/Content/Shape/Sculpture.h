// Meshes, each with a finish, that share one texture. Models have no vertex colours, so all their shade is
// painted: baking adds light from above, ambient occlusion, dark creases and light edges to the finishes.
//
//     CSculpture barrel({256, 256});
//     barrel.Add(ShapeLathe(staves), FinishWood()).Add(hoops, FinishMetal(PAINT_STEEL));
//     model.meshes.Add({barrel.GetMesh(), LookPainted(BARREL_TEXTURE)});     // in the model's maker
//     return TextureFileMake(barrel.Bake().Finish(), GR_FORMAT_DXT1);        // in the texture's
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Shape/Mesh.h"

// What a finish knows of the place that a texel lies at.
struct SurfacePoint {
    Coord3f position, normal;
    Coord2f form;      // see MeshVertex
    Coord2f fraction;  // the same from 0 to 1 across its chart
    float edge;        // 1 on a ridge and −1 in a crease, fading to 0 beside them
    float openness;    // the part of the sky that it sees
    float texelSize;   // for marks that are sharp, and not jagged
};
// Its height is lit as relief.
using Finish = std::function<PaintTexel(const SurfacePoint& point)>;

// Strengths are from 0, none, to 1.
struct BakeStyle {
    bool keepsAlpha = false;  // for a look that is cut out, or has lustre; otherwise it is opaque
    float occlusion = 1;
    float skyLight = 1;
    float edges = 1;
    float fineness = 1;  // of the occlusion
};

class CSculpture {
public:
    explicit CSculpture(Coord2u textureDims = {256, 256}) : m_dims(textureDims) {}

    // Its charts are packed into the texture; `detail` gives them more texels for each unit than others get.
    // With a detail of 0 the mesh keeps the texture coordinates that it has.
    CSculpture& Add(Mesh mesh, Finish finish, float detail = 1);
    // Only throws shade: the ground, or a neighbour that has another texture.
    CSculpture& AddOccluder(const Mesh& mesh);

    TArray<Mesh> Pack() const;  // each piece, with its texture coordinates
    Mesh GetMesh() const;
    // Colours spread from the charts into the gaps between them, so that mipmaps stay clean.
    CCanvas Bake(const BakeStyle& style = {}) const;

private:
    struct Piece {
        Mesh mesh;
        Finish finish;
        float detail;  // 0: mapped already
    };

    Coord2u m_dims;
    TArray<Piece> m_pieces;
    Mesh m_occluders;
};
