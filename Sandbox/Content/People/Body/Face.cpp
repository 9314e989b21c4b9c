// Paints a face. Features are drawn as seen from the front, by the distance from the face's centre line and
// the height above the chin. The mask excludes eyes and make-up, so that they keep their colours on any skin.
#include "Sandbox/Content/Paint/Noise.h"
#include "Sandbox/Content/People/Body/Head.h"

namespace {

constexpr PaintColor FLUSH = PaintRgb(0xE0766A), SHADOW = HEAD_SKIN_SHADE, GLOW = PaintRgb(0xFFDDBC),
                     LASH = PaintRgb(0x2A1714), EYE_WHITE = PaintRgb(0xF6F0EA), STUBBLE = PaintRgb(0x6E5650),
                     KOHL = PaintRgb(0x542C44);

constexpr float BROW_START = 0.55f, BROW_LENGTH = 2.1f;

// 1 where the distance is negative.
float Inside(float distance, float softness = 0.028f) { return PaintStep(softness, -softness, distance); }

class CFacePainter {
public:
    CFacePainter(const FaceDesc& face, float feminine, const SurfacePoint& point)
        : m_face(face),
          m_feminine(feminine),
          m_at{point.position.x, -point.position.z - BODY_CHIN},
          m_texel(HeadPaintSkin(point)) {
        // The shadow of the jaw on the neck separates the head from it.
        const float jaw = 0.2f + 2 * PaintStep(3.2f, -1.2f, point.position.y);
        Glaze(SHADOW, 0.4f * PaintStep(0.1f, -0.35f, m_at.y - jaw) * PaintStep(-2.2f, -0.6f, m_at.y - jaw) *
                          PaintStep(-2, 0, point.position.y));
        PaintStubble(point.position);
        if (point.position.y < 0.3f) return;
        PaintPlanes();
        PaintMarks();
        PaintNose();
        PaintMouth();
        PaintEye();
        PaintBrowShade();
    }
    const PaintTexel& GetTexel() const { return m_texel; }

private:
    float BySex(float man, float woman) const { return PaintMix(man, woman, m_feminine); }
    void Glaze(const PaintColor& color, float strength) {
        m_texel.color = PaintMix(m_texel.color, color, strength);
    }
    void Dab(const PaintColor& color, float strength, Coord2f middle, Coord2f radii) {
        Glaze(color, strength * LimbBump(m_at, middle, radii));
    }
    void Cover(const PaintColor& color, float strength) {
        Glaze(color, strength);
        m_texel.alpha *= 1 - strength;
    }
    // A brush stroke that fades towards its end.
    void Stroke(const PaintColor& color, float strength, Coord2f from, Coord2f to, float width) {
        float along = 0;
        const float distanceSq = MathSegmentDistSq2d(m_at, from, to, &along);
        Glaze(color, strength * (1 - 0.7f * along) * std::exp(-distanceSq / (width * width)));
    }

    void PaintPlanes() {
        Dab(GLOW, 0.45f, {0, 7.1f}, {1.9f, 0.9f});
        Dab(GLOW, 0.4f, {1.75f, 4.15f}, {0.8f, 0.35f});
        Dab(GLOW, 0.4f, {0, 0.75f}, {0.6f, 0.35f});
        Dab(FLUSH, BySex(0.25f, 0.42f), {2.05f, 3.55f}, {0.9f, 0.65f});
        Stroke(SHADOW, BySex(0.3f, 0.12f), {3.2f, 3.6f}, {2, 2.2f}, 0.5f);
        Dab(SHADOW, BySex(0.45f, 0.36f), {1.5f, HEAD_EYES + 0.35f}, {1.05f, 0.45f});
        Dab(SHADOW, BySex(0.4f, 0.22f), {0.65f, HEAD_EYES + 0.25f}, {0.3f, 0.55f});
    }

    void PaintStubble(const Coord3f& position) {
        const float beardLine =
            CurveValue({{0, 2.95f}, {1, 2.85f}, {1.8f, 2.5f}, {2.8f, 3.1f}, {3.4f, 4.6f}}, m_at.x);
        Glaze(STUBBLE, m_face.stubble * PaintStep(0.25f, -0.3f, m_at.y - beardLine) *
                           PaintStep(-0.9f, 0, m_at.y - 1.6f * PaintStep(3, 0, position.y)) *
                           PaintStep(0, 1, position.y) * (0.35f + 0.25f * NoiseSolid(position * 9, 1, 1)));
    }

    void PaintMarks() {
        for (int32_t i = 0; i < int32_t(24 * m_face.freckles); ++i)
            Dab(SHADOW, 0.45f, {0.2f + 2.1f * NoiseHash(i, 0, 2), 3.6f + 0.75f * NoiseHash(i, 1, 2)},
                {0.06f, 0.06f});
        Stroke(SHADOW, BySex(0.15f, 0) + 0.4f * m_face.age, {0.8f, 3.35f}, {1.45f, 2.2f}, 0.12f);
        Stroke(SHADOW, 0.4f * m_face.age, {0.9f, 4.6f}, {1.9f, 4.3f}, 0.09f);
        for (const float height : {6.9f, 7.35f})
            Stroke(SHADOW, 0.3f * m_face.age, {0, height}, {1.8f, height + 0.1f}, 0.08f);
        PaintOrnament();
    }

