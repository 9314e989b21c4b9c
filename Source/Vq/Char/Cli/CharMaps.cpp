#include "Vq/Char/Cli/CharMaps.h"

#include "Base/Rtl/ByteCursor.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

namespace {

// Decodes run lengths into bits. A word that the runs don't fill becomes 0.
void DecodeBand(std::span<const std::byte> runs, std::span<uint32_t> words) {
    constexpr std::byte GOES_ON{255};
    const size_t cellCount = words.size() * 32;
    size_t cell = 0, length = 0;
    bool isExplored = false;
    for (const std::byte byte : runs) {
        length += std::to_integer<size_t>(byte);
        if (byte == GOES_ON) continue;
        const size_t end = std::min(cell + length, cellCount);
        for (; isExplored && cell < end; ++cell) words[cell / 32] |= 1u << cell % 32;
        cell = end;
        isExplored = !isExplored;
        length = 1;
    }
    if (cell < cellCount) words[cell / 32] = 0;
}

TArray<uint32_t> DecodeExplored(Coord2u dims, std::span<const std::byte> bytes) {
    TArray<uint32_t> words;
    words.SetCount(dims.x / 32 * dims.y);
    const size_t bandWords = dims.x / 32 * CHAR_EXPLORED_BAND_ROWS;
    ByteCursor cursor(bytes);
    for (size_t band = 0; band < dims.y / CHAR_EXPLORED_BAND_ROWS; ++band) {
        const std::optional<uint16_t> size = cursor.Read<uint16_t>();
        if (!size) break;
        DecodeBand(*cursor.ReadBytes(std::min<size_t>(*size, cursor.Remaining())),
                   std::span(words).subspan(band * bandWords, bandWords));
    }
    return words;
}

ECharMissionSet GetFirstGoalSet(bool inHardMode) {
    return inHardMode ? CHAR_MISSIONS_HARD_FIRST_GOAL : CHAR_MISSIONS_FIRST_GOAL;
}

}  // namespace

void CCharMaps::Listen(CMsgChannel& channel) {
    using Self = CCharMaps;
    channel.Register(
        MsgHandlers<&Self::OnMarkerSet, &Self::OnMarkerRemove, &Self::OnMarkerColor, &Self::OnMarkerIcon,
                    &Self::OnExploredBegin, &Self::OnExploredPiece, &Self::OnExplore, &Self::OnMissionSets,
                    &Self::OnMissionGoals, &Self::OnMissionUnlock, &Self::OnFoeCount,
                    &Self::OnMissionsCleared, &Self::OnMissionCleared>(),
        *this);
}

void CCharMaps::Reset() {
    m_markers.Clear();
    m_coming.reset();
    m_comingBytes = {};
    m_foeCount = {};
}

void CCharMaps::OnMarkerSet(const CharMsgMarkerSet& message) {
    CharMarker* marker = m_markers.FindOrAdd(message.marker);
    if (!marker) return CharRefuse("Too many markers");
    *marker = {message.marker, message.point, message.colorId,
               message.flags,  message.icon,  CodedString(GameMsgGetCoded(message.name))};
    FrameBroadcastMsg(UI_MSG_MARKER_CHANGED, message.marker);
}

void CCharMaps::OnMarkerRemove(const CharMsgMarkerRemove& message) {
    if (m_markers.Remove(message.marker)) FrameBroadcastMsg(UI_MSG_MARKER_CHANGED, message.marker);
}

void CCharMaps::OnMarkerColor(const CharMsgMarkerColor& message) {
    CharMarker* marker = m_markers.Find(message.marker);
    if (!marker) return;
    marker->colorId = message.colorId;
    FrameBroadcastMsg(UI_MSG_MARKER_CHANGED, message.marker);
}

void CCharMaps::OnMarkerIcon(const CharMsgMarkerIcon& message) {
    CharMarker* marker = m_markers.Find(message.marker);
    if (!marker) return;
    marker->icon = message.icon;
    FrameBroadcastMsg(UI_MSG_MARKER_CHANGED, message.marker);
}

