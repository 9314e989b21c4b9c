// The connection to a game server. It fetches a ticket from the authentication server, is admitted by it, and
// then posts the game's messages as they are. For the network's thread.
#pragma once

#include "Net/Auth/GameAdmission.h"
#include "Vq/Net/Cli/AuthLink.h"
#include "Vq/Net/Cli/NetPoster.h"

class CGameLink {
public:
    CGameLink(CNetLoop& loop, const NetServers& servers, CAuthLink& auth, const NetPoster& post);

    // Leaves the game before, if any. The definitions are those of the messages that the client can handle.
    void Connect(const NetGameTarget& target, std::span<const MsgDef* const> defs);
    void CancelConnecting();
    // With NET_ERR_CONNECTION_LOST the seat is kept.
    void Disconnect(ENetError reason);

    // What was meant for an earlier connection is dropped.
    void Send(uint32_t connection, std::span<const std::byte> messages);
    // So many of the posted bytes have been handled. While too many haven't, the server has to wait.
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
    CMsgChannel m_control;  // after it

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