    void PaintOrnament() {
        const auto line = [&](Coord2f from, Coord2f to) {
            return std::sqrt(MathSegmentDistSq2d(m_at, from, to));
        };
        const auto dot = [&](float x, float y) { return MathLength(m_at - Coord2f{x, y}) - 0.11f; };
        float distance = INFINITY;
        switch (m_face.mark) {
            case MARK_NONE: return;
            case MARK_MOLE: return Dab(LASH, 0.7f, {0, 6.35f}, {0.11f, 0.13f});
            case MARK_SCAR:
                Stroke(FLUSH, 0.8f, {0, 4.25f}, {2.5f, 3.6f}, 0.16f);
                return Stroke(GLOW, 0.9f, {0, 4.25f}, {2.5f, 3.6f}, 0.06f);
            case MARK_STRIPES:
                distance = std::min(line({1.3f, 4}, {3, 4.3f}), line({1.5f, 3.5f}, {3, 3.7f})) -
                           0.06f * m_at.x + 0.03f;
                break;
            case MARK_DOTS:
                distance =
                    std::min({dot(1.15f, 4.15f), dot(1.65f, 4.05f), dot(2.15f, 4.15f), dot(2.6f, 4.45f)});
                break;
            case MARK_TILE: distance = std::abs(m_at.x + 0.7f * std::abs(m_at.y - 6.8f) - 0.3f) - 0.1f; break;
            case MARK_BAND:
                distance = std::abs(m_at.y - 4.15f - 0.03f * m_at.x * m_at.x) - 0.3f + 0.09f * m_at.x;
                break;
            case MARK_CHIN_LINE:
                distance = std::min({line({0, 0.2f}, {0, 1.3f}) - 0.1f, dot(0, 6.5f), dot(0, 7)});
                break;
        }
        Cover(m_face.paint, 0.85f * Inside(distance, 0.04f));
    }

    void PaintNose() {
        const float width = std::sqrt(m_face.nose) * m_face.noseWidth * BySex(1, 0.8f);
        Dab(FLUSH, 0.35f, {0, 3.5f}, {0.6f, 0.5f});
        Stroke(SHADOW, BySex(0.3f, 0.16f), {0.58f * width, 3.7f}, {0.45f, 5}, 0.2f);
        Stroke(GLOW, 0.7f, {0, 3.65f}, {0, 5.1f}, 0.17f);
        Dab(SHADOW, 0.6f, {0, HEAD_NOSE - 0.1f}, {0.6f * width, 0.17f});
        Stroke(SHADOW, 0.5f, {0.66f * width, HEAD_NOSE}, {0.7f * width, 3.55f}, 0.08f);
        Dab(LASH, 0.6f, {0.36f * width, HEAD_NOSE - 0.03f}, {0.16f * width, 0.07f});
    }

    void PaintMouth() {
        const float half = m_face.mouth * BySex(1.15f, 0.98f), across = m_at.x / half,
                    full = m_face.lips * BySex(0.8f, 1.15f);
        const float y = m_at.y - HEAD_MOUTH - (0.03f + m_face.smile) * across * across * across;
        const float upper = full * CurveValue({{0, 0.2f}, {0.22f, 0.27f}, {0.6f, 0.16f}, {1, 0}}, across);
        const float lower = full * CurveValue({{0, 0.4f}, {0.45f, 0.33f}, {0.92f, 0}}, across);
        const float within = PaintStep(1.02f, 0.9f, across), color = BySex(0.3f, 0.8f) * within;
        Dab(SHADOW, 0.45f, {0, HEAD_MOUTH - 0.4f * full - 0.15f}, {0.55f, 0.14f});
        Glaze(PaintLit(m_face.lipColor, -0.3f), color * Inside(std::max(y - upper, -y), 0.04f));
        Glaze(m_face.lipColor, color * Inside(std::max(-y - lower, y), 0.05f));
        Dab(GLOW, 0.5f, {0.1f, HEAD_MOUTH - 0.2f * full}, {0.35f, 0.07f});
        Glaze(PaintMix(LASH, m_face.lipColor, 0.25f),
              0.9f * Inside(std::abs(y) - 0.04f, 0.02f) * PaintStep(1.1f, 0.95f, across));
        Dab(SHADOW, 0.55f, {half * 1.03f, HEAD_MOUTH + 0.05f + m_face.smile}, {0.11f, 0.12f});
    }

