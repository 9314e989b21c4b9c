// A machine that reads one page at a time. The page is rolled up while the server decides.
#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Model/Ctl3dModel.h"
#include "Engine/Controls/Scroll/CtlView.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Model/Model.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Game/Book/Art/Assets.h"
#include "Vq/Ui/Game/Book/Art/CipherModel.h"
#include "Vq/Ui/Game/Book/BkBook.h"
#include "Vq/Ui/Game/Book/BkKinds.h"
#include "Vq/Ui/Game/Book/BkPages.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"

namespace {

constexpr TFrameMsg<ItemId> SLOT_MSG_SET_ITEM;
constexpr TFrameNotify<> SLOT_NOTIFY_EMPTIED;
constexpr TFrameNotify<> CIPHER_PAGE_NOTIFY_TAKE;

// The slot for the page that the player wants to make out.
class CBkSlot final : public CFrameClass {
    enum { PICTURE };

public:
    void OnFrameCreate() {
        Create(PICTURE, BkPictureProc());
        FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_TARGET | FRAME_GAMEPAD_FLAG_SNAP, 0);
    }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = {64, 64}; }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        FrameSetPosSize(Child(PICTURE), {(layout.size.x - 52) / 2, 0}, {52, 64});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            BkArtAdd(m_frame, update.frameRect, PICTURE_BOOK_CIPHER_SLOT, {64, 64}, FRAME_CONTENT_BACKGROUND);
    }

    void OnFrameMouseDown(const FrameMsgMouse& mouse) override { m_drag.Press(mouse); }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (!ItemCliValidate(m_item) || !m_drag.IsPulled(mouse)) return;
        m_drag.Begin(
            {MOUSE_OP_DRAG_ITEM,
             m_item,
             GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_BACKGROUND | GM_CTL_ITEM_STYLE_DIMMED, {m_item}}),
             {39, 48}});
    }
    void OnMessage(FrameMsg& msg) override {
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& end) {
            if (end.result) FrameNotify(m_frame, SLOT_NOTIFY_EMPTIED);
        });
        msg.On(BOOK_PAGE_MSG_SHOW, [&](uint32_t page) {
            FrameSendMsg(Child(PICTURE), BOOK_PICTURE_MSG_SET_ICON,
                         {page, !m_item && !BkGet().HasPage(page)});
        });
        msg.On(SLOT_MSG_SET_ITEM, [&](ItemId item) { m_item = item; });
    }

private:
    ItemId m_item = 0;
    CGmDrag m_drag{m_frame};
};
constinit const TFrameProc<> BkSlotProc = FrameProcOf<CBkSlot>("BkSlot");

// The contents, with what the page in the slot could be.
class CBkCipherToc final : public CUiPanel {
    enum { HEADING, DIVIDER, SLOT, HINT, CHOICE, ENTRIES };

public:
    static FrameRecipe Base() { return BkPaperProc({BOOK_PAPER_CIPHER}); }

