// The bars above the pages: the logo, the categories, and the buttons with the cart that drops down.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Store/Art/Assets.h"
#include "Vq/Ui/Store/Assets.h"
#include "Vq/Ui/Store/StorePages.h"

namespace {

class CLogo final : public CStorePanel {
    enum { MOTTO };

public:
    void OnFrameCreate() {
        AddText(MOTTO, TEXT_STORE_MOTTO,
                {TEXT_STYLE_HEADER1, UI_COLOR_WHITE, GR_FONT_FLAG_GLOW,
                 CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_BOTTOM});
        // Also the gamepad cursor's way from the strip to the bars.
        MakeGamepadTarget();
    }
    void Arrange(CFrameMargins& margins) override { margins.Place(Child(MOTTO), FRAME_MARGINS_FILL); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, update.frameRect, PICTURE_STORE_LOGO, FRAME_CONTENT_BACKGROUND);
    }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button != MOUSE_LEFT) return;
        StorePlayClick();
        FrameNotify(m_frame, STORE_NOTIFY_GO_HOME);
    }
};

class CCategories final : public CStorePanel {
    enum : uint32_t { EXTRAS, CHAPTERS };

public:
    void OnFrameCreate() {
        Create(EXTRAS, StoreTabButtonProc({TEXT_STORE_EXTRAS, STORE_EMBLEM_EXTRAS}), FRAME_STYLE_MEASURED);
        Create(CHAPTERS, StoreTabButtonProc({TEXT_STORE_CHAPTERS, STORE_EMBLEM_CHAPTERS}),
               FRAME_STYLE_MEASURED);
        // A banner or a tile may also change the category.
        FrameRegisterMsg(m_frame, STORE_MSG_CATEGORY_CHANGED);
    }
    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {EXTRAS, CHAPTERS}) {
            margins.Shrink(50, FRAME_MARGINS_RIGHT);
            margins.Place(Child(code), FRAME_MARGINS_RIGHT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X);
        }
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, update.frameRect, PICTURE_STORE_TAB_BAR, FRAME_CONTENT_BACKGROUND);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(STORE_BUTTON_NOTIFY_PRESSED,
                  [&] { FrameBroadcastMsg(STORE_MSG_SET_CATEGORY, GetCategory(notify.childCode)); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_MSG_CATEGORY_CHANGED, [&](uint32_t category) {
            for (const uint32_t code : {EXTRAS, CHAPTERS})
                FrameSendMsg(Child(code), STORE_BUTTON_MSG_SELECT, GetCategory(code) == category);
        });
    }

private:
    static uint32_t GetCategory(uint32_t code) {
        return code == EXTRAS ? STORE_CATEGORY_EXTRAS : STORE_CATEGORY_CHAPTERS;
    }
};

class CNavBar final : public CStorePanel {
    enum : uint32_t { CART, CHECKOUT, LEAVE, LIST };
    static constexpr float HEIGHT = 32;

public:
    void OnFrameCreate() {
        Create(CART, StoreTabButtonProc({TEXT_STORE_CART, STORE_EMBLEM_CART}), FRAME_STYLE_MEASURED);
        Create(CHECKOUT, StoreTabButtonProc({TEXT_STORE_CHECKOUT, STORE_EMBLEM_CHECKOUT}),
               FRAME_STYLE_MEASURED | FRAME_STYLE_DISABLED);
        Create(LEAVE, StoreTabButtonProc({TEXT_STORE_LEAVE, STORE_EMBLEM_LEAVE}), FRAME_STYLE_MEASURED);
        FrameSetLayer(Create(LIST, StoreCartListProc(), FRAME_STYLE_HIDDEN), 2);
        FrameSetOpacity(Child(LIST), 0);
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, STORE_MSG_LIST_SHOWN);
    }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {LEAVE, CART, CHECKOUT}) {
            if (code != LEAVE) margins.Shrink(GetHalfLine(), FRAME_MARGINS_RIGHT);
            margins.Place(Child(code), FRAME_MARGINS_RIGHT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                          {.height = FrameExactly(HEIGHT)});
        }
        if (!margins.IsMeasuring()) PlaceList();
    }

    void OnFramePrepare(float seconds) override {
        constexpr float seenFrom = 0.15f, fadeSeconds = 0.125f;
        if (!m_drop.Step(seconds)) return;
        PlaceList();
        const bool isSeen = m_drop.Get() > seenFrom;
        if (std::exchange(m_isListSeen, isSeen) != isSeen)
            FrameFadeOpacity(Child(LIST), !isSeen, isSeen, fadeSeconds);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CART, STORE_BUTTON_NOTIFY_PRESSED, [&] { m_drop.Open(!m_drop.IsOpening()); });
        notify.On(CHECKOUT, STORE_BUTTON_NOTIFY_PRESSED,
                  [&] { FrameNotify(m_frame, STORE_NAV_NOTIFY_CHECKOUT); });
        notify.On(LEAVE, STORE_BUTTON_NOTIFY_PRESSED, [&] { FrameNotify(m_frame, STORE_NAV_NOTIFY_LEAVE); });
        notify.On(LIST, STORE_CART_NOTIFY_CHECKOUT, [&] { FrameNotify(m_frame, STORE_NAV_NOTIFY_CHECKOUT); });
        notify.On(LIST, STORE_CART_NOTIFY_CLOSE, [&] { m_drop.Open(false); });
        notify.On(LIST, STORE_CART_NOTIFY_HAS_ENTRIES, [&](bool hasEntries) {
            SetGlow(hasEntries);
            FrameEnable(Child(CHECKOUT), hasEntries);
            m_drop.Open(hasEntries);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(STORE_NAV_MSG_GET_CART_RECT, [&](RectF& rect) { rect = FrameGetScreenRect(Child(CART)); });
        msg.On(STORE_NAV_MSG_PRESS_LEAVE, [&] { FrameSendMsg(Child(LEAVE), STORE_BUTTON_MSG_PRESS); });
        msg.On(STORE_NAV_MSG_SET_READY, [&](bool isReady) { SetGlow(isReady); });
        msg.On(STORE_MSG_LIST_SHOWN, [&] {
            m_drop.Open(false);
            SetGlow(false);
        });
    }

private:
    void SetGlow(bool glows) const { FrameSendMsg(Child(CART), STORE_BUTTON_MSG_GLOW, glows); }

    // The cart's list hangs below the categories, and grows downwards.
    void PlaceList() const {
        constexpr Coord2f size = {375, 370};
        constexpr float fromRight = 10, below = 61;
        const float height = size.y * m_drop.Get();
        FrameShow(Child(LIST), height >= 1);
        FrameSetPosSize(Child(LIST), {FrameGetClientSize(m_frame).x - size.x - fromRight, -below - height},
                        {size.x, height});
    }

    CStoreSlide m_drop{0.25f};
    bool m_isListSeen = false;
};

}  // namespace

constinit const TFrameProc<> StoreLogoProc = FrameProcOf<CLogo>("StoreLogo");
constinit const TFrameProc<> StoreCategoriesProc = FrameProcOf<CCategories>("StoreCategories");
constinit const TFrameProc<> StoreNavBarProc = FrameProcOf<CNavBar>("StoreNavBar");
