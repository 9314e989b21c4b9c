#include "Tests/Vq/GameStage/BarePlayer.h"

#include "Base/Rtl/ByteCursor.h"
#include "Vq/Protocol/All/GameMsgDefs.h"
#include "Vq/Protocol/MissionEntryMsg.h"

static const MsgDef* FindDef(uint16_t code) {
    for (const MsgDef* def : GameMsgGetDefs(MSG_DIRECTION_TO_CLIENT))
        if (def->id.code == code) return def;
    return nullptr;
}

void CBarePlayer::Request(uint32_t mission, uint32_t district) {
    const NetGameRequest request = {.mission = mission,
                                    .district = district,
                                    .territory = TERRITORY_AMERICA,
                                    .characterId = character.info.id};
    Connect(m_sandbox.game->Reserve(character.account, request)->id);
}

void CBarePlayer::Leave() {
    MsgConnSend(*this, GameMsgLeave{});
    m_conn.reset();
    m_hasEntered = false;
}

void CBarePlayer::Send(const MsgDef& def, std::span<const std::byte> bytes) {
    if (m_conn) m_conn->Send(def, bytes);
}

void CBarePlayer::Connect(uint32_t seat) {
    Leave();
    CServerPort& port = *m_sandbox.port;
    m_conn = std::make_unique<CMsgConn>(
        port.GetLoop(), NetConnect(port.GetLoop(), port.GetHost()),
        MsgConnEvents{.onMessage = [this](std::span<const std::byte> stream) { return OnMessage(stream); },
                      .onClose = [this](ENetError) { m_hasEntered = false; }});
    m_conn->StartClient(MSG_CHANNEL_GAME, port.GetPublicKey());
    MsgConnSend(*this, GameMsgEnter{*m_sandbox.game->IssueTicket(character.account, seat)});
}

MsgExtent CBarePlayer::OnMessage(std::span<const std::byte> stream) {
    const std::optional<uint16_t> code = ByteCursor(stream).Read<uint16_t>();
    if (!code) return {MSG_INCOMPLETE};
    const MsgDef* def = FindDef(*code);
    if (!def) return {MSG_UNKNOWN_CODE};
    const MsgExtent extent = MsgMeasure(*def, stream);
    if (!extent.bytes) return extent;

    const std::span<const std::byte> bytes = stream.first(extent.bytes);
    heard.Send(*def, bytes);
    if (const auto enter = MsgDecode<MissionMsgEnter>(bytes)) {
        m_playerId = enter->place.player;
        MsgConnSend(*this, MissionMsgJoin{});
    } else if (const auto end = MsgDecode<MissionMsgManifestEnd>(bytes); end && end->type == MANIFEST_ENTRY) {
        MsgConnSend(*this, MissionMsgFilesReady{});
    } else if (MsgDecode<MissionMsgOffer>(bytes)) {
        MsgConnSend(*this, MissionMsgOfferAccepted{});
    } else if (MsgDecode<MissionMsgEntered>(bytes)) {
        m_hasEntered = true;
    } else if (const auto transfer = MsgDecode<MissionMsgTransfer>(bytes)) {
        Connect(transfer->seat);
    }
    return extent;
}
