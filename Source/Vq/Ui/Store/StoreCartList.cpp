// The list of the cart's lines, below the navigation bar and at the checkout.
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

// A line follows its item in the cart, and goes when the item is removed.
class CCartLine final : public CStorePanel {
    enum : uint32_t { REMOVE, QUANTITY, NAME, PRICE, DIVIDER };

public:
    void OnFrameCreate(uint32_t item) {
        constexpr size_t digits = 3;
        m_item = item;
        AddButton(REMOVE, TEXT_STORE_REMOVE);
        // A numeric box can't contain markup.
        Create(QUANTITY,
               UiCtlEditCaptionProc({CTL_EDIT_STYLE_NUMERIC, CodedString(TextEncodeId(TEXT_STORE_QUANTITY))}),
               FRAME_STYLE_MEASURED);
        CtlEditSetMaxLength(Child(QUANTITY), digits + 1);
        AddText(NAME, ConstStoreGet(item).name);
        Create(PRICE, StorePriceProc(StoreGetCart().GetLinePrice(item)), FRAME_STYLE_MEASURED);
        Create(DIVIDER, StoreDivider());
        ShowQuantity(StoreGetCart().GetQuantity(item));
        FrameRegisterMsg(m_frame, STORE_MSG_ADD_TO_CART, STORE_MSG_REMOVE_TO_CART, STORE_MSG_UPDATE_TO_CART,
                         STORE_MSG_CART_ITEM_REPLACED);
    }

    void Arrange(CFrameMargins& margins) override {
        const float gap = GetHalfLine();
        margins.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.PlaceBottomRow(Child(DIVIDER));
        // In a narrower list, a single row would leave no room for the name.
        const bool isWide = margins.GetRect().Width() > 60 * gap;
        HasStyle(STORE_CART_STYLE_COMPACT) && isWide ? ArrangeInOneRow(margins, gap)
                                                     : ArrangeInTwoRows(margins, gap);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        if (m_item == STORE_ITEM_NONE) return;
        notify.On(QUANTITY, CTL_EDIT_NOTIFY_CHANGED, [&] { StoreGetCart().SetQuantity(m_item, GetTyped()); });
        notify.On(REMOVE, CTL_BTN_NOTIFY_CLICKED, [&] {
            StoreGetCart().Remove(m_item);
            StorePlayClick();
        });
    }

    void OnMessage(FrameMsg& msg) override {
        if (m_item == STORE_ITEM_NONE) return;
        // An item's offers depend on the rest of the cart.
        msg.On(STORE_MSG_ADD_TO_CART, [&] { ShowPrice(); });
        msg.On(STORE_MSG_REMOVE_TO_CART, [&](uint32_t item) { item == m_item ? FadeAway() : ShowPrice(); });
        msg.On(STORE_MSG_UPDATE_TO_CART, [&](const StoreCartEntry& entry) {
            if (entry.item == m_item) ShowQuantity(entry.quantity);
        });
        msg.On(STORE_MSG_CART_ITEM_REPLACED, [&](const StoreCartReplacement& replacement) {
            if (replacement.oldItem != m_item) return;
            m_item = replacement.newItem;
            CtlTextSetCodedText(Child(NAME), TextEncodeId(ConstStoreGet(m_item).name));
            ShowPrice();
        });
    }

private:
    FrameMarginsParams GetQuantitySize() const {
        return {.width = FrameExactly(UiCtlEditCaptionGetSize(Child(QUANTITY)).x + 6 * GetHalfLine())};
    }

