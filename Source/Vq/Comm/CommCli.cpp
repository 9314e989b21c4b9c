#include "Vq/Comm/CommCli.h"

#include "Net/Msg/MsgChannel.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Comm/Assets.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Protocol/CharTalkMsg.h"
#include "Vq/Protocol/CommNotice.h"

namespace {

std::array<std::u16string, COMM_RELAY_SLOTS> s_sent;
uint32_t s_nextSlot;

void OnRelay(const CommMsgRelay& message) {
    if (message.slot < COMM_RELAY_SLOTS && !s_sent[message.slot].empty())
        NetGameClientSendAuthValue(s_sent[message.slot]);
}

struct Notice {
    uint32_t code;
    TextId text;
};
// ECommNotice and ENetError share their numbers. The bare ones are further results of the authentication
// server, which nothing else refers to: their texts say what they mean.
constexpr Notice NOTICES[] = {
    {COMM_NOTICE_WHISPERED, TEXT_COMM_WHISPER_SENT.id},
    {COMM_NOTICE_WHISPERED_TO_AWAY, TEXT_COMM_WHISPER_SENT.id},
    {NET_ERR_NO_SUCH_ACCOUNT, TEXT_COMM_NO_SUCH_PLAYER},
    {23, TEXT_COMM_NO_SUCH_PLAYER},
    {28, TEXT_COMM_BAD_CHARACTERS},
    {NET_ERR_CHARACTER_NAME_RESERVED, TEXT_ERROR_NAME_RESERVED.id},
    {36, TEXT_COMM_FRIEND_LISTED},
    {37, TEXT_COMM_FRIENDS_FULL},
    {44, TEXT_COMM_NOT_ALLOWED},
    {COMM_NOTICE_PLAYER_OFFLINE, TEXT_COMM_PLAYER_OFFLINE.id},
    {COMM_NOTICE_PLAYER_BUSY, TEXT_COMM_PLAYER_BUSY.id},
    {COMM_NOTICE_PLAYER_UNKNOWN, TEXT_COMM_PLAYER_UNKNOWN.id},
    {COMM_NOTICE_PLAYER_IGNORES, TEXT_COMM_PLAYER_IGNORES.id},
    {65, TEXT_COMM_TOO_FAST},
    {91, TEXT_COMM_FRIEND_IS_SELF},
    {117, TEXT_COMM_PLAYER_LOADING.id},
    {COMM_NOTICE_LOG_IN_AGAIN, TEXT_COMM_SESSION_LOST},
    {COMM_NOTICE_ACCOUNT_LIMITED, TEXT_COMM_BARRED_BY_ACCOUNT},
};

}  // namespace

void CommCliRegister() { MsgChannelRegister(MsgHandlers<OnRelay>()); }

void CommCliReset() { s_sent = {}; }

void CommCliRingReset() {
    CommCliReset();
    s_nextSlot = 0;
}

void CommCliSendText(std::u16string_view text, AgentId target) {
    s_sent[s_nextSlot] = text;
    s_nextSlot = (s_nextSlot + 1) % COMM_RELAY_SLOTS;
    MsgConnSend(NetGameClientGetGameConn(), CommMsgText{target, text});
}

void CommCliPostCodedText(ECommType commType, CodedView text) {
    if (!text.IsEmpty())
        FrameBroadcastMsg(UI_MSG_CHAT_TEXT, {commType, TextSubstitute(text, CharCliPlayerGetName)});
}

TextId CommCliGetChannelText(uint32_t code) {
    const auto found = std::ranges::find(NOTICES, code, &Notice::code);
    return found != std::end(NOTICES) ? found->text : TEXT_COMM_FAILED;
}
