#include "Vq/Ui/Game/Looks/GmDye.h"

#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Const/ConstItemColor.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/Looks/Assets.h"
#include "Vq/Ui/Game/Looks/DyeParts.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr uint32_t ONE_COLOR = 0xF;

class CDye final : public CUiPanel {
    enum { APPLY, CANCEL, FIRST_SLOT, PREVIEW = FIRST_SLOT + ITEM_DYE_MIX_MAX, WARNING };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const UiDyeOpen& open) {
        constexpr Coord2u MAX_SIZE = {400, 600};
        constexpr std::u16string_view slots[] = {u"Dye1", u"Dye2", u"Dye3", u"Dye4"};
        if (!CpsGetSummary()) return FrameDestroy(m_frame);
        m_dyes[0] = GmDyeIsDye(open.dye) ? open.dye : 0;
        m_item = GmDyeCanPreview(open.target) ? open.target : 0;
        AddButton(APPLY, TEXT_DYE_APPLY, {0, u"Apply"});
        AddButton(CANCEL, TEXT_CANCEL, {0, u"Cancel"});
        for (uint32_t slot = 0; slot < ITEM_DYE_MIX_MAX; ++slot)
            Create(FIRST_SLOT + slot, GmDyeSlotProc(m_dyes[slot]), 0, slots[slot]);
        Create(PREVIEW, GmDyePreviewProc(m_item), DOLL_STYLE_BACKGROUND, u"Preview");
        AddText(WARNING, TEXT_ID_EMPTY, {.color = UI_COLOR_ERROR, .name = u"MixWarning"});
        FrameSetForm(m_frame, u"GmView-Dye");
        FrameSetMaxSize(m_frame, MAX_SIZE);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_CHANGED);
        UpdateMix();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (uint32_t slot = 0; slot < ITEM_DYE_MIX_MAX; ++slot)
            notify.On(FIRST_SLOT + slot, DYE_NOTIFY_SLOT_CHANGED, [&](ItemId dye) { SetDye(slot, dye); });
        notify.On(PREVIEW, DYE_NOTIFY_ITEM_CHANGED, [&](ItemId item) {
            m_item = item;
            UpdateWarning();
        });
        notify.On(APPLY, CTL_BTN_NOTIFY_CLICKED, [&] { Apply(); });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameDestroy(m_frame); });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_ITEM_CHANGED, [&](ItemId item) {
            if (item == m_item) return UpdateWarning();
            if (std::ranges::find(m_dyes, item) == m_dyes.end()) return;
            LimitToStack(item, 0);
            UpdateMix();
        });
    }

private:
    void SetDye(uint32_t slot, ItemId dye) {
        if (m_dyes[slot] == dye) return;
        if (dye) LimitToStack(dye, 1);
        m_dyes[slot] = dye;
        UpdateMix();
    }

    // Empties slots if the stack of this dye is too small, when `needed` of it are used elsewhere.
    void LimitToStack(ItemId dye, uint32_t needed) {
        for (uint32_t slot = 0; slot < ITEM_DYE_MIX_MAX; ++slot) {
            if (m_dyes[slot] != dye || ++needed <= ItemCliGetQuantity(dye)) continue;
            m_dyes[slot] = 0;
            FrameSendMsg(Child(FIRST_SLOT + slot), DYE_SLOT_MSG_CLEAR);
        }
    }

    void UpdateMix() {
        std::array<uint32_t, ITEM_DYE_MIX_MAX> colors;
        std::ranges::transform(m_dyes, colors.begin(), GetColors);
        m_mix = GmDyeMix(colors);
        FrameSendMsg(Child(PREVIEW), DYE_PREVIEW_MSG_SET_MIX, m_mix);
        UpdateWarning();
    }

    void UpdateWarning() const {
        const TextId warning = GetWarning();
        FrameSendMsg(Child(WARNING), CTLTEXT_MSG_SET_CODED_TEXT, TextEncodeId(warning));
        FrameEnable(Child(APPLY), warning == TEXT_ID_EMPTY);
    }
    TextId GetWarning() const {
        if (!m_item) return TEXT_DYE_NO_ITEM;
        if (!m_mix) return TEXT_DYE_NO_DYE;
        const auto has = [&](auto&& isOfKind) { return std::ranges::any_of(m_dyes, isOfKind, GetColors); };
        if (has([](uint32_t colors) { return colors > ONE_COLOR; }) &&
            has([](uint32_t colors) { return colors && colors <= ONE_COLOR; }))
            return TEXT_DYE_MIXED;
        if (m_mix > ONE_COLOR && AreAllAlike()) return TEXT_DYE_ALL_ALIKE;
        const ItemData& item = ItemCliGetData(m_item);
        const bool isAsBefore =
            item.flags & ITEM_FLAG_DYED && GmDyeColorCounts(item.dye) == GmDyeColorCounts(m_mix);
        return isAsBefore ? TEXT_DYE_AS_BEFORE : TextId{TEXT_ID_EMPTY};
    }
    bool AreAllAlike() const {
        for (uint32_t rest = m_mix; rest; rest >>= 4)
            if ((rest & ONE_COLOR) != (m_mix & ONE_COLOR)) return false;
        return true;
    }

    void Apply() {
        TArray<ItemId> dyes(m_dyes);
        dyes.RemoveIf([](ItemId dye) { return !dye; });
        ItemCliDyeItem(m_item, dyes);
        UiPlaySound(SOUND_ITEM_DYED);
        FrameDestroy(m_frame);
    }

    // A dye that has gone may still lie in a slot that hasn't heard of it.
    static uint32_t GetColors(ItemId dye) {
        return ItemCliValidate(dye) ? ItemCliGetComponents(dye).value_or(0) : 0;
    }

    std::array<ItemId, ITEM_DYE_MIX_MAX> m_dyes = {};
    ItemId m_item = 0;
    uint16_t m_mix = 0;
};

}  // namespace

uint32_t GmDyeColorCounts(uint32_t colors) {
    uint32_t counts = 0;
    for (; colors; colors >>= 4) counts += 1u << 2 * (colors & ONE_COLOR);
    return counts;
}

uint16_t GmDyeMix(std::span<const uint32_t> dyes) {
    uint32_t mix = 0;
    for (uint32_t dye : dyes)
        for (; dye; dye >>= 4) mix = mix << 4 | (dye & ONE_COLOR);
    return static_cast<uint16_t>(mix);
}

constinit const TFrameProc<UiDyeOpen> GmDyeProc = FrameProcOf<CDye>("GmDye");