    void OnFrameCreate() {
        AddText(HEADING, CodedView(), BOOK_HEADING);
        Create(DIVIDER, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
        Create(SLOT, BkSlotProc());
        AddMarkup(HINT, CodedView(), BOOK_BODY);
        AddText(CHOICE, TEXT_BOOK_CIPHER_PAGES, BOOK_BODY);
        Create(ENTRIES, BkViewProc({0, CtlFrameListProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
    }
    void Arrange(CFrameMargins& margins) override {
        const float half = FrameGetTextStyleHeight(TEXT_STYLE_DARK_BODY) / 2;
        margins.PlaceRow(Child(HEADING));
        margins.PlaceRow(Child(DIVIDER));
        margins.Shrink(half, FRAME_MARGINS_TOP);
        margins.PlaceCenteredRow(Child(SLOT));
        margins.Shrink(half, FRAME_MARGINS_TOP);
        margins.Shrink(32, FRAME_MARGINS_BOTTOM);
        margins.Shrink(20, FRAME_MARGINS_LEFT);
        margins.Shrink(10, FRAME_MARGINS_RIGHT);
        margins.PlaceRow(Child(HINT));
        margins.Shrink(half, FRAME_MARGINS_TOP);
        if (!m_item) return;
        margins.PlaceRow(Child(CHOICE));
        margins.Shrink(half, FRAME_MARGINS_TOP);
        margins.Place(Child(ENTRIES), FRAME_MARGINS_FILL);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(SLOT, SLOT_NOTIFY_EMPTIED, [&] { FrameNotify(m_frame, SLOT_NOTIFY_EMPTIED); });
        notify.On(ENTRIES, CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& entry) {
            for (const auto* choice : {&BOOK_PAGE_NOTIFY_TURN_TO, &BOOK_PAGE_NOTIFY_ADD})
                entry.On(*choice, [&](uint32_t page) { FrameNotify(m_frame, BOOK_PAGE_NOTIFY_ADD, page); });
        });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(SLOT_MSG_SET_ITEM, [&](ItemId item) {
            m_item = item;
            Refresh();
        });
    }

private:
    void Refresh() const {
        const CBkBook& book = BkGet();
        // One in the storage can't be put in.
        const bool isCarried =
            ItemCliValidate(m_item) && ItemCliIsBasicBagSlot(ItemCliGetContainerBagSlot(m_item));
        TArray<uint32_t> pages;
        for (uint32_t page = 1; isCarried && page < book.GetPageCount(); ++page)
            if (book.FindPage(page)->itemDef == ItemCliGetItemDef(m_item)) pages.Add(page);
        GmListFollow(CtlViewGetPage(Child(ENTRIES)), pages, BkTocEntryProc);

        const uint32_t shown = pages.IsEmpty() ? 1 : pages.Top();
        const CodedView hint = m_item ? book.GetHint(shown) : TextEncodeId(TEXT_BOOK_CIPHER_EMPTY);
        CtlTextSetCodedText(Child(HEADING), book.GetName());
        FrameSendMsg(Child(SLOT), SLOT_MSG_SET_ITEM, m_item);
        FrameSendMsg(Child(SLOT), BOOK_PAGE_MSG_SHOW, shown);
        CtlTextMlSetCodedText(Child(HINT), hint.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : hint);
        for (const uint32_t code : {CHOICE, ENTRIES}) FrameShow(Child(code), m_item != 0);
        FrameInvalidateLayout(m_frame);
    }

    ItemId m_item = 0;
};
constinit const TFrameProc<> BkCipherTocProc = FrameProcOf<CBkCipherToc>("BkCipherToc");

class CBkCipherPage final : public CUiPanel {
    enum { TITLE, DIVIDER, TAKE, TEXT };

public:
    static FrameRecipe Base() { return BkPaperProc({BOOK_PAPER_CIPHER}); }

    void OnFrameCreate(uint32_t page) {
        AddText(TITLE, CodedView(), BOOK_TITLE);
        Create(DIVIDER, UiCtlSeparatorProc(), UI_CTL_SEPARATOR_STYLE_BRIGHT);
        AddButton(TAKE, TEXT_BOOK_TAKE_PAGE);
        Create(TEXT, BkTextProc());
        Show(page);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_PAGE_MSG_SHOW, [&](uint32_t page) { Show(page); });
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(TITLE));
        margins.PlaceRow(Child(DIVIDER));
        margins.Shrink(FrameGetTextStyleHeight(TEXT_STYLE_DARK_BODY), FRAME_MARGINS_TOP);
        margins.Place(Child(TAKE), FRAME_MARGINS_BOTTOM | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_Y);
        margins.Place(Child(TEXT), FRAME_MARGINS_FILL);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TAKE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, CIPHER_PAGE_NOTIFY_TAKE); });
    }

