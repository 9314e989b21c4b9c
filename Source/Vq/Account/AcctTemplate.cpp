#include "Vq/Account/AcctTemplate.h"

#include "Base/Services/BitStream.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Const/ConstSkill.h"

static constexpr std::u16string_view LETTERS =
    u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
static constexpr uint32_t LETTER_BITS = 6;
static constexpr size_t LETTERS_MAX = 256;  // longer than any valid code

// Codes of the earlier form have any other type, and no version.
static constexpr uint32_t TYPE_EARLIER_EQUIP = 1, TYPE_SKILL = 14, TYPE_EQUIP = 15, VERSION = 0;

// The width of types, versions, ranks, colours, the number of attributes, and most width fields.
static constexpr uint32_t NIBBLE = 4;
static constexpr uint32_t PROFESSION_WIDTH_BITS = 2, SKILL_BITS_MIN = 8;
static constexpr uint32_t ITEM_COUNT_BITS = 3, SLOT_BITS = 3, UNLOCK_COUNT_BITS = 2, ROW_BITS = 9;
static constexpr uint32_t ATTRIBS_MAX = 11, RANK_MAX = 12;
static constexpr uint32_t COLORS = 14, COLOR_MIXED = 1;

namespace {

// Remembers whether every value has fitted into its bits.
class CCodeWriter {
public:
    explicit CCodeWriter(uint32_t type) {
        Write(NIBBLE, type);
        Write(NIBBLE, VERSION);
    }
    void Write(uint32_t bitCount, size_t value, size_t end = SIZE_MAX) {
        m_fits = m_fits && value < end && !(value >> bitCount);
        if (m_fits) m_bits.Write(bitCount, static_cast<uint32_t>(value));
    }
    // Writes the width of the values that follow, the largest of which is given. Returns the width.
    uint32_t WriteWidth(uint32_t largest, uint32_t leastBits) {
        const uint32_t bitCount = std::max<uint32_t>(std::bit_width(largest), leastBits);
        Write(NIBBLE, bitCount - leastBits);
        return bitCount;
    }
    std::optional<std::u16string> Finish() {
        if (!m_fits) return std::nullopt;
        const ByteArray bytes = m_bits.Finish();
        std::u16string code;
        for (CBitReader bits(bytes); !bits.IsAtEnd();) code += LETTERS[bits.Read(LETTER_BITS)];
        return code;
    }

private:
    CBitWriter m_bits;
    bool m_fits = true;
};

}  // namespace

std::optional<std::u16string> AccountTemplateEncode(const AccountTemplateDataSkill& data) {
    CCodeWriter code(TYPE_SKILL);
    code.Write(PROFESSION_WIDTH_BITS, 0);
    code.Write(NIBBLE, data.profPrimary, CHAR_PROFESSIONS);
    code.Write(NIBBLE, data.profSecondary, CHAR_PROFESSIONS);

    code.Write(NIBBLE, data.attribs.Count(), ATTRIBS_MAX + 1);
    uint32_t largestAttrib = 0;
    for (const AccountTemplateAttrib& each : data.attribs)
        largestAttrib = std::max(largestAttrib, each.attrib);
    const uint32_t attribBits = code.WriteWidth(largestAttrib, NIBBLE);
    for (const auto [attrib, rank] : data.attribs) {
        code.Write(attribBits, attrib, CHAR_ATTRIBS);
        code.Write(NIBBLE, rank, RANK_MAX + 1);
    }

    const uint32_t skillBits = code.WriteWidth(std::ranges::max(data.skills), SKILL_BITS_MIN);
    for (const uint32_t skill : data.skills) code.Write(skillBits, skill, SKILLS);
    return code.Finish();
}

std::optional<std::u16string> AccountTemplateEncode(const AccountTemplateDataEquip& data) {
    CCodeWriter code(TYPE_EQUIP);
    code.Write(NIBBLE, ROW_BITS);
    code.Write(NIBBLE, ROW_BITS);
    code.Write(ITEM_COUNT_BITS, data.items.Count());
    for (const AccountTemplateItem& item : data.items) {
        code.Write(SLOT_BITS, item.slot);
        code.Write(ROW_BITS, item.pvpItemIndex);
        code.Write(UNLOCK_COUNT_BITS, item.unlocks.Count());
        code.Write(NIBBLE, item.color);
        for (const uint32_t unlock : item.unlocks) code.Write(ROW_BITS, unlock);
    }
    return code.Finish();
}

static bool IsValid(const AccountTemplateDataSkill& data) {
    const auto hasProfession = [&](uint32_t profession) {
        return profession == data.profPrimary || profession == data.profSecondary;
    };
    const auto mayRaise = [&](const AccountTemplateAttrib& each) {
        if (each.attrib >= CHAR_ATTRIBS || each.rank > RANK_MAX) return false;
        const uint32_t profession = ConstAttribGetProfession(each.attrib);
        return ConstAttribIsPrimary(each.attrib) ? profession == data.profPrimary : hasProfession(profession);
    };
    const auto mayCarry = [&](uint32_t skill) {
        if (!skill || skill >= SKILLS) return !skill;
        const SkillData& row = ConstSkillGetData(skill);
        return row.isPlayable && (row.profession == CHAR_PROFESSION_NONE || hasProfession(row.profession));
    };
    return data.profPrimary != CHAR_PROFESSION_NONE && data.profPrimary < CHAR_PROFESSIONS &&
           data.profSecondary < CHAR_PROFESSIONS && data.attribs.Count() <= ATTRIBS_MAX &&
           std::ranges::all_of(data.attribs, mayRaise) && std::ranges::all_of(data.skills, mayCarry);
}

