#include "Vq/Ui/Game/ItemParts/GmTipItem.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Item/Assets.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"

namespace {

uint32_t GetWearerLevel(ItemId item) {
    const AgentId wearer = GmItemGetInventoryAgent(ItemCliGetInventoryOf(item));
    return wearer && AvCharHasData(wearer) ? AvCharGetLevel(wearer) : 0;
}

// Names and descriptions, in a column.
class CTipItem : public CFrameClass {
public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float WIDTH_MAX = 400;
        CFrameMargins margins = CFrameMargins::ForMeasuring({std::min(available.x, WIDTH_MAX), available.y});
        Arrange(margins);
        desired = margins.GetOccupied();
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr float DESCRIPTION_GAP = 5;
        const float line = FrameGetFontHeight(m_frame);
        const auto place = [&](uint32_t code, float gap) {
            if (!Child(code)) return;
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            margins.PlaceRow(Child(code));
        };
        place(NAME, 0);
        place(DESCRIPTION, DESCRIPTION_GAP);
        place(SECOND_NAME, line / 2);
        place(SECOND_DESCRIPTION, DESCRIPTION_GAP);
        place(STACK, line);
    }

protected:
    enum { NAME, DESCRIPTION, SECOND_NAME, SECOND_DESCRIPTION, STACK };

    // The child code of the description is that of the name plus one.
    void Show(uint32_t nameCode, const ItemTexts& texts) const {
        FrameSetTextStyle(Say(nameCode, texts.name), TEXT_STYLE_HEADER1);
        Say(nameCode + 1, texts.tooltip);
    }
    // An empty text has no child.
    FrameId Say(uint32_t code, CodedView text) const {
        if (text.IsEmpty()) {
            FrameDestroy(Child(code));
            return {};
        }
        if (const FrameId shown = Child(code)) {
            CtlTextMlSetCodedText(shown, text);
            return shown;
        }
        return FrameIgnoreMouse(Create(code, CtlTextMlProc(text), FRAME_STYLE_MEASURED));
    }
};

// A tip for items that can change or be gone.
class CTipOfItems : public CTipItem {
public:
    void OnMessage(FrameMsg& msg) override {
        for (const TFrameMsg<ItemId>* news : {&UI_MSG_ITEM_CHANGED, &UI_MSG_ITEM_DELETED})
            msg.On(*news, [&](ItemId item) {
                if (std::ranges::count(m_items, item)) Update();
            });
    }

protected:
    void Follow(std::initializer_list<ItemId> items) {
        m_items = items;
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_DELETED);
        Update();
    }

private:
    virtual void Describe() = 0;

    // The frame that the tip belongs to may not yet have heard that an item is gone.
    void Update() {
        if (std::ranges::all_of(m_items, ItemCliValidate))
            Describe();
        else
            FrameDestroy(m_frame);
    }

    TArray<ItemId> m_items;
};

class CTipAnyItem final : public CTipOfItems {
public:
    void OnFrameCreate(const GmItemTip& tip) {
        m_tip = tip;
        switch (const uint32_t id = tip.item.id; tip.item.type) {
            case GM_CTL_ITEM_TYPE_ITEM: return Follow({id});
            case GM_CTL_ITEM_TYPE_PVP: return Show(NAME, ItemCliPvpItemGetName(id, ITEM_NAME_FULL));
            case GM_CTL_ITEM_TYPE_UNLOCK:
                return Show(NAME, AccountCliUnlockGetDescription(id, ITEM_NAME_FULL));
        }
        ASSERT_NO_CASE(tip.item.type);
    }

private:
    void Describe() override {
        const ItemId item = m_tip.item.id;
        const uint32_t quantity = m_tip.count.value_or(0);
        // As part of an offer, it isn't for its wearer.
        const bool isAsWorn = !m_tip.count && HasStyle(TIP_ITEM_STYLE_WEARER_LEVEL);
        Show(NAME, ItemCliGetTexts(item, ITEM_NAME_FULL, quantity, isAsWorn ? GetWearerLevel(item) : 0));
    }

    GmItemTip m_tip;
};

class CTipItemLocked final : public CTipOfItems {
public:
    void OnFrameCreate(ItemId item) {
        m_item = item;
        Follow({item});
    }

private:
    void Describe() override {
        Show(NAME, ItemCliGetTexts(m_item, ITEM_NAME_FULL & ~(ITEM_NAME_USAGE | ITEM_NAME_VALUE)));
    }

    ItemId m_item = 0;
};

class CTipItemStack final : public CTipOfItems {
public:
    void OnFrameCreate(const TipItemStack& stack) {
        ASSERT(stack.stackSize);
        m_stack = stack;
        Follow({stack.item});
    }

private:
    void Describe() override {
        const auto [item, size] = m_stack;
        Show(NAME, ItemCliGetTexts(item, ITEM_NAME_FULL));
        const CodedView name = ItemCliGetName(item, ITEM_NAME_FULL);
        const uint32_t lots = ItemCliGetQuantity(item) / size;
        Say(STACK,
            lots ? TextEncodeId(TEXT_TIP_LOTS, lots, size, name) : TextEncodeId(TEXT_TIP_NO_LOT, size, name));
    }

    TipItemStack m_stack = {};
};

class CTipItemPair final : public CTipOfItems {
public:
    void OnFrameCreate(const ItemWeaponSet& pair) {
        m_pair = pair;
        Follow({pair.mainHand, pair.offHand});
    }

private:
    void Describe() override {
        Show(NAME, ItemCliGetTexts(m_pair.mainHand, ITEM_NAME_FULL));
        Show(SECOND_NAME, ItemCliGetTexts(m_pair.offHand, ITEM_NAME_FULL));
    }

    ItemWeaponSet m_pair;
};

class CTipItemElement final : public CTipItem {
public:
    void OnFrameCreate(uint32_t element) {
        Show(NAME, {ItemCliGetElementName(element),
                    TextEncodeId(ConstItemGetElement(element).isRare ? TEXT_ITEM_IS_RARE_MATERIAL
                                                                     : TEXT_ITEM_IS_MATERIAL)});
    }
};

}  // namespace

constinit const TFrameProc<GmItemTip> GmTipItemProc = FrameProcOf<CTipAnyItem>("GmTipItem");
constinit const TFrameProc<ItemId> GmTipItemLockedProc = FrameProcOf<CTipItemLocked>("GmTipItemLocked");
constinit const TFrameProc<TipItemStack> GmTipItemStackProc = FrameProcOf<CTipItemStack>("GmTipItemStack");
constinit const TFrameProc<ItemWeaponSet> GmTipItemPairProc = FrameProcOf<CTipItemPair>("GmTipItemPair");
constinit const TFrameProc<uint32_t> GmTipItemElementProc = FrameProcOf<CTipItemElement>("GmTipItemElement");
