// The player's statistics and titles. A gain first floats over the character, and reaches the panels only
// when what caused it has been seen.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharStats {
public:
    explicit CCharStats(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    // The tiers stay known.
    void Reset();

    uint32_t Get(ECharStat stat) const;
    uint32_t GetFactionMax(uint32_t faction) const;
    // Of the first two factions the one with more points, or MISSION_FACTION_NONE.
    uint32_t GetAllegiance() const;
    uint32_t GetVisibilityFlags() const { return m_visibility; }

    // All zero for a title, and without a name for a tier, that the server hasn't told of.
    const CharTitle& GetTitle(uint32_t title) const;
    const CharTitleTier& GetTier(uint32_t tier) const;
    CodedView GetTierText(uint32_t tier, ECharSex sex, bool withValue) const;

private:
    void OnStats(const CharMsgStats& message);
    void OnStatChange(const CharMsgStatChange& message);
    template <class Message, uint32_t FACTION>
    void OnFactionMax(const Message& message);
    void OnVisibility(const CharMsgVisibility& message);
    void OnTitleTier(const CharMsgTitleTier& message);
    void OnTitleValue(const CharMsgTitleValue& message);
    void OnTitleSet(const CharMsgTitleSet& message);

    void FloatGain(ECharStat stat, uint32_t gain);
    void ShowPending();

    ICharHost& m_host;
    std::array<uint32_t, CHAR_STATS> m_pending = {}, m_shown = {};
    bool m_isShowQueued = false;
    CCharLaterSteps m_laterSteps;
    std::array<uint32_t, CHAR_FACTIONS> m_factionMax = {};
    uint32_t m_visibility = 0;
    std::array<CharTitle, CHAR_TITLES> m_titles = {};
    TSortedArray<CharTitleTier, &CharTitleTier::id, CHAR_TITLE_TIERS> m_tiers;
};
