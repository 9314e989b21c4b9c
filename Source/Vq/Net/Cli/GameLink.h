// The connection to a game server. It gets a ticket from the authentication server, and the game server
// admits the client with that. Then the game's messages are posted unchanged. For the network's thread.
#pragma once

#include "Net/Auth/GameAdmission.h"
#include "Vq/Net/Cli/AuthLink.h"
#include "Vq/Net/Cli/NetPoster.h"

class CGameLink {
public:
    CGameLink(CNetLoop& loop, const NetServers& servers, CAuthLink& auth, const NetPoster& post);

    // Leaves the game before, if any. `defs` are the messages that the client can handle.
    void Connect(const NetGameTarget& target, std::span<const MsgDef* const> defs);
    void CancelConnecting();
    // The server keeps the player's seat if the reason is NET_ERR_CONNECTION_LOST.
    void Disconnect(ENetError reason);

    // Messages for an earlier connection are dropped.
    void Send(uint32_t connection, std::span<const std::byte> messages);
    // The interactive thread has handled so many of the posted bytes. While too many are unhandled, the
    // connection is paused.
    void Acknowledge(size_t bytes);

private:
    enum EPhase { PHASE_NONE, PHASE_TICKET, PHASE_ADMISSION, PHASE_PLAYING };

    void OnTicket(const AuthMsgTicket& answer);
    void OnAdmission(const GameMsgAdmission& admission);
    void OnDismiss(const GameMsgDismiss& dismiss);
    MsgExtent OnMessage(std::span<const std::byte> stream);
    void PostBatch();
    void End(ENetError error);

    CNetLoop& m_loop;
    const std::optional<DhNumber> m_key;
    CAuthLink& m_auth;
    const NetPoster& m_post;
    CMsgChannel m_door;     // before the admission
    CMsgChannel m_control;  // after the admission

    EPhase m_phase = PHASE_NONE;
    uint32_t m_number = 0;
    NetGameTarget m_target;
    TArray<const MsgDef*> m_defsByCode;
    std::unique_ptr<CMsgConn> m_conn;
    CNetTimer m_deadline;

    ByteArray m_batch;
    CNetTimer m_batchTimer;
    size_t m_unhandledBytes = 0;
};
