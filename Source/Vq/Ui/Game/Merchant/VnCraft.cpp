// A crafter's page: things that are made from the player's materials.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnCost.h"
#include "Vq/Ui/Game/Merchant/VnElementCache.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

// What the making of one piece costs.
struct Recipe {
    explicit Recipe(ItemId item) {
        const uint32_t formula = ItemCliGetFormula(item);
        if (formula >= ITEM_FORMULAS) return;
        exists = true;
        const ItemFormula& row = ConstItemGetFormula(formula);
        gold = {row.goldCost};
        skillPoints = row.skillPointCost;
        for (const ItemIngredient& part : row.GetIngredients())
            if (const uint32_t needed = part.quantity * ItemCliGetFormulaArg(item))
                materials.Add({part.element, needed});
    }

    struct Material {
        uint32_t element, needed;
    };
    bool exists = false;
    VnPrice gold;
    uint32_t skillPoints = 0;
    TArray<Material> materials;
};

// How many pieces the player can pay for with his gold, skill points and materials.
uint32_t GetMax(ItemId item, const CVnElementCache& elements) {
    const Recipe recipe(item);
    uint64_t max = VnItemGetOrderMax(item);
    if (recipe.gold.gold) max = std::min<uint64_t>(max, ItemCliGetGold() / recipe.gold.gold);
    if (recipe.skillPoints)
        max = std::min<uint64_t>(max, CharCliGetStat(CHAR_STAT_SKILL_POINTS) / recipe.skillPoints);
    for (const auto& [element, needed] : recipe.materials)
        max = std::min(max, elements.GetTotal(element) / needed);
    // Armour is made one by one, and the server says what is missing.
    return ItemCliGetData(item).flags & ITEM_FLAG_ARMOR ? 1 : static_cast<uint32_t>(max);
}

struct CraftItem {
    std::shared_ptr<const CVnElementCache> elements;
    ItemId item = 0;
};

class CCraftItem final : public CVnItem {
    enum : uint32_t { SKILL_POINTS = FIRST_OWN, FIRST_MATERIAL };
    static constexpr uint32_t MATERIALS_SHOWN = 4;

public:
    void OnFrameCreate(const CraftItem& item) {
        m_elements = item.elements;
        CVnItem::OnFrameCreate(item.item);
    }

    void Arrange(CFrameMargins& margins) override {
        if (IsDetail()) return ArrangeDetail(margins);
        PlaceBesideName(margins);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }
    // A long name takes several lines.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float detailHeight = 155;
        desired = {available.x, detailHeight};
        if (IsDetail()) return;
        const float line = FrameGetFontHeight(m_frame);
        CFrameMargins margins = CFrameMargins::ForMeasuring({available.x, 2 * line});
        PlaceBesideName(margins);
        const float nameHeight = FrameMeasure(Child(NAME), {margins.GetRect().Width(), 0}).y;
        desired.y = std::round(std::max(2 * line, nameHeight + line));
    }