bool CCharMaps::IsExplored(Coord2u cell) const {
    if (cell.x >= m_exploredDims.x || cell.y >= m_exploredDims.y) return false;
    return m_explored[(cell.y * m_exploredDims.x + cell.x) / 32] >> cell.x % 32 & 1;
}

void CCharMaps::OnExploredBegin(const CharMsgExploredBegin& message) {
    m_coming = message;
    m_comingBytes.Clear();
    DecodeIfWhole();
}

void CCharMaps::OnExploredPiece(const CharMsgExploredPiece& message) {
    if (!m_coming) return CharRefuse("A piece of the explored map wasn't announced");
    const auto bytes = std::as_bytes(std::span(message.words));
    m_comingBytes.Append(bytes.first(std::min(bytes.size(), m_coming->byteCount - m_comingBytes.Count())));
    DecodeIfWhole();
}

void CCharMaps::DecodeIfWhole() {
    if (m_comingBytes.Count() < m_coming->byteCount) return;
    m_exploredDims = {m_coming->width, m_coming->height};
    m_explored = DecodeExplored(m_exploredDims, std::exchange(m_comingBytes, {}));
    m_coming.reset();
    FrameBroadcastMsg(UI_MSG_EXPLORED_CHANGED);
}

void CCharMaps::OnExplore(const CharMsgExplore& message) {
    const auto [x, y] = message.cell;
    const auto [width, height] = m_exploredDims;
    if (x >= width || y >= height) return;
    for (uint32_t row = y - (y > 0); row < std::min(y + 2, height); ++row)
        for (uint32_t column = x - (x > 0); column < std::min(x + 2, width); ++column)
            m_explored[(row * width + column) / 32] |= 1u << column % 32;
    FrameBroadcastMsg(UI_MSG_EXPLORED_CHANGED);
}

uint32_t CCharMaps::GetMissionMedal(uint32_t mission, bool inHardMode) const {
    const ECharMissionSet first = GetFirstGoalSet(inHardMode);
    return 2u * m_missions[first].Test(mission) + m_missions[first + 1].Test(mission);
}

void CCharMaps::OnMissionSets(const CharMsgMissionSets& message) {
    for (uint32_t set = 0; set < CHAR_MISSION_SETS; ++set)
        m_missions[set].SetBytes(std::as_bytes(std::span(message.sets[set])));
    FrameBroadcastMsg(UI_MSG_CHAR_UNLOCKS);
}

void CCharMaps::OnMissionGoals(const CharMsgMissionGoals& message) {
    const auto put = [&](CBitArray& set, uint32_t goal) {
        message.flags& goal ? set.Set(message.mission) : set.Clear(message.mission);
    };
    const ECharMissionSet first = GetFirstGoalSet(message.flags & message.IN_HARD_MODE);
    put(m_missions[first], message.FIRST_GOAL);
    put(m_missions[first + 1], message.SECOND_GOAL);
    FrameBroadcastMsg(UI_MSG_CHAR_UNLOCKS);
}

void CCharMaps::OnMissionUnlock(const CharMsgMissionUnlock& message) {
    m_missions[CHAR_MISSIONS_UNLOCKED].Set(message.mission);
    FrameBroadcastMsg(UI_MSG_CHAR_UNLOCK, {message.mission, message.isAnnounced});
}

void CCharMaps::OnFoeCount(const CharMsgFoeCount& message) {
    m_foeCount = {message.left, message.slain};
    FrameBroadcastMsg(UI_MSG_CHAR_COUNTERS_CHANGED, m_foeCount);
}

void CCharMaps::OnMissionsCleared(const CharMsgMissionsCleared& message) {
    m_cleared.SetBytes(std::as_bytes(std::span(message.words)));
}

void CCharMaps::OnMissionCleared(const CharMsgMissionCleared& message) {
    m_cleared.Set(message.mission);
    const UiReward reward = {CHAR_MISSION_MEDAL_NONE, message.experience, 0, message.skillPoints};
    FrameBroadcastMsg(UI_MSG_MISSION_CLEARED, {.rewards = {&reward, 1}});
}
