#include "Vq/Ui/Game/Weapons/GmWeaponBar.h"

#include "Base/Rtl/Str.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmRequest.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"
#include "Vq/Ui/Game/Panels/GmItemHelpers.h"
#include "Vq/Ui/Game/Weapons/WeaponPicture.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr TFrameMsg<bool> WEAPON_SLOT_MSG_SET_ACTIVE;
constexpr TFrameNotify<> WEAPON_SLOT_NOTIFY_PRESSED;
constexpr TFrameNotify<ItemId> WEAPON_SLOT_NOTIFY_DROPPED;
constexpr int32_t WEAPON_SLOT_TAKES = 6;

bool HoldsItem(uint32_t set, ItemId item) {
    const ItemWeaponSet held = ItemCliGetWeaponSet(set);
    return item && (held.mainHand == item || held.offHand == item);
}

class CWeaponSlot final : public CFrameClass {
    static constexpr float SMALL = 0.75f, GROWTH = 2;  // per second

public:
    void OnFrameCreate(uint32_t set) {
        m_set = set;
        m_isActive = set == ItemCliGetActiveWeaponSet();
        m_scale = m_isActive ? 1 : SMALL;
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_ICON_CHANGED, UI_MSG_WEAPON_SET_ITEMS, FRAME_MSG_KEY_REMAP,
                         FRAME_MSG_GAMEPAD_USER);
        Refresh();
    }

    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        const bool isInside = MathRectContains(GetSquare(hit.size), hit.point);
        element = isInside ? FRAME_HIT_CLIENT : FRAME_HIT_NONE;
        Stop();
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT) FrameNotify(m_frame, WEAPON_SLOT_NOTIFY_PRESSED);
    }
    void OnFrameKeyRemap() override { FrameClearContent(m_frame); }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        const float step = GROWTH * update.seconds;
        m_scale = m_isActive ? std::min(m_scale + step, 1.0f) : std::max(m_scale - step, SMALL);
        if (m_scale == (m_isActive ? 1 : SMALL)) FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
        FrameClearContent(m_frame);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF square = GetSquare(update.frameRect.Size());
        WeaponPictureDraw(m_frame, update, square, ItemCliGetWeaponSet(m_set),
                          (m_scale - SMALL) / (1 - SMALL));
        if (!update.HasLayer(FRAME_CONTENT_IMAGE) || FrameIsGamepadActive()) return;
        const auto key = UiInputGetCommandGlyph(CONST_KEY_WEAPON_SET1 + m_set);
        const float size = 0.36f * square.Width();
        if (key)
            FrameAddImage(m_frame, {square.x1 - size, square.y1 - size, square.x1, square.y1}, key->list,
                          key->image, FRAME_CONTENT_IMAGE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(WEAPON_SLOT_MSG_SET_ACTIVE, [&](bool isActive) {
            // They overlap, so each has a layer of its own.
            FrameSetLayer(m_frame, static_cast<int32_t>(isActive ? ITEM_PLAYER_EQUIP_SETS : m_set));
            if (std::exchange(m_isActive, isActive) != isActive) FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        });
        msg.On(UI_MSG_WEAPON_SET_ITEMS, [&](const UiWeaponSet& change) {
            if (change.set == m_set) Refresh();
        });
        msg.On(UI_MSG_ITEM_ICON_CHANGED, [&](uint32_t item) {
            if (HoldsItem(m_set, item)) FrameClearContent(m_frame);
        });
        msg.On(FRAME_MSG_GAMEPAD_USER, [&] { FrameClearContent(m_frame); });
        msg.On(FRAME_MSG_DRAG_OVER, [](const FrameMsgDrag& drag, int32_t& result) {
            if (GetWeapon(drag)) result = WEAPON_SLOT_TAKES;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            const ItemId weapon = GetWeapon(drag);
            if (!weapon) return;
            result = WEAPON_SLOT_TAKES;
            FrameNotify(m_frame, WEAPON_SLOT_NOTIFY_DROPPED, weapon);
        });
    }

