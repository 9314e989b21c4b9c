// Fields that the game channel's messages share. Their types check the values: each index that reaches a
// handler is in its table, so panels and views can rely on that.
#pragma once

#include "Engine/Agent/World/AgentMsg.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Const/ConstSkill.h"

template <class Wire = uint16_t>
using TGameMsgSkill = TMsgBelow<Wire, SKILLS, uint32_t>;
template <class Wire = uint8_t>
using TGameMsgAttrib = TMsgBelow<Wire, CHAR_ATTRIBS, ECharAttrib>;
template <class Wire = uint8_t>
using TGameMsgHotKey = TMsgBelow<Wire, CHAR_SKILL_HOTKEYS, uint32_t>;
using GameMsgProfession = TMsgBelow<uint8_t, CHAR_PROFESSIONS, ECharProfession>;
using GameMsgMission = TMsgBelow<uint16_t, MISSIONS, uint32_t>;
using GameMsgMissionOrNone = TMsgBelow<uint16_t, MISSIONS + 1, uint32_t>;

constexpr bool GameMsgIsHero(uint32_t hero) { return hero != HERO_UNUSED && hero < HEROES; }
using GameMsgHero = TMsgChecked<uint16_t, GameMsgIsHero, uint32_t>;

constexpr bool GameMsgIsDuration(float seconds) { return seconds >= 0 && seconds <= 1e6f; }
using GameMsgSeconds = TMsgChecked<float, GameMsgIsDuration>;

// A coded string, which may be empty.
inline bool GameMsgIsCoded(std::u16string_view words) { return words.empty() || TextValidateCoded(words); }
template <size_t N>
using TGameMsgCoded = TMsgChecked<TMsgUnits<N>, GameMsgIsCoded>;
// For letters from the operator, which may have several lines.
template <size_t N>
CodedView GameMsgGetLetter(const TGameMsgCoded<N>& text) {
    return text->IsEmpty() ? CodedView() : *TextValidateCoded(*text);
}
// For all other texts: parts that players have written become single lines.
template <size_t N>
CodedView GameMsgGetCoded(const TGameMsgCoded<N>& text) {
    return TextFlatten(GameMsgGetLetter(text));
}

// Infinite coordinates stand for no place.
struct GameMsgPlace {
    MsgFloatOrInfinity x, y;
    uint16_t plane;

    std::optional<AgentPoint> Get() const {
        if (std::isinf(x.value) || std::isinf(y.value)) return std::nullopt;
        return AgentPoint{x, y, plane};
    }
};
constexpr GameMsgPlace GAME_MSG_NOWHERE = {INFINITY, INFINITY, 0};
