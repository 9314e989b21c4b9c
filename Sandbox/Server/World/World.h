// The sandbox's world: the games that are running, and the modules of rules that make them a game. Each
// module answers its own messages and adds its own share to what a player is told. On the servers' thread.
//
//     class CPurses final : public CWorldRules {
//     public:
//         explicit CPurses(CGameServer& server) : CWorldRules(server) { Listen(&CPurses::OnDropGold); }
//         void OnPlayerLoad(CPlayer& player) override { player.GetState<Purse>() = player.Load<Purse>(); }
//         void OnDropGold(CPlayer& player, const CharMsgDropGold& drop);
//     };
//     server.AddRules<CPurses>();                                // in CSandboxServers::AddGameRules
#pragma once

#include <ranges>

#include "Sandbox/Server/World/Game.h"
#include "Sandbox/Server/World/Phrases.h"

class CWorldRules;

// What a client fetches before it enters a map. Anything else it has to wait for when it is shown.
struct WorldManifest {
    TArray<FileId> files = {};
    TArray<uint32_t> composites = {};
};

class CWorld final : public IGameRules {
public:
    using FileReader = std::function<Result<ByteArray>(FileId)>;

    // Comes before all modules of rules.
    CWorld(CGameServer& server, FileReader readFile);

    CGameServer& server;
    const FileReader readFile;
    CPhrases phrases;

    // A game runs until it is closed, with players or without.
    Result<CGame*> Open(const GameDesc& desc);
    // Closes the game, whose players must have left.
    void Close(CGame& game);
    TArray<CGame*> GetGames() const;
    CGame* FindGame(uint32_t id) const;
    // Find him in any game.
    CPlayer* FindPlayer(const NetGuid& character) const;
    CPlayer* FindPlayer(std::u16string_view name) const;

    // Calls all modules, in the order in which they were added.
    template <class... Parameters, class... Arguments>
    void Tell(void (CWorldRules::*hook)(Parameters...), Arguments&&... arguments) const {
        for (CWorldRules* rules : m_rules) (rules->*hook)(arguments...);
    }
    template <class... Parameters, class... Arguments>
    void TellBackwards(void (CWorldRules::*hook)(Parameters...), Arguments&&... arguments) const {
        for (CWorldRules* rules : m_rules | std::views::reverse) (rules->*hook)(arguments...);
    }

    void OnLeave(CGamePlayer& connection, bool mayReturn) override;
    void OnShutdown() override;

private:
    friend class CWorldRules;

    Result<std::shared_ptr<const PathStaticData>> GetPaths(EPlace place);

    TArray<CWorldRules*> m_rules;
    std::shared_ptr<const PathStaticData> m_paths[PLACE_COUNT];
    std::map<uint32_t, std::unique_ptr<CGame>> m_games;
    uint32_t m_lastGameId = 0;
};

class CWorldRules : public IGameRules {
public:
    explicit CWorldRules(CGameServer& server);

    virtual void OnGameOpen(CGame&) {}
    virtual void OnGameClose(CGame&) {}
    // Adds files, the same for every game of that description.
    virtual void OnListFiles(const GameDesc&, WorldManifest&) {}
    // The leader is about to go to another game, and is in the company already. Adds those who come along.
    virtual void OnTravel(CPlayer& /*leader*/, TArray<CPlayer*>& /*company*/) {}
    // The player asks for a way by himself. Sets whether he is asked first if he means it.
    virtual void OnAskTravel(CPlayer&, bool& /*isDoubtful*/) {}
    // The player asks for the one outpost that has this key, such as a guild's hall. Names it, if he may go
    // there.
    virtual void OnFindByKey(CPlayer&, const NetGuid& /*key*/, uint32_t& /*mission*/,
                             uint32_t& /*district*/) {}
    // Comes every GAME_TICK_MS. No game may be closed from here, nor from any other of its timers.
    virtual void OnGameTick(CGame&) {}

    // Comes before he sees any agent: the time to load what he has, and to tell him of it.
    virtual void OnPlayerLoad(CPlayer&) {}
    // The player sees all, and controls his character unless he observes.
    virtual void OnPlayerEnter(CPlayer&) {}
    // The player's character is still there.
    virtual void OnPlayerLeave(CPlayer&) {}

    // The actor has an id, but no agent yet.
    virtual void OnActorAdd(CActor&) {}
    // Tell a viewer what he must know before its agent is created, and after. Both come once for each viewer,
    // whichever of the two was there first.
    virtual void OnActorAnnounce(CActor&, CPlayer& /*viewer*/) {}
    virtual void OnActorShow(CActor&, CPlayer& /*viewer*/) {}
    // Come before its agent is removed, and after.
    virtual void OnActorRemove(CActor&) {}
    virtual void OnActorForget(CActor&) {}

    // The killer is null where nobody is to blame.
    virtual void OnActorDeath(CActor& /*victim*/, CActor* /*killer*/) {}
    virtual void OnChestOpen(CActor& /*chest*/, CPlayer& /*opener*/) {}
    virtual void OnBelongingsChange(CPlayer&) {}
    // A player's profile has changed and been saved: his level, say.
    virtual void OnProfileChange(CPlayer&) {}
    // The attributes of a player's character or hero have other ranks.
    virtual void OnRanksChange(CActor&) {}

protected:
    // Registers handlers that take the player in place of his connection. They hear only those who have a
    // character in a game.
    template <class... Self, class... Message>
    void Listen(void (Self::*... handlers)(CPlayer&, const Message&)) {
        (ListenTo(handlers), ...);
    }

    CWorld& m_world;

private:
    template <class Self, class Message>
    void ListenTo(void (Self::*handler)(CPlayer&, const Message&)) {
        m_world.server.GetChannel().On([this, handler](CGamePlayer& connection, const Message& message) {
            CPlayer* player = PlayerOfConnection(connection);
            if (player && player->GetActor()) (static_cast<Self*>(this)->*handler)(*player, message);
        });
    }
};
