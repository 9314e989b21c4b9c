#include "Vq/Ui/Game/Looks/LooksDoll.h"

#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CLooksDoll final : public CFrameClass {
public:
    static FrameRecipe Base(ECharVisibility) { return GmDollProc(); }

    void OnFrameCreate(ECharVisibility place) {
        m_place = place;
        FrameAddClass(m_frame, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE));
        if (const std::optional<CpsSummary> own = CpsGetSummary())
            FrameSendMsg(m_frame, DOLL_MSG_SET_APPEARANCE, own->appearance);
        Dress();
        if (!(GetClassFlags() & LOOKS_DOLL_KEEPS_CLOTHES))
            FrameRegisterMsg(m_frame, UI_MSG_ITEM_EQUIPPED, UI_MSG_ITEM_UNEQUIPPED,
                             UI_MSG_VISIBILITY_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(LOOKS_DOLL_MSG_LEAVE_SLOTS, [&](uint32_t slots) {
            for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot)
                if (slots & ~m_leftSlots & 1 << slot)
                    FrameSendMsg(m_frame, DOLL_MSG_SET_EQUIP_SLOT, {0, slot});
            m_leftSlots = slots;
            Dress();
        });
        for (const auto* change : {&UI_MSG_ITEM_EQUIPPED, &UI_MSG_ITEM_UNEQUIPPED})
            msg.On(*change, [&](const UiItemEquipped& worn) {
                if (worn.inventory != ItemCliGetPlayerInventoryId() || m_leftSlots & 1 << worn.equipSlot)
                    return;
                Dress();
                FrameSendMsg(m_frame, DOLL_MSG_FADE_IN);
            });
        msg.On(UI_MSG_VISIBILITY_CHANGED, [&] { Dress(); });
    }

private:
    void Dress() const {
        const uint32_t visible = CharCliGetVisibilityFlags() & m_place;
        const uint32_t hidden = (visible & CHAR_VISIBLE_COSTUME ? 0 : 1u << ITEM_EQUIP_COSTUME) |
                                (visible & CHAR_VISIBLE_COSTUME_HAT ? 0 : 1u << ITEM_EQUIP_COSTUME_HAT);
        for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot) {
            if (m_leftSlots & 1 << slot) continue;
            const ItemEquipped worn = ItemCliInventoryGetEquipped(ItemCliGetPlayerInventoryId(), slot);
            const bool isSeen = worn.isVisible && !(hidden & 1 << slot);
            FrameSendMsg(m_frame, DOLL_MSG_SET_EQUIP_SLOT, {isSeen ? worn.item : 0, slot});
        }
    }

    ECharVisibility m_place = {};
    uint32_t m_leftSlots = 0;
};

}  // namespace

constinit const TFrameProc<ECharVisibility> LooksDollProc = FrameProcOf<CLooksDoll>("LooksDoll");
