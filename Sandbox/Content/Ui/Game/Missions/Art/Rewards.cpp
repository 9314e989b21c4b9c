// The rotating emblems for completed quests and missions: a disc of glazed tiles, whose halves join in a rim
// of bronze, silver or gold. All six share a texture and their sequences, and differ in their colours.
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/TextureFile.h"
#include "Sandbox/Content/Shape/Curve.h"
#include "Sandbox/Content/Shape/Finishes.h"
#include "Vq/Ui/Game/Missions/Art/Assets.h"
#include "Vq/Ui/Game/Missions/Art/RewardModels.h"

namespace {

enum EBone : uint32_t { ROOT, BODY, LEFT, RIGHT, BRONZE, SILVER, GOLD };
constexpr uint32_t HALVES = 2, RIMS = 3;

enum EGlaze : uint32_t { TURQUOISE, LAPIS, GARNET, AMETHYST, AMBER, IVORY, GLAZES };
constexpr uint32_t GLAZE_COLORS[GLAZES] = {0x2FA8A0, 0x2B5CB8, 0xB83240, 0x7E48B0, 0xE0982C, 0xE8DCC0};
constexpr uint32_t RIM_COLORS[RIMS] = {0xA8683C, 0xB4BCC8, 0xE0AC3C};

constexpr uint32_t TILES = 8;  // in each of two rings
constexpr float TILE_TURN = 2 * MATH_PI / TILES;

// A tile at the top of a ring.
Mesh MakeTile(float inner, float outer) {
    constexpr uint32_t steps = 4;
    const float gap = 0.7f / outer, innerGap = 0.7f / inner;
    Outline outline;
    const auto add = [&](float radius, float radians) {
        outline.Add({radius * std::sin(radians), radius * std::cos(radians)});
    };
    for (uint32_t i = 0; i <= steps; ++i) add(outer, (0.5f - float(i) / steps) * (TILE_TURN - 2 * gap));
    for (uint32_t i = 0; i <= steps; ++i)
        add(inner, (float(i) / steps - 0.5f) * std::max(0.05f, TILE_TURN - 2 * innerGap));
    return ShapeExtrude(outline, 5, 1.1f);
}

Mesh TurnInDisc(const Mesh& mesh, float radians) { return mesh.Turned(AXIS_FORWARD, radians); }

// Better metals have more rays.
Mesh MakeRim(uint32_t rim) {
    Mesh mesh =
        ShapeLathe({{27.5f, -3.5f}, {30, -4}, {32.5f, 0}, {30, 4}, {27.5f, 3.5f}, {26.5f, 0}, {27.5f, -3.5f}},
                   40)
            .Turned(AXIS_X, MATH_PI / 2);
    const Mesh ray = ShapeExtrude({{3.2f, 33}, {0, 44}, {-3.2f, 33}, {0, 30}}, 4, 1);
    for (uint32_t i = 0; i < 4 * rim; ++i) mesh += TurnInDisc(ray, 2 * MATH_PI * float(i) / float(4 * rim));
    return mesh;
}

// The pieces: the rims, and an outer and an inner tile for each glaze.
const CSculpture& GetSheet() {
    static const CSculpture sheet = [] {
        CSculpture sculpture({512, 512});
        for (uint32_t rim = 0; rim < RIMS; ++rim)
            sculpture.Add(MakeRim(rim), FinishMetal(PaintRgb(RIM_COLORS[rim])), 0.6f);
        for (const uint32_t color : GLAZE_COLORS)
            sculpture.Add(MakeTile(13, 25.5f), FinishGem(PaintRgb(color)))
                .Add(MakeTile(2.2f, 12), FinishGem(PaintLit(PaintRgb(color), 0.25f)));
        return sculpture;
    }();
    return sheet;
}

struct Part {
    uint32_t arriving, waiting;  // a bit for each half
    EBone rim;
};
constexpr uint32_t LEFT_HALF = 0x1, RIGHT_HALF = 0x2, WHOLE = LEFT_HALF | RIGHT_HALF;

ModelSequenceDesc Describe(uint32_t id, const Part& part) {
    // Above the head of the player, who may continue to walk, and above the text with the reward, which rises
    // from there.
    constexpr float seconds = 5, joined = 0.9f, size = 0.38f, height = 35.5f;
    constexpr Coord3f full = {1, 1, 1}, gone = {0.01f, 0.01f, 0.01f};
    const auto turnAt = [](float phase) {
        static const TArray<Coord2f> degrees = {{0, -220}, {1.3f, 0}, {4, 24}, {seconds, 170}};
        return TurnAbout(AXIS_UP, CurveValue(degrees, phase * seconds) * TURN_DEGREE);
    };
    ModelSequenceDesc sequence = {.id = id, .seconds = seconds};
    sequence.motions.Add(
        {.bone = BODY,
         .turns = ModelKeysOf(seconds, 60, turnAt),
         .moves = {{0, AXIS_UP * height}},
         .scales = {{0, full * 0.25f}, {0.7f, full * size}, {4.5f, full * size}, {seconds, gone}}});
    for (uint32_t half = 0; half < HALVES; ++half) {
        const float side = half ? 1.0f : -1.0f;
        const bool isArriving = part.arriving >> half & 1, isThere = part.waiting >> half & 1;
        const auto placeAt = [=](float phase) {
            static const TArray<Coord2f> distances = {{0, 90}, {0.6f, 12}, {0.75f, 10}, {joined, 0}};
            return AXIS_X * (side * (isArriving ? CurveValue(distances, phase * seconds) : 0));
        };
        sequence.motions.Add({.bone = LEFT + half,
                              .moves = ModelKeysOf(seconds, 60, placeAt),
                              .scales = {{0, isArriving || isThere ? full : gone}}});
    }
    for (uint32_t rim = BRONZE; rim <= GOLD; ++rim)
        sequence.motions.Add({.bone = rim,
                              .scales = rim == part.rim ? TModelKeys<Coord3f>{{0, gone},
                                                                              {joined - 0.05f, gone},
                                                                              {joined + 0.12f, full * 1.18f},
                                                                              {joined + 0.3f, full}}
                                                        : TModelKeys<Coord3f>{{0, gone}}});
    sequence.sounds = {{FoleyGetWindowFile(FOLEY_FANFARE)}, {FoleyGetWindowFile(FOLEY_JINGLE), joined}};
    return sequence;
}

ByteArray MakeEmblem(std::initializer_list<EGlaze> outer, std::initializer_list<EGlaze> inner,
                     uint32_t firstGoal = LEFT_HALF) {
    const TArray<Mesh> pieces = GetSheet().Pack();
    ModelDesc model = {.bones = {{}, {ROOT}, {BODY}, {BODY}, {BODY}, {BODY}, {BODY}}};
    Mesh mesh;
    for (uint32_t rim = 0; rim < RIMS; ++rim) mesh += Mesh(pieces[rim]).OnBones({BRONZE + rim});
    for (uint32_t i = 0; i < TILES; ++i) {
        const MeshBones half = {i < TILES / 2 ? RIGHT : LEFT};
        const uint32_t outerGlaze = outer.begin()[i % outer.size()],
                       innerGlaze = inner.begin()[i % inner.size()];
        for (const uint32_t piece : {2 * outerGlaze, 2 * innerGlaze + 1})
            mesh += TurnInDisc(pieces[RIMS + piece], (float(i) + 0.5f) * TILE_TURN).OnBones(half);
    }
    model.meshes.Add({mesh, LookPainted(TEXTURE_REWARDS)});
    for (const auto& [id, part] : {std::pair<uint32_t, Part>{REWARD_SEQUENCE_WHOLE, {WHOLE, 0, GOLD}},
                                   {REWARD_SEQUENCE_CLEARED, {WHOLE, 0, GOLD}},
                                   {REWARD_SEQUENCE_BRONZE, {WHOLE, 0, BRONZE}},
                                   {REWARD_SEQUENCE_SILVER, {WHOLE, 0, SILVER}},
                                   {REWARD_SEQUENCE_GOLD, {WHOLE, 0, GOLD}},
                                   {REWARD_SEQUENCE_FIRST_GOAL, {firstGoal, 0, BRONZE}},
                                   {REWARD_SEQUENCE_SECOND_GOAL, {RIGHT_HALF, 0, BRONZE}},
                                   {REWARD_SEQUENCE_FIRST_JOINS, {LEFT_HALF, RIGHT_HALF, SILVER}},
                                   {REWARD_SEQUENCE_SECOND_JOINS, {RIGHT_HALF, LEFT_HALF, SILVER}}})
        model.sequences.Add(Describe(id, part));
    return ModelWrite(model);
}

}  // namespace

ByteArray MakeRewardTexture() { return TextureFileMake(GetSheet().Bake().Finish(), GR_FORMAT_DXT1); }

ByteArray MakeRewardQuest() { return MakeEmblem({TURQUOISE, LAPIS}, {IVORY, AMBER}); }
ByteArray MakeRewardQuestLogged() { return MakeEmblem({AMBER, IVORY}, {TURQUOISE}); }
// The first goal is a medal too.
ByteArray MakeRewardHardMode() { return MakeEmblem({GARNET, AMETHYST}, {AMBER}, WHOLE); }
ByteArray MakeRewardCountry() { return MakeEmblem({TURQUOISE, AMBER}, {IVORY}); }
ByteArray MakeRewardStory() { return MakeEmblem({LAPIS, IVORY}, {GARNET}); }
ByteArray MakeRewardMission() { return MakeEmblem({AMETHYST, LAPIS}, {IVORY, TURQUOISE}); }
