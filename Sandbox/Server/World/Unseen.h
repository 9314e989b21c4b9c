// What a player is told when he comes back, if his client, his line or the server ended before he can have
// seen how something went. A command that keeps it does so in the same write as what it speaks of.
//
//     UnseenKeep(player, UNSEEN_GUILD, Words(TEXT_GUILD_FOUNDED_OWN, name));
#pragma once

#include "Sandbox/Server/World/Words.h"
#include "Sandbox/Server/World/World.h"

enum EUnseen : uint32_t { UNSEEN_TRADE, UNSEEN_GUILD, UNSEEN_BELONGINGS, UNSEEN_KINDS };

// Keeps one line of each kind, in place of the last. A line is dropped with an empty one, or once his client
// has evidently lived on; but what is still going on stays unseen.
void UnseenKeep(CPlayer& player, EUnseen kind, const CodedWords& line, bool isGoingOn = false);

// Tells an account's player, wherever he plays, or when he next comes with any of its characters: after
// whatever is kept for him already.
void UnseenTell(CWorld& world, const NetGuid& account, const CodedWords& line);

class CUnseen final : public CWorldRules {
public:
    using CWorldRules::CWorldRules;
    static Result<void> CreateTable(CDatabase& database);

    void OnGameTick(CGame& game) override;
    void OnPlayerEnter(CPlayer& player) override;
    void OnLeave(CGamePlayer& connection, bool mayReturn) override;
};
