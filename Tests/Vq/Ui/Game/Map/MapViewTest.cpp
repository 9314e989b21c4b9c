// The pictures of the world, drawn by the whole client.
#include "Net/Msg/MsgChannel.h"
#include "Sandbox/Content/Chart/Chart.h"
#include "Tests/Vq/ClientStage/SlowDownloads.h"
#include "Tests/Vq/Ui/Game/Fixture/PlayStage.h"
#include "Tests/Vq/Ui/Game/Map/MapHost.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapView.h"

namespace {

struct MapScene {
    explicit MapScene(uint32_t world = 0) : view(world, MAP_VIEW_MIST) {}

    void Show(Coord2f middle, float unitsAPixel, float detail) {
        const Coord2f reach = Coord2f{float(SCREEN.x), float(SCREEN.y)} * (unitsAPixel / 2);
        const RectF area = {middle.x - reach.x, middle.y - reach.y, middle.x + reach.x, middle.y + reach.y};
        view.SetDetailAmount(detail);
        view.SetVisibleArea(area);
        view.SetViewRect(area);
        ui.Wait(1);
    }
    // Explores the cells that lie within the radius.
    static void Explore(Coord2i middle, int32_t radius) {
        for (int32_t y = -radius; y <= radius; ++y)
            for (int32_t x = -radius; x <= radius; ++x)
                if (x * x + y * y <= radius * radius)
                    MsgChannelGet().Deliver(CharMsgExplore{{uint32_t(middle.x + x), uint32_t(middle.y + y)}});
    }

    static constexpr Coord2u SCREEN = {1024, 768};
    CPlayStage stage{{.panels = {}, .draws = true, .size = SCREEN}};
    UiTest& ui = stage.ui;
    CGmMapView view;
    const UiTarget window = ui.Open(MapHostProc([&](float seconds) {
        view.OnExploredChanged();
        view.Update(seconds);
        view.Render();
        view.RenderMarks();
    }));
};
class MapView : public testing::Test, protected MapScene {};

// How bright each texel is.
class CShades {
public:
    CShades(const CImage& image, const RectI& part, int32_t texelsAShade = 1)
        : m_dims{part.Width() / texelsAShade, part.Height() / texelsAShade} {
        const uint32_t width = image.GetDims().x;
        for (int32_t i = 0; i < m_dims.x * m_dims.y; ++i) {
            float sum = 0;
            for (int32_t texel = 0; texel < texelsAShade * texelsAShade; ++texel) {
                const uint32_t x = part.x0 + i % m_dims.x * texelsAShade + texel % texelsAShade,
                               y = part.y0 + i / m_dims.x * texelsAShade + texel / texelsAShade;
                for (uint32_t channel = 0; channel < 3; ++channel)
                    sum += float(std::to_integer<uint32_t>(image.GetBits()[(y * width + x) * 4 + channel]));
            }
            m_shades.Add(sum / float(3 * texelsAShade * texelsAShade));
        }
    }

    float Get(Coord2i at) const { return m_shades[at.y * m_dims.x + at.x]; }
    Coord2i GetDims() const { return m_dims; }

