#include <algorithm>

#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Item/ItemComposer.h"
#include "Vq/Item/ItemModifierLines.h"
#include "Vq/Item/ItemType.h"
#include "Vq/Item/ItemWords.h"

using namespace ItemWords;

namespace {

constexpr uint32_t BOW_KINDS = 5;
constexpr uint32_t SKILLFLAG_STACKS = 0x10000, SKILLFLAG_BEST_COUNTS = 0x20000;

// Indexed by EItemTool, after the text for none. The last two texts show the remaining uses.
constexpr TextId TOOL_TEXTS[] = {TEXT_ITEM_TOOL_NONE.id,
                                 TEXT_ITEM_TOOL_IDENTIFY.id,
                                 TEXT_ITEM_TOOL_DYE_REMOVER.id,
                                 TEXT_ITEM_TOOL_SALVAGE_EXPERT.id,
                                 TEXT_ITEM_TOOL_SALVAGE.id,
                                 TEXT_ITEM_TOOL_WHETSTONE.id,
                                 TEXT_ITEM_TOOL_POLISH.id,
                                 TEXT_ITEM_TOOL_SALVAGE_UPGRADES.id,
                                 TEXT_ID_NONE,
                                 TEXT_ITEM_TOOL_USES.id,
                                 TEXT_ITEM_TOOL_DAYS.id};
TextId GetToolText(uint32_t row) { return row < std::size(TOOL_TEXTS) ? TOOL_TEXTS[row] : TEXT_ID_NONE; }

TextId GetCraftText(uint32_t attribute) {
    switch (attribute) {
        case ATTRIB_DRAUGHT: return TEXT_ITEM_CRAFT_DRAUGHT;
        case ATTRIB_WICK: return TEXT_ITEM_CRAFT_WICK;
        case ATTRIB_LOOM: return TEXT_ITEM_CRAFT_LOOM;
        case ATTRIB_CLARITY: return TEXT_ITEM_CRAFT_CLARITY;
        case ATTRIB_BEDROCK: return TEXT_ITEM_CRAFT_BEDROCK;
        case ATTRIB_LONG_ROAD: return TEXT_ITEM_CRAFT_LONG_ROAD;
        case ATTRIB_PATIENCE: return TEXT_ITEM_CRAFT_PATIENCE;
        case ATTRIB_UNDERTOW: return TEXT_ITEM_CRAFT_UNDERTOW;
        case ATTRIB_TEMPER: return TEXT_ITEM_CRAFT_TEMPER;
        case ATTRIB_RESONANCE: return TEXT_ITEM_CRAFT_RESONANCE;
        default: return TEXT_ID_NONE;
    }
}

// Whether all arguments that are table indexes are valid.
bool FitsTables(ItemCode code) {
    const uint32_t a = code.GetA(), b = code.GetB(), value = code.GetValue();
    switch (code.GetMod()) {
        case ITEM_MOD_IF_ATTRIB:
        case ITEM_MOD_IF_ATTRIB_AT_LEAST:
        case ITEM_MOD_ATTRIB_BEST:
        case ITEM_MOD_ATTRIB_STACKING:
        case ITEM_MOD_ATTRIB_BY_CHANCE:
        case ITEM_MOD_ATTRIB_FOR_SKILL_AMOUNT:
        case ITEM_MOD_ATTRIB_FLOOR: return a < CHAR_ATTRIBS;
        case ITEM_MOD_QUICK_CAST_OF_ATTRIB:
        case ITEM_MOD_QUICK_RECHARGE_OF_ATTRIB: return b < CHAR_ATTRIBS;
        case ITEM_MOD_IF_DAMAGE_TYPE:
        case ITEM_MOD_ARMOR_VS_DAMAGE_TYPE:
        case ITEM_MOD_DAMAGE_TYPE: return a < CHAR_DAMAGES;
        case ITEM_MOD_ABSORB_BY_PIECE:
        case ITEM_MOD_ABSORB_BY_PIECE_STACKING: return b < CHAR_DAMAGES;
        case ITEM_MOD_IF_KIND:
        case ITEM_MOD_ARMOR_VS_KIND: return a < CHAR_KINDS;
        case ITEM_MOD_IF_SKILL_TYPE_ACTIVE:
        case ITEM_MOD_IF_SKILL_TYPE_ABSENT: return ItemNameGetTypeText(a) != TEXT_ID_NONE;
        case ITEM_MOD_ARMOR_PER_SKILL_OF_TYPE: return ItemNameGetTypeText(b) != TEXT_ID_NONE;
        case ITEM_MOD_ATTRIB_FOR_SKILL:
        case ITEM_MOD_LONGER_CONDITION:
        case ITEM_MOD_SHORTER_CONDITION: return value < SKILLS;
        case ITEM_MOD_SHORTER_CONDITIONS: return a < CHAR_CONDITIONS && b < CHAR_CONDITIONS;
        case ITEM_MOD_SHORTER_CONDITION_STACKING: return a < CHAR_CONDITIONS;
        case ITEM_MOD_DYE_COLOR: return a && a < ITEM_COLORS;
        case ITEM_MOD_UPGRADE_TARGET: return a < ITEM_TYPES && ItemTypeGetText(a) != TEXT_ID_NONE;
        case ITEM_MOD_TOOL: return GetToolText(a + 1) != TEXT_ID_NONE;
        case ITEM_MOD_TOOL_USES: return GetToolText(b) != TEXT_ID_NONE;
        case ITEM_MOD_BOW_KIND: return a < BOW_KINDS;
        case ITEM_MOD_DESCRIPTION: return value < ITEM_DESCRIPTIONS;
        default: return true;
    }
}

CodedView Shorter(CodedView condition) { return Text(TEXT_ITEM_SHORTER_CONDITION, condition); }

CodedView WithRank(CodedView name, uint32_t rank) {
    constexpr TextId RANKS[] = {TEXT_ITEM_RANK_1, TEXT_ITEM_RANK_2, TEXT_ITEM_RANK_3};
    return rank - 1 < std::size(RANKS) ? Text(TEXT_ITEM_QUALIFIED, name, Text(RANKS[rank - 1])) : name;
}

int32_t GetAmount(ItemModifierLine::EAmount amount, ItemCode code) {
    using enum ItemModifierLine::EAmount;
    if (amount == SIGNED_A) return code.GetSignedA();
    if (amount == SIGNED_VALUE) return code.GetSignedValue();
    const auto argument = static_cast<int32_t>(amount == B ? code.GetB() : code.GetA());
    return amount == A_SHORT_OF_100 ? 100 - argument : argument;
}

// A negative amount inverts the line's sign.
CodedView WordLine(const ItemModifierLine& line, int32_t amount) {
    using enum ItemModifierLine::EForm;
    const auto form = line.form;
    const bool isLess = (form == MINUS || form == MINUS_PERCENT) != (amount < 0);
    auto text = isLess ? TEXT_ITEM_MINUS : TEXT_ITEM_PLUS;
    if (form == PLUS_PERCENT || form == MINUS_PERCENT || form == SIGNED_PERCENT)
        text = isLess ? TEXT_ITEM_MINUS_PERCENT : TEXT_ITEM_PLUS_PERCENT;
    if (form == AMOUNT) text = TEXT_ITEM_AMOUNT;
    if (form == PERCENT) text = TEXT_ITEM_PERCENT;
    return Text(text, Text(line.stat), std::abs(amount));
}

}  // namespace

