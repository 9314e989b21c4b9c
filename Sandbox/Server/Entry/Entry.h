// Leads a player's client into the game that his seat is for, as Vq/Protocol/MissionEntryMsg.h tells. While
// he is in an outpost it fetches the maps that he may go to.
#pragma once

#include "Sandbox/Server/Entry/Travel.h"
#include "Vq/Protocol/MissionEntryMsg.h"

class CEntry final : public CWorldRules {
public:
    // Must be added after CTravel.
    explicit CEntry(CGameServer& server);

    void OnEnter(CGamePlayer& connection) override;

private:
    void OnJoin(CGamePlayer& connection, const MissionMsgJoin&);
    void OnFilesReady(CGamePlayer& connection, const MissionMsgFilesReady&);
    void OnAccepted(CGamePlayer& connection, const MissionMsgOfferAccepted&);
    void OnRefused(CGamePlayer& connection, const MissionMsgOfferRefused&);
    void OnMask(CGamePlayer& connection, const MissionMsgMissionMask&);
    void OnManifestRequest(CGamePlayer& connection, const MissionMsgManifestRequest& request);
    void OnTextLanguage(CGamePlayer& connection, const MissionMsgTextLanguage& message);

    WorldManifest GetManifest(const GameDesc& desc) const;

    CTravel& m_travel;
};
