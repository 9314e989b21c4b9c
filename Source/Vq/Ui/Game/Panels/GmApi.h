// Small services of the game's interface, for its panels and for the screens around it. On the interactive
// thread.
//
//     FrameSetTimer(m_frame, FADE_OUT, GmApiEstimateReadingTime(m_text.Get()));
#pragma once

#include <span>
#include <string_view>

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"

enum EFriendCategory : uint8_t;

// Flags of missions that only the game's interface uses. In a showpiece the water mirrors the agents, and
// only foes tint the target's panel.
constexpr uint32_t GM_MISSION_FLAG_NO_PARTY_LABELS = 0x10, GM_MISSION_FLAG_SHOWPIECE = 0x2'0000;

// The game view's layout since its creation, and its size since its last layout. Without a view the size is
// 0.
bool GmViewIsTouchLayout();
Coord2f GmViewGetSize();
// For the game view and for tests.
void GmViewSetTouchLayout(bool isTouch);
void GmViewSetSize(Coord2f size);

// Whether the player holds the key that calls his actions out to the party.
bool GmChatIsCallKeyDown();

// In seconds.
float GmApiEstimateReadingTime(std::u16string_view text);
// So long a message keeps its turn for words that may never come.
constexpr float GM_WORDS_PATIENCE_SECONDS = 10;

// A mission's type, unless it is locked.
constexpr uint32_t GM_MAP_ICON_LOCKED = 10;
uint32_t GmApiGetMissionMapIcon(uint32_t mission);

// Whether the player may make equipment for matches, here and with this character.
bool GmApiCanMakePvpItems();
// Adds a player to the list of those whom this one has met lately.
void GmApiAddRecentPlayer(uint32_t player, EFriendCategory category);

// Whether the camera may follow the agent or player: an observer may watch everybody, a dead player his
// party.
bool GmApiIsPartyAgent(AgentId agent);
bool GmApiIsPartyPlayer(uint32_t player);