void CItemComposer::ReadModifier(const Reading& reading) {
    const ItemCode code = reading.code;
    if (!FitsTables(code) || ReadBase(reading) || ReadRequired(code) || ReadNaming(reading)) return;
    if (!ReadPlain(code) && !ReadCondition(code) && !ReadArmor(code)) ReadNote(code);
}

bool CItemComposer::ReadPlain(ItemCode code) {
    const auto line = std::ranges::find(ITEM_MODIFIER_LINES, code.GetMod(), &ItemModifierLine::mod);
    if (line == ITEM_MODIFIER_LINES.end()) return false;
    if (line->when == TEXT_ITEM_STAT_CHANCE)
        When(Chance(code.GetA()));
    else if (line->when == TEXT_ITEM_IF_ABOVE.id || line->when == TEXT_ITEM_IF_BELOW.id)
        When(Text(line->when, Text(TEXT_ITEM_STAT_HEALTH), code.GetA()));
    else if (line->when != TEXT_ID_NONE)
        When(Text(line->when));
    Say(WordLine(*line, GetAmount(line->amount, code)));
    return true;
}

// Reads modifiers that only add a condition in brackets.
bool CItemComposer::ReadCondition(ItemCode code) {
    const uint32_t a = code.GetA(), b = code.GetB();
    const auto require = [&](CodedView text) {
        When(text);
        m_bracketsRequire = true;
    };
    switch (code.GetMod()) {
        case ITEM_MOD_IF_ATTRIB: Require(Attrib(a), b); break;
        case ITEM_MOD_IF_ATTACKING: When(Text(TEXT_ITEM_IF_ATTACKING)); break;
        case ITEM_MOD_IF_CASTING: When(Text(TEXT_ITEM_IF_CASTING)); break;
        case ITEM_MOD_IF_ELEMENTAL: When(Text(TEXT_ITEM_IF_ELEMENTAL)); break;
        case ITEM_MOD_IF_COMPANION: When(Text(TEXT_ITEM_IF_COMPANION)); break;
        case ITEM_MOD_IF_STANDING: When(Text(TEXT_ITEM_IF_STANDING)); break;
        case ITEM_MOD_IF_SUFFERING: When(Text(TEXT_ITEM_IF_SUFFERING)); break;
        case ITEM_MOD_IF_GUARDING: When(Text(TEXT_ITEM_IF_GUARDING)); break;
        case ITEM_MOD_IF_CARRYING: When(Text(TEXT_ITEM_IF_CARRYING)); break;
        case ITEM_MOD_IF_UNBURDENED: When(Text(TEXT_ITEM_IF_UNBURDENED)); break;
        case ITEM_MOD_IF_BOONS: When(Text(TEXT_ITEM_IF_BOONS, a)); break;
        case ITEM_MOD_IF_RECHARGING: When(Text(TEXT_ITEM_IF_RECHARGING, a)); break;
        case ITEM_MOD_IF_DAMAGE_TYPE: When(Text(TEXT_ITEM_IF_DAMAGE_TYPE, DamageType(a))); break;
        case ITEM_MOD_IF_ATTRIB_AT_LEAST: require(Text(TEXT_ITEM_IF_ATTRIB_AT_LEAST, Attrib(a), b)); break;
        case ITEM_MOD_IF_SKILL_TYPE_ACTIVE:
            require(Text(TEXT_ITEM_IF_TYPE_ACTIVE, Text(ItemNameGetTypeText(a))));
            break;
        case ITEM_MOD_IF_SKILL_TYPE_ABSENT:
            require(Text(TEXT_ITEM_IF_TYPE_ABSENT, Text(ItemNameGetTypeText(a))));
            break;
        case ITEM_MOD_IF_KIND:
            m_keptValue = a;
            When(Text(TEXT_ITEM_IF_KIND, Text(ConstCharGetKindText(a))));
            break;
        case ITEM_MOD_IF_LEVEL:
            if (code.GetKind() == ItemCode::KIND_CONDITION)
                Require(Text(TEXT_ITEM_STAT_LEVEL), a);
            else
                Say(Text(TEXT_ITEM_LEVEL_SHOWN, Text(TEXT_ITEM_STAT_LEVEL_SHOWN), a), FOOT, DULL);
            break;
        default: return false;
    }
    return true;
}

