#include "Vq/Ui/Store/StoreChildren.h"

#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

using enum StoreChildren::EChild;

constexpr uint32_t AT_CHECKOUT = UiPages(STORE_STATE_CHECKOUT);
constexpr uint32_t AT_ITEMS = UiPages(STORE_STATE_STORE_CAMPAIGN, STORE_STATE_STORE_UPGRADE);
constexpr uint32_t AT_PROMO = UiPages(STORE_STATE_PROMO), AT_START = UiPages(STORE_STATE_DISPLAY);
constexpr uint32_t BROWSING = AT_PROMO | AT_START | AT_ITEMS;
constexpr uint32_t FADES = UI_PAGE_CHILD_FADE, IS_PAGE = FADES | UI_PAGE_CHILD_FOCUS;

FrameRecipe BackButton() { return UiCtlBtnProc(TextEncodeId(TEXT_BACK)); }

constexpr UiPageChild PAGES[] = {
    {BTN_PREV, u"BtnPrev", AT_CHECKOUT, BackButton, UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_CANCEL, FADES, 1},
    {BTN_SHOP_PREV, u"BtnShopPrev", AT_ITEMS, BackButton, UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_CANCEL, FADES,
     1},
    {CATEGORIES, u"Categories", AT_PROMO | AT_ITEMS, [] { return StoreCategoriesProc(); }, 0, FADES, 2},
    {CHECKOUT, u"Checkout", AT_CHECKOUT, [] { return StoreCheckoutProc(); }, 0, IS_PAGE},
    {CHECKOUT_NEXT, u"CheckoutNext", AT_CHECKOUT, [] { return UiCtlBtnProc(TextEncodeId(TEXT_STORE_BUY)); },
     UI_CTL_BTN_STYLE_FACE | CTL_BTN_STYLE_DEFAULT, FADES},
    {CONFIRM, u"Confirm", UiPages(STORE_STATE_CONFIRMATION), [] { return StoreConfirmProc(); }, 0, IS_PAGE},
    {LOGO, u"Logo", ~AT_START, [] { return StoreLogoProc(); }, 0, FADES, 5},
    {PROMO, u"Promo", AT_PROMO, [] { return StorePromoProc(); }, 0, IS_PAGE, 2},
    {NAV_BAR, u"NavBar", BROWSING, [] { return StoreNavBarProc(); }, 0, FADES, 4},
    {START_PAGE, u"StartPage", AT_START, [] { return StoreStartPageProc(); }, 0, IS_PAGE, 1},
    {ITEM_PAGE, u"Store", AT_ITEMS, [] { return StoreItemPageProc(); }, 0, FADES},
    {TOP_BAR, u"TopBar", BROWSING, [] { return StorePictureProc({PICTURE_STORE_TOP_BAR.fileId}); }, 0, FADES,
     -1},
    {WARNING, u"Warning", AT_CHECKOUT | AT_ITEMS,
     [] { return CtlTextProc(TextEncodeId(TEXT_STORE_WARNING)); },
     CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER, FADES},
};

}  // namespace

std::span<const UiPageChild> StoreChildren::GetPages() { return PAGES; }
