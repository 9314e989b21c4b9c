// Connects the chat with the rest of the game: the player's lines go to the game server, and modules' texts
// to the chat log. On the interactive thread.
//
//     CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_PARTY_FULL));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Protocol/CommType.h"

// Gives the game channel its message handler. Call it at start-up.
void CommCliRegister();
// The last texts are kept, in case the server asks to send one on to the authentication server. Both
// functions forget them. CommCliRingReset, for when a game is left, also restarts their numbering.
void CommCliReset();
void CommCliRingReset();

// The text begins with its channel's mark. The game server gets the first 137 UTF-16 units.
void CommCliSendText(std::u16string_view text, AgentId target);
// Players that the text names by number get their names.
void CommCliPostCodedText(ECommType commType, CodedView text);
// The text for a result of the authentication server about a whisper or a friend.
TextId CommCliGetChannelText(uint32_t code);
