// The implementation of ItemNameCompose. ItemName.cpp has lines and names; ItemModifiers.cpp and
// ItemModifiersGear.cpp have the texts of the modifiers.
#pragma once

#include "Engine/Text/Text.h"
#include "Vq/Const/ConstAttrib.h"
#include "Vq/Item/ItemName.h"

class CItemComposer {
public:
    explicit CItemComposer(const ItemNameInput& input) : m_in(input) {}
    ItemNames Compose();

private:
    enum ESection { HEAD, BODY, FOOT, SECTIONS };
    enum EColor { DULL, BASIC, OF_ITEM, QUOTE };
    enum EMark { UNMARKED, MARK_MOTTO, MARK_PREFIX, MARK_POSTFIX };

    // A modifier and its surroundings.
    struct Reading {
        ItemCode code;
        ItemCodes before, after;  // within its group
        ItemCodes rest;           // all codes after it
        EMark mark;
    };

    bool HasFlag(uint32_t flags) const { return m_in.flags & flags; }
    bool HasStyle(EItemNameStyle style) const { return m_in.style & style; }
    bool ShowsQuote() const { return HasStyle(ITEM_NAME_QUOTE) && m_in.quote; }

    void WritePrelude();
    void ReadGroup(size_t first, size_t end);
    EMark ReadMarker(ItemCode marker);
    void WriteTrailer();
    CodedView BuildName(uint32_t count) const;
    CodedView JoinName(uint32_t count) const;

    // These extend the present line, and the conditions in brackets behind it.
    void Say(CodedView text, ESection section = BODY, EColor color = OF_ITEM);
    void When(CodedView text);
    void Require(CodedView what, uint32_t amount);
    void EndLine();
    void WriteLine(TextId text, ESection section, EColor color);
    TextId GetColorText() const;
    void SetAffix(CodedString& affix, CodedView text);

    // Each function returns whether it knows the modifier.
    bool ReadPlain(ItemCode code);
    bool ReadCondition(ItemCode code);
    bool ReadNaming(const Reading& reading);
    bool ReadBase(const Reading& reading);
    bool ReadRequired(ItemCode code);
    bool ReadArmor(ItemCode code);
    bool ReadNote(ItemCode code);
    void ReadModifier(const Reading& reading);

    void SayDamage(ItemCode code, uint32_t attribute = ATTRIB_NONE);
    void SayByPiece(TextId form, CodedView what, uint32_t amount);
    void SaySkill(uint32_t skill, uint32_t rank, EMark mark);
    void RequireAttribute(uint32_t attribute);

    const ItemNameInput& m_in;

    CodedString m_sections[SECTIONS], m_line, m_brackets;
    ESection m_section = FOOT;
    EColor m_color = BASIC;
    bool m_bracketsRequire = false, m_hasUsedItemColor = false;

    CodedString m_prefix, m_postfix;
    TextId m_motto = TEXT_ID_NONE;
    uint32_t m_marksTaken = 0;  // a bit for each kind; only the first marker of a kind is used
    bool m_postfixIsColor = false;

    // Values that modifiers store for later ones.
    uint32_t m_requiredAttrib = ATTRIB_NONE, m_requiredRank = 0;
    uint32_t m_damageType = CHAR_DAMAGES;
    bool m_damageTypeIsUpgrade = false;
    uint32_t m_keptValue = 0, m_keptAttrib = 0;
};
