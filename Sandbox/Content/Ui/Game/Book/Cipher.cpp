// The machine of the cipher books: a brass column that feeds paper, with three adjustable rings of signs.
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Vq/Ui/Game/Book/Art/Assets.h"
#include "Vq/Ui/Game/Book/Art/CipherModel.h"

namespace {

constexpr uint32_t CIPHER_RINGS = 3, RING_SIGNS = 10;
constexpr float RING_HEIGHT = 2.6f, RING_PITCH = 3.5f;
constexpr uint32_t CIPHER_COLORS[CIPHER_RINGS] = {0x2FA8A0, 0x2B5CB8, 0xB83240};

enum ECipherPiece : uint32_t { COLUMN, KNOBS, RING_FIRST };

// A lathe shape with a bead above and below each ring. It extends from −9 to 7.9.
Mesh MakeColumn() {
    Outline profile = {{0, -9},       {3.4f, -9},    {3.6f, -8.6f}, {3.4f, -8.1f},
                       {2.6f, -7.9f}, {2.5f, -7.4f}, {1.7f, -7.0f}, {1.45f, -6}};
    for (uint32_t ring = 0; ring < CIPHER_RINGS; ++ring) {
        const float middle = RING_PITCH * (static_cast<float>(ring) - 1);
        for (const float side : {-1.0f, 1.0f}) {
            const float bead = middle + side * (RING_HEIGHT / 2 + 0.35f);
            profile.Append({{{1.5f, bead - 0.25f}, {1.95f, bead}, {1.5f, bead + 0.25f}}});
        }
    }
    profile.Append(
        {{{1.45f, 5.4f}, {1.8f, 6.2f}, {2.7f, 6.6f}, {2.85f, 7.0f}, {2.5f, 7.3f}, {1.3f, 7.5f}, {0, 7.9f}}});
    return ShapeLathe(profile, 32);
}

Mesh MakeRing() {
    constexpr float half = RING_HEIGHT / 2;
    return ShapeLathe({{1.4f, -half},
                       {2.35f, -half},
                       {2.6f, -half + 0.3f},
                       {2.6f, half - 0.3f},
                       {2.35f, half},
                       {1.4f, half}},
                      40);
}

// An enamel band with a row of golden signs.
Finish FinishRing(uint32_t ring) {
    return [=, metal = FinishMetal(PAINT_BRASS),
            glaze = FinishPlain(PaintRgb(CIPHER_COLORS[ring]) * 0.75f, 1)](const SurfacePoint& point) {
        const float turn = std::atan2(point.position.y, point.position.x) / (2 * MATH_PI) * RING_SIGNS,
                    across = (turn - std::floor(turn) - 0.5f) * 1.9f, height = point.position.z;
        const float band = std::abs(height) - 0.85f;
        PaintTexel texel = metal(point);
        if (const float inside = FinishInside(point, band); inside > 0)
            texel.Cover(glaze(point).color, inside);
        const auto kind = static_cast<uint32_t>(std::floor(turn) + RING_SIGNS) % 3;
        const float away = kind == ring ? std::abs(across) + std::abs(height) - 0.55f
                           : kind % 2   ? std::abs(std::hypot(across, height) - 0.42f) - 0.11f
                                      : std::min(std::max(std::abs(across) - 0.1f, std::abs(height) - 0.55f),
                                                 std::max(std::abs(height) - 0.1f, std::abs(across) - 0.55f));
        texel.Cover(PAINT_GOLD * 1.1f, FinishInside(point, away));
        return texel;
    };
}

const CSculpture& GetCipherSheet() {
    static const CSculpture sheet = [] {
        CSculpture sculpture({512, 512});
        sculpture.Add(MakeColumn(), FinishMetal(PAINT_BRASS), 0.7f)
            .Add(ShapeBall({0.85f, 0.85f, 0.85f}, 16), FinishGem(PaintRgb(CIPHER_COLORS[0])));
        for (uint32_t ring = 0; ring < CIPHER_RINGS; ++ring)
            sculpture.Add(MakeRing(), FinishRing(ring), 1.2f);
        return sculpture;
    }();
    return sheet;
}

// Each ring moves differently, and snaps into place.
ModelSequenceDesc DescribeWork() {
    constexpr float seconds = 2;
    ModelSequenceDesc sequence = {.id = CIPHER_SEQUENCE_WORK, .seconds = seconds};
    for (uint32_t ring = 0; ring < CIPHER_RINGS; ++ring) {
        const float turns = (ring % 2 ? -1.0f : 1.0f) * (0.6f + 0.3f * static_cast<float>(ring));
        const auto turnAt = [=](float phase) {
            const float late = 0.12f * static_cast<float>(ring);
            return TurnAbout(AXIS_UP, 2 * MATH_PI * turns * PaintStep(late, late + 0.7f, phase));
        };
        sequence.motions.Add({.bone = 1 + ring, .turns = ModelKeysOf(seconds, 40, turnAt)});
    }
    sequence.sounds = {{FoleyGetWindowFile(FOLEY_RATCHET)}, {FoleyGetWindowFile(FOLEY_RUSTLE), 0.5f}};
    return sequence;
}

}  // namespace

ByteArray MakeBookCipherTexture() {
    return TextureFileMake(GetCipherSheet().Bake().Finish(), GR_FORMAT_DXT1);
}

ByteArray MakeBookCipher() {
    const TArray<Mesh> pieces = GetCipherSheet().Pack();
    ModelDesc model = {.bones = {{}, {0}, {0}, {0}}};
    Mesh mesh = Mesh(pieces[COLUMN]).OnBones({0});
    mesh += pieces[KNOBS].Moved(AXIS_UP * 8.4f).OnBones({0});
    for (uint32_t ring = 0; ring < CIPHER_RINGS; ++ring)
        mesh += pieces[RING_FIRST + ring]
                    .Moved(AXIS_UP * (RING_PITCH * (1 - static_cast<float>(ring))))
                    .OnBones({1 + ring});
    model.meshes.Add({mesh, LookPainted(TEXTURE_BOOK_CIPHER)});
    model.sequences = {{.seconds = 1}, DescribeWork()};
    return ModelWrite(model);
}
