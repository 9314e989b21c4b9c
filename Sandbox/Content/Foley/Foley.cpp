#include "Sandbox/Content/Foley/Foley.h"

#include "Base/Rtl/Str.h"
#include "Sandbox/Content/Audio/ScriptWriter.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Foley/Clips.h"
#include "Vq/AgentView/Keys/AvFiles.h"

namespace {

constexpr uint32_t TAKES = 2;
constexpr FileId FIRST_CLIP = 0x206100, FIRST_IMPACT_CLIP = 0x206200, FIRST_CRY_CLIP = 0x206300;
constexpr FileId COMBAT_CLIP = FOLEY_FILE_COMBAT_MUSIC + 1;

// The first take of a sound.
FileId GetClip(EFoley sound) { return FIRST_CLIP + sound * TAKES; }
FileId GetClip(EClipWeapon weapon, uint32_t material) {
    return FIRST_IMPACT_CLIP + (weapon * uint32_t(AV_MATERIALS) + material) * TAKES;
}

struct Cue {
    FileId clip;
    int32_t pitchPercent = 100;
    const char* category = "fight";
};

CScriptWriter& Play(CScriptWriter& script, const Cue& cue) {
    constexpr int32_t SPREAD = 5, FIGHT_FEET = 160;
    for (uint32_t take = 0; take < TAKES; ++take) script.Name(cue.clip + take);
    script.Category(cue.category)
        .PushRandom(cue.pitchPercent - SPREAD, cue.pitchPercent + SPREAD)
        .Do(OP_PITCH);
    // Blows keep their volume as far as the camera is from them.
    if (std::string_view(cue.category) == "fight") script.Push(FIGHT_FEET).Do(OP_RANGE);
    return script.PushRandom(0, TAKES - 1).Do(OP_PLAY).Do(OP_WAITCHILD);
}

// Several rows of the views' tables can have the same file. The first one counts.
void AddCue(CCatalog& catalog, FileId file, const Cue& cue) {
    if (!file || catalog.Find(file)) return;
    catalog.Add(file, StrPrintf("Foley/Cue%X", file), [=] {
        CScriptWriter script;
        return Play(script, cue).Save();
    });
}

void AddTakes(CCatalog& catalog, FileId first, std::function<ByteArray(uint32_t seed)> make) {
    for (uint32_t take = 0; take < TAKES; ++take)
        catalog.Add(first + take, StrPrintf("Foley/Clip%X", first + take), [=] { return make(take); });
}

// An arrow becomes audible when it comes near.
ByteArray WriteWhoosh() {
    CScriptWriter script;
    script.Push(1).Do(OP_WAIT).Push(int32_t(AV_SOUND_VAR_WHOOSH_DELAY_MS)).Do(OP_GETVAR).Do(OP_WAIT);
    return Play(script, {GetClip(FOLEY_SWING), 160}).Save();
}

ByteArray WriteCombatMusic() {
    constexpr int32_t POLL_MS = 100, FADE_MS = 2500;
    CScriptWriter script;
    const auto pushIsCombat = [&]() -> auto& {
        return script.Do(OP_PUSHEVENT).Push(AV_MUSIC_STATE_COMBAT).Do(OP_EQ);
    };
    const uint16_t ended = script.Here();
    script.Push(AV_MUSIC_FUNCTION_MAY_CALM_DOWN).Do(OP_CALL);
    const uint16_t calm = script.Here();
    script.Push(POLL_MS).Do(OP_WAIT);
    pushIsCombat().Jump(OP_JZ, calm).Category("tune").Push(script.Name(COMBAT_CLIP)).Do(OP_PLAY);
    const uint16_t playing = script.Here();
    script.Push(POLL_MS).Do(OP_WAIT).Do(OP_PUSHMUSIC).Jump(OP_JZ, ended);
    return pushIsCombat().Jump(OP_JNZ, playing).Push(FADE_MS).Do(OP_MUSICFADE).Jump(OP_JMP, calm).Save();
}

void ListImpacts(CCatalog& catalog) {
    for (const EClipWeapon weapon : {CLIP_POINT, CLIP_BLUNT, CLIP_EDGE})
        for (uint32_t material = 0; material < AV_MATERIALS; ++material)
            AddTakes(catalog, GetClip(weapon, material),
                     [=](uint32_t seed) { return ClipMakeImpact(weapon, EAvMaterial{material}, seed); });

    // In the order of the weapons' classes: arrows, hammers, glaives, knives, flails, javelins and swords.
    constexpr std::pair<EClipWeapon, int32_t> CLASSES[] = {
        {CLIP_POINT, 110}, {CLIP_BLUNT, 100}, {CLIP_EDGE, 85}, {CLIP_EDGE, 125},
        {CLIP_BLUNT, 85},  {CLIP_POINT, 85},  {CLIP_EDGE, 100}};
    for (size_t row = 0; const auto& [weapon, pitch] : CLASSES) {
        for (uint32_t material = 0; material < AV_MATERIALS; ++material)
            AddCue(catalog, AV_SOUND_IMPACTS[row][material], {GetClip(weapon, material), pitch});
        AddCue(catalog, AV_SOUND_CROWDS[AV_IMPACT_FIRST_TABLE_CLASS + row++],
               {GetClip(weapon, AV_MATERIAL_PLATE), 75});
    }
    constexpr EFoley ELEMENTS[] = {FOLEY_FIZZLE, FOLEY_FROST, FOLEY_BURDEN, FOLEY_BOLT,
                                   FOLEY_SPARK,  FOLEY_FIRE,  FOLEY_BOON};
    for (size_t i = 0; i < std::size(ELEMENTS); ++i)
        AddCue(catalog, AV_SOUND_FIXED_IMPACTS[i], {GetClip(ELEMENTS[i]), 115});
    AddCue(catalog, AV_SOUND_SCRIPTED_IMPACT, {GetClip(FOLEY_SWING), 80});
    AddCue(catalog, AV_SOUND_EFFECT_FILES[AV_SOUND_EFFECT_SKILL_STOPPED], {GetClip(FOLEY_FIZZLE)});
    catalog.Add(AV_SOUND_WHOOSH, "Foley/Whoosh", WriteWhoosh);
}

void ListGear(CCatalog& catalog) {
    for (const auto& [material, files] : AV_SOUND_ARMOR_STEPS) {
        const bool isMetal = material == AV_MATERIAL_PLATE || material == AV_MATERIAL_MAIL;
        const bool isStiff = material == AV_MATERIAL_PLATE || material == AV_MATERIAL_LEATHER;
        for (const FileId file : files)
            AddCue(catalog, file,
                   {GetClip(isMetal ? FOLEY_JINGLE : FOLEY_RUSTLE), isStiff ? 70 : 100, "steps"});
    }
    const std::pair<AvItemSounds, Cue> items[] = {
        {AV_SOUNDS_ITEM, {GetClip(FOLEY_STEP_EARTH), 120}},
        {AV_SOUNDS_ARMOR, {GetClip(CLIP_POINT, AV_MATERIAL_MAIL), 85}},
        {AV_SOUNDS_HEAVY, {GetClip(CLIP_BLUNT, AV_MATERIAL_PLATE), 70}},
        {AV_SOUNDS_METAL, {GetClip(FOLEY_COINS), 60}},
        {AV_SOUNDS_WOOD, {GetClip(FOLEY_STEP_STONE), 150}},
        {AV_SOUNDS_CLOTH, {GetClip(FOLEY_RUSTLE), 80}},
        {AV_SOUNDS_VIAL, {GetClip(FOLEY_FROST), 150}},
        {AV_SOUNDS_COINS, {GetClip(FOLEY_COINS)}}};
    for (const auto& [sounds, cue] : items) {
        AddCue(catalog, sounds.landing, cue);
        AddCue(catalog, sounds.pickUp, {cue.clip, cue.pitchPercent * 6 / 5});
    }
}

}  // namespace

