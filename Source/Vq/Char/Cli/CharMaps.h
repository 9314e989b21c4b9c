// The player's progress on the maps: markers, explored ground, and completed missions.
#pragma once

#include "Base/Rtl/BitArray.h"
#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

class CCharMaps {
public:
    void Listen(CMsgChannel& channel);
    // Keeps the explored ground and the missions.
    void Reset();

    // Records are valid until the next message.
    std::span<const CharMarker> GetMarkers() const { return m_markers.GetAll(); }
    const CharMarker* FindMarker(uint32_t marker) const { return m_markers.Find(marker); }

    // The map's size in cells. The bits are in rows, beginning with each word's lowest bit.
    Coord2u GetExploredDims() const { return m_exploredDims; }
    std::span<const uint32_t> GetExploredBits() const { return m_explored; }
    bool IsExplored(Coord2u cell) const;

    const CBitArray& GetMissions(ECharMissionSet set) const { return m_missions[set]; }
    // 2 for the first goal, 1 for the second.
    uint32_t GetMissionMedal(uint32_t mission, bool inHardMode) const;
    // GetMissionsCleared: missions without any foes left. GetFoeCount: the foes of this mission.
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
