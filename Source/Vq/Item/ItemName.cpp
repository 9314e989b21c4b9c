#include "Vq/Const/ConstItem.h"
#include "Vq/Item/Assets.h"
#include "Vq/Item/ItemComposer.h"
#include "Vq/Item/ItemType.h"

namespace {

TextId GetKindText(EItemType type, uint32_t flags) {
    switch (type) {
        case ITEM_TYPE_ANY_ARMOR:
        case ITEM_TYPE_PARCEL: return TEXT_ITEM_IS_SALVAGE;
        case ITEM_TYPE_COMPONENT: return TEXT_ITEM_IS_COMPONENT;
        case ITEM_TYPE_QUEST: return TEXT_ITEM_IS_QUEST_ITEM;
        case ITEM_TYPE_MATERIAL:
            if (flags & (ITEM_FLAG_RARE | ITEM_FLAG_BOUND)) return TEXT_ID_NONE;
            return flags & ITEM_FLAG_RARE_MATERIAL ? TEXT_ITEM_IS_RARE_MATERIAL : TEXT_ITEM_IS_MATERIAL;
        default: return TEXT_ID_NONE;
    }
}

TextId GetUsageText(EItemType type) {
    switch (type) {
        case ITEM_TYPE_ANY_ARMOR:
        case ITEM_TYPE_PARCEL: return TEXT_ITEM_USE_SALVAGE;
        case ITEM_TYPE_COMPONENT: return TEXT_ITEM_USE_COMPONENT.id;
        case ITEM_TYPE_DYE: return TEXT_ITEM_USE_DYE.id;
        case ITEM_TYPE_CHARTER: return TEXT_ITEM_USE_CHARTER;
        case ITEM_TYPE_SCROLL: return TEXT_ITEM_USE_SCROLL.id;
        case ITEM_TYPE_GIFT: return TEXT_ITEM_USE_GIFT.id;
        case ITEM_TYPE_FIGURINE: return TEXT_ITEM_USE_FIGURINE.id;
        default: return TEXT_ID_NONE;
    }
}

TextId GetUniqueColor(uint32_t flags) {
    return (flags & ITEM_FLAG_PVP ? TEXT_ITEM_COLOR_UNIQUE_PVP : TEXT_ITEM_COLOR_UNIQUE).id;
}

void AppendLine(CodedString& to, CodedView line) {
    if (line.IsEmpty()) return;
    if (!to.IsEmpty()) TextAppendId(to, TEXT_ID_LINE_BREAK);
    TextAppendCoded(to, line);
}

}  // namespace

ItemNames ItemNameCompose(const ItemNameInput& input) {
    ASSERT(!input.baseName.IsEmpty());
    return CItemComposer(input).Compose();
}

TextId ItemNameGetTypeText(uint32_t skillType) {
    constexpr TextId NONE = TEXT_ID_NONE;
    // clang-format off
    static constexpr TextId TEXTS[] = {
        NONE, TEXT_SKILL_TYPE_REWARD, TEXT_SKILL_TYPE_PAGE, TEXT_SKILL_TYPE_GUARD, TEXT_SKILL_TYPE_BURDEN,
        TEXT_SKILL_TYPE_CRAFT, TEXT_SKILL_TYPE_BOON, TEXT_SKILL_TYPE_TOKEN, TEXT_SKILL_TYPE_CONDITION,
        TEXT_SKILL_TYPE_SPRING, TEXT_SKILL_TYPE_SKILL, TEXT_SKILL_TYPE_SHELTER, TEXT_SKILL_TYPE_MARK, NONE,
        TEXT_SKILL_TYPE_ATTACK, TEXT_SKILL_TYPE_CALL, TEXT_SKILL_TYPE_KNACK, NONE, NONE,
        TEXT_SKILL_TYPE_PREPARATION, TEXT_SKILL_TYPE_ORDER, TEXT_SKILL_TYPE_SNARE, NONE, TEXT_SKILL_TYPE_RITE,
        TEXT_SKILL_TYPE_LOAD, TEXT_SKILL_TYPE_EDGE, TEXT_SKILL_TYPE_GUISE, TEXT_SKILL_TYPE_ROUND,
        TEXT_SKILL_TYPE_REFRAIN, TEXT_SKILL_TYPE_DISGUISE};
    // clang-format on
    return skillType < std::size(TEXTS) ? TEXTS[skillType] : NONE;
}

ItemNames CItemComposer::Compose() {
    WritePrelude();
    // The tooltip of a parcel doesn't reveal its content.
    if (m_in.type != ITEM_TYPE_PARCEL)
        for (size_t first = 0, i = 0; i < m_in.codes.size(); ++i)
            if (m_in.codes[i].EndsGroup() || i + 1 == m_in.codes.size())
                ReadGroup(std::exchange(first, i + 1), i + 1);
    WriteTrailer();

    CodedString tooltip;
    for (const CodedString& section : m_sections) AppendLine(tooltip, section);
    return {BuildName(m_in.type == ITEM_TYPE_GOLD ? m_in.value : m_in.quantity), BuildName(1),
            TextConcatCoded(tooltip, {})};
}

