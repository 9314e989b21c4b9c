// The store's pages and bars, with their messages and notifications. They need an open store: see StoreMsg.h.
#pragma once

#include "Vq/Ui/Store/StoreParts.h"

// Bars

extern const TFrameProc<> StoreCategoriesProc;
extern const TFrameProc<> StoreLogoProc;
inline constexpr TFrameNotify<> STORE_NOTIFY_GO_HOME;  // from the logo and the promotion page

extern const TFrameProc<> StoreNavBarProc;
inline constexpr TFrameMsg<FrameNothing, RectF> STORE_NAV_MSG_GET_CART_RECT;  // on the screen
inline constexpr TFrameMsg<> STORE_NAV_MSG_PRESS_LEAVE;
inline constexpr TFrameMsg<bool> STORE_NAV_MSG_SET_READY;  // for the checkout
inline constexpr TFrameNotify<> STORE_NAV_NOTIFY_CHECKOUT;
inline constexpr TFrameNotify<> STORE_NAV_NOTIFY_LEAVE;

// Browsing

extern const TFrameProc<> StoreStartPageProc, StorePromoProc;

// The parameter is the banner's kind, an index of STORE_BANNERS.
extern const TFrameProc<uint32_t> StorePromoBannerProc;
inline constexpr TFrameNotify<uint32_t> STORE_BANNER_NOTIFY_PRESSED;

extern const TFrameProc<> StoreItemPageProc;
inline constexpr TFrameMsg<> STORE_ITEM_PAGE_MSG_RESET;
inline constexpr TFrameNotify<FrameNothing, RectF> STORE_ITEM_PAGE_NOTIFY_GET_CART_RECT;  // on the screen

extern const TFrameProc<> StoreItemStripProc;
// The parameter is the item. The tile is a row with a divider, or with STORE_TILE_STYLE_CARD a card.
extern const TFrameProc<uint32_t> StoreItemTileProc;
constexpr uint32_t STORE_TILE_STYLE_CARD = 0x2000, STORE_TILE_STYLE_LARGE = 0x4000;
inline constexpr TFrameMsg<uint32_t> STORE_TILE_MSG_SET_SHOWN_ITEM;

extern const TFrameProc<> StoreDetailsProc;
inline constexpr TFrameMsg<uint32_t> STORE_DETAILS_MSG_SHOW;
struct StoreAddedPicture {
    FileId file;
    RectF from;  // on the screen
};
inline constexpr TFrameNotify<StoreAddedPicture> STORE_DETAILS_NOTIFY_ADDED;

extern const TFrameProc<> StoreSkillListProc;
struct StoreSkillCounts {
    uint32_t core, own;
};
// Empties the list if the item isn't a skill pack.
inline constexpr TFrameMsg<uint32_t, StoreSkillCounts> STORE_SKILL_LIST_MSG_FILL;

// Buying

extern const TFrameProc<> StoreCartListProc;
constexpr uint32_t STORE_CART_STYLE_COMPACT = 0x1000;  // single-row lines, and no buttons below
inline constexpr TFrameNotify<bool> STORE_CART_NOTIFY_HAS_ENTRIES;
inline constexpr TFrameNotify<> STORE_CART_NOTIFY_CHECKOUT;
inline constexpr TFrameNotify<> STORE_CART_NOTIFY_CLOSE;

extern const TFrameProc<> StoreCheckoutProc;
// Locks the cart until STORE_MSG_CHECKOUT_COMPLETE.
inline constexpr TFrameMsg<FrameNothing, TArray<NetShopLine>> STORE_CHECKOUT_MSG_GET;
inline constexpr TFrameMsg<> STORE_MSG_UPDATE_CART;
inline constexpr TFrameNotify<> STORE_CHECKOUT_NOTIFY_OUTCOME_CHANGED;
inline constexpr TFrameNotify<> STORE_CHECKOUT_NOTIFY_TIMED_OUT;

extern const TFrameProc<> StoreConfirmProc;
inline constexpr TFrameMsg<StoreReceipt> STORE_CONFIRM_MSG_SHOW;
inline constexpr TFrameNotify<> STORE_CONFIRM_NOTIFY_CLOSE;
inline constexpr TFrameNotify<> STORE_CONFIRM_NOTIFY_GO_ON;