FoleyKeys FoleyListVoice(EFoleyVoice voice) {
    return {{AV_SOUND_KEYS_MODEL[AV_MODEL_SOUND_EFFORT], FoleyGetCry(voice, FOLEY_CRY_EFFORT)},
            {AV_SOUND_KEYS_MODEL[AV_MODEL_SOUND_LIGHT_PAIN], FoleyGetCry(voice, FOLEY_CRY_PAIN)},
            {AV_SOUND_KEYS_MODEL[AV_MODEL_SOUND_PAIN], FoleyGetCry(voice, FOLEY_CRY_PAIN)},
            {AV_SOUND_KEYS_MODEL[AV_MODEL_SOUND_GREAT_PAIN], FoleyGetCry(voice, FOLEY_CRY_DEATH)}};
}

FoleyKeys FoleyListSteps() {
    constexpr uint32_t TILE_FLOOR = 3, TILE_SHALLOWS = 8, TILE_DEEP_WATER = 9;
    FoleyKeys keys;
    for (uint32_t tile = 1; tile <= AV_SOUND_TILE_TYPES; ++tile) {
        const EFoley step = tile == TILE_FLOOR                                 ? FOLEY_STEP_STONE
                            : tile == TILE_SHALLOWS || tile == TILE_DEEP_WATER ? FOLEY_STEP_WATER
                                                                               : FOLEY_STEP_EARTH;
        for (uint32_t kind = 1; kind <= AV_SOUND_FOOT_KINDS; ++kind)
            for (const uint32_t foot : {0, 1})
                keys.Add({AvSoundGetFootstepKey(tile, kind, foot), FoleyGetFile(step)});
    }
    return keys;
}

FoleyKeys FoleyListSwing(EFoley swing) {
    return {{AV_SOUND_KEYS_MODEL[AV_MODEL_SOUND_SWING], FoleyGetFile(swing)}};
}

void FoleyListFiles(CCatalog& catalog) {
    for (uint32_t i = 0; i < FOLEY_KINDS; ++i) {
        const EFoley sound{i};
        AddTakes(catalog, GetClip(sound), [=](uint32_t seed) { return ClipMake(sound, seed); });
        AddCue(catalog, FoleyGetFile(sound),
               {GetClip(sound), 100, sound >= FOLEY_STEP_EARTH ? "steps" : "fight"});
        AddCue(catalog, FoleyGetWindowFile(sound), {GetClip(sound), 100, "ui"});
    }
    for (uint32_t i = 0; i < uint32_t(FOLEY_VOICES) * FOLEY_CRIES; ++i) {
        const EFoleyVoice voice{i / FOLEY_CRIES};
        const EFoleyCry cry{i % FOLEY_CRIES};
        AddTakes(catalog, FIRST_CRY_CLIP + i * TAKES,
                 [=](uint32_t seed) { return ClipMakeCry(voice, cry, seed); });
        AddCue(catalog, FoleyGetCry(voice, cry), {FIRST_CRY_CLIP + i * TAKES});
    }
    ListImpacts(catalog);
    ListGear(catalog);
    catalog.Add(FOLEY_FILE_COMBAT_MUSIC, "Foley/CombatScript", WriteCombatMusic);
    catalog.Add(COMBAT_CLIP, "Foley/Combat", ClipMakeCombatMusic);
}