private:
    static constexpr Coord2f GOLD_SIZE = {80, 14};
    static constexpr float COST_HEIGHT = 16;

    void PlaceBesideName(CFrameMargins& margins) const {
        constexpr uint32_t middle = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        const float gap = FrameGetFontHeight(m_frame);
        margins.Place(Child(PRICE), FRAME_MARGINS_RIGHT | middle,
                      {FrameExactly(GOLD_SIZE.x), FrameExactly(GOLD_SIZE.y)});
        margins.Shrink(gap, FRAME_MARGINS_RIGHT);
        PlaceCosts(margins);
        margins.Place(Child(IMAGE), FRAME_MARGINS_LEFT | middle, {FrameExactly(20), FrameExactly(24)});
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
    }

    void Build() override {
        AddPrice(GOLD_STYLE_AFFORD);
        for (uint32_t i = 0; i < 1 + MATERIALS_SHOWN; ++i) {
            const FrameId cost =
                Create(SKILL_POINTS + i, VnCostProc(), FRAME_STYLE_MEASURED | FRAME_STYLE_HIDDEN);
            if (i)
                FrameSetTipPlacement(cost, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT);
        }
        if (!IsDetail()) return;
        AddQuantity();
        FrameRegisterMsg(m_frame, UI_MSG_GOLD_CHANGED);
    }

    // A band, and below it the description. At the band's right stands the gold above the other costs.
    void ArrangeDetail(CFrameMargins& margins) const {
        constexpr uint32_t top = FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X;
        constexpr Coord2f icon = {39, 48}, quantity = {76, 32};
        const float gap = std::round(FrameGetFontHeight(m_frame) / 2);
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        CFrameMargins band = margins, costs = margins;
        margins.Place(Child(PRICE), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP,
                      {FrameExactly(GOLD_SIZE.x), FrameExactly(GOLD_SIZE.y)});
        costs.Shrink(GOLD_SIZE.y + gap, FRAME_MARGINS_TOP);
        costs.Shrink(costs.GetRect().Height() - COST_HEIGHT, FRAME_MARGINS_BOTTOM);
        PlaceCosts(costs);
        band.Shrink(std::max(GOLD_SIZE.x, band.GetRect().x1 - costs.GetRect().x1) + gap, FRAME_MARGINS_RIGHT);
        if (FrameIsShown(Child(QUANTITY))) {
            band.Place(Child(QUANTITY), FRAME_MARGINS_RIGHT | top,
                       {FrameExactly(quantity.x), FrameExactly(quantity.y)});
            band.Shrink(gap, FRAME_MARGINS_RIGHT);
        }
        band.Place(Child(IMAGE), FRAME_MARGINS_LEFT | top, {FrameExactly(icon.x), FrameExactly(icon.y)});
        band.Shrink(gap, FRAME_MARGINS_LEFT);
        const float nameHeight = band.PlaceRow(Child(NAME), {.height = FrameAtLeast(icon.y)}).Height();
        margins.Shrink(std::max(GOLD_SIZE.y + gap + COST_HEIGHT, nameHeight) + gap, FRAME_MARGINS_TOP);
        margins.Place(Child(DESCRIPTION), FRAME_MARGINS_FILL);
    }
    void PlaceCosts(CFrameMargins& margins) const {
        for (uint32_t i = 1 + MATERIALS_SHOWN; i-- > 0;) {
            const FrameId cost = Child(SKILL_POINTS + i);
            if (!FrameIsShown(cost)) continue;
            margins.Place(cost, FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X,
                          {.height = FrameExactly(COST_HEIGHT)});
            margins.Shrink(6, FRAME_MARGINS_RIGHT);
        }
    }

    void Update(bool isOther) override {
        if (IsDetail()) SetMaxQuantity(std::max(GetMax(GetItem(), *m_elements), 1u), isOther ? 1 : 0);
        const Recipe recipe(GetItem());
        const uint32_t quantity = GetQuantity();
        const auto show = [&](uint32_t child, bool isShown, const VnCost& cost) {
            FrameShow(Child(child), isShown);
            if (isShown) FrameSendMsg(Child(child), VN_COST_MSG_SET, cost);
        };
        show(
            SKILL_POINTS, recipe.skillPoints,
            {PICTURE_VN_SKILL_POINT, 0, TextEncodeId(TEXT_VN_SKILL_POINT_NAME), recipe.skillPoints * quantity,
             CharCliGetStat(CHAR_STAT_SKILL_POINTS), UI_COLOR_WHITE, 0xFFFF0000});
        for (uint32_t i = 0; i < MATERIALS_SHOWN; ++i) {
            const bool isShown = i < recipe.materials.Count();
            const auto [element, needed] = isShown ? recipe.materials[i] : Recipe::Material();
            show(FIRST_MATERIAL + i, isShown,
                 {PICTURE_ELEMENTS, ConstItemGetElement(element).cell, ItemCliGetElementName(element),
                  needed * quantity, m_elements->GetTotal(element)});
        }
    }

    VnPrice GetPrice(uint32_t quantity) const override { return Recipe(GetItem()).gold * quantity; }

    std::shared_ptr<const CVnElementCache> m_elements;
};
constinit const TFrameProc<CraftItem> VnCraftItemProc = FrameProcOf<CCraftItem>("VnCraftItem");

class CCraft final : public CVnPage {
    void Build(const VnServiceParam& offer) override {
        for (const ItemId item : offer.items)
            if (Recipe(item).exists) m_items.Add(item);
        m_elements->Read();
        AddHelp(TEXT_VN_CRAFT_HELP);
        AddList([elements = m_elements](ItemId item) { return VnCraftItemProc({elements, item}); });
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_ITEM_IN_BAG, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_CHANGED,
                                UI_MSG_BAGS_SWAPPED, UI_MSG_CHAR_STAT_CHANGED);
        AddDetail(VnCraftItemProc({m_elements, 0}));
        AddPurse();
        AddButtons({TEXT_VN_CRAFT, u"BtnCraft", SOUND_MADE, true});
        FrameSetForm(m_frame, u"VnCraft");
    }

    // Reads the materials first, since the refreshed rows show how many there are.
    void List(TArray<GmCtlGroup>& groups) override {
        m_elements->Read();
        FrameSendMsg(Child(DETAIL), GM_CTL_ROW_MSG_REFRESH);
        groups.Add({.ids = VnItemGetKnown(m_items)});
    }

    bool CanAct() const override {
        const VnOrder order = VnItemGetOrder(Child(DETAIL));
        return order.item && GetMax(order.item, *m_elements);
    }

    bool Act() override {
        const auto [item, quantity, price] = VnItemGetOrder(Child(DETAIL));
        m_elements->Read();
        TArray<ItemId> stacks;
        for (const auto& [element, needed] : Recipe(item).materials)
            stacks.Append(m_elements->Take(element, uint64_t{needed} * quantity));
        if (stacks.Count() > CHAR_MAX_TRANSACT_ITEM_COUNT) {
            ShowRefusal(TextEncodeId(TEXT_VN_TOO_MANY_STACKS));
            return false;
        }
        const auto count = static_cast<uint8_t>(quantity);
        return CharCliTransact(CHAR_TRANSACTION_CRAFT, {.gold = price.gold, .items = stacks},
                               {.items = {&item, 1}, .quantities = {&count, 1}});
    }

    TArray<ItemId> m_items;
    const std::shared_ptr<CVnElementCache> m_elements = std::make_shared<CVnElementCache>();
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnCraftProc = FrameProcOf<CCraft>("VnCraft");
