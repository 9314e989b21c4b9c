// A player in a game. The game owns him from his admission until his connection ends.
//
//     MsgConnSend(player, ItemMsgGold{...});                 // to him alone
//     MsgConnSend(player.game, CharMsgStatus{...});          // to all who see the game
#pragma once

#include "Sandbox/Server/Move/MovePlayer.h"
#include "Sandbox/Server/World/Actor.h"
#include "Sandbox/Server/World/Keepsakes.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Const/ConstMission.h"

// To which of an outpost's districts a character returns.
struct PlayerDistrict {
    uint32_t number = 0;  // none is known
    int32_t territory = 0;
    uint32_t language = 0;
    NetGuid hall = {};  // the key of the guild's hall that he has been in since

    bool operator==(const PlayerDistrict&) const = default;
};

// Who a character is. What it owns and knows, each module keeps for itself.
struct PlayerProfile {
    static constexpr char KEEPSAKE[] = "Profile";

    uint32_t appearance = 0;
    uint32_t experience = 0;
    uint32_t secondaryProfession = 0;
    uint32_t lastOutpost = MISSION_TOWN;
    std::array<uint8_t, ITEM_EQUIP_SLOTS> starterColors = {};  // chosen for its first armour
    bool isPvp = false;
    uint8_t playModes = 0;  // the rules that it has vowed to play by, as the bits of its badges
    uint32_t outing = 0;    // while it is in a game map: see CTravel
    PlayerDistrict lastDistrict = {};

    uint32_t GetProfession() const;
    uint32_t GetLevel() const;
    // A character for matches begins at the highest level.
    void MakeForMatches();
};
constexpr uint32_t PLAYER_LEVEL_MAX = 20;

class CPlayer final : public IMsgConn, public CStates {
public:
    CPlayer(CGame& game, CGamePlayer& connection, uint32_t id, Character character);
    ~CPlayer();

    CGame& game;
    CGamePlayer& connection;
    const uint32_t id;  // in this game, from 1
    const Character character;
    PlayerProfile profile;
    uint32_t teamToken = TEAM_PLAYERS;
    uint32_t textLanguage = 0;  // his client's

    void Send(const MsgDef& def, std::span<const std::byte> bytes) override { connection.Send(def, bytes); }
    std::u16string_view GetName() const { return character.info.name; }
    bool IsGameMaster() const;
    // What a simulated player says, in his language. Any other text stays as it is.
    std::u16string_view Translate(std::u16string_view said) const;
    // Whether he sees the game: once his client has loaded the map.
    bool HasEntered() const { return m_hasEntered; }
    // Null until he has entered, and for an observer.
    CActor* GetActor() const { return m_actor; }
    CMovePlayer* GetWalker() const { return m_walker.get(); }

    // The character's record of that type (Keepsakes.h). He is told when it can't be saved.
    template <class Record>
    Record Load() const {
        return KeepsakeLoad<Record>(GetDatabase(), character.info.id).value_or(Record());
    }
    template <class Record>
    void Save(const Record& record) const {
        ReportFailure(KeepsakeSave(GetDatabase(), character.info.id, record));
    }
    // Do the same for what has no fixed size. A record that was never saved has no bytes.
    ByteArray LoadBytes(const std::string& name) const {
        return KeepsakeLoadBytes(GetDatabase(), character.info.id, name.c_str());
    }
    void SaveBytes(const std::string& name, std::span<const std::byte> bytes) const {
        ReportFailure(KeepsakeSaveBytes(GetDatabase(), character.info.id, name.c_str(), bytes));
    }
    // Where his account and its characters are kept.
    CDatabase& GetDatabase() const;

private:
    friend class CGame;

    void ReportFailure(const Result<void>& saved) const;

    bool m_hasEntered = false;
    CActor* m_actor = nullptr;
    std::unique_ptr<CMovePlayer> m_walker;
};

// Null until a game has admitted him.
CPlayer* PlayerOfConnection(CGamePlayer& connection);