// Reads modifiers that name the item if there is a marker before them, and related ones.
bool CItemComposer::ReadNaming(const Reading& reading) {
    const auto& [code, before, after, rest, mark] = reading;
    const uint32_t a = code.GetA(), b = code.GetB(), value = code.GetValue();
    const auto nameAfter = [&](CodedView text) {
        if (reading.mark == MARK_POSTFIX) SetAffix(m_postfix, text);
    };
    switch (code.GetMod()) {
        case ITEM_MOD_ATTRIB_BEST:
        case ITEM_MOD_ATTRIB_STACKING:
            nameAfter(Text(TEXT_ID_LITERAL, WithRank(Attrib(a), b)));
            When(Text(code.GetMod() == ITEM_MOD_ATTRIB_BEST ? TEXT_ITEM_BEST_COUNTS : TEXT_ITEM_STACKS));
            Say(Plus(Attrib(a), b));
            break;
        case ITEM_MOD_ATTRIB_OF_UPGRADE:
            When(Text(TEXT_ITEM_STACKS));
            Say(Plus(Attrib(ItemCodeFindArg(rest, ITEM_MOD_ATTRIB_BEST, ATTRIB_NONE)), b));
            break;
        case ITEM_MOD_BLOW_SIGNED:
        case ITEM_MOD_BLOW_PERCENT_SIGNED:
            if (before.size() >= 2 && before[before.size() - 2].GetMod() == ITEM_MOD_IF_KIND &&
                m_keptValue < CHAR_KINDS)
                nameAfter(Text(ConstCharGetKindSlayingText(m_keptValue)));
            return ReadPlain(code);
        case ITEM_MOD_ATTRIB_BY_CHANCE:
            nameAfter(Attrib(a));
            When(Text(TEXT_ITEM_IF_CHANCE, b));
            Say(Plus(Attrib(a), 1));
            break;
        case ITEM_MOD_ATTRIB_FOR_SKILL_AMOUNT:
            m_keptValue = b;
            m_keptAttrib = a;
            break;
        case ITEM_MOD_ATTRIB_FOR_SKILL:
            nameAfter(Text(TEXT_ID_LITERAL, SkillName(value)));
            When(Text(TEXT_ITEM_IF_SKILL, SkillName(value)));
            Say(Plus(Attrib(m_keptAttrib), m_keptValue));
            break;
        case ITEM_MOD_ATTRIB_FLOOR:
            if (mark == MARK_POSTFIX && GetCraftText(a) == TEXT_ID_NONE) break;
            if (mark == MARK_POSTFIX) nameAfter(Text(GetCraftText(a)));
            When(Text(TEXT_ITEM_AS_FLOOR));
            Say(Text(TEXT_ITEM_AMOUNT, Attrib(a), b));
            break;
        case ITEM_MOD_DAMAGE_TYPE:
            m_damageType = a;
            if (mark == MARK_PREFIX) {
                SetAffix(m_prefix, Text(ConstCharGetDamageText(a)));
                m_damageTypeIsUpgrade = true;
            }
            if (m_in.type == ITEM_TYPE_COMPONENT)
                Say(Text(TEXT_ITEM_QUALIFIED, Text(TEXT_ITEM_STAT_DAMAGE), DamageType(a)));
            break;
        case ITEM_MOD_DYE_COLOR: {
            const CodedView color = Text(ConstItemGetColorText(a));
            if (a == 1) Say(Text(TEXT_ITEM_LABELLED, Text(TEXT_ITEM_STAT_DYE), color), HEAD, BASIC);
            SetAffix(m_postfix, Text(TEXT_ID_LITERAL, color));
            m_postfixIsColor = true;
            break;
        }
        case ITEM_MOD_SKILL:
            if (ItemCodeFind(after, ITEM_MOD_SKILL_RANK))
                m_keptValue = value;
            else
                SaySkill(value, 1, mark);
            break;
        case ITEM_MOD_SKILL_RANK: SaySkill(m_keptValue, value + 1, mark); break;
        case ITEM_MOD_SKILL_WITH_RANK: SaySkill(value & 0xFFFF, (value >> 16) + 1, mark); break;
        default: return false;
    }
    return true;
}

