// The player's statistics and titles. A gain first rises over the character as a text. Panels see it only
// after the player has seen what caused it.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharStats {
public:
    explicit CCharStats(ICharHost& host) : m_host(host) {}
    void Listen(CMsgChannel& channel);
    // Keeps the tiers.
    void Reset();

    uint32_t Get(ECharStat stat) const;
    uint32_t GetFactionMax(uint32_t faction) const;
    // The one of the first two factions with more points, or MISSION_FACTION_NONE.
    uint32_t GetAllegiance() const;
    uint32_t GetVisibilityFlags() const { return m_visibility; }

    // A title that the server hasn't sent is all 0, and such a tier has no name.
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