    void PaintEye() {
        const float half = m_face.eyes * BySex(0.76f, 0.86f), open = m_face.eyes * BySex(0.8f, 1.08f);
        const Coord2f at = m_at - Coord2f{1.52f * m_face.eyeGap, HEAD_EYES - 0.05f};
        const float across = at.x / half, y = at.y - (m_face.eyeSlant + BySex(0, 0.06f)) * at.x;
        const float top =
            open * (1 - m_face.lids) *
            CurveValue(
                {{-1, -0.06f}, {-0.65f, 0.25f}, {-0.1f, 0.39f}, {0.55f, 0.3f}, {1, 0.02f}, {1.35f, 0.1f}},
                across);
        const float bottom =
            open *
            CurveValue({{-1, -0.06f}, {-0.5f, -0.2f}, {0.2f, -0.27f}, {0.7f, -0.18f}, {1, 0.02f}}, across);
        const float within = PaintStep(1.04f, 0.96f, std::abs(across));

        Glaze(KOHL, 0.6f * m_face.kohl * LimbBump({across, y}, {0.35f, 0.3f}, {1, 0.42f}));
        Glaze(SHADOW, 0.6f * Inside(std::abs(y - top - BySex(0.2f, 0.27f)) - 0.02f, 0.05f) *
                          PaintStep(1.1f, 0.6f, std::abs(across)));
        Glaze(PaintMix(SHADOW, LASH, 0.35f * m_feminine),
              0.75f * Inside(std::abs(y - bottom) - 0.04f, 0.04f) * within * PaintStep(-1.6f, 0.6f, across));

        // The upper lid covers the top of the iris, which prevents a stare.
        const float radius = m_face.eyes * BySex(0.35f, 0.42f);
        const Coord2f inIris = (at - Coord2f{-0.03f, 0.09f}) * (1 / radius);
        const float out = MathLength(inIris);
        PaintColor iris = PaintLit(m_face.iris, std::clamp(-0.15f - 0.8f * inIris.y, -0.8f, 0.6f));
        iris =
            PaintMix(iris, LASH, std::max(0.8f * PaintStep(0.72f, 0.98f, out), PaintStep(0.5f, 0.38f, out)));
        PaintColor ball = PaintMix(EYE_WHITE, iris, Inside((out - 1) * radius));
        ball = PaintMix(ball, LASH,
                        0.45f * PaintStep(0.22f, 0, top - y) + 0.2f * PaintStep(0.5f, 1, std::abs(across)));
        ball =
            PaintMix(ball, PAINT_WHITE, Inside(MathLength(inIris - Coord2f{0.25f, 0.15f}) * radius - 0.065f));
        Cover(ball, Inside(std::max(y - top, bottom - y)) * within);

        const float lash = CurveValue({{-1.08f, 0},
                                       {-0.6f, BySex(0.08f, 0.09f)},
                                       {0.8f, BySex(0.11f, 0.19f)},
                                       {BySex(1.12f, 1.32f), 0}},
                                      across);
        Cover(LASH, Inside(std::abs(y - top - lash / 2 + 0.01f) - lash / 2) * PaintStep(0, 0.03f, lash));
    }

    // Brows are meshes, so that they get the hair's colour. This softens their edges.
    void PaintBrowShade() {
        const auto [middle, half] = HeadGetBrow(m_face, m_feminine, (m_at.x - BROW_START) / BROW_LENGTH);
        Glaze(PaintMix(SHADOW, LASH, 0.5f),
              0.6f * Inside(std::abs(m_at.y - middle.y) - half, 0.1f) * PaintStep(0, 0.05f, half));
    }

    const FaceDesc& m_face;
    const float m_feminine;
    const Coord2f m_at;
    PaintTexel m_texel;
};

}  // namespace

// Skin has warm shadows.
PaintTexel HeadPaintSkin(const SurfacePoint& point) {
    const float light = MathDot(point.normal, At(0, 0.55f, 0.83f));
    const float shade = 0.46f * PaintStep(0.5f, -0.7f, light) +
                        0.3f * PaintStep(0.95f, 0.4f, point.openness) +
                        0.5f * PaintStep(0.75f, 0.1f, std::abs(point.normal.y));
    return {PaintMix(PaintMix(HEAD_SKIN, GLOW, 0.25f * PaintStep(0.4f, 1, light)),
                     PaintMix(SHADOW, FLUSH, 0.35f), shade)};
}

HeadBrow HeadGetBrow(const FaceDesc& face, float feminine, float along) {
    const float arch =
        (face.browArch + 0.08f * feminine) * CurveValue({{0, 0}, {0.65f, 1}, {1, -0.6f}}, along);
    return {{BROW_START + BROW_LENGTH * along,
             HEAD_EYES + PaintMix(0.78f, 0.98f, feminine) + face.browSlant * along * 2 + arch},
            face.brows * PaintMix(0.19f, 0.105f, feminine) *
                CurveValue({{-0.04f, 0}, {0.06f, 1}, {0.6f, 0.85f}, {1, 0}}, along)};
}

Finish HeadFinishFace(const Body& body, const FaceDesc& face) {
    return [face, feminine = body.build.feminine](const SurfacePoint& point) {
        return CFacePainter(face, feminine, point).GetTexel();
    };
}
