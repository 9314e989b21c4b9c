// One side of a trade: the offered items in seven slots, with their names above. It shows only what it is
// sent. The player's own cart notifies of items that are dragged in or out, and waits for the next
// TRADE_CART_MSG_SHOW.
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

// Shows an offer. Unknown items, and those beyond the last slot, are left out.
inline constexpr TFrameMsg<std::span<const TradeItem>> TRADE_CART_MSG_SHOW;
inline constexpr TFrameMsg<bool> TRADE_CART_MSG_LOCK;  // keeps the player from changing it

inline constexpr TFrameNotify<TradeItem> TRADE_CART_NOTIFY_PUT_IN;
inline constexpr TFrameNotify<ItemId> TRADE_CART_NOTIFY_TAKEN_OUT;
