// The fields that the game channel's messages share. Their types carry the checks: what reaches a handler
// lies in its table, so that panels and views may go on asserting.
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

// A coded string, or none.
inline bool GameMsgIsCoded(std::u16string_view words) { return words.empty() || TextValidateCoded(words); }
template <size_t N>
using TGameMsgCoded = TMsgChecked<TMsgUnits<N>, GameMsgIsCoded>;
// A letter from the operator, whose words may have several lines.
template <size_t N>
CodedView GameMsgGetLetter(const TGameMsgCoded<N>& text) {
    return text->IsEmpty() ? CodedView() : *TextValidateCoded(*text);
}
// Any other text: what players have written in it are single lines.
template <size_t N>
CodedView GameMsgGetCoded(const TGameMsgCoded<N>& text) {
    return TextFlatten(GameMsgGetLetter(text));
}

// A place that may be none, which infinity says.
struct GameMsgPlace {
    MsgFloatOrInfinity x, y;
    uint16_t plane;

    std::optional<AgentPoint> Get() const {
        if (std::isinf(x.value) || std::isinf(y.value)) return std::nullopt;
        return AgentPoint{x, y, plane};
    }
};
constexpr GameMsgPlace GAME_MSG_NOWHERE = {INFINITY, INFINITY, 0};
