#include "Vq/Ui/Game/Chart/GmMapArrow.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Chart/Assets.h"

HGrModel GmMapCreateArrow() {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    // The pivot lies below the picture's middle.
    constexpr float LEFT = -16, RIGHT = 16, BOTTOM = -11.5f, TOP = 20.5f, FIRST = 1.0f / 64,
                    LAST = 63.0f / 64;
    constexpr Vertex vertices[] = {{{LEFT, TOP, 0}, {FIRST, FIRST}},
                                   {{RIGHT, TOP, 0}, {LAST, FIRST}},
                                   {{LEFT, BOTTOM, 0}, {FIRST, LAST}},
                                   {{RIGHT, BOTTOM, 0}, {LAST, LAST}}};
    constexpr uint16_t indices[] = {0, 1, 2, 2, 1, 3};
    const PictureAsset& picture = MissionCliIsObserver() ? PICTURE_MAP_OBSERVER : PICTURE_MAP_ARROW;
    return GrBuildModel(
        GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices),
        UiArtCreateMaterial(GrTextureCreateFromFile(picture, GR_TEXTURE_FULL_DETAIL), GR_TEXFLAG_FADED));
}

void GmMapPlaceArrow(const HGrModel& arrow, const Coord3f& position, Coord2f direction, float scale) {
    const float length = MathLength(direction);
    const auto [x, y] = length > 0 ? direction * (scale / length) : Coord2f{0, scale};
    const GrMatrix world =
        GrMatrixFromRows({y, x, 0, position.x}, {-x, y, 0, position.y}, {0, 0, scale, position.z});
    GrModelSetTransforms(arrow, {&world, 1});
}
