// A small model with one of everything that the writer knows.
#pragma once

#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Model/ModelFiles.h"

inline ModelDesc DescribeEveryFeature() {
    enum : uint32_t { ROOT, UNSEEN, ARM, TIP, OTHER };
    constexpr FileId TEXTURE = MODEL_FILE_RIM;
    const ModelLook sparks = LookSparks(TEXTURE, {{0, 0xFFFFFFFF}, {1, 0}});
    const Mesh sheet =
        ShapeSurface({4, 4}, [](Coord2f at) { return At(40 * at.x, 0, 60 - 40 * at.y); }).Mapped();
    const Mesh ball = ShapeBall({9, 9, 9}, 8).Tiled(20).Changed([](MeshVertex& v) {
        v.bones = v.position.x > 0 ? MeshBones{ARM, OTHER} : MeshBones{OTHER};
    });

    ModelDesc model = {
        .bones = {{}, {ROOT}, {UNSEEN, At(5, 0, 10)}, {ARM, At(9, 0, 10), MODEL_BONE_BILLBOARD}, {ROOT}}};
    model.points = {{2, {At(1, 2, 3), OTHER}}, {1, {At(9, 0, 14), TIP}, 1}};
    model.sequences = {
        {.id = 9,
         .motions = {{ARM, {{0, {}}, {1, TurnAbout(AXIS_X, 1)}}, {{0.5f, {1, 2, 3}}}, {{0, {2, 2, 2}}}}},
         .isLayer = true},
        {.id = 5,
         .seconds = 2,
         .actionPoints = {{1, 0.5f}},
         .sounds = {{77, 1}},
         .spawns = {{1, MODEL_FILE_SPROUT}},
         .hidden = {{1, 0.5f}}}};
    model.texAnimations = {{.id = 3, .offsets = {{0, {}}, {2, {1, 0, 0}}}}};
    model.meshes = {
        {ball, LookLustre(TEXTURE), MDLEXP_GEOSET_TANGENTS | MDLEXP_GEOSET_BITANGENTS, 1},
        {sheet, {{{.texture = TEXTURE, .blitSlot = 2, .mask = MODEL_FILE_MIASMA, .texAnimationId = 3}}}}};
    model.cloths = {{sheet,
                     LookCutOut(TEXTURE),
                     [](const MeshVertex& v) { return 1 - 3 * v.uv.y; },
                     {{GR_CLOTH_SPHERE, OTHER, {}, {}, 5}}}};
    model.clouds = {{.look = sparks,
                     .desc = {},
                     .emitters = {{{{}, TIP}, {GR_CLOUD_SPHERE}}, {{}, {}}},
                     .sizes = {{0, 1}, {1, 2}},
                     .obstacles = {{{AXIS_UP, 0}}}}};
    model.lightning = {{sparks, {}, {{{{}, ARM}}}, {{{At(0, 0, 9)}}}}};
    model.streaks = {{sparks, {0.3f, 0.02f}, {{}, ARM}, {{}, TIP}}};
    model.lights = {{.spot = {{}, TIP}, .farDistance = 99, .intensities = {{0, 1}, {0.5f, 2}}},
                    {{}, 0xFF0000}};
    model.cameras = {{1, {{0, {{}, AXIS_FORWARD}}}}};
    model.sounds = {{78}};
    model.soundKeys = {{4, 77}};
    model.floors = {sheet};
    model.costLimits = {1, 4};
    model.AddOutline(OutlineCircle(4));
    model.AddSolid(OutlineCircle(4), 0, 10);
    return model;
}
