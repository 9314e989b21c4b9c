#include "Vq/Ui/Game/ItemParts/InvSlot.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Composite/CpsApi.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Game/ItemParts/GmItemCursor.h"
#include "Vq/Ui/Game/ItemParts/InvSlotTools.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

// The pictures of empty slots: clothes for a man or a woman, as the player's character is.
class CPlaceArt {
public:
    const HFrameImageList& Get() {
        const AgentId own = CharCliAgentGetControlled();
        if (std::exchange(m_own, own) != own) {
            const std::optional<CpsSummary> look = CpsGetSummary();
            m_isWoman =
                look && CharDataAppearanceGet(CHAR_APPEARANCE_SEX, look->appearance) == CHAR_SEX_FEMALE;
            // The character's look may come later, so it is asked for again.
            if (!look) m_own = 0;
        }
        HFrameImageList& list = m_lists[m_isWoman];
        if (!list) list = UiArtCreateImageList(m_isWoman ? PICTURE_PLACES_WOMAN : PICTURE_PLACES_MAN);
        return list;
    }

private:
    AgentId m_own = 0;
    bool m_isWoman = false;
    std::array<HFrameImageList, CHAR_APPEARANCE_SEXES> m_lists;
};

class CInvSlot final : public CFrameClass {
    static constexpr uint32_t HOVER_TIMER = 0;
    static constexpr float HOVER_SECONDS = 0.5f;

public:
    static FrameRecipe Base() { return GmCtlItemImageProc({}); }

    void OnFrameCreate() {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        ShowState();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_BACKGROUND) || m_style == INV_PLACE_PLAIN || IsAway() ||
            Has(INV_SLOT_FLAG_UNUSABLE) || (m_place.item && !ShowsBehindItem()))
            return;
        FrameAddImage(m_frame, update.clientRect, FrameGetShared<CPlaceArt>().Get(), m_style,
                      FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameMouseFocus(bool) override { ShowCursor(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        m_drag.Press(mouse);
        const bool isDoubleClick = mouse.flags & FRAME_MOUSE_DOUBLE_CLICK;
        m_isPressed = mouse.button == MOUSE_LEFT && !isDoubleClick;
        if (mouse.button == MOUSE_LEFT && isDoubleClick && m_place.item)
            FrameNotify(m_frame, INV_SLOT_NOTIFY_DOUBLE_CLICK, ToParent(mouse.point));
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (m_isPressed && ItemCliValidate(m_place.item) && !Has(INV_SLOT_FLAG_NO_DRAG) &&
            m_drag.IsPulled(mouse))
            BeginDrag();
    }
    void OnFrameMouseUp(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !std::exchange(m_isPressed, false) || m_drag.HasBegun()) return;
        // A click counts when the button is released, since the press may begin a drag.
        if (mouse.isOver && !(mouse.flags & FRAME_MOUSE_CANCELLED))
            FrameNotify(m_frame, INV_SLOT_NOTIFY_CLICK, ToParent(mouse.point));
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        if (timer.code == HOVER_TIMER && InvSlotOpensFor(m_place.item, m_candidate))
            FrameNotify(m_frame, INV_SLOT_NOTIFY_HOVER, m_place.item);
    }

    void OnMessage(FrameMsg& msg) override {
        OnSetting(msg);
        OnDraggedOver(msg);
        msg.On(INV_SLOT_MSG_BEGIN_TOOL_DRAG, [&](const InvSlotTool& tool) { BeginTool(tool); });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_dragged) m_drag.Cancel();
        });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag&) {
            FrameUnregisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG);
            m_dragged = 0;
            ShowState();
            ShowCursor();
            FrameNotify(m_frame, INV_SLOT_NOTIFY_DRAG_DONE);
        });
    }

