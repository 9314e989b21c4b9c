// The effects and auras of ConstEffect.h, and effects that the views play on characters automatically.
#include "Sandbox/Content/Spells/Spells.h"

#include "Sandbox/Content/Spells/Tints.h"
#include "Vq/AgentView/Keys/AvFiles.h"
#include "Vq/AgentView/Keys/AvModelKeys.h"
#include "Vq/Const/ConstEffect.h"

namespace {

constexpr Coord3f CHEST = At(0, 0, 46), FEET = At(0, 0, 4);
constexpr float GROUND = 3;          // high enough for most slopes
constexpr float BLAST_RADIUS = 260;  // the range of such skills
constexpr PaintColor DUST = PaintRgb(0xC4B090);

// The hues match those of the skills' icons.
constexpr EffectTint TINTS[CHAR_PROFESSIONS] = {
    TINT_SKY,
    {PaintRgb(0xF0C890), PaintRgb(0x9C5C24), EFFECT_SPRITE_TILE, 1, FOLEY_BLAST},
    {PaintRgb(0xCCEC60), PaintRgb(0x4C8C18), EFFECT_SPRITE_LEAF, 0.2f, FOLEY_BOLT},
    {PaintRgb(0xB0BCFF), PaintRgb(0x4838E0), EFFECT_SPRITE_SHARD, 0.7f, FOLEY_FROST},
    TINT_GOLD,
    TINT_FIRE,
    {PaintRgb(0xFF98DC), PaintRgb(0xA020A0), EFFECT_SPRITE_KNOT, 0, FOLEY_FIZZLE},
    {PaintRgb(0x88ECB0), PaintRgb(0x10805C), EFFECT_SPRITE_FEATHER, 0.15f, FOLEY_BOLT},
    {PaintRgb(0x78E8FF), PaintRgb(0x1068C8), EFFECT_SPRITE_DROP, 0.9f, FOLEY_SPLASH},
    {PaintRgb(0xD0E4F8), PaintRgb(0x486890), EFFECT_SPRITE_SHARD, 0.5f, FOLEY_FROST},
    {PaintRgb(0xFFB890), PaintRgb(0xB84430), EFFECT_SPRITE_BELL, 0, FOLEY_CALL},
};

CEffect Beam(const EffectTint& tint) {
    CEffect beam(1.1f, tint);
    ModelDesc& model = beam.On(AV_POINT_ORIGIN).Sound(FOLEY_SPARK).Drift(CHEST, 14, 0, 30).GetModel();
    model.geometryClass = AV_MODEL_BEAM;
    model.cylinders[0].radius = 1200;  // keeps the beam visible when only its far end is in view
    const auto add = [&](ModelLook look, float halfWidth, float jitter) {
        model.lightning.Add({std::move(look),
                             {.lifetime = {0.25f, 0.3f},
                              .strikeRate = 16,
                              .segmentCount = 14,
                              .halfWidth = halfWidth,
                              .jitter = jitter},
                             {{{CHEST}, GR_LIGHTNING_BALL, {0, 2}, 0.12f}},
                             {{{CHEST}, GR_LIGHTNING_BALL, {0, 5}}},
                             MODEL_LIGHTNING_ENDS_FROM_PARAMS});
    };
    add(LookSmoke(THINGS_BOLT, {{0, PaintPackColor(tint.deep, 0.8f)}, {0.3f, PaintPackColor(tint.deep, 0)}}),
        10, 0.012f);
    add(LookSparks(THINGS_BOLT, {{0, 0xFFFFFFFF}, {0.3f, PaintPackColor(tint.bright, 0)}}), 3.5f, 0.04f);
    return beam;
}

CEffect Shape(EEffectShape shape, const EffectTint& tint) {
    switch (shape) {
        case EFFECT_SHAPE_CAST:
            return CEffect(1.3f, tint)
                .Flash({}, 30)
                .Drift({}, 5, 0, 26, {0, 0.6f}, 4.5f)
                .Sound(FOLEY_CAST)
                .On(AV_POINT_BOTH_HANDS);
        case EFFECT_SHAPE_HIT:
            return CEffect(0.9f, tint)
                .Flash(CHEST, 100, {0, 0.55f})
                .Flash(CHEST, 70, {0, 0.35f}, EFFECT_SPRITE_STAR)
                .Burst(CHEST, 22, 95)
                .Sound(tint.impact)
                .Follows();
        case EFFECT_SHAPE_BLAST:
            return CEffect(1.5f, tint)
                .Disc(EFFECT_SPRITE_RING, {20, GROUND}, {BLAST_RADIUS, 10}, {0, 0.6f})
                .Disc(THINGS_RUNES, {70, GROUND}, {95, GROUND})
                .Veil(70, 90, {0, 0.6f})
                .Flash(At(0, 0, 25), 190, {0, 0.35f})
                .Burst(FEET, 45, 220, 11)
                .Drift(FEET, 130, 70, 70, {0.05f, 0.5f}, 10)
                .Sound(FOLEY_BLAST);
        case EFFECT_SHAPE_BEAM: return Beam(tint);
        case EFFECT_SHAPE_HEAL:
            return CEffect(1.6f, tint)
                .Disc(THINGS_RUNES, {14, GROUND}, {32, GROUND})
                .Whirl(20, 5, 75, 2.5f)
                .Tint(TINT_LIFE)
                .Veil(19, 90)
                .Sound(FOLEY_HEAL)
                .Follows();
        case EFFECT_SHAPE_BOON:
            return CEffect(1.3f, tint)
                .Disc(EFFECT_SPRITE_RING, {30, GROUND}, {17, 72}, {0, 0.8f})
                .Disc(EFFECT_SPRITE_RING, {30, GROUND}, {22, 44}, {0.2f, 1})
                .Drift(FEET, 24, 75, 34, {0, 0.45f})
                .Sound(FOLEY_BOON)
                .Follows();
        case EFFECT_SHAPE_BURDEN:
            return CEffect(1.4f, {PaintMix(tint.bright, tint.deep, 0.55f), tint.deep * 0.45f, tint.mote})
                .Disc(THINGS_RUNES, {42, 100}, {24, 8})
                .Flash(At(0, 0, 70), 80, {0, 0.7f})
                .Drift(At(0, 0, 88), 22, -85, 34, {0, 0.45f}, 8)
                .Sound(FOLEY_BURDEN)
                .Follows();
        default: {
            CEffect call(1.3f, tint);
            for (const float from : {0.0f, 0.15f, 0.3f})
                call.Disc(EFFECT_SPRITE_RING, {10, 58}, {130 - 100 * from, 40}, {from, from + 0.65f});
            return call.Burst(At(0, 0, 62), 12, 80).Sound(FOLEY_CALL).Follows();
        }
    }
}

CEffect Aura(EAura aura) {
    const auto lasting = [](const EffectTint& tint) { return CEffect(4, tint, CEffect::LASTING).Lasts(); };
    const auto level = [](CEffect& effect, FileId texture, float radius) -> CEffect& {
        return effect.Disc(texture, {radius, GROUND}, {radius, GROUND});
    };
    switch (aura) {
        case AURA_MEND: return lasting(TINT_LIFE).Drift(At(0, 0, 15), 19, 45, 9);
        case AURA_SHIELD:
            return lasting({TINT_SKY.bright, TINT_SKY.deep, EFFECT_SPRITE_TILE})
                .Whirl(21, 40, 40, 3)
                .Veil(21, 34);
        case AURA_HASTE:
            return lasting({PAINT_WHITE, TINT_SKY.bright, EFFECT_SPRITE_FEATHER}).Whirl(14, 8, 8, 6);
        case AURA_RALLY: return level(lasting(TINT_GOLD).Drift(FEET, 22, 40, 5), EFFECT_SPRITE_RING, 26);
        case AURA_SAP: return lasting(TINT_GLOOM).Drift(At(0, 0, 55), 15, -40, 10);
        case AURA_HINDER: return level(lasting(TINT_GLOOM).Veil(15, 22), THINGS_RUNES, 24);
        case AURA_BLEEDING: return lasting(TINT_BLOOD).Drift(At(0, 0, 38), 10, -42, 8, {}, 4.5f);
        case AURA_LEADER: return level(lasting(TINT_FIRE).Drift(FEET, 13, 40, 10, {}, 4), THINGS_RUNES, 16);
        default:
            return lasting({PaintRgb(0xFF9CD0), PaintRgb(0x38C8E0), EFFECT_SPRITE_TILE})
                .Drift(At(0, 0, 84), 24, -45, 14, {}, 4);
    }
}

// The effect at the point of a blow, centred at the origin.
CEffect Impact(const EffectTint& tint, float size) {
    return CEffect(0.5f, tint)
        .Flash({}, 36 * size, {0, 0.45f}, EFFECT_SPRITE_STAR)
        .Burst({}, 8 * size, 85, 3.5f);
}

// A column of light above a circle of signs.
CEffect Glory(const EffectTint& tint, EFoley sound) {
    return CEffect(2.6f, tint)
        .Disc(THINGS_RUNES, {15, GROUND}, {52, GROUND})
        .Veil(44, 55)
        .Veil(20, 170, {0.05f, 0.9f})
        .Whirl(28, 4, 110, 4)
        .Flash(At(0, 0, 60), 150, {0.22f, 0.55f}, EFFECT_SPRITE_STAR)
        .Burst(At(0, 0, 70), 36, 130, 8, 0.26f)
        .Sound(sound)
        .Follows();
}

// The views put this effect at the middle of the body.
CEffect LevelGained() {
    CEffect glory = Glory(TINT_GOLD, FOLEY_FANFARE);
    glory.GetModel().sequences[0].motions.Add({.bone = 0, .moves = {{0, AXIS_UP * -36}}});
    return glory;
}

CEffect WarmUp(float seconds) {
    return CEffect(seconds, TINT_GOLD)
        .Disc(THINGS_RUNES, {38, GROUND}, {26, GROUND})
        .Drift(FEET, 26, 40, 14)
        .Follows();
}

void Add(CCatalog& catalog, FileId file, const std::string& name, std::function<CEffect()> make) {
    EffectAdd(catalog, file, name, [make = std::move(make)] { return make().Finish(); });
}

void ListSingles(CCatalog& catalog) {
    const auto fileOf = [](EEffect effect) { return ConstEffectGet(effect).file; };
    Add(catalog, fileOf(EFFECT_DUST), "Dust", [] {
        return CEffect(2, TINT_EARTH)
            .Smoke(At(0, 0, 18), 130, 85, 30, DUST)
            .Burst(FEET, 34, 260, 10)
            .Disc(EFFECT_SPRITE_RING, {20, GROUND}, {220, 10}, {0, 0.35f})
            .Sound(FOLEY_BLAST);
    });
    Add(catalog, fileOf(EFFECT_REVIVAL), "Revival", [] { return Glory(TINT_SKY, FOLEY_HEAL); });
    Add(catalog, fileOf(EFFECT_PUFF), "Puff", [] {
        return CEffect(1.2f, TINT_GLOOM)
            .Smoke(At(0, 0, 12), 30, 50, 9, PAINT_BONE)
            .Smoke(CHEST, 24, 55, 9, PAINT_BONE)
            .Burst(CHEST, 16, 110)
            .Sound(FOLEY_BOLT)
            .Follows();
    });
    Add(catalog, fileOf(EFFECT_ATTACK_SKILL), "AttackSkill", [] {
        return CEffect(0.8f, TINT_SPARKS)
            .Flash({}, 30, {0, 0.6f}, EFFECT_SPRITE_STAR)
            .Drift({}, 4, 0, 30, {0, 0.55f}, 4)
            .On(AV_POINT_BOTH_HANDS);
    });
    Add(catalog, fileOf(EFFECT_SHORT_WARM_UP), "ShortWarmUp", [] { return WarmUp(1.3f); });
    Add(catalog, fileOf(EFFECT_LONG_WARM_UP), "LongWarmUp", [] { return WarmUp(2.6f); });

    Add(catalog, AV_FILE_LEVEL_GAINED, "LevelGained", LevelGained);
    Add(catalog, AV_FILE_HEALED, "Healed", [] {
        return CEffect(1.1f, TINT_LIFE).Drift(At(0, 0, 25), 17, 55, 26, {0, 0.4f});
    });
    Add(catalog, AV_FILE_DRAINED, "Drained", [] {
        return CEffect(1, TINT_GLOOM).Drift(At(0, 0, 55), 14, -45, 22, {0, 0.4f});
    });
    Add(catalog, AV_FILE_SKILL_BROKEN, "SkillBroken", [] {
        return CEffect(0.8f, {PAINT_STEEL, PAINT_SHADE, EFFECT_SPRITE_SHARD, 1})
            .Burst(At(0, 10, 52), 10, 50, 5)
            .Smoke(At(0, 10, 52), 8, 20, 4, PAINT_STONE)
            .Follows();
    });
    Add(catalog, AV_FILE_IMPACT, "Impact", [] { return Impact(TINT_SPARKS, 1); });
    Add(catalog, AV_FILE_IMPACT_PARRIED, "ImpactParried",
        [] { return Impact(TINT_SKY, 1).Sound(FOLEY_FROST); });
    Add(catalog, AV_FILE_IMPACT_CRITICAL, "ImpactCritical", [] {
        return Impact(TINT_FIRE, 1.8f).Flash({}, 60, {0, 0.7f}, EFFECT_SPRITE_RING);
    });
}

// Rings around a character's feet in a liquid. The views play a sequence each for walking and standing.
ModelDesc Ripples(const EffectTint& tint) {
    ModelDesc ripples = CEffect(1.6f, tint)
                            .Disc(EFFECT_SPRITE_RING, {8, 0}, {36, 0}, {0, 0.7f})
                            .Disc(EFFECT_SPRITE_RING, {8, 0}, {26, 0}, {0.35f, 1})
                            .Finish();
    ripples.sequences[0].id = AV_SEQUENCE_RIPPLES_MOVING;
    ripples.sequences.Add(ModelSequenceDesc(ripples.sequences[0]));
    ripples.sequences[1].id = AV_SEQUENCE_RIPPLES_STILL;
    return ripples;
}

void ListUnderfoot(CCatalog& catalog) {
    // Water, mud and lava.
    constexpr EffectTint LIQUIDS[] = {
        {}, TINT_WATER, {PaintRgb(0x8C9860), PaintRgb(0x404C28), EFFECT_SPRITE_DROP, 1.3f}, TINT_FIRE};
    for (size_t type = 0; const auto& [splash, ripples] : AV_FILES_WATER) {
        const EffectTint tint = LIQUIDS[type++];
        if (splash)
            Add(catalog, splash, StrPrintf("Splash%X", splash), [=] {
                return CEffect(0.9f, tint).Veil(13, 26, {0, 0.6f}).Burst(FEET, 20, 75, 4).Sound(FOLEY_SPLASH);
            });
        if (ripples)
            EffectAdd(catalog, ripples, StrPrintf("Ripples%X", ripples), [=] { return Ripples(tint); });
    }
    constexpr PaintColor GROUNDS[] = {DUST, PAINT_PAPER, PAINT_WHITE, PAINT_STONE};
    for (size_t i = 0; i < std::size(AV_FILES_DUST); ++i)
        Add(catalog, AV_FILES_DUST[i].model, StrPrintf("StepDust%u", i),
            [color = GROUNDS[i]] { return CEffect(0.6f, TINT_EARTH).Smoke(At(0, 0, 2), 6, 11, 3, color); });
}

void ListFlourishes(CCatalog& catalog) {
    const auto add = [&](std::span<const FileId> files, const char* name, uint32_t firstTint) {
        for (uint32_t i = 0; i < files.size(); ++i)
            Add(catalog, files[i], StrPrintf("%s%u", name, i),
                [=] { return Glory(TINTS[(firstTint + i) % CHAR_PROFESSIONS], FOLEY_BOON); });
    };
    add(AV_FILES_GRADED, "Graded", CHAR_PROFESSION_MASON);
    add(AV_FILES_INDEXED, "Indexed", CHAR_PROFESSION_NONE);
    add(AV_FILES_GESTURE, "Gesture", CHAR_PROFESSION_GLAZIER);
}

}  // namespace

