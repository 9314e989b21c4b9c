#include "Vq/Ui/Game/Doll/GmAgentDoll.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Doll/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr TFrameMsg<bool> HIGHLIGHT_MSG_SET_HIGHLIGHT, HIGHLIGHT_MSG_SET_SELECTED;

class CHighlight final : public CFrameClass {
public:
    void OnMessage(FrameMsg& msg) override {
        const auto change = [&](bool& member, bool isOn) {
            if (std::exchange(member, isOn) != isOn) FrameClearContent(m_frame);
        };
        msg.On(HIGHLIGHT_MSG_SET_HIGHLIGHT, [&](bool isOn) { change(m_isHighlighted, isOn); });
        msg.On(HIGHLIGHT_MSG_SET_SELECTED, [&](bool isOn) { change(m_isSelected, isOn); });
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF rect = UiRectGrow(update.frameRect, 4);
        if (m_isSelected && update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArtFrameThirds(m_frame, rect, PICTURE_DOLL_SELECTED, FRAME_CONTENT_BACKGROUND);
        if (m_isHighlighted && update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddArtFrameThirds(m_frame, rect, {PICTURE_DOLL_HIGHLIGHT, GR_TEXOP_MODULATE_2X},
                                   FRAME_CONTENT_IMAGE);
    }

private:
    bool m_isHighlighted = false, m_isSelected = false;
};
constinit const TFrameProc<> GmAgentDollHighlightProc = FrameProcOf<CHighlight>("GmAgentDollHighlight");

class CAgentDoll final : public CFrameClass {
    enum { PANEL, DOLL, HIGHLIGHT };

public:
    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, FRAME_MOUSE_FLAGS_ALL);
        Create(DOLL, GmDollProc(),
               FRAME_STYLE_FILL_PARENT | FRAME_STYLE_HIDDEN | DOLL_STYLE_NORMALIZE_HEIGHT |
                   (HasStyle(AGENT_DOLL_STYLE_ENABLE_BACKGROUND) ? DOLL_STYLE_BACKGROUND : 0));
        if (HasStyle(AGENT_DOLL_STYLE_PANEL))
            AddCover(PANEL, UiCtlPanelProc().WithFlags(UI_CTL_PANEL_OUTLINE), 1);
        FrameRegisterMsg(m_frame, UI_MSG_AGENT_VIEW_CREATED, UI_MSG_CHAR_NAME, UI_MSG_CHAR_HERO_ACTIVATED,
                         UI_MSG_HERO_ENABLED, UI_MSG_HERO_LOOK_CHANGED, UI_MSG_VISIBILITY_CHANGED,
                         UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED, UI_MSG_GUILD_INFO_UPDATE,
                         UI_MSG_ITEM_EQUIPPED, UI_MSG_ITEM_UNEQUIPPED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(AGENT_DOLL_MSG_SET_AGENT, [&](AgentId agent) { SetAgent(agent); });
        msg.On(AGENT_DOLL_MSG_SET_BACKGROUND_COLOR, [&](const DollBackgroundColor& change) {
            ASSERT(HasStyle(AGENT_DOLL_STYLE_ENABLE_BACKGROUND));
            Tell(DOLL_MSG_SET_BACKGROUND_COLOR, change);
            m_hasGround = true;
            UpdateVisibility();
        });
        msg.On(AGENT_DOLL_MSG_SET_HIGHLIGHT,
               [&](bool isOn) { FrameSendMsg(GetHighlight(), HIGHLIGHT_MSG_SET_HIGHLIGHT, isOn); });
        msg.On(AGENT_DOLL_MSG_SET_SELECTED,
               [&](bool isOn) { FrameSendMsg(GetHighlight(), HIGHLIGHT_MSG_SET_SELECTED, isOn); });
        msg.On(AGENT_DOLL_MSG_SET_INTERACTION,
               [&](const DollInteraction& interaction) { Tell(DOLL_MSG_SET_INTERACTION, interaction); });
        msg.On(AGENT_DOLL_MSG_SET_TABARD, [&](const std::optional<GuildTabard>& tabard) {
            m_tabard = tabard;
            UpdateTabard();
            UpdateFlags();
        });
        msg.On(AGENT_DOLL_MSG_SET_FRAMING, [&](const DollFraming& framing) {
            constexpr uint32_t BELOW_CHEST = 0xFFFFFF70;
            Tell(DOLL_MSG_SET_FRAMING, framing);
            m_hiddenParts = framing.snaps && framing.preset == DOLL_PRESET_BUST ? BELOW_CHEST : 0;
            UpdateVisibility();
        });
        OnDrag(msg);
        OnNews(msg);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(DOLL, DOLL_NOTIFY_MOUSE_DOWN, [&](const FrameMsgMouse& mouse) {
            FrameNotify(m_frame, AGENT_DOLL_NOTIFY_MOUSE_DOWN, mouse);
        });
        notify.On(DOLL, DOLL_NOTIFY_MOUSE_FOCUS,
                  [&](bool isOver) { FrameNotify(m_frame, AGENT_DOLL_NOTIFY_MOUSE_FOCUS, isOver); });
    }

private:
    template <class Data>
    void Tell(const TFrameMsg<Data>& message, const std::type_identity_t<Data>& data) const {
        FrameSendMsg(Child(DOLL), message, data);
    }

    bool IsOwn() const { return m_agent && m_agent == CharCliAgentGetControlled(); }

    FrameId AddCover(uint32_t code, const FrameRecipe& recipe, int32_t layer) const {
        const FrameId cover = Create(code, recipe, FRAME_STYLE_FILL_PARENT);
        FrameSetLayer(cover, layer);
        return FrameIgnoreMouse(cover);
    }
    FrameId GetHighlight() const {
        const FrameId highlight = Child(HIGHLIGHT);
        return highlight ? highlight : AddCover(HIGHLIGHT, GmAgentDollHighlightProc(), 2);
    }

    void OnDrag(FrameMsg& msg) const {
        const auto answer = [&](const FrameMsgDrag& drag, int32_t& result) {
            if (drag.kind == MOUSE_OP_DRAG_STORED_GOLD && IsOwn() && GmGoldGetStorageTakeable())
                result = AGENT_DOLL_DROP_GOLD;
            if (GetWearable(drag)) result = AGENT_DOLL_DROP_WEAR;
        };
        msg.On(FRAME_MSG_DRAG_OVER, answer);
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            answer(drag, result);
            if (const ItemId item = GetWearable(drag))
                FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {item, m_agent});
        });
    }
    // The dragged item if the agent can put it on, or 0. Heroes keep their own armour.
    ItemId GetWearable(const FrameMsgDrag& drag) const {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        if (!m_agent || !item || !ItemCliValidate(*item) || !ItemCliIsEquippable(*item)) return 0;
        const bool suits = !CharCliHeroFind(m_agent) || !GmItemIsArmorMask(ItemCliGetTypeClass(*item));
        return suits && GmItemGetAgentInventory(m_agent) ? *item : 0;
    }

    void OnNews(FrameMsg& msg) {
        const auto update = [&](AgentId agent) {
            if (agent && agent == m_agent) Update();
        };
        msg.On(UI_MSG_AGENT_VIEW_CREATED, update);
        msg.On(UI_MSG_CHAR_HERO_ACTIVATED, [&](const CharHero* hero) { update(hero->agent); });
        msg.On(UI_MSG_HERO_ENABLED, [&](const CharHeroData* hero) { update(hero->agent); });
        msg.On(UI_MSG_HERO_LOOK_CHANGED, [&](const CharHeroData* hero) { update(hero->agent); });
        msg.On(UI_MSG_CHAR_NAME, [&](const TUiOfAgent<CodedView>& name) {
            if (name.agent == m_agent) UpdateTip();
        });
        msg.On(UI_MSG_VISIBILITY_CHANGED, [&] { UpdateFlags(); });
        msg.On(UI_MSG_GUILD_JOINED, [&] { UpdateTabard(); });
        msg.On(UI_MSG_GUILD_CLEARED, [&] { UpdateTabard(); });
        msg.On(UI_MSG_GUILD_INFO_UPDATE, [&] { UpdateTabard(); });
        const auto wear = [&](const UiItemEquipped& change, ItemId item) {
            if (m_agent && change.inventory == GmItemGetAgentInventory(m_agent) &&
                change.equipSlot < ITEM_EQUIP_SLOTS)
                Tell(DOLL_MSG_SET_EQUIP_SLOT, {item, change.equipSlot});
        };
        msg.On(UI_MSG_ITEM_EQUIPPED,
               [&](const UiItemEquipped& change) { wear(change, change.isVisible ? change.item : 0); });
        msg.On(UI_MSG_ITEM_UNEQUIPPED, [&](const UiItemEquipped& change) { wear(change, 0); });
    }

    void SetAgent(AgentId agent) {
        if (std::exchange(m_agent, agent) == agent) return;
        for (uint32_t slot = 0; slot < ITEM_EQUIP_SLOTS; ++slot) Tell(DOLL_MSG_SET_EQUIP_SLOT, {0, slot});
        Update();
        UpdateTip();
    }

    void Update() {
        m_isKnown = m_agent && ShowFigure();
        UpdateVisibility();
        UpdateTabard();
        UpdateFlags();
    }

    // Hides the whole doll if it has neither an agent nor a background.
    void UpdateVisibility() const {
        FrameShow(Child(DOLL), m_isKnown || m_hasGround);
        if (m_isKnown || m_hasGround)
            Tell(DOLL_MSG_SET_HIDDEN_PARTS, m_isKnown ? m_hiddenParts : DOLL_HIDE_ALL);
    }

    // Returns false while the agent's looks aren't known.
    bool ShowFigure() const {
        if (IsOwn()) {
            const std::optional<CpsSummary> own = CpsGetSummary();
            if (own) ShowPlayer(own->appearance);
            ShowEquipment(ITEM_EQUIP_SLOTS);
            return own.has_value();
        }
        const CharHero* out = CharCliHeroFind(m_agent);
        const CharHeroData* hero = out ? CharCliHeroFindByHero(out->hero) : nullptr;
        const CharLook& look = CharCliAgentGetLook(m_agent);
        const bool isDressed = look.appearance != 0, isMercenary = hero && hero->look.appearance;
        if (isDressed)
            ShowLook(look);
        else if (isMercenary)
            ShowLook(hero->look);
        else if (const HComposite composite = MakeComposite(hero))
            FrameSendMsg(
                Child(DOLL),
                hero && hero->hero == HERO_APART ? DOLL_MSG_SET_COMPOSITE_CLOSEUP : DOLL_MSG_SET_COMPOSITE,
                composite);
        else
            return false;
        // A look includes the clothes, so only the weapons are added.
        ShowEquipment(isDressed || isMercenary ? ITEM_EQUIP_SECONDARY_HAND + 1 : ITEM_EQUIP_SLOTS);
        return true;
    }

    HComposite MakeComposite(const CharHeroData* hero) const {
        if (hero && hero->composites[0])
            return CpsCreateMonster(hero->composites[0], hero->composites[1], {});
        if (const CharClassData& ally = CharCliMinionGetClassData(m_agent); ally.modelFile)
            return CpsCreateMonster(ally.modelFile, ally.skinFile, {});
        return AvCharBuildPreview(m_agent).composite;
    }

    void ShowPlayer(uint32_t appearance) const {
        Tell(DOLL_MSG_SET_COMPOSITE, {});
        Tell(DOLL_MSG_SET_APPEARANCE, appearance);
    }
    // `look` is a CharLook or a CharHeroLook.
    void ShowLook(const auto& look) const {
        ShowPlayer(look.appearance);
        for (size_t part = 0; part < look.models.size(); ++part)
            if (const uint32_t model = look.models[part]; model & 0xFFFF)
                Tell(DOLL_MSG_SET_COMPOSITE_ITEM,
                     {model & 0xFFFF, model >> 16, static_cast<uint16_t>(look.colors[part])});
    }
    void ShowEquipment(uint32_t slotCount) const {
        const InventoryId inventory = GmItemGetAgentInventory(m_agent);
        for (uint32_t slot = 0; slot < slotCount; ++slot) {
            const ItemEquipped worn = ItemCliInventoryGetEquipped(inventory, slot);
            Tell(DOLL_MSG_SET_EQUIP_SLOT, {worn.isVisible ? worn.item : 0, slot});
        }
    }

    void UpdateTip() const {
        const FrameId doll = Child(DOLL);
        const CodedView name = CharCliAgentGetName(m_agent);
        if (!m_agent || !HasStyle(AGENT_DOLL_STYLE_NAME_TIP) || name == TextEncodeId(TEXT_ID_UNKNOWN))
            return FrameClearTip(doll);
        FrameSetTip(doll, 0, UiTipTextProc(name));
        FrameSetTipPlacement(doll, FRAME_TIP_RIGHT, FRAME_TIP_LEFT);
    }

    void UpdateTabard() const {
        std::optional<GuildTabard> tabard = m_tabard;
        if (const GuildTabard* own = IsOwn() ? GuildCliGetTabard(GuildCliGetPlayerGuildId()) : nullptr;
            own && !tabard)
            tabard = *own;
        if (m_isKnown) Tell(DOLL_MSG_SET_TABARD, tabard);
    }

    void UpdateFlags() const {
        uint32_t flags = IsOwn() ? GetHiddenByChoice() : 0;
        if (m_tabard) flags = (flags & ~DOLL_FLAG_NO_TEAM_COLORS) | COSTUME;
        Tell(DOLL_MSG_SET_FLAGS, {~0u, flags});
    }
    // The clothes that the player has chosen to hide on this kind of map.
    static uint32_t GetHiddenByChoice() {
        constexpr struct {
            uint32_t visible;
            EDollFlags hidden;
        } CHOICES[] = {{CHAR_VISIBLE_CAPE, DOLL_FLAG_NO_TEAM_COLORS},
                       {CHAR_VISIBLE_HELM, DOLL_FLAG_HIDE_HELM},
                       {CHAR_VISIBLE_COSTUME, DOLL_FLAG_HIDE_COSTUME},
                       {CHAR_VISIBLE_COSTUME_HAT, DOLL_FLAG_HIDE_COSTUME_HAT}};
        const EMissionMap map = MissionCliGetMap();
        if (map != MISSION_MAP_OUTPOST && map != MISSION_MAP_GAME) return 0;
        const uint32_t visible =
            CharCliGetVisibilityFlags() &
            (map == MISSION_MAP_OUTPOST ? CHAR_VISIBLE_IN_OUTPOST : CHAR_VISIBLE_IN_GAME);
        uint32_t flags = 0;
        for (const auto& choice : CHOICES)
            if (!(visible & choice.visible)) flags |= choice.hidden;
        const bool isMatch =
            (MissionCliGetMissionFlags() & (MISSION_FLAG_MATCH | COSTUMES_ALLOWED)) == MISSION_FLAG_MATCH;
        return map == MISSION_MAP_GAME && isMatch ? flags | COSTUME : flags;
    }

    static constexpr uint32_t COSTUME = DOLL_FLAG_HIDE_COSTUME | DOLL_FLAG_HIDE_COSTUME_HAT;
    static constexpr uint32_t COSTUMES_ALLOWED = 0x4000'0000;  // a flag of missions for matches

    AgentId m_agent = 0;
    bool m_isKnown = false, m_hasGround = false;
    uint32_t m_hiddenParts = 0;
    std::optional<GuildTabard> m_tabard;
};

}  // namespace

constinit const TFrameProc<> GmAgentDollProc = FrameProcOf<CAgentDoll>("GmAgentDoll");
