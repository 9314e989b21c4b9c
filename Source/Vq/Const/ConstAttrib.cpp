#include "Vq/Const/ConstAttrib.h"

#include <algorithm>

#include "Vq/Const/ConstTextIds.h"

namespace {

struct Owner {
    ECharAttrib primary;
    std::initializer_list<ECharAttrib> attributes;
};

constexpr auto SPARE = [](int index) { return static_cast<ECharAttrib>(ATTRIB_SPARE_FIRST + index); };

const Owner s_owners[CHAR_PROFESSIONS + 1] = {
    {ATTRIB_NONE, {}},
    {ATTRIB_BEDROCK, {ATTRIB_HAMMERFALL, ATTRIB_MORTAR, ATTRIB_BEDROCK, ATTRIB_RAMPART, ATTRIB_SWORDPLAY}},
    {ATTRIB_LONG_ROAD, {ATTRIB_HEDGE_LORE, ATTRIB_GLAIVEWORK, ATTRIB_LONG_ROAD, ATTRIB_WEATHER_EYE}},
    {ATTRIB_CLARITY, {ATTRIB_CLARITY, ATTRIB_PRISMS, ATTRIB_SHARDS, ATTRIB_MIRRORS}},
    {ATTRIB_WICK, {ATTRIB_WICK, ATTRIB_GLARE, ATTRIB_VIGIL, ATTRIB_KINDLING}},
    {ATTRIB_DRAUGHT, {ATTRIB_DRAUGHT, ATTRIB_GLAZE, ATTRIB_EMBER, ATTRIB_SLAG}},
    {ATTRIB_LOOM, {ATTRIB_NEEDLEWORK, ATTRIB_KNOTS, ATTRIB_DARNING, ATTRIB_FRAYING, ATTRIB_LOOM}},
    {ATTRIB_PATIENCE, {ATTRIB_BIRDSONG, ATTRIB_PATIENCE, ATTRIB_FLETCHING, ATTRIB_SNARES}},
    {ATTRIB_UNDERTOW, {ATTRIB_UNDERTOW, ATTRIB_BRINE, ATTRIB_SPRINGWATER, ATTRIB_MIST}},
    {ATTRIB_TEMPER, {ATTRIB_KNIFEWORK, ATTRIB_SLEIGHT, ATTRIB_TEMPER, ATTRIB_WHETTING}},
    {ATTRIB_RESONANCE, {ATTRIB_RESONANCE, ATTRIB_FLAILWORK, ATTRIB_KNELLS, ATTRIB_PEALS}},
    {ATTRIB_NONE,
     {SPARE(1), SPARE(0), SPARE(2), ATTRIB_OF_CASTER, ATTRIB_OF_KILNWRIGHT, ATTRIB_OF_LAMPLIGHTER,
      ATTRIB_OF_WEAVER, ATTRIB_OF_GLAZIER, ATTRIB_OF_TIDEWARDEN}},
};

}  // namespace

ECharProfession ConstAttribGetProfession(uint32_t attribute) {
    ASSERT(attribute < CHAR_ATTRIBS);
    const auto owns = [&](const Owner& owner) {
        return std::ranges::count(owner.attributes, attribute) != 0;
    };
    return static_cast<ECharProfession>(std::ranges::find_if(s_owners, owns) - s_owners);
}

// Texts of items' tooltips use these ids for the casters' attributes.
TextId ConstAttribGetName(uint32_t attribute) {
    if (attribute <= ATTRIB_CLARITY) return 2078 + 2 * attribute;
    if (attribute >= ATTRIB_BRINE && attribute <= ATTRIB_SPRINGWATER)
        return 2144 + 2 * (attribute - ATTRIB_BRINE);
    return attribute == ATTRIB_UNDERTOW ? 2150 : CONST_TEXTS_ATTRIB[attribute];
}

TextId ConstAttribGetDescription(uint32_t attribute) { return CONST_TEXTS_ATTRIB_DESCRIPTION[attribute]; }

bool ConstAttribIsPrimary(uint32_t attribute) {
    return s_owners[ConstAttribGetProfession(attribute)].primary == attribute;
}

std::span<const ECharAttrib> ConstAttribGetOfProfession(uint32_t profession) {
    ASSERT(profession <= CHAR_PROFESSION_ANY);
    return s_owners[profession].attributes;
}

ECharAttrib ConstAttribNextOfProfession(uint32_t profession, uint32_t& cursor) {
    const auto attributes = ConstAttribGetOfProfession(profession);
    return cursor < attributes.size() ? attributes[cursor++] : ATTRIB_NONE;
}
