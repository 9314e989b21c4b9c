// The equipment of the player's character or a hero: a doll, and a slot for each piece.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/InvParts.h"
#include "Vq/Ui/Game/Inventory/InvUse.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/ItemParts/InvSlot.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Templates/Assets.h"
#include "Vq/Ui/Game/Templates/TemplatesStorageMenu.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

class CEquipment final : public CUiPanel {
    static constexpr struct {
        std::u16string_view name;
        EInvPlace empty;
    } PLACES[ITEM_EQUIP_SLOTS] = {
        {u"PrimaryHand", INV_PLACE_PRIMARY_HAND},
        {u"SecondaryHand", INV_PLACE_SECONDARY_HAND},
        {u"ChestArmor", INV_PLACE_CHEST},
        {u"LegArmor", INV_PLACE_LEGS},
        {u"Helm", INV_PLACE_HELM},
        {u"Boots", INV_PLACE_BOOTS},
        {u"Gloves", INV_PLACE_GLOVES},
        {u"Costume1", INV_PLACE_COSTUME},
        {u"Costume2", INV_PLACE_COSTUME_HAT},
    };
    static constexpr std::u16string_view TOGGLES[INV_VISIBILITIES] = {u"VisCape", u"VisHelm", u"VisCostume1",
                                                                      u"VisCostume2"};
    enum : uint32_t {
        BACKGROUND,
        SETS,
        DOLL,
        PLACE_FIRST,
        COSTUME = PLACE_FIRST + ITEM_EQUIP_COSTUME,
        COSTUME_HAT,
        GOLD = 13,
        PVP_ITEMS,
        CAPE,
        TEMPLATES,
        TOGGLE_FIRST,
        TOGGLE_HELM = TOGGLE_FIRST + INV_VISIBILITY_HELM,
        TOGGLE_COSTUME,
        TOGGLE_COSTUME_HAT,
    };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_INV_USE_TARGET_QUERY, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED,
                         UI_MSG_GUILD_PROGRESS, UI_MSG_ITEM_CHANGED, UI_MSG_ITEM_EQUIPPED,
                         UI_MSG_ITEM_UNEQUIPPED, UI_MSG_LOCAL_PLAYER_CHANGED);
        FrameSetLayer(Create(BACKGROUND, CtlImageListProc(), 0, u"Background"), -2);
        FrameSetLayer(Create(DOLL, GmAgentDollProc(), 0, u"Doll"), -1);
        AddButton(SETS, TEXT_WEAPON_SETS, {.name = u"ConfigEquipSets", .classFlags = UI_CTL_BTN_SMALL});
        for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot)
            FrameSendMsg(Create(PLACE_FIRST + slot, InvSlotProc(), 0, PLACES[slot].name),
                         INV_SLOT_MSG_SET_CLASS_MASK, 1u << slot);
        FrameAddClass(Create(GOLD, GmGoldProc(), GOLD_STYLE_CARRIED | GOLD_STYLE_LEFT, u"Gold"),
                      UiCtlPanelProc());
        const FrameId cape = Create(CAPE, InvSlotProc(), 0, u"Cape");
        FrameSetMouseFlags(cape, 0, FRAME_MOUSE_FLAG_DROP);
        FrameSetTipPlacement(cape, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_RIGHT);
        for (uint32_t piece = 0; piece < INV_VISIBILITIES; ++piece)
            Create(TOGGLE_FIRST + piece, InvVisibilityToggleProc(EInvVisibility{piece}), 0, TOGGLES[piece]);
        const FrameId templates = Create(TEMPLATES, TemplatesStorageMenuProc(ACCOUNT_TEMPLATE_TYPE_EQUIP),
                                         FRAME_STYLE_HIDDEN, u"SaveLoad");
        FrameSetTip(templates, 0, UiTipTextProc(TextEncodeId(TEXT_TEMPLATES_TYPE_EQUIP)));
        FrameSetTipPlacement(templates, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_RIGHT);
        FrameSetForm(m_frame, u"Inventory-Equipment");
        Refresh();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
        msg.On(UI_MSG_INV_USE_TARGET_QUERY, [&](AgentId& wearer) { wearer = m_agent; });
        msg.On(UI_MSG_LOCAL_PLAYER_CHANGED, [&] { ShowForMatches(); });
        msg.On(UI_MSG_GUILD_JOINED, [&] { ShowCape(); });
        msg.On(UI_MSG_GUILD_CLEARED, [&] { ShowCape(); });
        msg.On(UI_MSG_GUILD_PROGRESS, [&] { ShowCape(); });
        msg.On(UI_MSG_ITEM_CHANGED, [&] { ShowItems(); });
        for (const auto* news : {&UI_MSG_ITEM_EQUIPPED, &UI_MSG_ITEM_UNEQUIPPED})
            msg.On(*news, [&] { ShowItems(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SETS, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, INV_EQUIPMENT_NOTIFY_SETS); });
        notify.On(PVP_ITEMS, CTL_BTN_NOTIFY_CLICKED,
                  [&] { FrameNotify(m_frame, INV_EQUIPMENT_NOTIFY_PVP_ITEMS); });
        const uint32_t slot = notify.childCode - PLACE_FIRST;
        if (slot < ITEM_EQUIP_SLOTS)
            notify.On(INV_SLOT_NOTIFY_CLASS_DROP, [&](ItemId item) {
                if (item != GetWorn(slot).item) FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {item, m_agent});
            });
    }

