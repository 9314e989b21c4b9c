#include "Vq/Ui/Game/ItemParts/GmGold.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstGold.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/ItemParts/Assets.h"
#include "Vq/Ui/Msg/UiMsgItem.h"

namespace {

constexpr float COIN_EDGE = 32;

struct GoldCoins {
    HFrameImageList list = UiArtCreateImageList(PICTURE_GOLD);
};

void DrawCoin(FrameId frame, uint32_t icon, const FrameMsgUpdateContent& update) {
    if (update.HasLayer(FRAME_CONTENT_IMAGE))
        FrameAddImage(frame, update.clientRect, GmGoldGetIcons(), icon, FRAME_CONTENT_IMAGE);
}

class CDraggedCoin final : public CFrameClass {
public:
    void OnFrameCreate(uint32_t icon) { m_icon = icon; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        DrawCoin(m_frame, m_icon, update);
    }

private:
    uint32_t m_icon = 0;
};
constinit const TFrameProc<uint32_t> GmGoldDraggedProc = FrameProcOf<CDraggedCoin>("GmGoldDragged");

struct Coin {
    uint32_t icon;
    std::optional<EGmDrag> drag;  // the kind of drag that the coin begins
};

class CCoin final : public CFrameClass {
public:
    void OnFrameCreate(const Coin& coin) {
        m_coin = coin;
        FrameSetTip(m_frame, 0, UiTipTextProc(GmGoldGetIconName(coin.icon)));
        if (!coin.drag) return FrameSetMouseFlags(m_frame, 0, FRAME_MOUSE_FLAG_LEFT);
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
        FrameRegisterMsg(m_frame, UI_MSG_GOLD_CHANGED, UI_MSG_STORAGE_GOLD_CHANGED);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        DrawCoin(m_frame, m_coin.icon, update);
    }
    void OnFrameMouseFocus(bool) override { ShowCursor(); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT || !CanDrag()) return;
        // The coin is held where it was pressed.
        m_drag.Begin({.kind = *m_coin.drag,
                      .picture = GmGoldDraggedProc(m_coin.icon),
                      .size = {COIN_EDGE, COIN_EDGE},
                      .hotSpot = mouse.point});
    }

