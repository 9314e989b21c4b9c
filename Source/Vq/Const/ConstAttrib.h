// The attributes that points are spent on, and the professions that own them.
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
    // What an item may require in place of one attribute: one of any of the five casters, or of one of them.
    ATTRIB_OF_CASTER,
    ATTRIB_OF_KILNWRIGHT,
    ATTRIB_OF_LAMPLIGHTER,
    ATTRIB_OF_WEAVER,
    ATTRIB_OF_GLAZIER,
    ATTRIB_OF_TIDEWARDEN,
    CHAR_ATTRIBS,
    ATTRIB_NONE = CHAR_ATTRIBS,
};

// CHAR_PROFESSION_ANY for those that no profession owns.
ECharProfession ConstAttribGetProfession(uint32_t attribute);
TextId ConstAttribGetName(uint32_t attribute);
TextId ConstAttribGetDescription(uint32_t attribute);
// Only who has the profession as their first may use it.
bool ConstAttribIsPrimary(uint32_t attribute);

// In the order in which they are shown.
std::span<const ECharAttrib> ConstAttribGetOfProfession(uint32_t profession);
// The same one by one, from a cursor of 0 until ATTRIB_NONE.
ECharAttrib ConstAttribNextOfProfession(uint32_t profession, uint32_t& cursor);