private:
    void OnSetting(const FrameMsg& msg) {
        const auto set = [&](auto& member, const auto& value) {
            if (std::exchange(member, value) != value) ShowState();
        };
        msg.On(INV_SLOT_MSG_SET_STYLE, [&](EInvPlace style) {
            ASSERT(style < INV_PLACES);
            set(m_style, style);
        });
        msg.On(INV_SLOT_MSG_SET_CLASS_MASK, [&](uint32_t mask) { m_place.classMask = mask; });
        msg.On(INV_SLOT_MSG_SET_FLAGS, [&](uint32_t flags) { set(m_place.flags, flags); });
        msg.On(INV_SLOT_MSG_SET_LOCKED, [&](bool isLocked) { set(m_isLocked, isLocked); });
        msg.On(INV_SLOT_MSG_SET_ITEM, [&](ItemId item) {
            if (std::exchange(m_place.item, item) == item) return;
            // The press was meant for the item before.
            m_isPressed = false;
            SendToBase(GM_CTL_ITEM_MSG_SET_ITEM, {item});
            m_isLocked = false;
            ShowState();
            ShowCursor();
        });
    }

    void OnDraggedOver(const FrameMsg& msg) {
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            if (isOver) return FrameSetTimer(m_frame, HOVER_TIMER, HOVER_SECONDS);
            FrameKillTimer(m_frame, HOVER_TIMER);
            m_candidate = 0;
            Highlight(false);
        });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            const bool isMoved = drag.kind == MOUSE_OP_DRAG_ITEM || drag.kind == MOUSE_OP_DRAG_BAG;
            const ItemId* item = isMoved ? drag.data.Get<ItemId>() : nullptr;
            m_candidate = item ? *item : 0;
            result = GetAnswer(drag);
            Highlight(result != INV_ANSWER_REFUSED);
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            result = GetAnswer(drag);
            Highlight(false);
            if (result != INV_ANSWER_REFUSED) Take(drag, static_cast<EInvAnswer>(result));
        });
    }

    EInvAnswer GetAnswer(const FrameMsgDrag& drag) const {
        const ItemId* item = drag.data.Get<ItemId>();
        return InvSlotGetAnswer(m_place, static_cast<EGmDrag>(drag.kind), item ? *item : 0);
    }

    void Take(const FrameMsgDrag& drag, EInvAnswer answer) const {
        if (const GmPageDrag* page = drag.data.Get<GmPageDrag>())
            return FrameNotify(m_frame, INV_SLOT_NOTIFY_PAGE_DROP, *page);
        const ItemId* item = drag.data.Get<ItemId>();
        if (!item) return;
        if (answer == INV_ANSWER_PLACE)
            return FrameNotify(m_frame, INV_SLOT_NOTIFY_ITEM_DROP,
                               {*item, (drag.modifiers & KEY_MODIFIER_SHIFT) != 0});
        if (answer == INV_ANSWER_WEAR) return FrameNotify(m_frame, INV_SLOT_NOTIFY_CLASS_DROP, *item);
        InvSlotUseTool(answer, *item, m_place.item);
    }

    void BeginDrag() {
        if (Prepare()) GmItemBeginDrag(m_drag, m_dragged);
    }
    void BeginTool(const InvSlotTool& tool) {
        if (!Prepare()) return;
        m_drag.Begin({.kind = tool.kind,
                      .data = m_dragged,
                      .flags = FRAME_DRAG_UNTIL_PRESS,
                      .showAnswer = InvSlotGetToolCursors(m_frame, tool.kind, tool.overlay)});
    }

    bool Prepare() {
        const ItemId item = m_place.item;
        // Another drag may have begun in this slot, and its end may have emptied it.
        m_drag.Cancel();
        if (!ItemCliValidate(item) || m_place.item != item) return false;
        m_dragged = item;
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG);
        ShowState();
        return true;
    }

    bool Has(uint32_t flag) const { return m_place.flags & flag; }
    bool IsAway() const { return m_dragged || m_isLocked; }
    bool ShowsBehindItem() const { return m_style == INV_PLACE_CURRENT_BAG || m_style == INV_PLACE_WORN; }
    Coord2f ToParent(Coord2f point) const {
        return FrameConvertPoint(m_frame, point, FrameGetParent(m_frame));
    }

    void Highlight(bool isOn) {
        if (std::exchange(m_isHighlighted, isOn) != isOn) ShowState();
    }

    void ShowCursor() const { m_drag.ShowTakeable(m_place.item); }

    void ShowState() {
        constexpr std::pair<uint32_t, uint32_t> marks[] = {
            {INV_SLOT_FLAG_WEAPON_SET, GM_CTL_ITEM_STYLE_MARK_B},
            {INV_SLOT_FLAG_MARK2, GM_CTL_ITEM_STYLE_MARK_A},
            {INV_SLOT_FLAG_SHOW_QUANTITY, GM_CTL_ITEM_STYLE_COUNT},
            {INV_SLOT_FLAG_HIGHLIGHT, GM_CTL_ITEM_STYLE_FRAME_1},
            {INV_SLOT_FLAG_TIP_SIDE, GM_CTL_ITEM_STYLE_TIP_SIDE},
        };
        uint32_t style = m_isHighlighted ? GM_CTL_ITEM_STYLE_FRAME_1 : 0u;
        for (const auto& [flag, mark] : marks)
            if (Has(flag)) style |= mark;
        if (IsAway())
            style |= GM_CTL_ITEM_STYLE_BACKGROUND_2;
        else if (Has(INV_SLOT_FLAG_UNUSABLE))
            style |= GM_CTL_ITEM_STYLE_NO_BACKGROUND | GM_CTL_ITEM_STYLE_ALT_BACKGROUND;
        else if (ShowsBehindItem() || (!m_place.item && m_style != INV_PLACE_PLAIN))
            style |= GM_CTL_ITEM_STYLE_NO_BACKGROUND;
        SendToBase(GM_CTL_ITEM_MSG_SET_STYLE, style);
        FrameClearContent(m_frame);
    }

    InvPlace m_place;
    EInvPlace m_style = INV_PLACE_PLAIN;
    ItemId m_dragged = 0;    // the slot's own item
    ItemId m_candidate = 0;  // held over the slot to be put there, and no tool
    bool m_isPressed = false, m_isLocked = false, m_isHighlighted = false;
    CGmDrag m_drag{m_frame};
};

}  // namespace

constinit const TFrameProc<> InvSlotProc = FrameProcOf<CInvSlot>("InvSlot");
