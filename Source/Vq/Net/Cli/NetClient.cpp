#include "Vq/Net/Cli/NetClient.h"

template <class Notice>
void CNetClient::Forward(const Notice& notice) {
    post(TEventMessage<Notice>{MSG_DEF<Notice>.id.code}, notice);
}

// For messages that are large at most, but usually small.
template <class Message>
void CNetClient::ForwardEncoded(const Message& message) {
    post.postBytes(NET_POSTED_AUTH_MESSAGE, TMsgEncoded(message));
}

void CNetClient::OnFriend(const AuthMsgFriend& listed) { post(NET_EVENT_FRIEND, listed.entry); }

CNetClient::CNetClient(CNetLoop& loop, const NetServers& servers, NetPoster poster)
    : post(std::move(poster)),
      auth(loop, servers),
      login(loop, servers, auth, post),
      game(loop, servers, auth, post) {
    using C = CNetClient;
    auth.channel.Register(
        MsgHandlers<&C::Forward<NetServerTerritory>, &C::Forward<NetMailStatus>,
                    &C::Forward<NetAccountRights>, &C::Forward<NetAccountItems>, &C::Forward<NetFriendMap>,
                    &C::Forward<NetFriendStatus>, &C::Forward<NetWhisper>, &C::Forward<NetChatNotice>,
                    &C::Forward<NetChatStatus>, &C::Forward<NetChatServer>, &C::Forward<NetChatReply>,
                    &C::Forward<NetChatCount>, &C::Forward<NetServerInfo>,
                    &C::ForwardEncoded<AuthMsgAnnouncements>, &C::ForwardEncoded<AuthMsgAccountData>,
                    &C::ForwardEncoded<AuthMsgCharacters>, &C::OnFriend>(),
        *this);
}

CNetClient::~CNetClient() {
    game.Disconnect(NET_ERR_CANCELED);
    auth.Tell(AuthMsgLogout{});
}

void CNetClient::Cancel(ENetTransaction kind) {
    switch (kind) {
        case NET_TRANSACTION_LOGIN: return login.Cancel();
        case NET_TRANSACTION_GAME_CONNECT: return game.CancelConnecting();
        default: return auth.Cancel(kind);
    }
}

void CNetClient::Logout() {
    game.Disconnect(NET_ERR_CANCELED);
    login.Logout();
}
