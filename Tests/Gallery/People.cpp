// The sandbox's people and beasts.
#include "Sandbox/Content/Beasts/Beasts.h"
#include "Sandbox/Content/Gait/Gait.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Rules/Townsfolk.h"
#include "Tests/Gallery/Actor.h"
#include "Tests/Gallery/Turntable.h"
#include "Tests/Sandbox/Content/PeopleFixture/Dresser.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/Const/ConstItemColor.h"

namespace {

constexpr DresserLook KNIGHT = {.grade = OUTFIT_GRAND, .showsHeadgear = false};
constexpr DresserLook FOWLER = {WOMAN, CHAR_PROFESSION_FOWLER, OUTFIT_STARTER, 3};
constexpr DresserLook WEAVER = {WOMAN, CHAR_PROFESSION_WEAVER, OUTFIT_STARTER, 2};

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

// Men, then women.
GalleryScene ShowProfessions(EOutfitGrade grade, bool isFront) {
    constexpr uint16_t DYES[CHAR_PROFESSIONS] = {0, 2, 5, 11, 5, 8, 4, 3, 2, 5, 4};
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const ECharSex sex : {MAN, WOMAN})
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession) {
            const HModel model = DresserMake({sex, profession, grade, DYES[profession], 3 * sex,
                                              grade + 2 * sex, 3 * profession % 7, profession % 5});
            ModelSetScale(model, 1);
            views.Add({Resting(model), isFront ? 0.3f : 2.8f, 0.1f, 1.05f, 0.56f});
        }
    return TurntableShow(views, 0, CHAR_PROFESSIONS - 1);
}

// The mason's lists have nearly all that there is.
GalleryScene ShowHeads(bool ofHair) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const ECharSex sex : {MAN, WOMAN})
        for (uint32_t i = 0; i < 24; ++i) {
            const HModel model =
                DresserMake({sex, CHAR_PROFESSION_MASON, OUTFIT_STARTER, 0, i + 7 * sex * (i > 8),
                             ofHair ? i + 2 * (i > 11) : 7 * i % 24, 5 * i % 24, i * 22 / 24, false});
            ModelSetScale(model, 1);
            views.Add({Resting(model), ofHair ? 0.9f + 0.9f * float(i % 2) : 0.35f, 0.05f,
                       ofHair ? 3.6f : 5.6f, 0.92f});
        }
    return TurntableShow(views, 0, 12);
}

}  // namespace

GALLERY_SCENE_OF_SIZE(PeopleFaces, 1440, 600) { return ShowHeads(false); }
GALLERY_SCENE_OF_SIZE(PeopleHair, 1440, 560) { return ShowHeads(true); }
GALLERY_SCENE_OF_SIZE(PeopleStarters, 1440, 640) { return ShowProfessions(OUTFIT_STARTER, true); }
GALLERY_SCENE_OF_SIZE(PeopleGrand, 1440, 640) { return ShowProfessions(OUTFIT_GRAND, true); }
GALLERY_SCENE_OF_SIZE(PeopleStartersBehind, 1080, 480) { return ShowProfessions(OUTFIT_STARTER, false); }
GALLERY_SCENE_OF_SIZE(PeopleGrandBehind, 1080, 480) { return ShowProfessions(OUTFIT_GRAND, false); }

GALLERY_SCENE_OF_SIZE(PeopleTownsfolk, 1080, 640) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (uint32_t kind = 0; kind < TOWNSFOLK_KINDS; ++kind)
        views.Add({Resting(ModelCreate(TownsfolkGetModelFile(ETownsfolk{kind}), {},
                                       TURNTABLE_CREATE_FLAGS | MODEL_CREATE_WRAP_LIGHTING)),
                   0.3f, 0.1f, 1.05f, 0.55f});
    return TurntableShow(views, 0, (TOWNSFOLK_KINDS + 1) / 2);
}