    // Prices have a column of their own, so that the other controls are aligned too.
    void ArrangeInOneRow(CFrameMargins& margins, float gap) const {
        const float right = margins.GetRect().x1;
        margins.Place(Child(PRICE), STORE_FROM_RIGHT);
        margins.Shrink(std::max(gap, margins.GetRect().x1 - (right - 23 * gap)), FRAME_MARGINS_RIGHT);
        margins.Place(Child(REMOVE), STORE_FROM_RIGHT);
        margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        margins.Place(Child(QUANTITY), STORE_FROM_RIGHT, GetQuantitySize());
        margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_CENTER | FRAME_MARGINS_FILL_X);
    }

    void ArrangeInTwoRows(CFrameMargins& margins, float gap) const {
        CFrameMargins upper = margins;
        const float priceHeight =
            upper.Place(Child(PRICE), FRAME_MARGINS_TOP | FRAME_MARGINS_RIGHT | FRAME_MARGINS_CONSUME_X)
                .Height();
        upper.Shrink(gap, FRAME_MARGINS_RIGHT);
        const float nameHeight = upper.Place(Child(NAME), FRAME_MARGINS_TOP | FRAME_MARGINS_FILL_X).Height();
        margins.Shrink(std::max(priceHeight, nameHeight) + gap / 2, FRAME_MARGINS_TOP);
        margins.Place(Child(QUANTITY), STORE_FROM_RIGHT, GetQuantitySize());
        margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        margins.Place(Child(REMOVE), FRAME_MARGINS_TOP | FRAME_MARGINS_CENTER);
    }

    uint32_t GetTyped() const {
        uint32_t number = 0;
        for (const char16_t digit : CtlEditGetText(Child(QUANTITY)))
            if (digit >= u'0' && digit <= u'9') number = number * 10 + (digit - u'0');
        return number;
    }

    // Doesn't disturb what the player is typing, unless the cart has reduced the quantity.
    void ShowQuantity(uint32_t quantity) const {
        constexpr uint32_t red = 0xFFFF0000;
        if (GetTyped() != quantity || !FrameContains(Child(QUANTITY), FrameGetFocus()))
            CtlEditSetText(Child(QUANTITY), StrFromUtf8(std::to_string(quantity)));
        CtlTextSetColor(Child(NAME), quantity ? UI_COLOR_TEXT : red);
    }
    void ShowPrice() const {
        FrameSendMsg(Child(PRICE), STORE_PRICE_MSG_SET, StoreGetCart().GetLinePrice(m_item));
    }

    void FadeAway() {
        m_item = STORE_ITEM_NONE;
        for (const uint32_t code : {REMOVE, QUANTITY}) FrameEnable(Child(code), false);
        FrameFadeOpacity(m_frame, 1, 0, STORE_FADE_SECONDS, FRAME_FADE_DESTROY);
    }

    uint32_t m_item = STORE_ITEM_NONE;  // STORE_ITEM_NONE once the item has left the cart
};
constinit const TFrameProc<uint32_t> StoreCartLineProc = FrameProcOf<CCartLine>("StoreCartLine");

class CCartList final : public CStorePanel {
    enum : uint32_t { LINES, CHECKOUT, CLOSE };

public:
    static FrameRecipe Base(uint32_t& styles) {
        return StorePanelFrameProc().WithFlags(styles & STORE_CART_STYLE_COMPACT ? 0 : STORE_PANEL_SOLID);
    }

    void OnFrameCreate() {
        AddList(LINES, IsCompact() ? 0 : CTL_VIEW_STYLE_SCROLL_ALWAYS);
        for (const StoreCartEntry& entry : StoreGetCart().GetEntries()) AddLine(entry.item);
        if (!IsCompact()) {
            AddButton(CHECKOUT, TEXT_STORE_CHECKOUT);
            AddButton(CLOSE, TEXT_CLOSE);
        }
        UpdateButton();
        FrameRegisterMsg(m_frame, STORE_MSG_ADD_TO_CART, STORE_MSG_REMOVE_TO_CART, STORE_MSG_UPDATE_TO_CART);
    }

    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(GetHalfLine(), FRAME_MARGINS_TOP);
        if (!IsCompact()) {
            CFrameMargins(margins).Place(Child(CLOSE), STORE_BOTTOM_LEFT);
            margins.Place(Child(CHECKOUT), STORE_BOTTOM_RIGHT);
        }
        margins.Place(Child(LINES), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHECKOUT, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, STORE_CART_NOTIFY_CHECKOUT); });
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, STORE_CART_NOTIFY_CLOSE); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_MSG_ADD_TO_CART, [&](uint32_t item) {
            AddLine(item);
            if (!IsCompact()) OnEntriesChanged();
        });
        msg.On(STORE_MSG_REMOVE_TO_CART, [&] { OnEntriesChanged(); });
        msg.On(STORE_MSG_UPDATE_TO_CART, [&] { UpdateButton(); });
    }

private:
    bool IsCompact() const { return HasStyle(STORE_CART_STYLE_COMPACT); }

    void AddLine(uint32_t item) {
        const FrameId line =
            CtlFrameListAddItem(Child(LINES), FrameTestStyles(m_frame, STORE_CART_STYLE_COMPACT),
                                m_lineCount++, StoreCartLineProc(item));
        FrameFadeOpacity(line, 0, 1, STORE_FADE_SECONDS, FRAME_FADE_FROM_SOURCE);
    }
    void OnEntriesChanged() const {
        FrameNotify(m_frame, STORE_CART_NOTIFY_HAS_ENTRIES, !StoreGetCart().IsEmpty());
        UpdateButton();
    }
    void UpdateButton() const {
        if (!IsCompact()) FrameEnable(Child(CHECKOUT), StoreGetCart().IsReady());
    }

    uint32_t m_lineCount = 0;
};

}  // namespace

constinit const TFrameProc<> StoreCartListProc = FrameProcOf<CCartList>("StoreCartList");