const EffectTint& EffectGetTint(uint32_t profession) { return TINTS[profession]; }

void SpellsListFiles(CCatalog& catalog) {
    constexpr const char* SHAPE_NAMES[EFFECT_SHAPES] = {"Cast", "Bolt", "Hit",    "Blast", "Beam",
                                                        "Heal", "Boon", "Burden", "Call"};
    for (uint8_t shape = 0; shape < EFFECT_SHAPES; ++shape)
        for (uint32_t profession = 0; profession < CHAR_PROFESSIONS && shape != EFFECT_SHAPE_BOLT;
             ++profession)
            Add(catalog, ConstEffectGet(ConstEffectCompose(EEffectShape{shape}, profession)).file,
                StrPrintf("%s%u", SHAPE_NAMES[shape], profession),
                [=] { return Shape(EEffectShape{shape}, TINTS[profession]); });
    for (uint8_t aura = 0; aura < AURAS_WITH_FILES; ++aura)
        Add(catalog, ConstAuraGet(aura).file, StrPrintf("Aura%u", aura), [=] { return Aura(EAura{aura}); });
    for (const auto list : {ListSingles, ListUnderfoot, ListFlourishes, EffectListSprites, EffectListMarks,
                            EffectListMissiles, EffectListAdornments})
        list(catalog);
}

