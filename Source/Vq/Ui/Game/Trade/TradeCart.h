// One side of a trade: the items that are offered, in seven places, with their names above. A cart shows what
// it is told to. The player's own says what he drags in and takes out, and changes when that has been done.
//
//     Create(OWN_CART, TradeCartProc());
//     notify.On(OWN_CART, TRADE_CART_NOTIFY_PUT_IN, [&](const TradeItem& item) { Offer(item); });
//     FrameSendMsg(Child(OWN_CART), TRADE_CART_MSG_SHOW, TradeCliGetPlayerOffer().items);
#pragma once

#include <span>

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Protocol/TradeMsg.h"

extern const TFrameProc<> TradeCartProc;
constexpr uint32_t TRADE_CART_STYLE_READ_ONLY = 0x1000;

// Items that the client doesn't know are left out, and so are those for which there is no place.
inline constexpr TFrameMsg<std::span<const TradeItem>> TRADE_CART_MSG_SHOW{84};
inline constexpr TFrameMsg<bool> TRADE_CART_MSG_LOCK{88};  // against the player

inline constexpr TFrameNotify<TradeItem> TRADE_CART_NOTIFY_PUT_IN{7};
inline constexpr TFrameNotify<ItemId> TRADE_CART_NOTIFY_TAKEN_OUT{8};
