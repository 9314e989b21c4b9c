// The rules of guilds: every command gets its answer, every client is kept up to date wherever it is,
// characters wear their guild's tabard, and members, allies and guests find the way to its hall.
#pragma once

#include "Sandbox/Server/Auth/AuthServer.h"
#include "Sandbox/Server/Social/GuildCommands.h"
#include "Sandbox/Server/Social/GuildView.h"
#include "Sandbox/Server/World/World.h"

class CGuilds final : public CWorldRules {
public:
    CGuilds(CGameServer& server, CAuthServer& auth, CGuildBook itsBook);

    // Clients hear of a change to it within a second.
    CGuildBook book;

    // Returns those in any game who belong to the guild, or with `wholeAlliance` to one of its allies.
    TArray<CPlayer*> GetPlayers(const GuildRecord& guild, bool wholeAlliance) const;

    // After a match in which these have played, each of their guilds rises or falls.
    void RecordMatch(std::span<CPlayer* const> players, uint32_t winner);

    // Who left the game in a guild's hall, or a match to watch another, comes back to it.
    ENetError OnRequest(GameSeat& seat) override;
    void OnPlayerLoad(CPlayer& player) override;
    void OnActorShow(CActor& actor, CPlayer& viewer) override;
    void OnFindByKey(CPlayer& player, const NetGuid& key, uint32_t& mission, uint32_t& district) override;

private:
    // Outlives the connection, as what the client knows does.
    struct Told {
        GuildView view;
        uint32_t revision = 0;
    };

    template <class Message>
    void OnCommand(CPlayer& player, const Message& message);
    // Tells those whom the player's command has sent away, and whoever had paid for an invitation that has
    // ended. `before` has the guilds that it changed.
    void TellOthers(const CPlayer& player, const std::map<uint32_t, GuildRecord>& before);
    GuildListener GetListener(CPlayer& player) const;
    const GuildRecord* FindHall(const NetGuid& key, const NetGuid& visitor) const;
    void Tell(CPlayer& player, bool isNewGame, bool hasAsked = false);
    void ShowTabard(CPlayer& player);
    void FollowPresences();
    void Update();

    CAuthServer& m_auth;
    GuildPresences m_presences;
    std::map<NetGuid, Told> m_told;  // by account
    uint32_t m_lastRevision = 0;
    CNetTimer m_timer;
};
