// The materials in storage, with a slot for each kind, also for those that the player doesn't have.
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Text.h"
#include "Vq/Const/ConstItem.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/InvBag.h"
#include "Vq/Ui/Game/ItemParts/GmItemCursor.h"
#include "Vq/Ui/Game/ItemParts/GmTipItem.h"
#include "Vq/Ui/Icons/UiIcon.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr TFrameMsg<ItemId> ELEMENT_MSG_SET_ITEM;
constexpr TFrameMsg<bool> ELEMENT_MSG_SET_HIGHLIGHT;

bool HasElementPlace(uint32_t element) {
    if (element >= ITEM_ELEMENTS) return false;
    const ItemElement row = ConstItemGetElement(element);
    return !row.isHidden && row.position < ITEM_ELEMENTS;
}

class CElementPlace final : public CUiPanel {
    enum { QUANTITY };
    enum ELook : uint8_t { LOOK_EMPTY, LOOK_FILLED, LOOK_HIGHLIGHTED, LOOKS };

public:
    struct Shared {
        Shared() {
            constexpr GrColorAdjust ADJUSTMENTS[LOOKS] = {
                {.saturation = 0.3f, .value = 0.8f}, {}, {.value = 1.25f}};
            for (uint32_t look = 0; look < LOOKS; ++look) {
                grounds[look] = Load(PICTURE_ELEMENT_GROUND, ADJUSTMENTS[look]);
                signs[look] = Load(PICTURE_ELEMENTS, ADJUSTMENTS[look]);
            }
        }
        static HGrMaterial Load(const PictureAsset& picture, const GrColorAdjust& adjustment) {
            const HGrTexture texture = UiArtLoadTexture(picture, GR_TEXTURE_ENABLE_MODIFICATION);
            GrTextureAdjust(texture, adjustment);
            return UiArtCreateMaterial(texture, GR_TEXFLAG_FADED);
        }
        std::array<HGrMaterial, LOOKS> grounds, signs;
    };

    void OnFrameCreate(uint32_t element) {
        m_element = element;
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameIgnoreMouse(
            AddText(QUANTITY, TEXT_ID_EMPTY,
                    {.styles = CTLTEXT_STYLE_RIGHT | CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE}));
        FrameRegisterMsg(m_frame, UI_MSG_ITEM_OUT_OF_BAG);
        Show(0);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        FrameSetPosSize(Child(QUANTITY), {0, -3}, {layout.size.x - 23, layout.size.y});
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr uint32_t rowLength = PICTURE_ELEMENTS.dims.x / 16;
        constexpr float cellSize = 1.0f / rowLength;
        const uint32_t cell = ConstItemGetElement(m_element).cell;
        const RectF& own = update.clientRect;
        const RectF rect = {own.x1 - own.Height(), own.y0, own.x1, own.y1};
        const Shared& art = FrameGetShared<Shared>();
        if (update.HasLayer(FRAME_CONTENT_CLIENT))
            FrameAddMaterial(m_frame, rect, art.grounds[GetLook()], {1, 1}, {}, FRAME_CONTENT_CLIENT);
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddMaterial(m_frame, rect, art.signs[GetLook()], {cellSize, cellSize},
                             {cellSize * static_cast<float>(cell % rowLength),
                              cellSize * static_cast<float>(cell / rowLength)},
                             FRAME_CONTENT_IMAGE);
    }

    void OnFrameMouseFocus(bool) override { ShowCursor(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (ItemCliValidate(m_item) && m_drag.IsPulled(mouse)) GmItemBeginDrag(m_drag, m_item);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(ELEMENT_MSG_SET_ITEM, [&](ItemId item) {
            if (item != m_item || CountOf(item) != m_quantity) Show(item);
        });
        msg.On(ELEMENT_MSG_SET_HIGHLIGHT, [&](bool isOn) {
            if (std::exchange(m_isHighlighted, isOn) != isOn) Show(m_item);
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) {
            if (gone.item == m_item) m_drag.Cancel();
        });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag&) {
            ShowCursor();
            FrameNotify(m_frame, INV_SLOT_NOTIFY_DRAG_DONE);
        });
    }

