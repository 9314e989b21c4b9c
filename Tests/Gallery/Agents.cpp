// Agents from above, as the traces that they leave on the town's paths.

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/Content/Paint/Canvas.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Sandbox/Server/MoveFixture/MoveStage.h"

namespace {

class CTraces {
public:
    CTraces(PathState& paths, Coord2f middle, float unitsPerPixel)
        : m_middle(middle), m_unitsPerPixel(unitsPerPixel) {
        m_canvas.Fill([&](Coord2f at) {
            const Coord2f place =
                middle + Coord2f{(at.x - 0.5f) * DIMS.x, (0.5f - at.y) * DIMS.y} * unitsPerPixel;
            for (uint32_t plane = PATH_TOWN_PLANE_JETTY; plane; --plane)
                if (PathValidatePoint(paths, {place.x, place.y, plane}))
                    return PaintTexel{PaintRgb(0xC9B48A)};
            return PaintTexel{PathValidatePoint(paths, {place.x, place.y}) ? PaintRgb(0xE4E0D0)
                                                                           : PaintRgb(0x5A6472)};
        });
    }

    void Mark(const AgentPoint& point, const PaintColor& color, float radiusPixels) {
        const Coord2f at = {DIMS.x / 2 + (point.x - m_middle.x) / m_unitsPerPixel,
                            DIMS.y / 2 - (point.y - m_middle.y) / m_unitsPerPixel};
        const int32_t reach = MathCeilToInt(radiusPixels) + 1, x = MathFloorToInt(at.x),
                      y = MathFloorToInt(at.y);
        const RectI pixels = MathRectIntersect<int32_t>({x - reach, y - reach, x + reach + 1, y + reach + 1},
                                                        {0, 0, DIMS.x, DIMS.y});
        for (int32_t row = pixels.y0; row < pixels.y1; ++row)
            for (int32_t column = pixels.x0; column < pixels.x1; ++column) {
                const float distance = MathLength(Coord2f{column + 0.5f, row + 0.5f} - at);
                m_canvas.At(column, row)
                    .Cover(color, PaintStep(radiusPixels + 0.5f, radiusPixels - 0.5f, distance));
            }
    }

    GalleryScene Show() const {
        const HGrMaterial material =
            GrMaterialCreate({{.texture = GrTextureCreate(m_canvas.Finish())}}, GR_MATERIAL_INTERFACE);
        const Coord2f corner = {(GALLERY_SIZE.x - float{DIMS.x}) / 2, (GALLERY_SIZE.y - float{DIMS.y}) / 2};
        const HGrModel quad = GrBuildQuadModel({corner.x, corner.y, corner.x + DIMS.x, corner.y + DIMS.y}, 0,
                                               GR_BUILD_UV_TEXTURE, material);
        return {.draw = [=] {
            GrTransformPixels();
            GrModelSetCamera(quad);
            GrDeviceRenderModels({&quad, 1});
        }};
    }

private:
    static constexpr Coord2u DIMS = {1024, 512};

    const Coord2f m_middle;
    const float m_unitsPerPixel;
    CCanvas m_canvas{DIMS};
};

}  // namespace

// A curve by keys, then a click on the terrace, over a round trip of 300 ms. The prediction is blue, the
// server red, and what a second client sees green.
GALLERY_SCENE(AgentTraces) {
    CMoveStage stage(300, 50);
    CMoveClient& player = stage.Join(TOWN_SQUARE);
    const CMoveClient& watcher = stage.Join(TOWN_FAR_BANK);
    TArray<std::array<AgentPoint, 3>> frames;
    const auto note = [&] {
        frames.Add({player.GetPoint(), stage.world.Get(player.agent).GetPoint(),
                    watcher.Get(player.agent).GetPoint()});
    };
    for (float radians = 1.5f; radians < 6; radians += 0.025f) {
        player.HoldKey(radians);
        stage.Play(MOVE_FRAME_MS, note);
    }
    player.ReleaseKey();
    stage.Play(1000, note);
    player.Click(TOWN_ON_TERRACE);
    stage.Play(7000, note);

    CTraces traces(stage.paths, {350, -300}, 2.7f);
    for (const auto& frame : frames) traces.Mark(frame[0], PaintRgb(0x7FA6F0), 3.5f);
    for (const auto& frame : frames) traces.Mark(frame[1], PAINT_RED, 1.8f);
    for (const auto& frame : frames) traces.Mark(frame[2], PaintRgb(0x30E060), 0.8f);
    return traces.Show();
}

// Forty people through the gate, both ways at once. The dots are where they end.
GALLERY_SCENE(AgentCrowd) {
    CMoveStage stage(0, 0);
    CRandom random(2);
    const auto pickNear = [&](float y) {
        AgentPoint point;
        do point = {random.GetFloat() * 900 - 400, y + random.GetFloat() * 120};
        while (!PathValidatePoint(stage.paths, point));
        return point;
    };
    constexpr float SIDES[] = {-760, -1360};
    TArray<AgentId> crowd;
    for (size_t i = 0; i < 40; ++i) crowd.Add(stage.world.Spawn(MoveDescribePerson(pickNear(SIDES[i % 2]))));
    for (size_t i = 0; i < crowd.Count(); ++i)
        stage.world.WalkTo(crowd[i], pickNear(SIDES[1 - i % 2]), MOVE_STROLL);

    CTraces traces(stage.paths, {50, -1000}, 2.2f);
    const auto markAll = [&](float radiusPixels) {
        for (const AgentId agent : crowd)
            traces.Mark(stage.world.Get(agent).GetPoint(), agent % 2 ? PAINT_BLUE : PAINT_RED, radiusPixels);
    };
    stage.Play(15'000, [&] { markAll(0.5f); });
    markAll(4);
    return traces.Show();
}