static bool IsValid(const AccountTemplateDataEquip& data) {
    return std::ranges::all_of(data.items, [](const AccountTemplateItem& item) {
        return item.pvpItemIndex < ITEM_PVP_ITEM_COUNT && item.color < COLORS && item.color != COLOR_MIXED &&
               std::ranges::all_of(item.unlocks,
                                   [](uint32_t unlock) { return unlock < ITEM_PVP_UNLOCK_COUNT; });
    });
}

static void Read(CBitReader& bits, AccountTemplateDataSkill& data) {
    const uint32_t professionBits = NIBBLE + 2 * bits.Read(PROFESSION_WIDTH_BITS);
    data.profPrimary = bits.Read(professionBits);
    data.profSecondary = bits.Read(professionBits);
    data.attribs.SetCount(bits.Read(NIBBLE));
    const uint32_t attribBits = NIBBLE + bits.Read(NIBBLE);
    for (AccountTemplateAttrib& each : data.attribs) each = {bits.Read(attribBits), bits.Read(NIBBLE)};
    const uint32_t skillBits = SKILL_BITS_MIN + bits.Read(NIBBLE);
    for (uint32_t& skill : data.skills) skill = bits.Read(skillBits);
}

static void Read(CBitReader& bits, AccountTemplateDataEquip& data) {
    const uint32_t itemBits = bits.Read(NIBBLE), unlockBits = bits.Read(NIBBLE);
    data.items.SetCount(bits.Read(ITEM_COUNT_BITS));
    for (AccountTemplateItem& item : data.items) {
        item.slot = bits.Read(SLOT_BITS);
        item.pvpItemIndex = bits.Read(itemBits);
        item.unlocks.SetCount(bits.Read(UNLOCK_COUNT_BITS));
        item.color = bits.Read(NIBBLE);
        for (uint32_t& unlock : item.unlocks) unlock = bits.Read(unlockBits);
    }
}

static ByteArray ToBytes(std::u16string_view code) {
    CBitWriter bits;
    for (const char16_t letter : code.substr(0, std::min(code.find_first_not_of(LETTERS), LETTERS_MAX)))
        bits.Write(LETTER_BITS, static_cast<uint32_t>(LETTERS.find(letter)));
    return bits.Finish();
}

template <class Data>
static std::optional<Data> Decode(std::u16string_view code, uint32_t ownType, uint32_t otherType) {
    const ByteArray bytes = ToBytes(code);
    CBitReader bits(bytes);
    const uint32_t type = bits.Read(NIBBLE);
    if (type == otherType || (type == ownType && bits.Read(NIBBLE) != VERSION)) return std::nullopt;
    Data data;
    Read(bits, data);
    if (bits.HasOverflowed() || !IsValid(data)) return std::nullopt;
    return data;
}

std::optional<AccountTemplateDataSkill> AccountTemplateDecodeSkill(std::u16string_view code) {
    return Decode<AccountTemplateDataSkill>(code, TYPE_SKILL, TYPE_EQUIP);
}

std::optional<AccountTemplateDataEquip> AccountTemplateDecodeEquip(std::u16string_view code) {
    return Decode<AccountTemplateDataEquip>(code, TYPE_EQUIP, TYPE_SKILL);
}

std::optional<AccountTemplateData> AccountTemplateDecodeAny(std::u16string_view code) {
    const uint32_t type = CBitReader(ToBytes(code)).Read(NIBBLE);
    if (type == TYPE_EQUIP || type == TYPE_EARLIER_EQUIP) return AccountTemplateDecodeEquip(code);
    return AccountTemplateDecodeSkill(code);
}

bool AccountTemplateUsesSecondary(const AccountTemplateDataSkill& data) {
    const auto isItsAttrib = [&](const AccountTemplateAttrib& each) {
        return each.attrib < CHAR_ATTRIBS && ConstAttribGetProfession(each.attrib) == data.profSecondary;
    };
    const auto isItsSkill = [&](uint32_t skill) {
        return skill < SKILLS && ConstSkillGetData(skill).profession == data.profSecondary;
    };
    return data.profSecondary != CHAR_PROFESSION_NONE &&
           (std::ranges::any_of(data.attribs, isItsAttrib) || std::ranges::any_of(data.skills, isItsSkill));
}

void AccountTemplateNormalizeSkill(AccountTemplateDataSkill& data) {
    if (!AccountTemplateUsesSecondary(data)) data.profSecondary = CHAR_PROFESSION_NONE;
}