    // How far the two are apart in that part with the other one moved, but for how bright each is there.
    float Compare(const CShades& other, Coord2i shift, const RectI& part) const {
        double sum = 0, squares = 0;
        for (int32_t y = part.y0; y < part.y1; ++y)
            for (int32_t x = part.x0; x < part.x1; ++x) {
                const double difference = Get({x, y}) - other.Get(Coord2i{x, y} + shift);
                sum += difference;
                squares += difference * difference;
            }
        const int32_t count = part.Width() * part.Height();
        return float(std::sqrt(squares / count - sum / count * sum / count));
    }

private:
    Coord2i m_dims;
    TArray<float> m_shades;
};

// Where four chunks meet, and four pictures from afar.
TEST_F(MapView, ShowsEachPointWhereTheChartHasIt) {
    Explore({112, 112}, 40);
    constexpr int32_t SIDE = 96;
    constexpr Coord2i CORNER = {4096, 4096}, MIDDLE = {SCREEN.x / 2, SCREEN.y / 2};
    for (const auto& [unitsAPixel, detail] : {std::pair{1, 1.0f}, {4, 0.5f}, {8, 0.0f}}) {
        Show({float(CORNER.x), float(CORNER.y)}, float(unitsAPixel), detail);
        stage.client.Watch(true);
        const CShades shown(ui.Picture(), {MIDDLE.x - SIDE / 2, MIDDLE.y - SIDE / 2, MIDDLE.x + SIDE / 2,
                                           MIDDLE.y + SIDE / 2});
        stage.client.Watch(false);
        const int32_t size = SIDE * unitsAPixel;
        const uint32_t x = CORNER.x - size / 2, y = CORNER.y - size / 2;
        const CShades chart(ChartPaint(0, {x, y, x + size, y + size}, 1), {0, 0, size, size}, unitsAPixel);
        constexpr RectI ALL = {1, 1, SIDE - 1, SIDE - 1};
        const float here = shown.Compare(chart, {}, ALL);
        EXPECT_LT(here, 8) << unitsAPixel;
        for (const Coord2i shift : {Coord2i{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}})
            EXPECT_LT(here * 1.1f, shown.Compare(chart, shift, ALL))
                << unitsAPixel << ": " << shift.x << ", " << shift.y;
        for (const RectI& seam :
             {RectI{SIDE / 2 - 1, 1, SIDE / 2 + 1, SIDE - 1}, {1, SIDE / 2 - 1, SIDE - 1, SIDE / 2 + 1}})
            EXPECT_LT(shown.Compare(chart, {}, seam), here * 1.3f) << unitsAPixel;
    }
}

TEST(LateMap, LooksTheSameInTheEnd) {
    CPlayStage stage({.panels = {}, .draws = true, .size = {800, 600}});
    MsgChannelGet().Deliver(CharMsgExplore{{110, 118}});
    const auto show = [&](CGmMapView& view) {
        constexpr RectF AREA = {3200, 3600, 4000, 4200};
        view.SetVisibleArea(AREA);
        view.SetViewRect(AREA);
        return stage.ui.Open(MapHostProc([&](float seconds) {
            view.Update(seconds);
            view.Render();
        }));
    };
    const auto photograph = [&] {
        stage.client.Watch(true);
        const CImage picture = stage.ui.Picture();
        stage.client.Watch(false);
        const std::span<const std::byte> bits = picture.GetBits();
        return TArray<std::byte>(bits);
    };
    CSlowDownloads downloads;
    CGmMapView late(0);
    const FrameId window = show(late);
    const TArray<std::byte> before = photograph();
    for (int turn = 0; turn < 3; ++turn) {
        downloads.Deliver();
        stage.ui.Wait(1);
    }
    const TArray<std::byte> after = photograph();
    FrameDestroy(window);
    CGmMapView prompt(0);
    show(prompt);
    stage.ui.Wait(1);
    EXPECT_NE(before, after);
    EXPECT_EQ(after, photograph());
}

// What a server sends may fit no world.
TEST_F(MapView, DrawsWhateverGroundIsExplored) {
    Show({3500, 3400}, 1, 1);
    for (const Coord2u dims : {Coord2u{32, 16}, {0, 0}, {1024, 1024}, {256, 1}, {256, 288}}) {
        MsgChannelGet().Deliver(CharMsgExploredBegin{dims.x, dims.y, 0});
        for (uint32_t seed = 0; seed < 50; ++seed)
            MsgChannelGet().Deliver(CharMsgExplore{{seed * 7919 % 1030, seed * 104729 % 1030}});
        ui.Step();
    }
    view.SetMarks(1, Coord2f{1e9f, -1e9f}, Coord2f{3200, 3200});
    view.SetReferenceRect({5, 5, 5, 5});
    view.SetReferencePoint({1e9f, 1e9f});
    view.SetFootprintsShown(true);
    ui.Step();
}

}  // namespace