// Reads all other modifiers.
bool CItemComposer::ReadNote(ItemCode code) {
    const uint32_t a = code.GetA(), b = code.GetB(), value = code.GetValue();
    const auto sayWhen = [&](CodedView when, CodedView text) {
        When(when);
        Say(text);
    };
    const auto halvedOf = [&](TextId stat) {
        return Text(TEXT_ITEM_HALVED_OF_ATTRIB, Text(stat), Attrib(b));
    };
    const auto shorter = [](uint32_t condition) {
        return Shorter(Text(ConstCharGetConditionText(condition)));
    };
    switch (code.GetMod()) {
        case ITEM_MOD_QUICK_CAST:
            sayWhen(Chance(a), Text(TEXT_ITEM_HALVED, Text(TEXT_ITEM_STAT_CASTING_TIME)));
            break;
        case ITEM_MOD_QUICK_CAST_OF_ATTRIB: sayWhen(Chance(a), halvedOf(TEXT_ITEM_STAT_CASTING_TIME)); break;
        case ITEM_MOD_QUICK_RECHARGE_OF_ATTRIB: sayWhen(Chance(a), halvedOf(TEXT_ITEM_STAT_RECHARGE)); break;
        case ITEM_MOD_QUICK_RECHARGE:
            When(Chance(a));
            Say(Text(TEXT_ITEM_HALVED, Text(TEXT_ITEM_STAT_RECHARGE)), b == 1 ? HEAD : BODY,
                b == 1 ? BASIC : OF_ITEM);
            break;
        case ITEM_MOD_DOUBLE_ADRENALINE: sayWhen(Chance(b), Text(TEXT_ITEM_DOUBLE_ADRENALINE)); break;
        case ITEM_MOD_DOUBLE_STRIKE: sayWhen(Chance(b), Text(TEXT_ITEM_DOUBLE_STRIKE)); break;
        case ITEM_MOD_LONGER_BOONS: Say(Text(TEXT_ITEM_LONGER_BOONS, b)); break;
        case ITEM_MOD_LONGER_CONDITION:
            sayWhen(Text(TEXT_ITEM_STACKS), Text(TEXT_ITEM_LONGER_CONDITION, SkillName(value)));
            break;
        case ITEM_MOD_SHORTER_CONDITION: sayWhen(Text(TEXT_ITEM_STACKS), Shorter(SkillName(value))); break;
        case ITEM_MOD_SHORTER_CONDITION_STACKING: sayWhen(Text(TEXT_ITEM_STACKS), shorter(a)); break;
        case ITEM_MOD_SHORTER_CONDITIONS:
            sayWhen(Text(TEXT_ITEM_BEST_COUNTS), shorter(b));
            EndLine();
            sayWhen(Text(TEXT_ITEM_BEST_COUNTS), shorter(a));
            break;
        case ITEM_MOD_CHARGES: Say(Amount(TEXT_ITEM_STAT_CHARGES, value), BODY, DULL); break;
        case ITEM_MOD_CUSTOMIZED:
            if (a > 100) Say(Text(TEXT_ITEM_PLUS_PERCENT, Text(TEXT_ITEM_STAT_DAMAGE), a - 100), BODY, BASIC);
            break;
        case ITEM_MOD_EASY_SALVAGE: Say(Text(TEXT_ITEM_EASY_SALVAGE)); break;
        case ITEM_MOD_PRIZED: Say(Text(TEXT_ITEM_PRIZED)); break;
        case ITEM_MOD_TWICE_FIRED: Say(Text(TEXT_ITEM_TWICE_FIRED), BODY, BASIC); break;
        case ITEM_MOD_UPGRADE_TARGET: {
            CodedView target = Text(ItemTypeGetText(a));
            if (m_in.type == ITEM_TYPE_COMPONENT && HasFlag(ITEM_FLAG_INSCRIPTION))
                target = Text(TEXT_ITEM_WITH_ROOM_FOR_MOTTO, target);
            Say(Text(TEXT_ITEM_FITS, target), FOOT, DULL);
            break;
        }
        case ITEM_MOD_TOOL:
            if (HasStyle(ITEM_NAME_USAGE)) Say(Text(GetToolText(a + 1)), FOOT, DULL);
            break;
        case ITEM_MOD_TOOL_USES: Say(Text(GetToolText(b), a), FOOT, BASIC); break;
        case ITEM_MOD_BOW_KIND:
            if (m_in.type == ITEM_TYPE_BOW)
                Say(Text(TEXT_ITEM_BOW_KIND, Text(TEXT_ITEM_BOW_KIND_FIRST.id + a)), FOOT, DULL);
            break;
        case ITEM_MOD_NOTE:
            if (a == 1) Say(Text(TEXT_ITEM_NOTE_BORROWED), FOOT, DULL);
            break;
        case ITEM_MOD_DESCRIPTION: Say(Text(ConstItemGetDescriptionText(value)), FOOT, DULL); break;
        default: return false;
    }
    return true;
}

void CItemComposer::SaySkill(uint32_t skill, uint32_t rank, EMark mark) {
    if (skill >= SKILLS) return;
    const SkillData& row = ConstSkillGetData(skill);
    if (mark == MARK_POSTFIX) SetAffix(m_postfix, Text(TEXT_ID_LITERAL, WithRank(Text(row.name), rank)));
    if (row.flags & (SKILLFLAG_STACKS | SKILLFLAG_BEST_COUNTS))
        When(Text(TEXT_ID_LITERAL,
                  Text(row.flags & SKILLFLAG_STACKS ? TEXT_ITEM_STACKS : TEXT_ITEM_BEST_COUNTS)));
    // An item's ranks from 1 to 3 stand for attribute ranks 0, 8 and 15.
    const auto valueOf = [&](SkillRange range) {
        return Text(TEXT_ID_NUMBER, ConstSkillGetProgression((15 * rank - 14) / 2, range.low, range.high));
    };
    Say(Text(TEXT_ID_LITERAL,
             Text(row.description, valueOf(row.values[0]), valueOf(row.values[1]), valueOf(row.values[2]))));
    EndLine();
}
