// What other panels tell the chat and the HUD, and hear from them. Texts are only lent.
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

// The level of the chat's word filter has changed to this one.
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKUP_REFRESH{UI_MSG_FIRST + 0x13F};
// "[name;code]", for the end of the line that is being typed.
inline constexpr TFrameMsg<std::u16string_view> UI_MSG_CHAT_INSERT_LINK{UI_MSG_FIRST + 0x18E};
// A hint that points at this element of the interface has come up.
inline constexpr TFrameMsg<uint32_t> UI_MSG_HINT_ELEMENT{UI_MSG_FIRST + 0x19F};

// Tournaments: whether their window is open, asked and told; and the player's wish to enter this one.
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_TOURNAMENT_WINDOW_QUERY{UI_MSG_FIRST + 0x18B};
inline constexpr TFrameMsg<bool> UI_MSG_TOURNAMENT_WINDOW_OPEN{UI_MSG_FIRST + 0x18D};
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_ENTER_REQUEST{UI_MSG_FIRST + 0x1A7};

// That agent's view, of which UI_MSG_ANIM_REPORT has told, is going.
inline constexpr TFrameMsg<uint32_t> UI_MSG_ANIM_AGENT_GONE{UI_MSG_FIRST + 0x16};

// The help guide has other places, or other skills, to list as recent.
inline constexpr TFrameMsg<> UI_MSG_HELP_RECENT_MISSIONS{UI_MSG_FIRST + 0x199};
inline constexpr TFrameMsg<> UI_MSG_HELP_RECENT_SKILLS{UI_MSG_FIRST + 0x19A};