private:
    ELook GetLook() const {
        return m_isHighlighted ? LOOK_HIGHLIGHTED : m_quantity ? LOOK_FILLED : LOOK_EMPTY;
    }

    static uint32_t CountOf(ItemId item) { return ItemCliValidate(item) ? ItemCliGetQuantity(item) : 0; }
    void Show(ItemId item) {
        constexpr uint32_t COLORS[LOOKS] = {UI_COLOR_DISABLED, UI_COLOR_GOLD, UI_COLOR_WHITE};
        m_item = item;
        m_quantity = CountOf(item);
        CtlTextSetCodedText(Child(QUANTITY), TextEncodeId(TEXT_ID_NUMBER, m_quantity));
        CtlTextSetColor(Child(QUANTITY), COLORS[GetLook()]);
        FrameSetTip(m_frame, 0, m_quantity ? GmTipItemProc({{item}}) : GmTipItemElementProc(m_element));
        ShowCursor();
        FrameClearContent(m_frame);
    }
    void ShowCursor() const { m_drag.ShowTakeable(m_quantity); }

    uint32_t m_element = 0, m_quantity = 0;
    ItemId m_item = 0;
    bool m_isHighlighted = false;
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<uint32_t> InvElementSlotProc = FrameProcOf<CElementPlace>("InvElementSlot");

class CElementBag final : public CInvPlaces {
    static constexpr Coord2f PLACE = {60, 16}, PITCH = {70, 20};
    static constexpr uint32_t COLUMNS = 3;
    static constexpr float WIDTH = 208;

public:
    void OnFrameCreate(uint32_t bagSlot) {
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        Follow(bagSlot);
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (uint32_t element = 0; element < GetPlaceCount(); ++element) {
            const uint32_t position = ConstItemGetElement(element).position;
            const auto column = static_cast<float>(position % COLUMNS),
                       row = static_cast<float>(position / COLUMNS + 1);
            if (const FrameId place = GetPlace(element))
                FrameSetPosSize(place, {4 + PITCH.x * column, layout.size.y - PITCH.y * row}, PLACE);
        }
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        constexpr uint32_t rows = (ITEM_ELEMENTS + COLUMNS - 1) / COLUMNS;
        desired = {WIDTH, PITCH.y * rows + 4};
    }

    void OnMessage(FrameMsg& msg) override {
        CInvPlaces::OnMessage(msg);
        msg.On(INV_BAG_MSG_TAKE, [&](const InvItemDrop& drop) { Take(drop); });
        msg.On(FRAME_MSG_DRAG_HOVER, [&](bool isOver) {
            if (!isOver) Highlight(ITEM_ELEMENTS);
        });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& result) {
            const uint32_t element = GetElement(drag);
            if (element < ITEM_ELEMENTS) result = INV_ANSWER_PLACE;
            Highlight(element);
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& result) {
            if (GetElement(drag) == ITEM_ELEMENTS) return;
            result = INV_ANSWER_PLACE;
            Take({*drag.data.Get<ItemId>(), (drag.modifiers & KEY_MODIFIER_SHIFT) != 0});
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(INV_SLOT_NOTIFY_DRAG_DONE, [&] { FrameNotify(m_frame, INV_BAG_NOTIFY_DRAG_DONE); });
    }

private:
    uint32_t CountPlaces() const override { return ITEM_ELEMENTS; }
    FrameRecipe MakePlace(uint32_t element) const override {
        return HasElementPlace(element) ? InvElementSlotProc(element) : FrameRecipe();
    }
    void ShowItem(FrameId place, ItemId item) override { FrameSendMsg(place, ELEMENT_MSG_SET_ITEM, item); }

    // The kind of the dragged material. ITEM_ELEMENTS for anything that has no slot here.
    static uint32_t GetElement(const FrameMsgDrag& drag) {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        return item ? GetElement(*item) : ITEM_ELEMENTS;
    }
    static uint32_t GetElement(ItemId item) {
        const uint32_t element = ItemCliValidate(item) ? ItemCliGetElement(item) : ITEM_ELEMENTS;
        return HasElementPlace(element) ? element : ITEM_ELEMENTS;
    }

    void Highlight(uint32_t element) {
        const uint32_t before = std::exchange(m_highlighted, element);
        if (before == element) return;
        if (before < ITEM_ELEMENTS) FrameSendMsg(GetPlace(before), ELEMENT_MSG_SET_HIGHLIGHT, false);
        if (element < ITEM_ELEMENTS) FrameSendMsg(GetPlace(element), ELEMENT_MSG_SET_HIGHLIGHT, true);
    }

    void Take(const InvItemDrop& drop) {
        const uint32_t element = GetElement(drop.item);
        Highlight(ITEM_ELEMENTS);
        if (element < ITEM_ELEMENTS)
            FrameBroadcastMsg(UI_MSG_ITEM_MOVE, {drop.item, GetBagSlot(), element, drop.isSplit});
    }

    uint32_t m_highlighted = ITEM_ELEMENTS;
};

}  // namespace

constinit const TFrameProc<uint32_t> InvElementBagProc = FrameProcOf<CElementBag>("InvElementBag");
