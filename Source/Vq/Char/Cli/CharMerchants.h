// Merchants, trainers and the capture of skills. It gathers the lists that the server sends first, and
// broadcasts them with the service that follows.
#pragma once

#include "Vq/Char/Cli/CharHost.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

struct CharContext;

class CCharMerchants {
public:
    explicit CCharMerchants(CharContext& chars) : m_chars(chars) {}
    void Listen(CMsgChannel& channel);
    void Reset();

private:
    using List = TArray<uint32_t>;

    template <class Message, List CCharMerchants::*LIST>
    void OnList(const Message& message) {
        Gather(this->*LIST, message.values);
    }
    void OnListUnlocks(const CharMsgListUnlocks& message);
    void OnMerchant(const CharMsgMerchant& message);
    void OnServicePlain(const CharMsgServicePlain& message);
    void OnServiceItems(const CharMsgServiceItems& message);
    void OnServiceCollect(const CharMsgServiceCollect& message);
    void OnServiceFeeItems(const CharMsgServiceFeeItems& message);
    void OnServiceGuild(const CharMsgServiceGuild& message);
    void OnServiceFaction(const CharMsgServiceFaction& message);
    void OnServiceSkills(const CharMsgServiceSkills& message);
    void OnServiceTrader(const CharMsgServiceTrader& message);
    void OnUnlockItems(const CharMsgUnlockItems& message);
    void OnPrices(const CharMsgPrices& message);
    void OnUnlockSkills(const CharMsgUnlockSkills& message);
    void OnCaptureOpen(const CharMsgCaptureOpen&);
    void OnSkillOffer(const CharMsgSkillOffer& message);

    static void Gather(List& list, std::span<const uint32_t> values);
    std::pair<List, List> TakeBoth();
    void Offer(VnServiceParam service);

    CharContext& m_chars;
    List m_first, m_second;
    AgentId m_merchant = 0;
    bool m_isNewMerchant = false;
};
