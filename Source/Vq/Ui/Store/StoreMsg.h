// The store's states, and the broadcasts between the store and its pages. Items are indexes of ConstStore.h.
// Pages may ask only while the store exists.
#pragma once

#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Store/StoreShopCart.h"

// The states for accounts and for payment by telephone aren't used.
enum EStoreState : uint32_t {
    STORE_STATE_CHECKOUT,
    STORE_STATE_CONFIRMATION,
    STORE_STATE_CREATE_LOGIN,
    STORE_STATE_CREATE_NEW,
    STORE_STATE_GET_CATALOG,
    STORE_STATE_LOGIN_EXISTING,
    STORE_STATE_PHONE_PAYMENT,
    STORE_STATE_PROMO,
    STORE_STATE_DISPLAY,  // the start page
    STORE_STATE_STORE_CAMPAIGN,
    STORE_STATE_STORE_UPGRADE,
    STORE_STATES,
    // The first and the last category's state.
    STORE_STATE_STORE_START = STORE_STATE_STORE_CAMPAIGN,
    STORE_STATE_STORE_LAST = STORE_STATE_STORE_UPGRADE,
};
constexpr bool StoreStateHasCategory(uint32_t state) {
    return state >= STORE_STATE_STORE_START && state <= STORE_STATE_STORE_LAST;
}

// From the cart: see StoreShopCart.h.
inline constexpr TFrameMsg<uint32_t> STORE_MSG_ADD_TO_CART;
inline constexpr TFrameMsg<uint32_t> STORE_MSG_REMOVE_TO_CART;
inline constexpr TFrameMsg<StoreCartEntry> STORE_MSG_UPDATE_TO_CART;
inline constexpr TFrameMsg<StoreCartReplacement> STORE_MSG_CART_ITEM_REPLACED;
inline constexpr TFrameMsg<> STORE_MSG_CART_REGION_CHANGED;

// Notices
inline constexpr TFrameMsg<uint32_t> STORE_MSG_CATEGORY_CHANGED;
inline constexpr TFrameMsg<bool> STORE_MSG_CHECKOUT_COMPLETE;  // whether it succeeded
inline constexpr TFrameMsg<> STORE_MSG_LIST_SHOWN;
inline constexpr TFrameMsg<FileId> STORE_MSG_FILE_READY;

// Requests
inline constexpr TFrameMsg<uint32_t> STORE_MSG_ITEM_SHOW_DETAILS;
inline constexpr TFrameMsg<uint32_t> STORE_MSG_SET_CATEGORY;
inline constexpr TFrameMsg<> STORE_MSG_SHOW_PROMOTION;

// Questions
inline constexpr TFrameMsg<FrameNothing, StoreShopCart*> STORE_MSG_GET_CART;
// Only in the state of a category.
inline constexpr TFrameMsg<FrameNothing, uint32_t> STORE_MSG_GET_CATEGORY;
// The category's items that this region has and the filter accepts.
inline constexpr TFrameMsg<uint32_t, TArray<uint32_t>> STORE_MSG_GET_LISTED;

inline StoreShopCart& StoreGetCart() { return *FrameBroadcastMsg(STORE_MSG_GET_CART); }