// One outfit in every dye, and behind it capes of every shape, trim and team.
GALLERY_SCENE_OF_SIZE(PeopleColors, 1400, 520) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (uint16_t dye = 0; dye < ITEM_COLORS; ++dye)
        views.Add(
            {Resting(DresserMake({WOMAN, CHAR_PROFESSION_WEAVER, OUTFIT_STARTER, dye})), 0.3f, 0.1f, 1.15f});
    for (uint32_t i = 0; i < ITEM_COLORS; ++i) {
        const HComposite wearer = DresserCreate({});
        if (i)
            CpsSetTabard(wearer,
                         {i * 83 + 3, i * 83 + 8, 0x4F + i % 2 * 0x50, i % GUILD_TABARD_SHAPES,
                          i * 7 % GUILD_TABARD_PATTERNS, i * 13, i},
                         i == 1);
        else
            CpsSetTeamColor(wearer, 2);
        views.Add({Resting(DresserFinish(wearer)), MATH_PI, 0.1f, 1.15f});
    }
    return TurntableShow(views, 0.3f, ITEM_COLORS);
}

// Eight phases each.
GALLERY_SCENE_OF_SIZE(PeopleGaits, 1280, 720) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (float i = 0; i < 8; ++i)
        views.Add({Playing(DresserMake(WEAVER), GaitSequenceId("wlkfor"), i / 8), 1.2f, 0.1f});
    for (float i = 0; i < 8; ++i)
        views.Add({Playing(DresserMake(FOWLER), GaitSequenceId("runfor"), i / 8), 1.3f, 0.1f});
    for (float i = 0; i < 8; ++i)
        views.Add({Playing(DresserMake({MAN, CHAR_PROFESSION_LAMPLIGHTER, OUTFIT_GRAND}),
                           GaitSequenceId("runfor"), i / 8),
                   1.3f, 0.1f});
    return TurntableShow(views);
}

GALLERY_SCENE_OF_SIZE(PeopleAttack, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const float phase : {0.0f, 0.15f, 0.32f, 0.39f, 0.435f, 0.5f, 0.66f, 0.85f})
        views.Add({Playing(Armed(DresserMake(KNIGHT)), GaitSequenceId("attack", GAIT_SWORD), phase), 0.75f,
                   0.1f, 0.72f, 0.66f});
    return TurntableShow(views, 0, 4);
}

// Each kind of weapon at rest, ready, drawn back, striking and following through.
GALLERY_SCENE_OF_SIZE(PeopleWeapons, 1200, 1200) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    constexpr struct {
        EGaitStyle style;
        EItemModel weapon;
        bool isInLeft, isInRight;
    } ARMS[] = {{GAIT_POLE, ITEM_MODEL_GLAIVE, true, false}, {GAIT_FLAIL, ITEM_MODEL_FLAIL, true, false},
                {GAIT_BOW, ITEM_MODEL_BOW, true, false},     {GAIT_STAFF, ITEM_MODEL_STAFF, false, true},
                {GAIT_KNIVES, ITEM_MODEL_KNIFE, true, true}, {GAIT_JAVELIN, ITEM_MODEL_JAVELIN, false, true}};
    TArray<TurntableView> views;
    for (const auto& [style, weapon, isInLeft, isInRight] : ARMS)
        for (const float phase : {-1.0f, 0.0f, 0.3f, 0.44f, 0.6f}) {
            const HModel model = DresserMake(style == GAIT_BOW ? FOWLER : KNIGHT);
            const auto hold = [&](uint32_t point, FileId file) {
                ModelLink(model, point, ModelCreate(file, {}, MODEL_CREATE_NO_TEXTURE_WAIT));
            };
            if (isInLeft) hold(PEOPLE_POINT_LEFT_HAND, ConstItemGetModelFile(weapon));
            if (isInRight) hold(PEOPLE_POINT_RIGHT_HAND, ConstItemGetModelFile(weapon));
            if (style == GAIT_BOW && phase > 0 && phase < 0.5f)
                hold(PEOPLE_POINT_RIGHT_HAND, AV_FILE_NOCKED_ARROW);
            const uint32_t sequence = phase < 0 ? GaitSequenceId("stdidl", style == GAIT_FLAIL    ? GAIT_POLE
                                                                           : style == GAIT_KNIVES ? GAIT_SWORD
                                                                                                  : style)
                                                : GaitSequenceId("attack", style);
            views.Add({Playing(model, sequence, std::max(phase, 0.0f)), 1.05f, 0.12f, 0.8f, 0.58f});
        }
    return TurntableShow(views, 0, 5);
}

