// Cloth, particle clouds, lightning and streaks, after they have run for a while.
#include "Engine/Gr/Effects/GrCloud.h"
#include "Engine/Gr/Effects/GrLightning.h"
#include "Engine/Gr/Effects/GrStreak.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Tests/Engine/Gr/Effects/Cape.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr float FRAME = GALLERY_FRAME_MS / 1000.0f;

// Takes colour and alpha from the vertices too.
HGrMaterial MakeGlow(const HGrTexture& texture, EGrTexOp op) {
    return GrMaterialCreate({{.texture = texture,
                              .op = op,
                              .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR |
                                       GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP_U | GR_TEXFLAG_CLAMP_V}},
                            GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_SORT_CENTER);
}

// White, with an alpha that the function gives for x and y from −1 to 1.
template <class Function>
HGrTexture MakeShade(Function&& getAlpha, uint32_t cells = 1) {
    constexpr uint32_t size = 128;
    CImage image(GR_FORMAT_ARGB8888, {size, size}, 1);
    const uint32_t cell = size / cells;
    const auto center = [&](uint32_t i) {
        return (static_cast<float>(i % cell) + 0.5f) / static_cast<float>(cell) * 2 - 1;
    };
    for (uint32_t y = 0; y < size; ++y)
        for (uint32_t x = 0; x < size; ++x) {
            const float alpha = getAlpha(center(x), center(y), y / cell * cells + x / cell);
            const uint32_t pixel =
                static_cast<uint32_t>(std::clamp(alpha, 0.0f, 1.0f) * 255) << 24 | 0xFFFFFF;
            std::memcpy(&image.GetBits()[(y * size + x) * 4], &pixel, 4);
        }
    return GrTextureCreate(image);
}
HGrTexture MakeDot() {
    return MakeShade([](float x, float y, uint32_t) { return 1 - 1.3f * std::hypot(x, y); });
}

}  // namespace

// At rest, in wind, blown against a ball, and just after a jump of 500 units. Above in full detail, below in
// less.
GALLERY_SCENE(Capes) {
    const HGrLight sun = MakeSun({0.5f, 0.6f, 0.4f});
    GrLightSetAmbientColor(sun, 0xFF404040, 1);
    Look({-90, -230, -60}, {0, 0, 0});
    const HGrMaterial wool =
        GrMaterialCreate({{.texture = MakeChecker(0xFFE04030, 0xFFA01828), .flags = LIT}});
    enum { REST, WIND, BALL, JUMP, KINDS };
    struct Worn {
        int kind;
        Coord3f position;
        HGrCloth cloth;
        HGrModel model;
    };
    TArray<Worn> capes;
    TArray<HGrModel> models;
    for (uint32_t level = 0; level < 2; ++level)
        for (int kind = 0; kind < KINDS; ++kind) {
            const Coord3f position = {static_cast<float>(kind) * 75 - 112, 0, level ? 15.0f : -75.0f};
            const HGrCloth cloth =
                Cape{.columns = 13, .rows = 17, .flags = GR_CLOTH_DOUBLE_SIDED | GR_CLOTH_NORMALIZE}.Create();
            GrClothSetLod(cloth, level);
            models.Add(GrModelCreate({{.geometry = cloth, .material = wool}}));
            capes.Add({kind, position, cloth, models.Top()});
            if (kind != BALL) continue;
            constexpr float radius = 16;
            constexpr Coord3f center = {0, 13, 36};
            GrClothAddCollider(cloth, {.type = GR_CLOTH_SPHERE, .point = center, .radius = radius});
            models.Add(GrModelCreate({{.geometry = MakeSphere(), .material = MakeLit(0xFF4080E0)}}));
            GrTransformIdentity(GR_TRANSFORM_WORLD);
            GrTransformTranslate(GR_TRANSFORM_WORLD, position + center);
            GrTransformScaleUniform(GR_TRANSFORM_WORLD, radius - 1);
            GrModelSetTransform(models.Top(), 0);
        }
    constexpr uint32_t frames = 150;
    return {.frames = frames, .draw = [=, frame = 0u]() mutable {
                const bool hasJumped = ++frame > frames - 3;
                for (const Worn& cape : capes) {
                    const bool isAway = cape.kind == JUMP && !hasJumped;
                    Place(cape.model, cape.position + Coord3f{isAway ? 500.0f : 0, 0, 0});
                    const float gust = 1 + 0.3f * std::sin(static_cast<float>(frame) * 0.15f);
                    const Coord3f wind = cape.kind == WIND   ? Coord3f{160, -250, 0} * gust
                                         : cape.kind == BALL ? Coord3f{0, 400, 0}
                                                             : Coord3f{};
                    GrClothStepWithModel(cape.cloth, FRAME, cape.model, 0,
                                         {.rigidness = 10, .acceleration = wind + Coord3f{0, 0, 300}});
                }
                GrModelListSetCamera(models);
                GrDeviceRenderModels(models);
                (void)sun;
            }};
}