private:
    void Show(uint32_t page) const {
        CtlTextSetCodedText(Child(TITLE), BkGet().GetTitle(page));
        FrameSendMsg(Child(TEXT), BOOK_TEXT_MSG_SET, BkGet().GetText(page));
    }
};
constinit const TFrameProc<uint32_t> BkCipherPageProc = FrameProcOf<CBkCipherPage>("BkCipherPage");

class CBkCipher final : public CFrameClass {
    enum { CLOSE, MODEL, AREA, STRIP };
    static constexpr Coord2f SIZE = {512, 490};
    static constexpr float AREA_Y = 20, AREA_WIDTH = 0.75f * SIZE.x, QUARTER = 0.25f * SIZE.x;
    static constexpr float ROLLED_UP = 0.1f, PATIENCE_SECONDS = 2;

public:
    void OnFrameCreate() {
        const FrameId model = Create(MODEL, Ctl3dModelProc());
        FrameSetLayer(FrameIgnoreMouse(model), 3);
        Ctl3dModelSetModel(model, MODEL_BOOK_CIPHER);
        Ctl3dModelSetEye(model, {0, 39.5f, 0});
        Ctl3dModelSetLight(model, {{1, -1, -1}, UI_COLOR_WHITE, 0.75f, UI_COLOR_WHITE, 0.1f});
        FrameSetLayer(Create(STRIP,
                             CtlImgProc({UiArtCreateMaterial(UiArtLoadTexture(PICTURE_BOOK_CIPHER_STRIP),
                                                             GR_TEXFLAG_FADED),
                                         {QUARTER, BOOK_PAGE_SIZE.y},
                                         {1, BOOK_PAGE_SIZE.y / PICTURE_BOOK_CIPHER_STRIP.dims.y}}),
                             CTL_IMG_STYLE_COVER_ORIGIN),
                      1);
        FrameSetLayer(Create(CLOSE, GmCtlPictureBtnProc(BOOK_BUTTON_CLOSE), 0, BOOK_TAB_NAME), 2);
        Create(AREA, BkPageHolderProc());
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameFadeOpacity(m_frame, 0, 1, 0.5f, FRAME_FADE_FROM_SOURCE);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE, UI_MSG_ITEM_OUT_OF_BAG, UI_MSG_ITEM_DELETED);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = SIZE; }
    void OnFrameLayout(const FrameMsgLayout&) override {
        FrameSetPosSize(Child(MODEL), {0, 0}, {SIZE.x / 2, SIZE.y});
        PlaceArea();
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        if (m_isWaiting) {
            m_waitedSeconds += update.seconds;
            if (m_roll.value < ROLLED_UP && (GetHeld() != m_shown || m_waitedSeconds > PATIENCE_SECONDS))
                Unroll();
        }
        const float before = m_roll.value;
        m_roll.Step(update.seconds);
        if (std::abs(m_roll.value - m_roll.target) < 0.001f)
            m_roll = {m_roll.smoothTime, m_roll.target, m_roll.target, 0};
        if (m_roll.value != before) PlaceArea();
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CLOSE, CTL_BTN_NOTIFY_CLICKED, [&] { FrameNotify(m_frame, BOOK_NOTIFY_CLOSE); });
        notify.On(AREA, SLOT_NOTIFY_EMPTIED, [&] { SetItem(0); });
        notify.On(AREA, BOOK_PAGE_NOTIFY_ADD, [&](uint32_t page) {
            RollUp();
            BkGet().AddPage(page);
        });
        notify.On(AREA, CIPHER_PAGE_NOTIFY_TAKE, [&] {
            RollUp();
            BkGet().TakePage(m_shown);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(BOOK_MSG_BEGIN, [&] { Show(); });
        msg.On(BOOK_MSG_REFRESH, [&] {
            if (m_isWaiting) return;
            GetHeld() == m_shown ? Refresh() : Show();
        });
        msg.On(UI_MSG_ITEM_OUT_OF_BAG, [&](const UiItemInBag& gone) { Forget(gone.item); });
        msg.On(UI_MSG_ITEM_DELETED, [&](ItemId item) { Forget(item); });
        msg.On(FRAME_MSG_DRAG_OVER, [&](const FrameMsgDrag& drag, int32_t& answer) {
            answer = FindDropped(drag) ? BOOK_DROP_TAKEN : 0;
        });
        msg.On(FRAME_MSG_DROP, [&](const FrameMsgDrag& drag, int32_t& answer) {
            const ItemId item = FindDropped(drag);
            answer = item ? BOOK_DROP_TAKEN : 0;
            if (item) SetItem(item);
        });
    }

private:
    // The page that the machine holds: the last one in its mask, or 0 for none.
    static uint32_t GetHeld() { return static_cast<uint32_t>(std::bit_width(BkGet().GetPageMask())); }

    ItemId FindDropped(const FrameMsgDrag& drag) const {
        const ItemId* item = drag.kind == MOUSE_OP_DRAG_ITEM ? drag.data.Get<ItemId>() : nullptr;
        return item && !m_shown && !m_isWaiting && *item != m_item && BkGet().FindPageOf(*item) ? *item : 0;
    }

    void Show() {
        m_shown = GetHeld();
        m_item = 0;
        FrameDestroyChildren(Child(AREA));
        FrameCreate(Child(AREA), 0, 0, m_shown ? BkCipherPageProc(m_shown) : BkCipherTocProc());
        FrameInvalidateLayout(Child(AREA));
        SetItem(0);
    }
    void SetItem(ItemId item) {
        m_item = item;
        Refresh();
    }
    void Refresh() const {
        const FrameId content = FrameGetChild(Child(AREA), 0);
        m_shown ? FrameSendMsg(content, BOOK_PAGE_MSG_SHOW, m_shown)
                : FrameSendMsg(content, SLOT_MSG_SET_ITEM, m_item);
    }
    void Forget(ItemId item) {
        if (item == m_item && item) SetItem(0);
    }

    void RollUp() {
        Ctl3dModelPlaySequence(Child(MODEL), CIPHER_SEQUENCE_WORK, MODEL_PLAY_ONCE);
        FrameEnable(Child(AREA), false);
        m_roll.target = 0;
        m_isWaiting = true;
        m_waitedSeconds = 0;
    }
    void Unroll() {
        m_isWaiting = false;
        m_roll.value = ROLLED_UP;
        m_roll.target = 1;
        FrameEnable(Child(AREA), true);
        Show();
    }

    // The page's area unrolls first, and then the strip beside it.
    void PlaceArea() const {
        constexpr float areaShare = 0.75f, stripMin = 0.1f;
        const float roll = m_roll.value, stripShare = std::max((roll - areaShare) / (1 - areaShare), 0.0f),
                    strip = QUARTER * stripShare, share = std::min(roll / areaShare, 1.0f);
        FrameShow(Child(STRIP), stripShare >= stripMin);
        FrameSetPosSize(Child(STRIP), {QUARTER, AREA_Y}, {std::max(strip, 1.0f), BOOK_PAGE_SIZE.y});
        const float x = QUARTER + strip - 0.5f, width = share * AREA_WIDTH;
        FrameSetPosSize(Child(AREA), {x, AREA_Y}, {std::clamp(width, 1.0f, SIZE.x - x), BOOK_PAGE_SIZE.y});
        FrameSetScrollOffset(Child(AREA), {std::trunc(-AREA_WIDTH * (1 - share)), 0});
        FrameSetPosSize(Child(CLOSE), {x + width - 139, 400}, FrameMeasureUnbounded(Child(CLOSE)));
    }

    TSpringDamp<float> m_roll = {1, 1, 1, 0};
    uint32_t m_shown = 0;  // the page that the machine holds, or 0 for the contents
    ItemId m_item = 0;     // the page in the slot
    bool m_isWaiting = false;
    float m_waitedSeconds = 0;
};

}  // namespace

constinit const TFrameProc<> BkCipherProc = FrameProcOf<CBkCipher>("BkCipher");