private:
    bool IsOwn() const { return m_agent && m_agent == CharCliAgentGetControlled(); }
    ItemEquipped GetWorn(uint32_t slot) const {
        return ItemCliInventoryGetEquipped(m_agent ? GmItemGetAgentInventory(m_agent) : 0, slot);
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) != agent) Refresh();
    }

    // Called at each refresh, since the window may be built before the client knows what kind of character
    // the player has.
    void ShowForMatches() const {
        // Only characters for matches can load equipment templates.
        FrameShow(Child(TEMPLATES), CharCliIsPvpCharacter());
        if (Child(PVP_ITEMS) || !GmApiCanMakePvpItems()) return;
        AddButton(PVP_ITEMS, TEXT_DLG_PVP_ITEMS, {.name = u"PvpItem", .classFlags = UI_CTL_BTN_SMALL});
        FrameSetForm(m_frame, u"Inventory-Equipment");
    }

    void Refresh() const {
        ShowForMatches();
        CtlImageListSetImage(
            Child(BACKGROUND),
            IsOwn() ? UiArtGetImages<PICTURE_EQUIPMENT_OWN>() : UiArtGetImages<PICTURE_EQUIPMENT_HERO>(), 0);
        // Heroes don't have these parts.
        for (const uint32_t child :
             {SETS, GOLD, CAPE, COSTUME, COSTUME_HAT, TOGGLE_HELM, TOGGLE_COSTUME, TOGGLE_COSTUME_HAT})
            FrameShow(Child(child), IsOwn());
        ShowItems();
        ShowCape();
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_AGENT, m_agent);
        FrameSendMsg(Child(TEMPLATES), GM_MSG_SET_AGENT, m_agent);
    }

    void ShowItems() const {
        const bool isHero = CharCliHeroFind(m_agent);
        for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot) {
            const auto [item, isVisible] = GetWorn(slot);
            uint32_t flags = item && !isVisible ? INV_SLOT_FLAG_UNUSABLE : 0u;
            if (GmItemIsHandMask(1u << slot)) flags |= INV_SLOT_FLAG_TIP_SIDE;
            if (isHero && GmItemIsArmorMask(1u << slot)) flags |= INV_SLOT_FLAG_NO_DRAG;
            const FrameId place = Child(PLACE_FIRST + slot);
            FrameSendMsg(place, INV_SLOT_MSG_SET_ITEM, item);
            FrameSendMsg(place, INV_SLOT_MSG_SET_FLAGS, flags);
            FrameSendMsg(place, INV_SLOT_MSG_SET_STYLE, item ? INV_PLACE_WORN : PLACES[slot].empty);
        }
    }

    void ShowCape() const {
        const bool hasCape = GuildCliGetTabard(GuildCliGetPlayerGuildId());
        FrameShow(Child(TOGGLE_FIRST), IsOwn() && hasCape);
        FrameSendMsg(Child(CAPE), INV_SLOT_MSG_SET_STYLE, hasCape ? INV_PLACE_CAPE : INV_PLACE_NO_CAPE);
        FrameSetTip(Child(CAPE), 0, UiTipTextProc(TextEncodeId(hasCape ? TEXT_CAPE : TEXT_NO_CAPE)));
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> InvEquipmentProc = FrameProcOf<CEquipment>("InvEquipment");
