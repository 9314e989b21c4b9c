// The attributes that players buy with points, and their professions.
//
//     for (const ECharAttrib attribute : ConstAttribGetOfProfession(profession)) AddRow(attribute);
#pragma once

#include <span>

#include "Vq/Const/ConstChar.h"

enum ECharAttrib : uint8_t {
    ATTRIB_DRAUGHT,
    ATTRIB_EMBER,
    ATTRIB_SLAG,
    ATTRIB_GLAZE,
    ATTRIB_KINDLING,
    ATTRIB_VIGIL,
    ATTRIB_WICK,
    ATTRIB_GLARE,
    ATTRIB_KNOTS,
    ATTRIB_FRAYING,
    ATTRIB_DARNING,
    ATTRIB_NEEDLEWORK,
    ATTRIB_LOOM,
    ATTRIB_SHARDS,
    ATTRIB_MIRRORS,
    ATTRIB_PRISMS,
    ATTRIB_CLARITY,
    ATTRIB_BEDROCK,
    ATTRIB_SWORDPLAY,
    ATTRIB_RAMPART,
    ATTRIB_HAMMERFALL,
    ATTRIB_MORTAR,
    ATTRIB_GLAIVEWORK,
    ATTRIB_LONG_ROAD,
    ATTRIB_WEATHER_EYE,
    ATTRIB_HEDGE_LORE,
    ATTRIB_SPARE_FIRST,
    ATTRIB_FLETCHING = 29,
    ATTRIB_SNARES,
    ATTRIB_BIRDSONG,
    ATTRIB_BRINE,
    ATTRIB_MIST,
    ATTRIB_SPRINGWATER,
    ATTRIB_PATIENCE,
    ATTRIB_UNDERTOW,
    ATTRIB_KNIFEWORK,
    ATTRIB_WHETTING,
    ATTRIB_SLEIGHT,
    ATTRIB_TEMPER,
    ATTRIB_FLAILWORK,
    ATTRIB_PEALS,
    ATTRIB_KNELLS,
    ATTRIB_RESONANCE,
    // Requirements of items that any attribute of the casters fulfils: of all five, or of a single
    // profession.
    ATTRIB_OF_CASTER,
    ATTRIB_OF_KILNWRIGHT,
    ATTRIB_OF_LAMPLIGHTER,
    ATTRIB_OF_WEAVER,
    ATTRIB_OF_GLAZIER,
    ATTRIB_OF_TIDEWARDEN,
    CHAR_ATTRIBS,
    ATTRIB_NONE = CHAR_ATTRIBS,
};

// CHAR_PROFESSION_ANY if the attribute belongs to no profession.
ECharProfession ConstAttribGetProfession(uint32_t attribute);
TextId ConstAttribGetName(uint32_t attribute);
TextId ConstAttribGetDescription(uint32_t attribute);
// A primary attribute needs its profession as the character's primary one.
bool ConstAttribIsPrimary(uint32_t attribute);

// In display order.
std::span<const ECharAttrib> ConstAttribGetOfProfession(uint32_t profession);
// Iterates over the same list. The cursor starts at 0; the end is ATTRIB_NONE.
ECharAttrib ConstAttribNextOfProfession(uint32_t profession, uint32_t& cursor);
