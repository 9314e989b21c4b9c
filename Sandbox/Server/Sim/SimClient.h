// A player without a client. It connects to the sandbox's servers as one does, gets into maps and follows
// transfers by itself, and leaves all else to whoever derives from it. On the servers' thread.
//
//     sim.LogIn(NET_FRIEND_ONLINE);
//     sim.Request(MISSION_TOWN);
//     sim.Type(u"!Good morning");                      once it has entered
#pragma once

#include "Net/Conn/Conn.h"
#include "Sandbox/Server/Auth/AuthServer.h"
#include "Vq/Protocol/CharTalkMsg.h"

class CSimClient : public IMsgConn {
public:
    CSimClient(CServerPort& port, CAuthServer& auth, Character itsCharacter)
        : character(std::move(itsCharacter)), m_port(port), m_auth(auth) {}

    // These take effect as the loop runs. Only friends, guild mates and whispers need a log-in.
    void LogIn(ENetFriendStatus status);
    void LogOut();
    void Request(uint32_t mission, uint32_t district = 0);
    void Leave();
    // Drops the game's connection without a word.
    void Cut();
    // Connects again after Cut, to the game in which he was.
    void Return() { Connect(m_seat); }
    // Sends to the game server.
    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;
    // Types a line for the chat, with the mark of its channel.
    void Type(std::u16string_view line, AgentId target = 0);

    bool HasEntered() const { return m_hasEntered; }
    uint32_t GetPlayerId() const { return m_playerId; }

    const Character character;
    // Which districts it asks for.
    ENetTerritory territory = TERRITORY_AMERICA;
    int32_t language = NET_LANGUAGE_ANY;

protected:
    virtual void OnGameMessage(const MsgDef& def, std::span<const std::byte> bytes) = 0;
    virtual void OnWhisper(const NetWhisper& whisper) = 0;

private:
    void Connect(uint32_t seat);
    MsgExtent ReadGame(std::span<const std::byte> stream);
    MsgExtent ReadAuth(std::span<const std::byte> stream);

    CServerPort& m_port;
    CAuthServer& m_auth;
    std::unique_ptr<CMsgConn> m_conn, m_authConn;
    uint32_t m_seat = 0;
    bool m_hasEntered = false;
    uint32_t m_playerId = 0;
    std::u16string m_typed[COMM_RELAY_SLOTS];
    uint32_t m_typedCount = 0;
};