private:
    static ItemId GetWeapon(const FrameMsgDrag& drag) {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        return item && ItemCliValidate(*item) && ItemCliIsEquippable(*item) &&
                       GmItemIsHandMask(ItemCliGetTypeClass(*item))
                   ? *item
                   : 0;
    }

    // The square of the slot, which grows and shrinks about its middle.
    RectF GetSquare(Coord2f size) const {
        const float half = m_scale * std::min(size.x, size.y) / 2;
        return UiRectGrow({size.x / 2, size.y / 2, size.x / 2, size.y / 2}, half);
    }

    void Refresh() const {
        const auto [mainHand, offHand] = ItemCliGetWeaponSet(m_set);
        if (mainHand && offHand)
            FrameSetTip(m_frame, 0, GmTipItemPairProc({mainHand, offHand}));
        else if (mainHand || offHand)
            FrameSetTip(m_frame, 0, GmTipItemProc({{mainHand ? mainHand : offHand}}));
        else
            FrameClearTip(m_frame);
        FrameClearContent(m_frame);
    }

    uint32_t m_set = 0;
    float m_scale = SMALL;
    bool m_isActive = false;
};
constinit const TFrameProc<uint32_t> GmWeaponBarSlotProc = FrameProcOf<CWeaponSlot>("GmWeaponBarSlot");

