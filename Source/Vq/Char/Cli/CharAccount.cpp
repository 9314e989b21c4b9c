#include "Vq/Char/Cli/CharAccount.h"

#include "Vq/Pref/Pref.h"
#include "Vq/Pref/PrefStore.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"

namespace {

void OnPrefData(const CharMsgPrefData& message) { PrefSetServerData(PREF_LOCATION_CHAR, message.bytes); }

// The deck builder takes the seed from the preferences.
void OnSealedDeck(const CharMsgSealedDeck& message) {
    constexpr uint32_t DECK_SIZE = 20;
    PrefSetValue(PREF_VALUE_SEALED_SEED, message.seed);
    PrefSetValue(PREF_VALUE_SEALED_COUNT, DECK_SIZE);
    for (uint32_t chapter = PREF_FLAG_SEALED_C0; chapter <= PREF_FLAG_SEALED_C4; ++chapter)
        PrefSetFlag(static_cast<EPrefFlag>(chapter), true);
    FrameBroadcastMsg(UI_MSG_SEALED_DECK, message.seed);
    FrameBroadcastMsg(UI_MSG_SKILLBAR_CHANGED, message.agent);
}

}  // namespace

void CCharAccount::Listen(CMsgChannel& channel) {
    using Self = CCharAccount;
    channel.Register(MsgHandlers<&Self::OnData, &Self::OnName, &Self::OnValues, &Self::OnClientFlags,
                                 &Self::OnPartyModeChoice, &Self::OnSummaryValue, &Self::OnSpareValue>(),
                     *this);
    channel.Register(MsgHandlers<OnPrefData, OnSealedDeck>());
}

void CCharAccount::OnData(const CharMsgAcctData& message) {
    if (m_data) return CharRefuse("The account's name has come twice");
    m_data = {std::u16string(message.name.View()), message.values};
    FrameBroadcastMsg(UI_MSG_CHAR_ACCT_DATA, GetData());
}

void CCharAccount::OnName(const CharMsgAcctName& message) {
    if (!m_data) return CharRefuse("The account's name changes before it has come");
    m_data->name = message.name.View();
    FrameBroadcastMsg(UI_MSG_CHAR_ACCT_NAME, GetData());
}

void CCharAccount::OnValues(const CharMsgAcctValues& message) {
    if (!m_data) return CharRefuse("The account's record changes before it has come");
    m_data->values = message.values;
    FrameBroadcastMsg(UI_MSG_CHAR_ACCT_VALUES, GetData());
}

void CCharAccount::OnPartyModeChoice(const CharMsgPartyModeChoice& message) {
    m_offersPartyMode = message.isOffered;
    FrameBroadcastMsg(UI_MSG_CHAR_PARTY_MODE_CHOICE, message.isOffered);
}
