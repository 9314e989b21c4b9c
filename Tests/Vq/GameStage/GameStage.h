// For scripted tests of the game: the real game-state clients, without an interface, against the whole
// sandbox. It stands in for the frame that makes and destroys maps. All files are there, as if downloaded.
//
//     CGameStage stage;
//     stage.Play(u"Ada Quill");                                     // in the town, with her character
//     CBarePlayer& ben = stage.AddPlayer(u"Ben Marl");              // who only speaks the protocol
//     MsgConnSend(ben, PartyMsgInvite{...});
//     stage.Advance(500);
//     stage.Travel({MISSION_COUNTRY, true});
//     CPlayer& ada = stage.GetPlayer();                             // as the server has her
#pragma once

#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Server/Entry/Travel.h"
#include "Tests/Vq/GameStage/BarePlayer.h"
#include "Tests/Vq/Net/Stage/NetStage.h"
#include "Vq/Mission/Cli/MissionCli.h"

struct GameStageDesc {
    // Real ones, on a device that draws nothing; the player's own walking needs them. They take their time.
    bool loadsMaps = false;
    // Only the servers run. Whoever derives from the stage starts a client of his own.
    bool hasNoClient = false;
    // An event file that the session is written to.
    std::string recording = {};
};

// What has to be there before the context is.
class CGameStageGround {
protected:
    CGameStageGround();
    ~CGameStageGround();

    const std::string m_stateFolder;
    const CContentArchive m_content;
};

class CGameStage : protected CGameStageGround, public CNetStage {
public:
    explicit CGameStage(GameStageDesc desc = {});
    ~CGameStage();

    // A new account with this one character, as if it had been made by a client.
    Character MakeCharacter(std::u16string_view name, uint32_t profession = 1);
    // Logs in, and chooses it.
    void Choose(const Character& character);
    // Asks for the mission, and settles. Returns whether its map has been entered.
    bool Enter(uint32_t mission = MISSION_TOWN, uint32_t district = 0);
    // All three, which must succeed.
    Character Play(std::u16string_view name = u"Ada Quill", uint32_t mission = MISSION_TOWN,
                   uint32_t profession = 1);

    // The server sends the player there, with his party. It must succeed.
    void Travel(const TravelGoal& goal);
    // Puts his character down somewhere, and settles.
    void Teleport(const AgentPoint& point);

    // With a new account and character, in that mission's first district. The stage owns him.
    CBarePlayer& AddPlayer(std::u16string_view name, uint32_t mission = MISSION_TOWN,
                           uint32_t profession = 1);

    // The server's side. The player must be in a game.
    CWorld& GetWorld() const { return *sandbox->game->FindRules<CWorld>(); }
    CPlayer& GetPlayer() const;
    CPlayer& GetPlayer(const CBarePlayer& other) const {
        return *GetWorld().FindPlayer(other.character.info.id);
    }

    // What the interface would have shown: why requests and connections failed, and games ended.
    TArray<ENetError> errors;
    // The stand-in refuses so many of the next maps.
    uint32_t mapsToRefuse = 0;

private:
    bool MakeMap(const UiMapOffer& offer);
    void OnClosed(ENetError reason);

    const GameStageDesc m_desc;
    CDdiRecorder m_driver;
    HGrDevice m_device;
    std::shared_ptr<void> m_clients;
    TArray<FrameSubscription> m_subscriptions;
    EventHandler m_onTick;
    bool m_hasMap = false;
    uint32_t m_accountCount = 0;
    TArray<std::unique_ptr<CBarePlayer>> m_others;
};
