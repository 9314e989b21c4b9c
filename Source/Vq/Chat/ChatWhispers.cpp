#include "Vq/Chat/ChatWhispers.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Engine/Sound/Snd.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/Assets.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Chat/ChatFilter.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Friend/Friend.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Protocol/CommNotice.h"
#include "Vq/Trade/Cli/TradeCli.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"

static constexpr size_t WAITING_MAX = 256;
// A new conversation plays a sound. It ends after this time without a whisper.
static constexpr uint32_t CONVERSATION_MS = 180'000;
static constexpr uint32_t HOURS_BEFORE_WARNING = 30;

template <class Text, class... Params>
static void PostNotice(Text text, const Params&... params) {
    CommCliPostCodedText(COMM_TYPE_NOTICE, TextEncodeId(text, params...));
}

static void OnNotice(const NetChatNotice& notice) {
    switch (notice.code) {
        case COMM_NOTICE_LOG_IN_AGAIN: return NetGameClientLogin();
        case COMM_NOTICE_WHISPERED_TO_AWAY:
            PostNotice(TEXT_CHAT_PLAYER_AWAY, notice.name.View());
            [[fallthrough]];
        case COMM_NOTICE_WHISPERED: ChatEditAddWhisperName(notice.name); break;
        case COMM_NOTICE_ACCOUNT_LIMITED: FrameBroadcastMsg(UI_MSG_PROMOTION_NOTICE, {0, 0, true}); break;
    }
    PostNotice(CommCliGetChannelText(notice.code), notice.number, notice.name.View(), notice.text.View());
}

static void OnStatus(const NetChatStatus& status) {
    if (status.code) CommCliPostCodedText(COMM_TYPE_WARNING, TextEncodeId(TEXT_CHAT_OUT_OF_ORDER));
}

static void OnServer(const NetChatServer& notice) {
    if (const auto server = NetGameClientFindServerInfo(notice.server))
        PostNotice(TEXT_CHAT_SERVER, server->name.View());
}

static void OnReply(const NetChatReply& reply) {
    PostNotice(reply.code ? CommCliGetChannelText(reply.code) : TEXT_CHAT_REPLY.id, reply.text.View());
}

static void OnHoursPlayed(const NetChatCount& hours) {
    PostNotice(TEXT_CHAT_HOURS_PLAYED, hours.count);
    if (hours.count >= HOURS_BEFORE_WARNING) PostNotice(TEXT_CHAT_TAKE_A_BREAK);
}

CChatWhispers::CChatWhispers() {
    m_handlers.Add(
        EventRegister(NET_EVENT_WHISPER, [this](const NetWhisper& whisper) { OnWhisper(whisper); }));
    m_handlers.Add(EventRegister(NET_EVENT_CHAT_NOTICE, OnNotice));
    m_handlers.Add(EventRegister(NET_EVENT_CHAT_STATUS, OnStatus));
    m_handlers.Add(EventRegister(NET_EVENT_CHAT_SERVER, OnServer));
    m_handlers.Add(EventRegister(NET_EVENT_CHAT_REPLY, OnReply));
    m_handlers.Add(EventRegister(NET_EVENT_CHAT_COUNT, OnHoursPlayed));
}

void CChatWhispers::SetReady(bool isReady) {
    m_isReady = isReady;
    if (isReady)
        for (const NetWhisper& whisper : std::exchange(m_waiting, {})) Deliver(whisper);
}

static std::u16string Censor(std::u16string_view text) {
    std::u16string filtered(text);
    ChatFilterApply(filtered, PrefGetChatFilterLevel());
    return filtered;
}

// A sender whose name is censored is still shown, since the player couldn't answer otherwise.
void CChatWhispers::OnWhisper(NetWhisper whisper) {
    whisper.text = Censor(whisper.text);
    if (whisper.text.IsEmpty() || Censor(whisper.sender).empty()) return;
    if (m_isReady) return Deliver(whisper);
    if (m_waiting.Count() == WAITING_MAX)
        return LogPrintfThrottled(LOG_ERROR, "Too many whispers are waiting");
    m_waiting.Add(whisper);
}

static bool IsKnown(std::u16string_view name) {
    const uint32_t player = CharCliPlayerFindByName(name);
    if (player && PartyCliFindPlayer(PARTY_OWN, player)) return true;
    const Friend* entry = FriendFindByCharacter(name);
    if (!entry) return false;
    return entry->category == FRIEND_CATEGORY_FRIEND || entry->category == FRIEND_CATEGORY_PARTY ||
           (entry->category == FRIEND_CATEGORY_TRADE && TradeCliIsPartnerName(name));
}

void CChatWhispers::Deliver(const NetWhisper& whisper) {
    const std::u16string sender(whisper.sender.View());
    if (PrefGetFlag(PREF_FLAG_WHISPERS_OF_FRIENDS) && !IsKnown(sender)) return;

    const uint32_t nowMs = TimeGetMs();
    std::erase_if(m_lastHeardMs, [&](const auto& heard) { return nowMs - heard.second >= CONVERSATION_MS; });
    const bool isNew = m_lastHeardMs.insert_or_assign(sender, nowMs).second;
    if (isNew) SndPlay(SOUND_CHAT_WHISPER, SND_FLAG_NO_HANDLE);

    ChatEditAddWhisperName(sender);
    CommCliPostCodedText(COMM_TYPE_WHISPER, TextEncodeId(TEXT_CHAT_WHISPER, sender, whisper.text.View()));
}
