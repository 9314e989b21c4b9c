// The children of the store's frame: pages and bars, which some states show, and dialogs.
#pragma once

#include <span>

#include "Vq/Ui/Screen/UiPageChildren.h"

namespace StoreChildren {

enum EChild : uint32_t {
    BTN_PREV = 2,
    BTN_SHOP_PREV,
    CATEGORIES,
    CHECKOUT,
    CHECKOUT_NEXT,
    CONFIRM,
    LOGO = 11,
    PROMO,
    NAV_BAR,
    START_PAGE,
    ITEM_PAGE,
    TOP_BAR,
    WARNING,
    // Dialogs
    LEAVE_QUESTION = 19,
    ORDERING,
    OPENING = 22,
    CLOSING_NOTICE,
    SHOP_ERROR,
    CATALOG_ERROR,
    CHECKOUT_ERROR,
    SHOP_REFUSAL,
};

// The children that the store's state shows and hides.
std::span<const UiPageChild> GetPages();

}  // namespace StoreChildren
