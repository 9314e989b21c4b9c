// A collector's page: he gives one thing, which the player chooses, for some trophies.
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnItem.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"

namespace {

class CReward final : public CVnItem {
    void Build() override { SetForm(u"VnItem"); }
};
constinit const TFrameProc<ItemId> VnRewardProc = FrameProcOf<CReward>("VnReward");

class CCollect final : public CVnPage {
    enum : uint32_t { TROPHY = FIRST_OWN, COUNT, MISSING, DESCRIPTION };

public:
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 8, detailHeight = 104, leastListHeight = 90;
        constexpr Coord2f icon = {39, 48};
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        CFrameMargins band = margins;
        constexpr uint32_t left = FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X;
        for (const uint32_t part : {COUNT, TROPHY}) {
            if (!Child(part)) continue;
            const FrameLength width = part == TROPHY ? FrameExactly(icon.x) : FrameLength();
            band.Place(Child(part), left, {width, FrameExactly(icon.y)});
            band.Shrink(gap / 2, FRAME_MARGINS_LEFT);
        }
        const float textHeight = band.PlaceRow(Child(DESCRIPTION)).Height();
        margins.Shrink(std::max(m_trophy ? icon.y : 0, textHeight) + gap, FRAME_MARGINS_TOP);

        CFrameMargins buttonRow =
            UiCtlBtnPlaceRow(margins, {Child(EXIT), Child(ACT)}, gap, FrameAtLeast(100));
        buttonRow.Shrink(gap, FRAME_MARGINS_RIGHT);
        buttonRow.PlaceBottomRow(Child(MISSING),
                                 {.height = FrameExactly(FrameMeasureUnbounded(Child(EXIT)).y)});
        PlaceList(margins, detailHeight, leastListHeight);
    }

private:
    void Build(const VnServiceParam& offer) override {
        m_trophy = offer.trophyItem;
        m_needed = m_trophy ? ItemCliGetQuantity(m_trophy) : 0;
        m_rewards = TArray<ItemId>(offer.items);
        AddMarkup(DESCRIPTION, offer.description);
        if (m_trophy) {
            Create(TROPHY, GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_BACKGROUND, {m_trophy}}));
            AddText(COUNT, TextEncodeId(TEXT_ID_NUMBER, m_needed),
                    {.textStyle = TEXT_STYLE_BANNER_SUB, .styles = CTLTEXT_STYLE_VCENTER});
            AddText(
                MISSING, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_DEEMPHASIS, .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT});
            FrameRegisterMsg(m_frame, UI_MSG_ITEM_IN_BAG, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_CHANGED);
        }
        AddList(VnRewardProc);
        AddDetail(VnRewardProc());
        AddButtons({m_trophy ? TEXT_VN_COLLECT : TEXT_VN_COLLECT_GIFT, u"BtnCollect", SOUND_MADE, true});
    }

    void List(TArray<GmCtlGroup>& groups) override { groups.Add({.ids = VnItemGetKnown(m_rewards)}); }

    // The trophies in the player's bags, the smallest stacks first.
    TArray<ItemId> FindTrophies() const {
        TArray<ItemId> found;
        if (!m_trophy || !ItemCliValidate(m_trophy)) return found;
        const auto getDef =
            ItemCliGetData(m_trophy).flags & ITEM_FLAG_LOOT_DEF ? ItemCliGetLootDef : ItemCliGetItemDef;
        const std::optional<uint32_t> wanted = getDef(m_trophy);
        for (uint32_t bag = 0; wanted && ItemCliIsBasicBagSlot(bag); ++bag)
            for (const ItemId item : ItemCliBagGetItems(bag))
                if (item && getDef(item) == wanted) found.Add(item);
        std::ranges::stable_sort(found, {}, ItemCliGetQuantity);
        return found;
    }
    uint32_t GetMissing() const {
        uint32_t missing = m_needed;
        for (const ItemId item : FindTrophies()) missing -= std::min(missing, ItemCliGetQuantity(item));
        return missing;
    }

    bool CanAct() const override { return VnItemGetOrder(Child(DETAIL)).item && !GetMissing(); }
    void ShowState() override {
        const uint32_t missing = GetMissing();
        if (m_trophy && ItemCliValidate(m_trophy))
            CtlTextSetCodedText(Child(MISSING), missing ? TextEncodeId(TEXT_VN_MISSING, missing,
                                                                       ItemCliGetName(m_trophy, 0, missing))
                                                        : TextEncodeId(TEXT_ID_EMPTY));
    }

    bool Act() override {
        const ItemId reward = GetChosen();
        TArray<ItemId> stacks;
        TArray<uint8_t> counts;
        uint32_t missing = m_needed;
        for (const ItemId item : FindTrophies()) {
            if (!missing) break;
            const uint32_t count = std::min({missing, ItemCliGetQuantity(item), uint32_t{UINT8_MAX}});
            stacks.Add(item);
            counts.Add(static_cast<uint8_t>(count));
            missing -= count;
        }
        if (missing || stacks.Count() > CHAR_MAX_TRANSACT_ITEM_COUNT) {
            ShowRefusal(TextEncodeId(TEXT_VN_TOO_MANY_STACKS));
            return false;
        }
        return CharCliTransact(CHAR_TRANSACTION_COLLECT, {.items = stacks, .quantities = counts},
                               {.items = {&reward, 1}});
    }

    ItemId m_trophy = 0;
    uint32_t m_needed = 0;
    TArray<ItemId> m_rewards;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnCollectProc = FrameProcOf<CCollect>("VnCollect");
