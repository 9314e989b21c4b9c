// What the maps show of the player's doings: markers, the explored ground, and how far each mission has come.
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

class CCharMaps {
public:
    void Listen(CMsgChannel& channel);
    // The explored ground and the missions stay known.
    void Reset();

    // Records are good until the next message.
    std::span<const CharMarker> GetMarkers() const { return m_markers.GetAll(); }
    const CharMarker* FindMarker(uint32_t marker) const { return m_markers.Find(marker); }

    // In cells. The bits go row by row, each word from its lowest.
    Coord2u GetExploredDims() const { return m_exploredDims; }
    std::span<const uint32_t> GetExploredBits() const { return m_explored; }
    bool IsExplored(Coord2u cell) const;

    const CBitArray& GetMissions(ECharMissionSet set) const { return m_missions[set]; }
    // 2 for the first goal and 1 for the second.
    uint32_t GetMissionMedal(uint32_t mission, bool inHardMode) const;
    // Those that the player has cleared of all their foes, and how far that has come in this one.
    const CBitArray& GetMissionsCleared() const { return m_cleared; }
    CharFoeCount GetFoeCount() const { return m_foeCount; }

private:
    void OnMarkerSet(const CharMsgMarkerSet& message);
    void OnMarkerRemove(const CharMsgMarkerRemove& message);
    void OnMarkerColor(const CharMsgMarkerColor& message);
    void OnMarkerIcon(const CharMsgMarkerIcon& message);
    void OnExploredBegin(const CharMsgExploredBegin& message);
    void OnExploredPiece(const CharMsgExploredPiece& message);
    void OnExplore(const CharMsgExplore& message);
    void OnMissionSets(const CharMsgMissionSets& message);
    void OnMissionGoals(const CharMsgMissionGoals& message);
    void OnMissionUnlock(const CharMsgMissionUnlock& message);
    void OnFoeCount(const CharMsgFoeCount& message);
    void OnMissionsCleared(const CharMsgMissionsCleared& message);
    void OnMissionCleared(const CharMsgMissionCleared& message);

    void DecodeIfWhole();

    TSortedArray<CharMarker, &CharMarker::id, 4096> m_markers;
    Coord2u m_exploredDims = {};
    TArray<uint32_t> m_explored;
    std::optional<CharMsgExploredBegin> m_coming;
    ByteArray m_comingBytes;
    std::array<CBitArray, CHAR_MISSION_SETS> m_missions;
    CBitArray m_cleared;
    CharFoeCount m_foeCount;
};
