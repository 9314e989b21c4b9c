// The rules of the chat: who hears a line, and the commands that begin with a slash.
//
//     /sit /stand /wave /bow /cheer /dance
//     /feature NAME VALUE       switches one of the client's features for this game
//     /promotion                starts one that lasts six minutes
//     /unlock skill|upgrade ID  for the account
//     /idler NAME               asks whether he should be reported
#pragma once

#include "Sandbox/Server/Social/Guilds.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/CommType.h"

class CChat final : public CWorldRules {
public:
    explicit CChat(CGameServer& server);

    void OnActorShow(CActor& actor, CPlayer& viewer) override;

private:
    void OnText(CGamePlayer& connection, const CommMsgText& message);
    void OnVote(CPlayer& player, const CharMsgVote& message);
    void SayToGuild(CPlayer& speaker, ECommType type, std::u16string_view text);

    CGuilds& m_guilds;
};