TArray<FileId> SpellsListModels() {
    TArray<FileId> files = {AV_FILE_TARGET_CURSOR,  AV_FILE_ITEM_MARKER,     AV_FILE_ITEM_CARRIER,
                            AV_FILE_NOCKED_ARROW,   AV_FILE_LEVEL_GAINED,    AV_FILE_HEALED,
                            AV_FILE_DRAINED,        AV_FILE_SKILL_BROKEN,    AV_FILE_IMPACT,
                            AV_FILE_IMPACT_PARRIED, AV_FILE_IMPACT_CRITICAL, AV_FILE_REGION_MARK,
                            AV_FILE_STATUS_MARK};
    const auto add = [&](FileId file) {
        if (file && !std::ranges::count(files, file)) files.Add(file);
    };
    for (uint32_t effect = 0; effect < EFFECTS; ++effect) add(ConstEffectGet(effect).file);
    for (uint32_t aura = 0; aura < AURAS; ++aura) add(ConstAuraGet(aura).file);
    for (uint32_t bang = 0; bang < NPC_BANGS; ++bang) std::ranges::for_each(ConstNpcBangGet(bang).files, add);
    for (const auto& [splash, ripples] : AV_FILES_WATER) add(splash), add(ripples);
    for (const AvDustFile& dust : AV_FILES_DUST) add(dust.model);
    std::ranges::for_each(AV_FILES_FLAG, add);
    return files;
}