GALLERY_SCENE_OF_SIZE(PeopleGestures, 1260, 520) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const char* name : {"ebow", "echeer", "eyawn", "ebored", "estretc", "eponder", "eprimp", "enodoff",
                             "upickup", "utrtidl", "usptrap", "uspslo", "uspfast", "cspwrm"})
        views.Add({Playing(DresserMake(views.Count() % 2 ? FOWLER : KNIGHT), SndKeyFromName(name), 0.44f),
                   0.7f, 0.12f, 0.85f, 0.58f});
    return TurntableShow(views, 0, 7);
}

// Dying, in mail and in a robe, and a spell.
GALLERY_SCENE_OF_SIZE(PeopleFalls, 1260, 640) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    const auto addStrip = [&](const DresserLook& look, const char* name) {
        for (const float phase : {0.08f, 0.24f, 0.4f, 0.55f, 0.7f, 1.0f})
            views.Add({Playing(DresserMake(look), GaitSequenceId(name), phase), 0.9f, 0.2f, 0.9f, 0.48f});
    };
    addStrip(KNIGHT, "death");
    addStrip(WEAVER, "death");
    addStrip(WEAVER, "spcst");
    return TurntableShow(views, 0, 6);
}

// Joints at their most bent, and the other things that people do.
GALLERY_SCENE_OF_SIZE(PeoplePoses, 960, 540) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const struct {
        uint32_t sequence;
        float phase;
        uint32_t profession;  // none: bare
    } poses[] = {{GaitSequenceId("sit"), 0.35f, 0},
                 {GaitSequenceId("attack"), 0.3f, 0},
                 {GaitSequenceId("runfor"), 0.7f, 0},
                 {GaitSequenceId("dance", GAIT_EMOTE), 0.8f, 0},
                 {GaitSequenceId("wave", GAIT_EMOTE), 0.4f, CHAR_PROFESSION_FOWLER},
                 {GaitSequenceId("sitidl"), 0, CHAR_PROFESSION_FOWLER},
                 {GaitSequenceId("spwrm"), 0, CHAR_PROFESSION_WEAVER},
                 {GaitSequenceId("spcst"), 0.4f, CHAR_PROFESSION_WEAVER},
                 {GaitSequenceId("struck"), 0.17f, CHAR_PROFESSION_MASON},
                 {GaitSequenceId("death"), 1, CHAR_PROFESSION_MASON}};
    TArray<TurntableView> views;
    for (const auto& [sequence, phase, profession] : poses) {
        const ECharSex sex = views.Count() % 2 ? WOMAN : MAN;
        const DresserLook look =
            profession ? DresserLook{sex, profession} : DresserLook{.sex = sex, .grade = {}};
        const float yaw = phase == 1 ? 0.25f : 0.7f;
        views.Add(
            {Playing(DresserMake(look), sequence, phase), yaw, phase == 1 ? 0.6f : 0.15f, 0.92f, 0.55f});
    }
    return TurntableShow(views, 0, 5);
}

// The knight has run up to where the turntable puts him.
GALLERY_SCENE(PeopleCape) {
    constexpr float STEP = GALLERY_FRAME_MS / 1000.0f;
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    const HComposite knight = DresserCreate(KNIGHT);
    CpsSetTabard(knight, {.backgroundColor = 0x16, .emblemColor = 0x9F, .shape = 1, .emblem = 1, .style = 2},
                 0);
    const HModel runner = Armed(DresserFinish(knight));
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
    for (DresserLook look : {KNIGHT, FOWLER}) {
        look.flags = 0;
        for (const float distance : {100.0f, 900.0f, 3000.0f})
            views.Add({.model = Resting(DresserMake(look)), .seenFrom = distance});
    }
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
