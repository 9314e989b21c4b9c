#include "Vq/Char/Cli/CharStats.h"

#include "Vq/Char/Cli/Assets.h"

namespace {

uint32_t GetAttribPointsOfLevel(uint32_t level) { return level <= 10 ? 5 : level <= 15 ? 10 : 15; }

}  // namespace

CodedView CharFormatTitleValue(uint32_t flags, uint32_t value) {
    return flags & CHAR_TITLE_FLAG_TENTHS ? TextEncodeId(TEXT_CHAR_TITLE_TENTHS, value / 10, value % 10)
                                          : TextEncodeId(TEXT_ID_NUMBER, value);
}

template <class Message, uint32_t FACTION>
void CCharStats::OnFactionMax(const Message& message) {
    m_factionMax[FACTION] = message.points;
    FrameBroadcastMsg(UI_MSG_CHAR_FACTION_MAX[FACTION]);
}

void CCharStats::Listen(CMsgChannel& channel) {
    using Self = CCharStats;
    channel.Register(
        MsgHandlers<&Self::OnStats, &Self::OnStatChange, &Self::OnFactionMax<CharMsgFactionMax0, 0>,
                    &Self::OnFactionMax<CharMsgFactionMax1, 1>, &Self::OnFactionMax<CharMsgFactionMax2, 2>,
                    &Self::OnFactionMax<CharMsgFactionMax3, 3>, &Self::OnVisibility, &Self::OnTitleTier,
                    &Self::OnTitleValue, &Self::OnTitleSet>(),
        *this);
}

void CCharStats::Reset() {
    m_pending = m_shown = {};
    m_isShowQueued = false;
    m_laterSteps.Cancel();
    m_factionMax = {};
    m_visibility = 0;
    m_titles = {};
}

uint32_t CCharStats::Get(ECharStat stat) const {
    ASSERT(stat < CHAR_STATS);
    return m_shown[stat];
}

uint32_t CCharStats::GetFactionMax(uint32_t faction) const {
    ASSERT(faction < CHAR_FACTIONS);
    return m_factionMax[faction];
}

uint32_t CCharStats::GetAllegiance() const {
    const uint32_t first = Get(CHAR_STAT_FACTION_0), second = Get(CHAR_STAT_FACTION_1);
    return first == second ? MISSION_FACTION_NONE : first < second;
}

// The first values of a game aren't shown as gains.
void CCharStats::OnStats(const CharMsgStats& message) {
    const auto before = std::exchange(m_shown, m_pending = message.values);
    for (uint32_t stat = 0; stat < CHAR_STATS; ++stat)
        if (before[stat] && before[stat] != m_shown[stat]) FrameBroadcastMsg(UI_MSG_CHAR_STAT_CHANGED, stat);
}

void CCharStats::OnStatChange(const CharMsgStatChange& message) {
    m_pending[message.stat] += static_cast<uint32_t>(message.delta);
    if (message.delta >= 0 && m_host.GetControlledAgent())
        FloatGain(message.stat, static_cast<uint32_t>(message.delta));
    if (!std::exchange(m_isShowQueued, true)) m_laterSteps.Add(m_host, [this] { ShowPending(); });
}

void CCharStats::FloatGain(ECharStat stat, uint32_t gain) {
    if (stat == CHAR_STAT_EXPERIENCE) m_host.FloatExperience(gain);
    for (uint32_t faction = 0; faction < CHAR_FACTIONS; ++faction)
        if (stat == CHAR_FACTION_STATS[faction]) m_host.FloatFactionPoints(faction, gain);
}

void CCharStats::ShowPending() {
    m_isShowQueued = false;
    const auto before = std::exchange(m_shown, m_pending);
    for (uint32_t stat = 0; stat < CHAR_STATS; ++stat) {
        if (before[stat] == m_shown[stat]) continue;
        FrameBroadcastMsg(UI_MSG_CHAR_STAT_CHANGED, stat);
        if (stat == CHAR_STAT_LEVEL)
            m_host.PostNotice(
                TextEncodeId(TEXT_CHAR_LEVEL_GAINED, m_shown[stat], GetAttribPointsOfLevel(m_shown[stat])));
    }
}

void CCharStats::OnVisibility(const CharMsgVisibility& message) {
    m_visibility = (m_visibility & ~message.clearBits) | message.setBits;
    FrameBroadcastMsg(UI_MSG_VISIBILITY_CHANGED, {message.clearBits, m_visibility});
}

const CharTitle& CCharStats::GetTitle(uint32_t title) const {
    ASSERT(title < CHAR_TITLES);
    return m_titles[title];
}

const CharTitleTier& CCharStats::GetTier(uint32_t tier) const {
    static const CharTitleTier s_unknown = {};
    const CharTitleTier* found = m_tiers.Find(tier);
    return found ? *found : s_unknown;
}

CodedView CCharStats::GetTierText(uint32_t id, ECharSex sex, bool withValue) const {
    const CharTitleTier& tier = GetTier(id);
    if (!withValue || tier.name.IsEmpty()) return tier.name;
    return TextConcatId(TextEncodeId(sex == CHAR_SEX_FEMALE ? TEXT_ID_OF_WOMAN : TEXT_ID_OF_MAN),
                        TEXT_CHAR_TITLE_WITH_VALUE, tier.name, CharFormatTitleValue(tier.flags, tier.value));
}

void CCharStats::OnTitleTier(const CharMsgTitleTier& message) {
    *m_tiers.FindOrAdd(message.tier) = {message.tier, message.flags, message.value,
                                        CodedString(GameMsgGetCoded(message.name))};
}

void CCharStats::OnTitleValue(const CharMsgTitleValue& message) {
    CharTitle& title = m_titles[message.title];
    if (title.tipFormat.IsEmpty()) return;
    title.progress.value = message.value;
    FrameBroadcastMsg(UI_MSG_TITLE_CHANGED, message.title);
}

void CCharStats::OnTitleSet(const CharMsgTitleSet& message) {
    m_titles[message.title] = {message.progress, CodedString(GameMsgGetCoded(message.progressFormat)),
                               CodedString(GameMsgGetCoded(message.tipFormat))};
    FrameBroadcastMsg(UI_MSG_TITLE_CHANGED, message.title);
}