class CWeaponBar final : public CFrameClass {
    static constexpr float OVERLAP = 0.25f;  // the share of a slot that the next one covers

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        m_current = ItemCliGetActiveWeaponSet();
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, UI_MSG_WEAPON_SET_ACTIVE, UI_MSG_WEAPON_SET_REFUSED);
        UpdateSlots();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(WEAPON_BAR_MSG_SELECT, [&](uint32_t set) { Select(set); });
        msg.On(WEAPON_BAR_MSG_STEP, [&](bool isForwards) { Step(isForwards); });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref - PREF_FLAG_WEAPON_SET_1 < ITEM_PLAYER_EQUIP_SETS) UpdateSlots();
        });
        msg.On(UI_MSG_WEAPON_SET_ACTIVE, [&](const UiWeaponSet& change) {
            m_current = change.set;
            const ItemId weapon = m_asked == change.set ? std::exchange(m_weapon, 0) : 0;
            m_switch.End();
            Announce(m_current);
            if (weapon) Equip(weapon);
        });
        msg.On(UI_MSG_WEAPON_SET_REFUSED, [&] { m_switch.End(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const uint32_t set = notify.childCode;
        notify.On(set, WEAPON_SLOT_NOTIFY_PRESSED, [&] { Select(set); });
        notify.On(set, WEAPON_SLOT_NOTIFY_DROPPED, [&](ItemId weapon) {
            // The server takes commands in their order, so a set that was asked for is active by then.
            if (set == (m_switch.IsWaiting() ? m_asked : m_current)) return Equip(weapon);
            if (m_switch.IsWaiting()) return;
            // Changes to the slot's set first, since weapons are always equipped in the active one.
            m_weapon = weapon;
            Select(set);
        });
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const auto [columns, rows, side] = GetGrid(layout.size);
        const float pitch = (1 - OVERLAP) * side;
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            if (Child(set))
                FrameSetPosSize(Child(set),
                                {pitch * static_cast<float>(set % columns),
                                 layout.size.y - side - pitch * static_cast<float>(set / columns)},
                                {side, side});
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const auto [columns, rows, side] = GetGrid(available);
        desired = Coord2f{CountSides(columns), CountSides(rows)} * side;
    }

private:
    struct Grid {
        uint32_t columns, rows;
        float side;
    };
    static float CountSides(uint32_t slots) {
        return static_cast<float>(slots) - OVERLAP * static_cast<float>(slots - 1);
    }
    // The grid of four slots whose proportions are nearest to those of the room.
    static Grid GetGrid(Coord2f size) {
        if (size.y <= 0) return {4, 1, 0};
        const auto miss = [&](uint32_t columns) {
            return std::abs(static_cast<float>(columns * columns) / 4 - size.x / size.y);
        };
        constexpr uint32_t choices[] = {1, 2, 4};
        const uint32_t columns = *std::ranges::min_element(choices, {}, miss), rows = 4 / columns;
        return {columns, rows, std::min(size.y / CountSides(rows), size.x / CountSides(columns))};
    }

    static bool IsShown(uint32_t set) { return PrefGetFlag(EPrefFlag{PREF_FLAG_WEAPON_SET_1 + set}); }
    void UpdateSlots() const {
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            if (!IsShown(set))
                FrameDestroy(Child(set));
            else if (!Child(set))
                Create(set, GmWeaponBarSlotProc(set), 0, StrPrintf(u"Slot%u", set + 1));
        Announce(m_current);
        FrameInvalidateLayout(m_frame);
    }
    void Announce(uint32_t active) const {
        for (uint32_t set = 0; set < ITEM_PLAYER_EQUIP_SETS; ++set)
            if (Child(set)) FrameSendMsg(Child(set), WEAPON_SLOT_MSG_SET_ACTIVE, set == active);
    }

    static void Equip(ItemId weapon) {
        FrameBroadcastMsg(UI_MSG_ITEM_USE_ON_AGENT, {weapon, CharCliAgentGetControlled()});
    }

    void Select(uint32_t set) {
        if (set >= ITEM_PLAYER_EQUIP_SETS || m_switch.IsWaiting() || !IsShown(set)) return;
        const AgentId own = CharCliAgentGetControlled();
        if (set != m_current) {
            m_asked = set;
            m_switch.Begin();
            Announce(set);
            CharCliWeaponSetSwitch(set);
        } else if (CharCliAgentGetBundle(own)) {
            CharCliDropBundle();
        }
        const auto [mainHand, offHand] = ItemCliGetWeaponSet(set);
        if (GmChatIsCallKeyDown() && (mainHand || offHand)) CharCliSendWeaponsCallout(own, mainHand, offHand);
    }

    void Step(bool isForwards) {
        uint32_t set = m_current;
        do set = (set + (isForwards ? 1 : ITEM_PLAYER_EQUIP_SETS - 1)) % ITEM_PLAYER_EQUIP_SETS;
        while (set != m_current && !IsShown(set));
        Select(set);
    }

    uint32_t m_current = 0, m_asked = 0;
    ItemId m_weapon = 0;  // will be equipped when the set m_asked is active
    // When the request ends in any way, the slots show the active set.
    CGmRequest m_switch{[this] {
        if (m_switch.IsWaiting()) return;
        m_weapon = 0;
        Announce(m_current);
    }};
};

class CWeaponSetView final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_ICON_CHANGED, UI_MSG_WEAPON_SET_ACTIVE,
                         UI_MSG_WEAPON_SET_ITEMS);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_WEAPON_SET_ACTIVE, [&] { FrameClearContent(m_frame); });
        msg.On(UI_MSG_WEAPON_SET_ITEMS, [&] { FrameClearContent(m_frame); });
        msg.On(UI_MSG_ITEM_ICON_CHANGED, [&](uint32_t item) {
            if (HoldsItem(ItemCliGetActiveWeaponSet(), item)) FrameClearContent(m_frame);
        });
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& all = update.frameRect;
        const Coord2f middle = all.Center();
        const float half = 0.45f * std::min(all.Width(), all.Height());
        WeaponPictureDraw(m_frame, update, UiRectGrow({middle.x, middle.y, middle.x, middle.y}, half),
                          ItemCliGetWeaponSet(ItemCliGetActiveWeaponSet()), 1);
    }
};

}  // namespace

constinit const TFrameProc<> GmWeaponBarProc = FrameProcOf<CWeaponBar>("GmWeaponBar");
constinit const TFrameProc<> GmWeaponSetViewProc = FrameProcOf<CWeaponSetView>("GmWeaponSetView");
