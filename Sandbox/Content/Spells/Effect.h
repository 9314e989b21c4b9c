// Tools for making effects from a few kinds of layers. Each layer is visible for a part of the effect's time.
// The origin is between the character's feet.
//
//     CEffect hit(0.8f, EffectGetTint(profession));
//     hit.Flash(At(0, 0, 45), 60, {0, 0.4f}).Burst(At(0, 0, 45), 20, 90).Sound(FOLEY_SPARK);
//     return ModelWrite(hit.Follows().Finish());
#pragma once

#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Foley/Foley.h"
#include "Sandbox/Content/Model/ModelDesc.h"
#include "Sandbox/Content/Paint/Color.h"
#include "Sandbox/Content/Things/Things.h"

// Textures, in addition to those of Things.h.
enum : FileId {
    EFFECT_SPRITE_RING = 0x205000,
    EFFECT_SPRITE_STAR,
    // Motes: grey, for tinting.
    EFFECT_SPRITE_TILE,
    EFFECT_SPRITE_LEAF,
    EFFECT_SPRITE_SHARD,
    EFFECT_SPRITE_FLAME,
    EFFECT_SPRITE_KNOT,
    EFFECT_SPRITE_FEATHER,
    EFFECT_SPRITE_DROP,
    EFFECT_SPRITE_BELL,
    EFFECT_SPRITE_TWINKLE,
};
constexpr FileId EFFECT_FIRST_MARK_TEXTURE = 0x205100, EFFECT_FIRST_MISSILE_TEXTURE = 0x205200;

struct EffectTint {
    PaintColor bright, deep;
    FileId mote = EFFECT_SPRITE_TWINKLE;
    float weight = 0;  // of motes: from −1, rising, to 1, falling
    EFoley impact = FOLEY_SPARK;
};
const EffectTint& EffectGetTint(uint32_t profession);

// A part of the effect's time.
struct EffectSpan {
    float from = 0, to = 1;
};

class CEffect {
public:
    enum EKind { ONCE, LASTING };  // the layers of a lasting effect pulse, and don't fade out
    CEffect(float seconds, const EffectTint& tint, EKind kind = ONCE);

    // Sets the tint of the following layers.
    CEffect& Tint(const EffectTint& tint);

    // A light that faces the camera.
    CEffect& Flash(const Coord3f& at, float size, EffectSpan span = {}, FileId texture = THINGS_GLOW);
    // A horizontal, rotating picture that moves from one radius and height to another.
    CEffect& Disc(FileId texture, Coord2f from, Coord2f to, EffectSpan span = {});
    // Rays of light that grow from a circle on the ground.
    CEffect& Veil(float radius, float height, EffectSpan span = {});
    // Motes that fly apart at once.
    CEffect& Burst(const Coord3f& at, float count, float speed, float size = 7, float phase = 0);
    // Motes that start in a circle, or in a ball if they neither rise nor sink.
    CEffect& Drift(const Coord3f& at, float radius, float rise, float perSecond, EffectSpan span = {0, 0.6f},
                   float size = 6);
    // Two trails of motes that wind around the centre, from one height to another.
    CEffect& Whirl(float radius, float from, float to, float turns, EffectSpan span = {0, 0.65f});
    // Clouds of smoke that spread from a circle.
    CEffect& Smoke(const Coord3f& at, float radius, float size, float count, const PaintColor& color);
    // A glow that stays behind when the origin moves.
    CEffect& Tail(float size);
    CEffect& Sound(EFoley sound);

    // Attaches the effect to its character, and keeps it upright.
    CEffect& Follows();
    // Attaches the effect to this point of its character.
    CEffect& On(uint32_t point);
    CEffect& Lasts();  // for linked effects on the ground below their character

    ModelDesc& GetModel() { return m_model; }
    ModelDesc Finish() { return std::move(m_model); }

private:
    template <class Function>
    auto Keys(Function&& function) const {
        return ModelKeysOf(m_seconds, 32, function);
    }
    uint32_t AddBone(const Coord3f& pivot, uint32_t flags = 0);
    void AddSheet(const Mesh& mesh, FileId texture, EffectSpan span, float cover);
    void AddCloud(ModelCloudDesc cloud, EffectSpan span);
    ModelCloudDesc DescribeMotes(float size, float lifetime) const;
    ModelSequenceDesc& GetSequence() { return m_model.sequences[0]; }

    float m_seconds;
    EffectTint m_tint;
    EKind m_kind;
    ModelDesc m_model;
};

// Register the files of this area.
void EffectAdd(CCatalog& catalog, FileId file, const std::string& name, std::function<ModelDesc()> describe);
void EffectListSprites(CCatalog& catalog);
void EffectListMarks(CCatalog& catalog);
void EffectListMissiles(CCatalog& catalog);
void EffectListAdornments(CCatalog& catalog);
