// The sandbox's people and beasts.
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Things/Things.h"
#include "Tests/Gallery/Turntable.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"

namespace {

constexpr GrColorAdjust BLOND = {0.12f, 1, 0.25f, 0.95f, 1.35f}, BLACK = {0, 1, 0, 0.35f, 0.42f},
                        RED = {0, 1, -0.12f, 1.25f, 1.25f}, GREY = {0.15f, 1, 0, 0.12f, 1.1f};
constexpr GrColorAdjust TANNED = {0, 1, 0, 1.2f, 0.85f}, DARK = {0, 1, 0, 1.1f, 0.6f};

HModel Playing(const HModel& model, uint32_t sequence, float phase = 0) {
    const uint32_t index = ModelGetSequenceRange(model, sequence).first;
    ModelPlaySequenceIndex(model, index, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
    ModelAnimate(model, phase * ModelQuerySequence(model, index).seconds, nullptr);
    return model;
}
HModel Resting(const HModel& model) { return Playing(model, GaitSequenceId("stdidl")); }

HModel Armed(const HModel& model) {
    ModelLink(model, PEOPLE_POINT_RIGHT_HAND, ModelCreate(THINGS_SWORD, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
    ModelLink(model, PEOPLE_POINT_SHIELD, ModelCreate(THINGS_SHIELD, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
    return model;
}

}  // namespace

GALLERY_SCENE_OF_SIZE(PeopleFaces, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const struct {
        PeopleLook look;
        DresserStyle style;
        float yaw;
    } sitters[] = {{{PEOPLE_MAN, PEOPLE_LEATHER, 0, PEOPLE_TOUSLED}, {}, 0.3f},
                   {{PEOPLE_MAN, PEOPLE_BARE, 1, PEOPLE_PONYTAIL}, {.hair = BLOND}, -0.6f},
                   {{PEOPLE_MAN, PEOPLE_PLATE, 2, PEOPLE_KNOT}, {DARK, BLACK}, 1.2f},
                   {{PEOPLE_MAN, PEOPLE_ROBE, 3, PEOPLE_LONG}, {.hair = GREY}, -0.2f},
                   {{PEOPLE_WOMAN, PEOPLE_ROBE, 0, PEOPLE_LONG}, {.hair = BLOND}, 0},
                   {{PEOPLE_WOMAN, PEOPLE_LEATHER, 1, PEOPLE_PONYTAIL}, {.hair = RED}, 0.6f},
                   {{PEOPLE_WOMAN, PEOPLE_PLATE, 2, PEOPLE_TOUSLED}, {TANNED, BLACK}, -0.4f},
                   {{PEOPLE_WOMAN, PEOPLE_BARE, 3, PEOPLE_KNOT}, {}, -1.3f}};
    TArray<TurntableView> views;
    for (const auto& [look, style, yaw] : sitters)
        views.Add({Resting(DresserMake(look, style)), yaw, 0.05f, 4.6f, 0.915f});
    const uint32_t talk = GaitSequenceId("xtalk", GAIT_EMOTE);
    ModelAddLayerSequence(views[1].model, talk, 1, MODEL_PLAY_FROZEN);
    ModelSetLayerSequenceTime(views[1].model, talk, 0.8f);
    return TurntableShow(views, 0, 4);
}

GALLERY_SCENE_OF_SIZE(PeopleOutfits, 1280, 720) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const bool isBack : {false, true})
        for (const EPeopleOutfit outfit : {PEOPLE_PLATE, PEOPLE_LEATHER, PEOPLE_ROBE, PEOPLE_BARE})
            for (const EPeopleSex sex : {PEOPLE_MAN, PEOPLE_WOMAN}) {
                const PeopleLook look = {sex, outfit, (outfit + 1) % PEOPLE_FACES,
                                         sex == PEOPLE_MAN ? PEOPLE_TOUSLED : EPeopleHair{outfit}};
                views.Add(
                    {Resting(DresserMake(look, {.hasCape = outfit == PEOPLE_PLATE && sex == PEOPLE_MAN})),
                     isBack ? 2.8f : 0.3f, 0.1f, 1.13f});
            }
    return TurntableShow(views, 0.5f);
}

// Eight phases each.
GALLERY_SCENE_OF_SIZE(PeopleGaits, 1280, 480) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (float i = 0; i < 8; ++i)
        views.Add({Playing(DresserMake({PEOPLE_WOMAN, PEOPLE_ROBE, 0, PEOPLE_LONG}), GaitSequenceId("wlkfor"),
                           i / 8),
                   1.2f, 0.1f});
    for (float i = 0; i < 8; ++i)
        views.Add({Playing(DresserMake({PEOPLE_WOMAN, PEOPLE_LEATHER, 1, PEOPLE_PONYTAIL}),
                           GaitSequenceId("runfor"), i / 8),
                   1.3f, 0.1f});
    return TurntableShow(views);
}

GALLERY_SCENE_OF_SIZE(PeopleAttack, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const float phase : {0.0f, 0.15f, 0.32f, 0.39f, 0.435f, 0.5f, 0.66f, 0.85f})
        views.Add({Playing(Armed(DresserMake({PEOPLE_MAN, PEOPLE_PLATE})),
                           GaitSequenceId("attack", GAIT_SWORD), phase),
                   0.75f, 0.1f, 0.72f, 0.66f});
    return TurntableShow(views, 0, 4);
}

// Joints at their most bent, and the other things that people do.
GALLERY_SCENE_OF_SIZE(PeoplePoses, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const struct {
        uint32_t sequence;
        float phase;
        EPeopleOutfit outfit;
    } poses[] = {{GaitSequenceId("sit"), 0.35f, PEOPLE_BARE},
                 {GaitSequenceId("attack"), 0.3f, PEOPLE_BARE},
                 {GaitSequenceId("runfor"), 0.7f, PEOPLE_BARE},
                 {GaitSequenceId("dance", GAIT_EMOTE), 0.8f, PEOPLE_BARE},
                 {GaitSequenceId("wave", GAIT_EMOTE), 0.4f, PEOPLE_LEATHER},
                 {GaitSequenceId("sitidl"), 0, PEOPLE_LEATHER},
                 {GaitSequenceId("spwrm"), 0, PEOPLE_ROBE},
                 {GaitSequenceId("spcst"), 0.4f, PEOPLE_ROBE},
                 {GaitSequenceId("struck"), 0.17f, PEOPLE_PLATE},
                 {GaitSequenceId("death"), 1, PEOPLE_PLATE}};
    TArray<TurntableView> views;
    for (const auto& [sequence, phase, outfit] : poses) {
        const EPeopleSex sex = views.Count() % 2 ? PEOPLE_WOMAN : PEOPLE_MAN;
        const float yaw = phase == 1 ? 0.25f : 0.7f;
        views.Add(
            {Playing(DresserMake({sex, outfit, 0, sex == PEOPLE_MAN ? PEOPLE_TOUSLED : PEOPLE_PONYTAIL}),
                     sequence, phase),
             yaw, phase == 1 ? 0.6f : 0.15f, 0.92f, 0.55f});
    }
    return TurntableShow(views, 0, 5);
}

// He has run up to where the turntable puts him.
GALLERY_SCENE(PeopleCape) {
    constexpr float STEP = GALLERY_FRAME_MS / 1000.0f;
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const HModel runner = Armed(DresserMake({PEOPLE_MAN, PEOPLE_PLATE}, {.hasCape = true}));
    ModelPlaySequence(runner, GaitSequenceId("runfor", GAIT_SWORD), MODEL_PLAY_CUT);
    for (float framesLeft = 56; framesLeft >= 0; --framesLeft) {
        TArray<HGrModel> unseen;
        ModelMoveTo(runner, AXIS_FORWARD * (-MOVE_RUN_SPEED * STEP * framesLeft));
        ModelUpdate(STEP);
        ModelAnimate(runner, STEP, &unseen);
    }
    return TurntableShow({{runner, 2.1f, 0.25f}});
}

GALLERY_SCENE_OF_SIZE(PeopleDetail, 960, 320) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const PeopleLook& look :
         {PeopleLook{PEOPLE_MAN, PEOPLE_PLATE}, {PEOPLE_WOMAN, PEOPLE_LEATHER, 0, PEOPLE_LONG}})
        for (const float distance : {100.0f, 900.0f, 3000.0f})
            views.Add({.model = Resting(DresserMake(look, {.flags = 0})), .seenFrom = distance});
    return TurntableShow(views);
}

