// The illustrations of the tale: views of the land that look coloured by hand.
#include "Base/Rtl/Math.h"
#include "Sandbox/Content/Collage/Collage.h"
#include "Sandbox/Content/Paint/NoiseField.h"

namespace {

constexpr Coord2f PLATE = {240, 330};
constexpr PaintColor PLATE_PAPER = PaintRgb(0xEBDDBB), PLATE_INK = PaintRgb(0x5A3A1E);

void PaintPlate(CCanvas& canvas, std::string_view view, Coord2f focus = {0.5f, 0.5f}, float zoom = 1) {
    constexpr float margin = 11;
    CCollage collage(canvas);
    collage.View(view, {margin - 4, margin - 4, PLATE.x - margin + 4, PLATE.y - margin + 4}, focus, zoom);
    collage.Skin().Each([](Coord2f at, PaintTexel& texel) {
        if (at.x > PLATE.x || at.y > PLATE.y) return;
        const float edge = std::min({at.x, at.y, PLATE.x - at.x, PLATE.y - at.y}) - margin,
                    painted = PaintStep(-3.5f, 2.5f, edge + 3.5f * NoiseFieldLayered(at * 0.07f, 51, 4));
        // Few colours on warm, grainy paper.
        const float grey = 0.3f * texel.color.x + 0.59f * texel.color.y + 0.11f * texel.color.z,
                    grain = NoiseFieldLayered(at * 0.45f, 52, 3);
        PaintColor wash = PaintMix(texel.color, PaintMix(PLATE_INK, PLATE_PAPER, 1.25f * grey), 0.42f);
        wash = wash * (1.08f + 0.07f * grain);
        texel = {wash, painted};
    });
    const Sdf frame = SdfBox({margin - 7, margin - 7, PLATE.x - margin + 7, PLATE.y - margin + 7}, 2);
    collage.Skin().Fill(SdfOutline(frame, 0.55f), PLATE_INK, 0.65f);
}

}  // namespace

void PaintTaleKilns(CCanvas& canvas) { PaintPlate(canvas, "Kilns"); }
void PaintTaleRiver(CCanvas& canvas) { PaintPlate(canvas, "River"); }
void PaintTaleBridge(CCanvas& canvas) { PaintPlate(canvas, "Bridge"); }
void PaintTaleHamlet(CCanvas& canvas) { PaintPlate(canvas, "Hamlet"); }
void PaintTaleCrossroads(CCanvas& canvas) { PaintPlate(canvas, "Crossroads"); }
void PaintTaleMill(CCanvas& canvas) { PaintPlate(canvas, "Mill"); }
void PaintTaleWood(CCanvas& canvas) { PaintPlate(canvas, "RoadIntoTheWood"); }
void PaintTaleRing(CCanvas& canvas) { PaintPlate(canvas, "StoneRing"); }
void PaintTaleLake(CCanvas& canvas) { PaintPlate(canvas, "Lake"); }
void PaintTaleJetty(CCanvas& canvas) { PaintPlate(canvas, "Jetty"); }
void PaintTaleHarbour(CCanvas& canvas) { PaintPlate(canvas, "Harbour"); }
void PaintTaleDusk(CCanvas& canvas) { PaintPlate(canvas, "Dusk"); }
