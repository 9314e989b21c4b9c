// Another player for tests, who has no client: he gets into maps and follows transfers by himself, and beyond
// that only sends what he is told to and keeps what he hears.
//
//     MsgConnSend(ben, TradeMsgAccept{});
//     stage.Settle();
//     EXPECT_EQ(ben.heard.Find<TradeMsgDone>().Count(), 1u);
#pragma once

#include "Net/Conn/Conn.h"
#include "Sandbox/Server/All/SandboxServers.h"

class CBarePlayer final : public IMsgConn {
public:
    CBarePlayer(CSandboxServers& sandbox, Character itsCharacter)
        : character(std::move(itsCharacter)), m_sandbox(sandbox) {}

    // These take effect as the loop runs.
    void Request(uint32_t mission, uint32_t district = 0);
    void Leave();
    void Send(const MsgDef& def, std::span<const std::byte> bytes) override;

    bool HasEntered() const { return m_hasEntered; }
    uint32_t GetPlayerId() const { return m_playerId; }

    const Character character;
    CMsgRecorder heard;

private:
    void Connect(uint32_t seat);
    MsgExtent OnMessage(std::span<const std::byte> stream);

    CSandboxServers& m_sandbox;
    std::unique_ptr<CMsgConn> m_conn;
    bool m_hasEntered = false;
    uint32_t m_playerId = 0;
};
