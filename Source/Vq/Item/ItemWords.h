// Phrases for composing the lines of items' tooltips.
#pragma once

#include "Engine/Text/Text.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Item/Assets.h"

namespace ItemWords {

template <class... Params>
CodedView Text(const Params&... idAndParams) {
    return TextEncodeId(idAndParams...);
}
inline CodedView Attrib(uint32_t attribute) {
    return Text(attribute < CHAR_ATTRIBS ? ConstAttribGetName(attribute) : TEXT_ITEM_STAT_OWN_ATTRIB);
}
inline CodedView DamageType(uint32_t type) { return Text(ConstCharGetDamageText2(type)); }
inline CodedView SkillName(uint32_t skill) { return Text(ConstSkillGetData(skill).name); }
inline CodedView Chance(uint32_t percent) {
    return Text(TEXT_ITEM_PERCENT, Text(TEXT_ITEM_STAT_CHANCE), percent);
}
inline CodedView Plus(CodedView what, uint32_t amount) { return Text(TEXT_ITEM_PLUS, what, amount); }
inline CodedView Plus(TextId stat, uint32_t amount) { return Plus(Text(stat), amount); }
inline CodedView Amount(TextId stat, uint32_t amount) { return Text(TEXT_ITEM_AMOUNT, Text(stat), amount); }
inline CodedView Signed(TextId stat, int32_t amount) {
    return Text(amount < 0 ? TEXT_ITEM_MINUS : TEXT_ITEM_PLUS, Text(stat), std::abs(amount));
}

}  // namespace ItemWords