void CItemComposer::WritePrelude() {
    if (HasFlag(ITEM_FLAG_UNIDENTIFIED)) WriteLine(TEXT_ITEM_UNIDENTIFIED, BODY, OF_ITEM);
    if (HasFlag(ITEM_FLAG_INSCRIBABLE) && !HasFlag(ITEM_FLAG_INSCRIPTION))
        WriteLine(TEXT_ITEM_ROOM_FOR_MOTTO, FOOT, OF_ITEM);
    if (HasFlag(ITEM_FLAG_ARMOR) && HasFlag(ITEM_FLAG_NO_PREFIX) && m_in.type != ITEM_TYPE_ANY_ARMOR)
        WriteLine(TEXT_ITEM_NO_PREFIX, FOOT, BASIC);
    if (HasStyle(ITEM_NAME_KIND)) WriteLine(GetKindText(m_in.type, m_in.flags), HEAD, BASIC);
    if (HasFlag(ITEM_FLAG_TWO_HANDED) && m_in.type != ITEM_TYPE_BOW)
        WriteLine(m_in.type == ITEM_TYPE_KNIVES ? TEXT_ITEM_TWO_HANDED_PAIR : TEXT_ITEM_TWO_HANDED, FOOT,
                  DULL);

    for (const ItemCode code : m_in.codes)
        if (code.GetMod() == ITEM_MOD_REQUIREMENT && code.GetA() <= ATTRIB_NONE) {
            m_requiredAttrib = code.GetA();
            m_requiredRank = code.GetB();
        }
}

void CItemComposer::ReadGroup(size_t first, size_t end) {
    const ItemCodes codes = m_in.codes;
    EMark mark = UNMARKED;
    bool skipsNext = false;
    for (size_t i = first; i < end; ++i) {
        const ItemCode code = codes[i];
        if (!code.IsShown() || std::exchange(skipsNext, false)) continue;
        if (code.GetMod() != ITEM_MOD_NAME_MARKER && code.GetMod() != ITEM_MOD_NAME_MARKER_OF_UPGRADE)
            ReadModifier({code, codes.subspan(first, i - first), codes.subspan(i + 1, end - i - 1),
                          codes.subspan(i + 1), std::exchange(mark, UNMARKED)});
        else if (HasStyle(ITEM_NAME_WITHOUT_UPGRADES))
            skipsNext = true;
        else
            mark = ReadMarker(code);
    }
    EndLine();
}

CItemComposer::EMark CItemComposer::ReadMarker(ItemCode marker) {
    const uint32_t value = marker.GetValue(), row = value >> 1 & 0xFFFF;
    if (row >= ITEM_ATTRIBUTES) return UNMARKED;
    const EMark mark = value & ITEM_NAME_MOTTO     ? MARK_MOTTO
                       : value & ITEM_NAME_POSTFIX ? MARK_POSTFIX
                                                   : MARK_PREFIX;
    const bool isFirst = !(m_marksTaken & 1 << mark);
    m_marksTaken |= 1 << mark;
    const TextId text = ConstItemGetAttributeText(row);
    if (!isFirst || text == TEXT_ID_NONE) return mark;

    if (mark != MARK_MOTTO) {
        SetAffix(mark == MARK_PREFIX ? m_prefix : m_postfix, TextEncodeId(text));
        return mark;
    }
    m_motto = text;
    if (m_in.type != ITEM_TYPE_COMPONENT) {
        Say(TextEncodeId(TEXT_ITEM_MOTTO, TextEncodeId(text)));
        EndLine();
    }
    return mark;
}

// A unique item has a name of its own, unless it is for PvP.
void CItemComposer::SetAffix(CodedString& affix, CodedView text) {
    if (affix.IsEmpty() && (!HasFlag(ITEM_FLAG_UNIQUE) || HasFlag(ITEM_FLAG_PVP))) affix = text;
}

void CItemComposer::WriteTrailer() {
    const auto writePrice = [&](TextId label, uint64_t gold, EColor color) {
        Say(TextEncodeId(TEXT_ITEM_LABELLED, TextEncodeId(label), ItemFormatGold(gold, true)), FOOT, color);
        EndLine();
    };
    if (HasStyle(ITEM_NAME_VALUE) && m_in.value && HasFlag(ITEM_FLAG_SHOWS_VALUE) &&
        m_in.type != ITEM_TYPE_GOLD && m_in.type != ITEM_TYPE_BAG)
        writePrice(TEXT_ITEM_STAT_VALUE, uint64_t{m_in.quantity} * m_in.value, DULL);
    if (ShowsQuote()) writePrice(TEXT_ITEM_STAT_QUOTE, m_in.quote, QUOTE);
    if (HasStyle(ITEM_NAME_USAGE)) WriteLine(GetUsageText(m_in.type), FOOT, DULL);
}