// From the left: sparks from a ring, smoke from a line, the surface of a burning ball, rain from a rectangle,
// and rings that a flipbook makes thinner, from a ball again. What falls bounces off the floor.
GALLERY_SCENE(ParticleClouds) {
    const HGrLight sun = MakeSun({0.3f, 0.5f, 0.8f});
    Look({0, -230, -70}, {0, 0, -35});
    const HGrTexture dot = MakeDot();
    const HGrMaterial sparks = MakeGlow(dot, GR_TEXOP_ADD_ALPHA), smoke = MakeGlow(dot, GR_TEXOP_BLEND);
    TArray<HGrModel> models = {GrModelCreate({{.geometry = GrBuildBox({-160, -40, 0}, {160, 40, 2}),
                                               .material = MakeLit(0xFF506070)}}),
                               GrModelCreate({{.geometry = MakeSphere(), .material = MakeLit(0xFF805030)}})};
    Place(models[0], {0, 0, 0});
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformTranslate(GR_TRANSFORM_WORLD, {0, 0, -14});
    GrTransformScaleUniform(GR_TRANSFORM_WORLD, 12);
    GrModelSetTransform(models[1], 0);

    TArray<HGrCloud> clouds;
    const auto add = [&](float x, float z, const HGrMaterial& material, const GrCloudDesc& desc,
                         const GrCloudEmitterDesc& emitter) {
        const HGrCloud cloud = GrCloudCreate(desc);
        GrCloudAddEmitter(cloud, emitter);
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, {x, 0, z});
        GrCloudSetEmitterTransform(cloud, 0);
        GrCloudSetObstacles(cloud, std::array{GrCloudObstacle{{{0, 0, -1}, 0}, GR_CLOUD_BOUNCE, 0.3f}});
        models.Add(GrModelCreate({{.geometry = cloud, .material = material}}));
        clouds.Add(cloud);
        return cloud;
    };
    const HGrCloud ring = add(-120, -4, sparks, {.scale = 4, .acceleration = {0, 0, 150}, .lifetime = {1, 2}},
                              {.shape = GR_CLOUD_RING,
                               .period = 0.004f,
                               .size = {12, 12},
                               .velocity = {0, 0, -100},
                               .outward = {-0.5f, 1.5f}});
    GrCloudSetColorRamp(
        ring, std::array{GrColorKey{0, 0xFFFFFFA0}, GrColorKey{0.7f, 0xFFFF8020}, GrColorKey{2, 0x00801000}});
    const HGrCloud line =
        add(-60, 0, smoke, {.acceleration = {4, 0, -12}, .lifetime = {2, 3}, .flags = GR_CLOUD_QUAD_GEOMETRY},
            {.shape = GR_CLOUD_LINE,
             .period = 0.02f,
             .size = {-18, 18},
             .velocity = {0, 0, -10},
             .random = {0, 3}});
    GrCloudSetColorRamp(
        line, std::array{GrColorKey{0, 0x00FFFFFF}, GrColorKey{0.4f, 0xC0C0C0C0}, GrColorKey{3, 0x00606060}});
    GrCloudSetScaleRamp(line, std::array{GrScaleKey{0, 3}, GrScaleKey{3, 30}});
    const HGrCloud surface = add(0, 0, sparks, {.acceleration = {0, 0, -40}, .lifetime = {0.5f, 1}},
                                 {.shape = GR_CLOUD_SURFACE, .period = 0.002f, .size = {0, 2}});
    GrCloudSetEmitterModel(surface, 0, models[1], std::array{0u});
    GrCloudSetColorRamp(surface, std::array{GrColorKey{0, 0x80FFA040}, GrColorKey{1, 0x00FF2000}});
    GrCloudSetScaleRamp(surface, std::array{GrScaleKey{0, 6}, GrScaleKey{1, 2}});
    add(60, -75, smoke,
        {.scale = 3, .acceleration = {0, 0, 200}, .lifetime = {1.4f, 1.4f}, .flags = GR_CLOUD_QUAD_GEOMETRY},
        {.shape = GR_CLOUD_RECTANGLE, .period = 0.005f, .size = {6, 20}});
    // The cells are rings that become thinner.
    const HGrTexture rings = MakeShade(
        [](float x, float y, uint32_t cell) {
            const float radius = std::hypot(x, y), hole = static_cast<float>(cell) / 16;
            return radius < 0.9f && radius > hole * 0.9f ? 1.0f : 0.0f;
        },
        4);
    const HGrCloud ball =
        add(120, -45, MakeGlow(rings, GR_TEXOP_BLEND), {.scale = 5, .lifetime = {1.6f, 1.6f}},
            {.shape = GR_CLOUD_SPHERE, .period = 0.02f, .size = {8, 8}, .outward = {2, 2}});
    GrCloudSetFlipbook(ball, {.columns = 4, .rows = 4, .frameCount = 16, .framesPerSecond = 10});

    return {.frames = 150, .draw = [=] {
                for (const HGrCloud& cloud : clouds) GrCloudStep(cloud, FRAME);
                GrModelListSetCamera(models);
                GrDeviceRenderModels(models);
                (void)sun;
            }};
}

