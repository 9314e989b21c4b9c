// Single facts about the player's account and the present game.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Char/Cli/CharRecords.h"

class CCharAccount {
public:
    void Listen(CMsgChannel& channel);
    void Reset() { *this = {}; }

    const CharAcctData* GetData() const { return m_data ? &*m_data : nullptr; }
    // True without a live character, as during character creation.
    bool IsSynthetic() const { return m_clientFlags & CHAR_CLIENT_FLAG_SYNTH; }
    bool OffersPartyMode() const { return m_offersPartyMode; }
    uint32_t GetSummaryValue() const { return m_summaryValue; }

private:
    void OnData(const CharMsgAcctData& message);
    void OnName(const CharMsgAcctName& message);
    void OnValues(const CharMsgAcctValues& message);
    void OnClientFlags(const CharMsgClientFlags& message) { m_clientFlags = message.flags; }
    void OnPartyModeChoice(const CharMsgPartyModeChoice& message);
    void OnSummaryValue(const CharMsgSummaryValue& message) { m_summaryValue = message.value; }
    void OnSpareValue(const CharMsgSpareValue&) {}

    std::optional<CharAcctData> m_data;
    uint32_t m_clientFlags = 0, m_summaryValue = 0;
    bool m_offersPartyMode = false;
};