GALLERY_SCENE_OF_SIZE(Beasts, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const auto beast = [](FileId file, const char* sequence, float phase) {
        return Playing(ModelCreate(file, {}, MODEL_CREATE_FULL_DETAIL | MODEL_CREATE_WRAP_LIGHTING),
                       GaitSequenceId(sequence), phase);
    };
    return TurntableShow({{beast(BEASTS_WOLF, "stdidl", 0), 0.7f, 0.15f, 1.25f},
                          {beast(BEASTS_WOLF, "wlkfor", 0.4f), 1.4f, 0.1f, 1.2f},
                          {beast(BEASTS_WOLF, "runfor", 0.33f), 1.5f, 0.1f, 1.1f},
                          {beast(BEASTS_WOLF, "runfor", 0.85f), 1.5f, 0.1f, 1.2f},
                          {beast(BEASTS_WOLF, "stdalt", 0), 0.25f, 0.1f, 2.2f},
                          {beast(BEASTS_WOLF, "attack", 0.39f), 0.9f, 0.1f, 1.1f, 0.6f},
                          {beast(BEASTS_WOLF, "death", 1), -1.2f, 0.6f, 1.2f, 0.2f},
                          {beast(BEASTS_WOLF, "struck", 0.2f), 2.5f, 0.3f, 1.3f},
                          {beast(BEASTS_BIRD, "stdidl", 0), 1.1f, 0.2f, 1.5f},
                          {beast(BEASTS_BIRD, "runfor", 0), 0.8f, 0.2f, 1, 1.2f},
                          {beast(BEASTS_BIRD, "runfor", 0.45f), 0.8f, 0.2f, 1, 1},
                          {beast(BEASTS_BIRD, "wlkfor", 0), 2.6f, 0.8f, 1.1f, 1}},
                         0, 4);
}
