// What fights are made of: monsters, gadgets, effects and marks.
#include "Engine/Sound/Snd.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Model/ModelFiles.h"
#include "Sandbox/Rules/Creatures.h"
#include "Tests/Gallery/Turntable.h"

namespace {

// Run up to a phase of the sequence, or of its first, in steps so that its particles are on their way.
HModel ShowEffect(FileId file, const char* sequence, float phase) {
    constexpr float STEP = GALLERY_FRAME_MS / 1000.0f;
    const HModel model = ModelCreate(file, {}, TURNTABLE_CREATE_FLAGS);
    const ModelSequenceRange range = ModelGetSequenceRange(model, SndKeyFromName(sequence));
    const uint32_t index = range.count ? range.first : 0;
    ModelPlaySequenceIndex(model, index, MODEL_PLAY_CUT | MODEL_PLAY_ONCE);
    ModelAnimate(model, phase * ModelQuerySequence(model, index).seconds - STEP, nullptr);
    return model;
}

GalleryScene ShowEffects(std::initializer_list<const char*> names, float seconds) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const char* name : names)
        views.Add({ModelCreate(ContentGetCatalog().Find(std::string("Spells/") + name)->fileId, {},
                               TURNTABLE_CREATE_FLAGS),
                   0.5f, 0.35f, 1, 0.4f});
    return TurntableShow(views, seconds, 6);
}

}  // namespace

GALLERY_SCENE_OF_SIZE(Monsters, 1320, 900) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    constexpr std::pair<const char*, float> POSES[] = {
        {"ustdidl", 0.1f}, {"urunfor", 0.4f}, {"uattack", 0.3f}, {"uattack", 0.49f}, {"udeath", 1}};
    TArray<TurntableView> views;
    for (uint32_t monster = MONSTER_PACK_LEADER; monster < MONSTER_KINDS; ++monster)
        for (const auto& [sequence, phase] : POSES)
            views.Add({ShowEffect(MonsterGetModelFile(EMonster{monster}), sequence, phase),
                       views.Count() % 5 ? 1 : 0.5f, 0.25f, 0.9f});
    return TurntableShow(views, 0, 5);
}

GALLERY_SCENE_OF_SIZE(Gadgets, 900, 480) {
    ModelEffectsLoad(MODEL_FILE_EFFECTS);
    TArray<TurntableView> views;
    for (const bool isUsed : {false, true})
        for (const EGadget gadget : {GADGET_CHEST, GADGET_LEVER, GADGET_CATAPULT}) {
            const bool throws = isUsed && gadget == GADGET_CATAPULT;
            views.Add({ShowEffect(GadgetGetModelFile(gadget),
                                  throws   ? "ilaunch"
                                  : isUsed ? "iactiq"
                                           : "ideact",
                                  throws ? 0.3f : 1),
                       0.8f, 0.35f, 0.85f});
        }
    return TurntableShow(views, 0, 3);
}

GALLERY_SCENE_OF_SIZE(SpellsPassing, 1200, 600) {
    return ShowEffects(
        {"Hit2", "Hit5", "Hit8", "Blast5", "Blast3", "Heal4", "Boon7", "Burden6", "Call10", "Cast3",
         "Revival", "Dust", "Puff", "Healed", "ImpactCritical", "SplashA823", "Cursor", "LongWarmUp"},
        0.3f);
}

GALLERY_SCENE_OF_SIZE(SpellsLasting, 1200, 800) {
    return ShowEffects({"Aura0",   "Aura1",      "Aura2",   "Aura3",       "Aura4",       "Aura5",
                        "Aura6",   "Aura7",      "Aura8",   "Bolt3",       "Spit",        "Arrow",
                        "Bang0_1", "Bang1_1",    "Bang2_1", "Bang3_1",     "Bang6_1",     "Bang7_1",
                        "Flag0",   "ItemMarker", "Stone",   "Weapon25824", "Weapon5A2CC", "DanceProp42874"},
                       1.2f);
}
