// Meshes with finishes that share one texture. Models have no vertex colours, so all shading is painted:
// baking adds light from above, ambient occlusion, dark creases and light edges.
//
//     CSculpture barrel({256, 256});
//     barrel.Add(ShapeLathe(staves), FinishWood()).Add(hoops, FinishMetal(PAINT_STEEL));
//     model.meshes.Add({barrel.GetMesh(), LookPainted(BARREL_TEXTURE)});     // in the model's maker
//     return TextureFileMake(barrel.Bake().Finish(), GR_FORMAT_DXT1);        // in the texture's
#pragma once

#include "Sandbox/Content/Paint/Canvas.h"
#include "Sandbox/Content/Shape/Mesh.h"

// The data that a finish gets for a texel.
struct SurfacePoint {
    Coord3f position, normal;
    Coord2f form;      // see MeshVertex
    Coord2f fraction;  // the same, from 0 to 1 within its chart
    float edge;        // 1 on a ridge, −1 in a crease, and 0 away from both
    float openness;    // the visible part of the sky
    float texelSize;   // for sharp, antialiased marks
};
// The texel's height is lit as relief.
using Finish = std::function<PaintTexel(const SurfacePoint& point)>;

// Strengths are from 0 to 1.
struct BakeStyle {
    bool keepsAlpha = false;  // for looks with holes or lustre; otherwise the texture is opaque
    float occlusion = 1;
    float skyLight = 1;
    float edges = 1;
    float fineness = 1;  // for the occlusion
};

class CSculpture {
public:
    explicit CSculpture(Coord2u textureDims = {256, 256}) : m_dims(textureDims) {}

    // Packs the mesh's charts into the texture. `detail` is their relative number of texels per unit. With 0,
    // the mesh keeps its texture coordinates.
    CSculpture& Add(Mesh mesh, Finish finish, float detail = 1);
    // For meshes that only occlude: the ground, or a neighbour with another texture.
    CSculpture& AddOccluder(const Mesh& mesh);

    TArray<Mesh> Pack() const;  // each piece, with its texture coordinates
    Mesh GetMesh() const;
    // Colours extend from the charts into the gaps between them, so that mipmaps have no seams.
    CCanvas Bake(const BakeStyle& style = {}) const;

private:
    struct Piece {
        Mesh mesh;
        Finish finish;
        float detail;  // 0 keeps the texture coordinates
    };

    Coord2u m_dims;
    TArray<Piece> m_pieces;
    Mesh m_occluders;
};
