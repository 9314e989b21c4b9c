// Between the chat and the rest of the game: what the player types goes to the game server, and what modules
// have to say goes to the chat log. On the interactive thread.
//
//     CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(TEXT_PARTY_FULL));
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Protocol/CommType.h"

// Gives the game channel its message. At start-up.
void CommCliRegister();
// The last texts are kept, in case the server asks for one to be sent on to the authentication server. Both
// forget them; the second, for when a game is left, also counts anew.
void CommCliReset();
void CommCliRingReset();

// With the mark of its channel in front. The game server gets its first 137 units.
void CommCliSendText(std::u16string_view text, AgentId target);
// Players that it names by number get their names.
void CommCliPostCodedText(ECommType commType, CodedView text);
// The sentence for what the authentication server has to say of a whisper or a friend.
TextId CommCliGetChannelText(uint32_t code);
