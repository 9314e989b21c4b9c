// The shop has nothing to sell: it opens, lists no product and takes no order.
#include "Sandbox/Server/Auth/AuthAreas.h"

namespace {

template <class Request>
Result<void> Agree(CAuthServer&, CAuthPeer&, const Request&, typename Request::Answer&) {
    return {};
}

Result<void> Checkout(CAuthServer&, CAuthPeer&, const AuthMsgShopCheckout&, NetShopCheckoutResult&) {
    return NetRefuse(NET_ERR_NOT_SUPPORTED);
}

Result<void> GetPromotions(CAuthServer& server, CAuthPeer& peer, const AuthMsgGetPromotions&,
                           NetPromotions& answer) {
    answer.bits = TRY(server.GetAccounts().Get(peer.account)).promotions;
    return {};
}

}  // namespace

void AuthServeShop(CAuthServer& server) {
    server.Serve(Agree<AuthMsgShopInit>);
    server.Serve(Agree<AuthMsgShopCatalog>);
    server.Serve(Agree<AuthMsgShopEnd>);
    server.Serve(Checkout);
    server.Serve(GetPromotions);
}