// Between two clouds and three trees. The upright bolt in the middle is straight.
GALLERY_SCENE(Lightning) {
    Look({0, -230, 0}, {0, 0, 0});
    const HGrTexture streak = MakeShade([](float, float y, uint32_t) { return 1 - std::abs(y); });
    const HGrLightning storm = GrLightningCreate({.lifetime = {0.3f, 0.5f},
                                                  .strikeRate = 10,
                                                  .segmentCount = 24,
                                                  .textureLength = 50,
                                                  .halfWidth = 3,
                                                  .jitter = 0.15f});
    GrLightningSetColorRamp(storm, std::array{GrColorKey{0, 0xFFFFFFFF}, GrColorKey{0.5f, 0xFF3040FF}});
    GrLightningAddSource(storm, {.shape = GR_LIGHTNING_BALL, .size = {0, 10}, .position = {-100, 0, -70}},
                         0.1f, 1);
    GrLightningAddSource(storm, {.position = {0, 0, -70}}, 0.1f, 2);
    GrLightningAddSource(storm, {.position = {60, 0, -70}}, 0.1f, 4);
    GrLightningAddTarget(storm, {.position = {-40, 0, 70}});
    GrLightningAddTarget(storm, {.position = {0, 0, 70}});
    GrLightningAddTarget(storm, {.shape = GR_LIGHTNING_DISC, .size = {0, 20}, .position = {120, 0, 60}});
    const HGrModel model =
        GrModelCreate({{.geometry = storm, .material = MakeGlow(streak, GR_TEXOP_ADD_ALPHA)}});
    return {.frames = 25, .draw = [=] {
                GrLightningStep(storm, FRAME);
                GrModelSetCamera(model);
                GrDeviceRenderModels({&model, 1});
            }};
}

// The ribbon fades from the blade backwards.
GALLERY_SCENE(SwungBlade) {
    Look({0, -230, 0}, {0, 0, 0});
    const HGrStreak streak = GrStreakCreate();
    GrStreakAddEmitter(streak, {.lifetime = 0.4f, .dropPeriod = 0.02f});
    GrStreakSetEmitterColor(streak, 0, 0xFF60C0FF);
    const HGrMaterial glow = GrMaterialCreate(
        {{.texture = MakeChecker(0xFFFFFFFF, 0xFFC0C0C0, 4),
          .op = GR_TEXOP_BLEND,
          .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA}},
        GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_DISABLE_CULLING);
    const TArray<HGrModel> models = {GrModelCreate({{.geometry = streak, .material = glow}}),
                                     GrModelCreate({{.geometry = GrBuildBox({25, -1, -1.5f}, {85, 1, 1.5f}),
                                                     .material = GrBuildColorMaterial(0xFFE0E0E0)}})};
    return {.frames = 40, .draw = [=, angle = 0.0f]() mutable {
                angle += 0.16f;
                const Coord3f out = {std::cos(angle), 0, std::sin(angle)};
                GrStreakMoveEmitter(streak, 0, FRAME, {out * 30, {}}, {out * 85, {}});
                GrStreakUpdateBounds(streak);
                GrTransformSet(GR_TRANSFORM_WORLD,
                               GrMatrixFromRows({out.x, 0, -out.z, 0}, {0, 1, 0, 0}, {out.z, 0, out.x, 0}));
                GrModelSetTransform(models[1], 0);
                GrModelListSetCamera(models);
                GrDeviceRenderModels(models);
            }};
}
