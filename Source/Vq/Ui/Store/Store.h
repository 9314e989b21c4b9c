// The store: a screen in which the player reads about chapters and extras, fills a cart and checks out. It
// opens the shop on the authentication server, and notifies UI_SCREEN_NOTIFY_DONE before it fades out. No
// button of the client leads here. On the interactive thread.
//
//     FrameCreate(game, FRAME_STYLE_FILL_PARENT, STORE, StoreProc({.offerFlags = promotions}));
#pragma once

#include "Vq/Store/StoreShopCart.h"
#include "Vq/Ui/Screen/UiScreens.h"

extern const TFrameProc<UiStoreParams> StoreProc;

// Decides which items the lists show. By default none are shown.
using StoreItemFilter = bool (*)(const StoreShopCart& cart, uint32_t item);
inline bool StoreFilterPriced(const StoreShopCart& cart, uint32_t item) { return cart.IsPriced(item); }
// Must come before the catalogue does.
inline constexpr TFrameMsg<StoreItemFilter> STORE_MSG_SET_FILTER;
