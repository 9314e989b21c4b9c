// Messages between the chat, the HUD and other panels. Texts are borrowed.
#pragma once

#include <string_view>

#include "Engine/Frame/Msg/FrameMsg.h"

// The chat's word filter has this level now.
inline constexpr TFrameMsg<uint32_t> UI_MSG_MARKUP_REFRESH;
// Appends "[name;code]" to the chat line that is being typed.
inline constexpr TFrameMsg<std::u16string_view> UI_MSG_CHAT_INSERT_LINK;
// A hint that points at this element of the interface has appeared.
inline constexpr TFrameMsg<uint32_t> UI_MSG_HINT_ELEMENT;

// Whether the tournaments' window is open (a question and a notice), and the player's wish to enter a
// tournament.
inline constexpr TFrameMsg<FrameNothing, bool> UI_MSG_TOURNAMENT_WINDOW_QUERY;
inline constexpr TFrameMsg<bool> UI_MSG_TOURNAMENT_WINDOW_OPEN;
inline constexpr TFrameMsg<uint32_t> UI_MSG_MISSION_ENTER_REQUEST;

// The view of an agent that UI_MSG_ANIM_REPORT has named is being destroyed.
inline constexpr TFrameMsg<uint32_t> UI_MSG_ANIM_AGENT_GONE;

// The help guide's lists of recent places and recent skills have changed.
inline constexpr TFrameMsg<> UI_MSG_HELP_RECENT_MISSIONS;
inline constexpr TFrameMsg<> UI_MSG_HELP_RECENT_SKILLS;