    void OnMessage(FrameMsg& msg) override {
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& drag) {
            ShowCursor();
            FrameNotify(m_frame, GOLD_NOTIFY_DRAG_END, drag);
        });
        for (const auto* news : {&UI_MSG_GOLD_CHANGED, &UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(*news, [&] { ShowCursor(); });
    }

private:
    bool CanDrag() const {
        if (!m_coin.drag) return false;
        return *m_coin.drag == MOUSE_OP_DRAG_GOLD ? ItemCliGetGold() : ItemCliGetStorageGold();
    }
    void ShowCursor() const { m_drag.ShowTakeable(CanDrag()); }

    Coin m_coin = {};
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<Coin> GmGoldIconProc = FrameProcOf<CCoin>("GmGoldIcon");

class CGold final : public CUiPanel {
    enum : uint32_t { GOLD_COIN, PLATINUM_COIN, GOLD_TEXT, PLATINUM_TEXT, WORD };

public:
    void OnFrameCreate() {
        ASSERT(!HasStyle(GOLD_STYLE_AFFORD) || !HasStyle(GOLD_STYLE_AFFORD_ACCOUNT));
        FrameSetMouseFlags(m_frame, 0, FRAME_MOUSE_FLAGS_ALL);
        for (const uint32_t text : {PLATINUM_TEXT, GOLD_TEXT}) AddAmount(text, TEXT_ID_EMPTY);
        if (HasStyle(GOLD_STYLE_SINGLE)) AddAmount(WORD, TEXT_GOLD_WORD);

        std::optional<EGmDrag> drag;
        if (HasStyle(GOLD_STYLE_CARRIED)) drag = MOUSE_OP_DRAG_GOLD;
        if (HasStyle(GOLD_STYLE_STORAGE)) drag = MOUSE_OP_DRAG_STORED_GOLD;
        if (HasStyle(GOLD_STYLE_NO_DRAG)) drag.reset();
        Create(PLATINUM_COIN, GmGoldIconProc({GOLD_ICON_PLATINUM, drag}));
        Create(GOLD_COIN, GmGoldIconProc({GOLD_ICON_GOLD, drag}));

        if (HasStyle(GOLD_STYLE_CARRIED | GOLD_STYLE_AFFORD | GOLD_STYLE_AFFORD_ACCOUNT))
            FrameRegisterMsg(m_frame, UI_MSG_GOLD_CHANGED);
        if (HasStyle(GOLD_STYLE_STORAGE | GOLD_STYLE_AFFORD_ACCOUNT))
            FrameRegisterMsg(m_frame, UI_MSG_STORAGE_GOLD_CHANGED);
        Refresh();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GOLD_MSG_SET_AMOUNT, [&](uint32_t amount) {
            if (std::exchange(m_amount, amount) != amount) Refresh();
        });
        // The amount is read anew, since the broadcast may be about a hero's gold.
        for (const auto* news : {&UI_MSG_GOLD_CHANGED, &UI_MSG_STORAGE_GOLD_CHANGED})
            msg.On(*news, [&] { HasStyle(GOLD_STYLE_CARRIED | GOLD_STYLE_STORAGE) ? Refresh() : Tint(); });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(GOLD_NOTIFY_DRAG_END,
                  [&](const FrameMsgDrag& drag) { FrameNotify(m_frame, GOLD_NOTIFY_DRAG_END, drag); });
    }

    void Arrange(CFrameMargins& margins) override {
        const float edge = std::min(margins.GetRect().y1 - margins.GetRect().y0, COIN_EDGE);
        const uint32_t side = HasStyle(GOLD_STYLE_LEFT) ? FRAME_MARGINS_LEFT : FRAME_MARGINS_RIGHT;
        const uint32_t flags = side | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        std::array parts = {PLATINUM_TEXT, PLATINUM_COIN, GOLD_TEXT, GOLD_COIN, WORD};
        if (side == FRAME_MARGINS_RIGHT) std::ranges::reverse(parts);
        for (const uint32_t part : parts) {
            const FrameId frame = Child(part);
            const bool isPlatinum = part == PLATINUM_TEXT || part == PLATINUM_COIN;
            if (!frame || (isPlatinum && !ShowsPlatinum())) continue;
            const bool isCoin = part == GOLD_COIN || part == PLATINUM_COIN;
            const RectF place = margins.Place(
                frame, flags, {isCoin ? FrameExactly(edge) : FrameLength(), FrameExactly(edge)});
            // Digits have nothing below their line, and so stand in the middle of the coins.
            if (!isCoin && !margins.IsMeasuring())
                FrameSetPosSize(frame, {place.x0, place.y0 - 1}, place.Size());
            // a gap between platinum and gold
            if (ShowsPlatinum() && part == (side == FRAME_MARGINS_LEFT ? PLATINUM_COIN : GOLD_TEXT))
                margins.Shrink(4, side);
        }
    }

private:
    void AddAmount(uint32_t code, TextId text) const {
        AddText(code, text,
                {.color = UI_COLOR_GOLD, .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_SINGLE_LINE});
    }

    bool ShowsPlatinum() const {
        return !HasStyle(GOLD_STYLE_SINGLE) &&
               (m_amount >= GOLD_PER_PLATINUM || HasStyle(GOLD_STYLE_SHOW_PLATINUM));
    }

    void Refresh() {
        if (HasStyle(GOLD_STYLE_CARRIED)) m_amount = ItemCliGetGold();
        if (HasStyle(GOLD_STYLE_STORAGE)) m_amount = ItemCliGetStorageGold();
        for (const uint32_t part : {PLATINUM_TEXT, PLATINUM_COIN}) FrameShow(Child(part), ShowsPlatinum());
        const uint32_t gold = HasStyle(GOLD_STYLE_SINGLE) ? m_amount : m_amount % GOLD_PER_PLATINUM;
        CtlTextSetCodedText(Child(GOLD_TEXT), TextEncodeId(TEXT_ID_NUMBER, gold));
        CtlTextSetCodedText(Child(PLATINUM_TEXT), TextEncodeId(TEXT_ID_NUMBER, m_amount / GOLD_PER_PLATINUM));
        Tint();
        FrameInvalidateLayout(m_frame);
        FrameInvalidateSize(m_frame);
    }
    void Tint() const {
        for (const uint32_t text : {GOLD_TEXT, PLATINUM_TEXT})
            CtlTextSetColor(Child(text), CanAfford() ? UI_COLOR_GOLD : UI_COLOR_ERROR);
    }

    bool CanAfford() const {
        uint64_t owned = ItemCliGetGold();
        if (HasStyle(GOLD_STYLE_AFFORD_ACCOUNT)) owned += ItemCliGetStorageGold();
        return !HasStyle(GOLD_STYLE_AFFORD | GOLD_STYLE_AFFORD_ACCOUNT) || m_amount <= owned;
    }

    uint32_t m_amount = 0;
};

uint32_t GetMovable(uint32_t from, uint32_t to, uint32_t limit) {
    return to < limit ? std::min(from, limit - to) : 0;
}

}  // namespace

constinit const TFrameProc<> GmGoldProc = FrameProcOf<CGold>("GmGold");

uint32_t GmGoldGetDepositable() {
    return GetMovable(ItemCliGetGold(), ItemCliGetStorageGold(), GOLD_STORAGE_MAX);
}
uint32_t GmGoldGetStorageTakeable() {
    return GetMovable(ItemCliGetStorageGold(), ItemCliGetGold(), GOLD_CARRIED_MAX);
}

const HFrameImageList& GmGoldGetIcons() { return FrameGetShared<GoldCoins>().list; }
CodedView GmGoldGetIconName(uint32_t icon) {
    return TextEncodeId(icon == GOLD_ICON_PLATINUM ? TEXT_COIN_PLATINUM : TEXT_COIN_GOLD);
}