CodedView CItemComposer::JoinName(uint32_t count) const {
    const bool isCounted = count > 1 || HasStyle(ITEM_NAME_COUNT_ONE_TOO);
    const auto join = [&](auto one, auto many, const auto&... parts) {
        return isCounted ? TextEncodeId(many, count, m_in.baseName, parts...)
                         : TextEncodeId(one, m_in.baseName, parts...);
    };
    if (m_postfix.IsEmpty()) {
        if (!m_prefix.IsEmpty()) return join(TEXT_ITEM_NAME_PREFIX, TEXT_ITEM_NAMES_PREFIX, m_prefix);
        return isCounted ? TextEncodeId(TEXT_ITEM_NAMES, count, m_in.baseName) : m_in.baseName;
    }
    if (m_prefix.IsEmpty())
        return m_postfixIsColor ? join(TEXT_ITEM_NAME_COLOR, TEXT_ITEM_NAMES_COLOR, m_postfix)
                                : join(TEXT_ITEM_NAME_POSTFIX, TEXT_ITEM_NAMES_POSTFIX, m_postfix);
    return m_postfixIsColor ? join(TEXT_ITEM_NAME_BOTH_COLOR, TEXT_ITEM_NAMES_BOTH_COLOR, m_prefix, m_postfix)
                            : join(TEXT_ITEM_NAME_BOTH, TEXT_ITEM_NAMES_BOTH, m_prefix, m_postfix);
}

CodedView CItemComposer::BuildName(uint32_t count) const {
    const bool isMotto = m_in.type == ITEM_TYPE_COMPONENT && m_motto != TEXT_ID_NONE;
    CodedView name = isMotto ? TextEncodeId(TEXT_ITEM_MOTTO, TextEncodeId(m_motto)) : JoinName(count);
    if (!isMotto && HasStyle(ITEM_NAME_COLORED)) {
        const TextId color = HasFlag(ITEM_FLAG_UNIQUE)     ? GetUniqueColor(m_in.flags)
                             : HasFlag(ITEM_FLAG_RARE)     ? TEXT_ITEM_COLOR_RARE.id
                             : HasFlag(ITEM_FLAG_UNCOMMON) ? TEXT_ITEM_COLOR_UNCOMMON.id
                             : m_hasUsedItemColor          ? TEXT_ITEM_COLOR_ENHANCED.id
                                                           : TEXT_ITEM_COLOR_COMMON.id;
        name = TextEncodeId(color, name);
    }
    return ShowsQuote() ? TextConcatId(name, TEXT_ITEM_FOR_SALE) : name;
}

void CItemComposer::Say(CodedView text, ESection section, EColor color) {
    m_section = section;
    m_color = color;
    TextAppendCoded(m_line, text);
}

void CItemComposer::When(CodedView text) {
    if (!m_brackets.IsEmpty()) TextAppendId(m_brackets, TEXT_ITEM_WHEN_AND);
    TextAppendCoded(m_brackets, text);
}

void CItemComposer::Require(CodedView what, uint32_t amount) {
    When(TextEncodeId(TEXT_ITEM_NEEDS, what, amount));
    m_bracketsRequire = true;
}

void CItemComposer::WriteLine(TextId text, ESection section, EColor color) {
    if (text == TEXT_ID_NONE) return;
    Say(TextEncodeId(text), section, color);
    EndLine();
}

TextId CItemComposer::GetColorText() const {
    if (m_color == DULL) return TEXT_ITEM_COLOR_DULL.id;
    if (m_color == BASIC) return TEXT_ITEM_COLOR_BASIC.id;
    if (m_color == QUOTE) return TEXT_ITEM_COLOR_QUOTE.id;
    if (HasFlag(ITEM_FLAG_UNIQUE)) return GetUniqueColor(m_in.flags);
    if (HasFlag(ITEM_FLAG_UNCOMMON)) return TEXT_ITEM_COLOR_UNCOMMON.id;
    return (HasFlag(ITEM_FLAG_RARE) ? TEXT_ITEM_COLOR_RARE : TEXT_ITEM_COLOR_BONUS).id;
}

void CItemComposer::EndLine() {
    if (m_line.IsEmpty()) return;
    const auto colored = [&](TextId color, CodedView text) {
        return HasStyle(ITEM_NAME_COLORED) ? TextEncodeId(color, text) : text;
    };
    m_hasUsedItemColor |= m_color == OF_ITEM;
    AppendLine(m_sections[m_section], colored(GetColorText(), m_line));
    m_line = CodedView();
    if (m_brackets.IsEmpty()) return;

    const bool isUnmet = std::exchange(m_bracketsRequire, false) && HasStyle(ITEM_NAME_REQUIREMENT_UNMET);
    TextAppendCoded(m_sections[m_section],
                    colored((isUnmet ? TEXT_ITEM_COLOR_UNMET : TEXT_ITEM_COLOR_DULL).id,
                            TextEncodeId(TEXT_ITEM_WHEN, m_brackets)));
    m_brackets = CodedView();
}
