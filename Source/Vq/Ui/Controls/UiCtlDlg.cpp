#include "Vq/Ui/Controls/UiCtlDlg.h"

#include "Base/Rtl/Str.h"
#include "Engine/Dialog/DlgMsg.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Controls/IUiSkin.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr FrameInsets SHADOW = {3, 5, 3, 12};  // what the art has outside the frame
constexpr float TITLE_HEIGHT = 20, TITLE_ART_HEIGHT = PICTURE_WINDOW_TITLE.dims.y;
constexpr Coord2f GRIP_SIZE = {28, 24};
// Distances from the frame's top right corner.
constexpr Coord2f CLOSE_BUTTON = {8, 2}, PIN_BUTTON = {26, 2};
constexpr uint32_t SIZE_FLAGS = UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y;

class CWindow final : public CUiSkin {
public:
    void OnFrameCreate() {
        UpdateCloseKeys();
        // The wheel mustn't scroll what lies behind the window.
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_WHEEL, 0);
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED, FRAME_MSG_GAMEPAD_USER);
        if (FrameTestStyles(m_frame, FRAME_STYLE_MODAL) && FrameIsShown(m_frame)) {
            // It keeps the gamepad from all else.
            FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
            FrameGamepadRegister(m_frame);
        }
    }

    void OnFrameGetInsets(FrameInsets& insets) override {
        Answer(insets,
               HasFlag(UI_CTL_DLG_NO_MARGIN) ? FrameInsets{9, 10, 9, 3} : FrameInsets{14, 16, 14, 10});
        if (HasTitle())
            insets.top += TITLE_HEIGHT;
        else if (HasFlag(UI_CTL_DLG_CLOSE | UI_CTL_DLG_PIN))
            insets.top = 16;
    }

    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        Stop();
        const auto [x, y] = hit.point;
        if (x < 0 || y < 0 || x >= hit.size.x || y >= hit.size.y) return;
        if (HasFlag(SIZE_FLAGS) && y < GRIP_SIZE.y && x >= hit.size.x - GRIP_SIZE.x)
            element = ChooseBySizing(FRAME_HIT_RIGHT, FRAME_HIT_BOTTOM, FRAME_HIT_BOTTOM_RIGHT);
        else if (HasFlag(UI_CTL_DLG_CLOSE) && IUiHitsCornerButton(hit, CLOSE_BUTTON))
            element = FRAME_HIT_CLOSE;
        else if (HasFlag(UI_CTL_DLG_PIN) && IUiHitsCornerButton(hit, PIN_BUTTON))
            element = FRAME_HIT_TOGGLE;
        else if (HasTitle() && y >= hit.size.y - TITLE_HEIGHT)
            element = FRAME_HIT_TITLE;
    }

    // The window's art replaces the background of every class below.
    void OnFrameDrawElement(const FrameMsgDrawElement& draw, HGrModel&) override {
        if (draw.element == FRAME_ELEMENT_BACKGROUND) Stop();
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF art = UiRectGrow(update.frameRect, SHADOW);
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND) && HasTitle() && IsTinted())
            FrameAddColor(m_frame, UiRectGrow(art, {-10, -14, -10, -TITLE_ART_HEIGHT}), m_tint,
                          FRAME_CONTENT_BACKGROUND);
        if (update.HasLayer(FRAME_CONTENT_DECORATION)) DrawBody(art);
        if (update.HasLayer(UI_LAYER_TITLE) && HasTitle()) DrawTitle(update.frameRect);
        if (update.HasLayer(UI_LAYER_BUTTONS)) DrawButtons(update);
        if (update.HasLayer(FRAME_CONTENT_IMAGE)) DrawCancelGlyph(update.frameRect);
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (TakesCloseKeys() && (key.key == KEY_ESCAPE || key.key == UI_KEY_CANCEL)) FrameClose(m_frame);
    }

    void OnFrameRect(const FrameMsgRectChanged&) override {
        if (!HasFlag(UI_CTL_DLG_PIN) && UiCtlDlgIsPinned(m_frame)) {
            FramePlacement placement = FrameGetPlacement(m_frame);
            placement.flags &= ~FRAME_PLACE_TOGGLED;
            FrameSetPlacement(m_frame, placement);
        }
        UpdateCloseKeys();
    }

    void OnFrameLayout(const FrameMsgLayout&) override {
        constexpr Coord2f gap = {8, 8};
        if (HasFlag(UI_CTL_DLG_FILL_SCREEN)) FrameSetPosSize(m_frame, gap, FrameGetScreenSize() - gap * 2);
    }

    void OnMessage(FrameMsg& msg) override {
        const auto onPlaced = [&] {
            if (!HasFlag(UI_CTL_DLG_NO_PLACE_BROADCAST)) FrameBroadcastMsg(UI_MSG_DIALOG_PLACED, m_frame);
        };
        msg.On(FRAME_MSG_MOVE_END, onPlaced);
        msg.On(FRAME_MSG_RESIZE_END, onPlaced);
        msg.On(FRAME_MSG_NONCLIENT_TOGGLE, [&] {
            FrameBroadcastMsg(UI_MSG_DIALOG_PLACED, m_frame);
            UpdateCloseKeys();
            FrameClearContent(m_frame);
        });
        RedrawButtonsOnHover(msg);
        msg.On(FRAME_MSG_GAMEPAD_USER, [&] { FrameClearContent(m_frame); });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_ESCAPE_KEEPS_WINDOWS) UpdateCloseKeys();
        });
        msg.On(UI_CTL_DLG_MSG_SET_TINT, [&](uint32_t tint) {
            if (std::exchange(m_tint, tint) != tint) FrameClearContent(m_frame);
        });
    }

private:
    bool HasTitle() const { return HasFlag(UI_CTL_DLG_TITLE | SIZE_FLAGS); }
    bool IsTinted() const { return m_tint >> 24; }
    bool TakesCloseKeys() const {
        return HasFlag(UI_CTL_DLG_CLOSE) && !HasFlag(UI_CTL_DLG_NO_CLOSE_KEYS) && !UiCtlDlgIsPinned(m_frame);
    }
    void UpdateCloseKeys() const {
        UiCtlBtnSetCloseButton(m_frame, HasFlag(UI_CTL_DLG_CLOSE), !HasFlag(UI_CTL_DLG_NO_CLOSE_KEYS));
    }
    template <class T>
    T ChooseBySizing(T widthOnly, T heightOnly, T both) const {
        return !HasFlag(UI_CTL_DLG_SIZE_Y) ? widthOnly : !HasFlag(UI_CTL_DLG_SIZE_X) ? heightOnly : both;
    }

    void DrawBody(const RectF& art) const {
        if (!HasTitle()) {
            const PictureAsset& body =
                HasFlag(UI_CTL_DLG_FAINT) ? PICTURE_WINDOW_FAINT : PICTURE_WINDOW_UNTITLED;
            AddThirds(art, body, FRAME_CONTENT_DECORATION);
            return;
        }
        const PictureAsset body = !HasFlag(SIZE_FLAGS) ? PICTURE_WINDOW_BODY
                                  : IsTinted()
                                      ? PICTURE_WINDOW_BODY_CLEAR
                                      : ChooseBySizing(PICTURE_WINDOW_BODY_SIZE_X, PICTURE_WINDOW_BODY_SIZE_Y,
                                                       PICTURE_WINDOW_BODY_SIZE_BOTH);
        const float seam = art.y1 - TITLE_ART_HEIGHT;
        AddThirds({art.x0, seam, art.x1, art.y1}, PICTURE_WINDOW_TITLE, FRAME_CONTENT_DECORATION);
        AddThirds({art.x0, art.y0, art.x1, seam}, body, FRAME_CONTENT_DECORATION);
    }

    void DrawTitle(const RectF& outer) const {
        const float right = HasFlag(UI_CTL_DLG_CLOSE | UI_CTL_DLG_PIN) ? 46 : 16;
        const RectF room = {outer.x0 + 16, outer.y1 - TITLE_HEIGHT, outer.x1 - right, outer.y1};
        constexpr FrameTextFormat format = {FRAME_TEXT_SINGLE_LINE | FRAME_TEXT_VCENTER, TEXT_STYLE_EMPHASIS,
                                            GR_FONT_FLAG_GLOW, UI_COLOR_TITLE};
        FrameAddText(m_frame, IUiGetCaption(m_frame), room, format, UI_LAYER_TITLE);
    }

    void DrawButtons(const FrameMsgUpdateContent& update) const {
        if (HasFlag(UI_CTL_DLG_CLOSE)) AddCloseButton(update, CLOSE_BUTTON);
        if (!HasFlag(UI_CTL_DLG_PIN)) return;
        const bool isHovered =
            update.trackElement == FRAME_HIT_TOGGLE && update.clickElement != FRAME_HIT_TOGGLE;
        const uint32_t image = UiCtlDlgIsPinned(m_frame) ? UI_WINDOW_IMAGE_PINNED : UI_WINDOW_IMAGE_PIN;
        FrameAddImage(m_frame, IUiGetCornerButton(update.frameRect, PIN_BUTTON),
                      UiArtGetImages<PICTURE_WINDOW_BUTTONS>(), image + isHovered, UI_LAYER_BUTTONS);
    }

    void DrawCancelGlyph(const RectF& outer) const {
        if (!FrameIsGamepadActive() || !TakesCloseKeys()) return;
        if (const std::optional<UiInputGlyph> glyph = UiInputGetCommandGlyph(UI_KEY_CANCEL))
            FrameAddImage(m_frame, {outer.x1 - 16, outer.y1 - 22, outer.x1 - 3, outer.y1 - 9}, glyph->list,
                          glyph->image, FRAME_CONTENT_IMAGE);
    }

    uint32_t m_tint = 0;
};

class CMessageBox final : public CUiSkin {
public:
    static FrameRecipe Base(const CodedString& text) { return DlgMsgProc(text); }

    void OnMessage(FrameMsg& msg) override {
        msg.On(DLG_MSG_GET_CLASSES, [&](DlgMsgClasses& classes) {
            Answer(classes, {UiCtlBtnProc(), UiCtlViewProc()});
        });
        // The message box is modal, so the gamepad must reach nothing else.
        msg.On(FRAME_MSG_POST_CREATE, [&] {
            FrameSetGamepadFlags(m_frame, FRAME_GAMEPAD_FLAG_DIALOG, 0);
            if (!FrameTestStyles(m_frame, FRAME_STYLE_HIDDEN)) FrameGamepadRegister(m_frame);
        });
    }
};

}  // namespace

std::u16string IUiGetCaption(FrameId frame) {
    constexpr size_t lengthMax = 63;
    std::u16string caption(FrameGetTitleText(frame));
    if (const std::u16string_view key = FrameGetHotkeyText(frame); !key.empty() && !FrameIsGamepadActive())
        caption = caption.append(u"  [").append(key).append(u"]").substr(0, lengthMax);
    return caption;
}

constinit const TFrameProc<> UiCtlDlgProc = FrameProcOf<CWindow>("UiCtlDlg");
constinit const TFrameProc<CodedString> UiCtlDlgMsgProc = FrameProcOf<CMessageBox>("UiCtlDlgMsg");

bool UiCtlDlgIsPinned(FrameId window) { return FrameGetPlacement(window).flags & FRAME_PLACE_TOGGLED; }

void UiCtlBtnSetCloseButton(FrameId window, bool hasCloseButton, bool allowsKeys) {
    const auto set = [&](uint32_t key, bool isTaken) {
        FrameUnregisterHotKey(window, key);
        if (isTaken) FrameRegisterHotKey(window, key);
    };
    const bool takesKeys = hasCloseButton && allowsKeys && !UiCtlDlgIsPinned(window);
    set(KEY_ESCAPE, takesKeys && !PrefGetFlag(PREF_FLAG_ESCAPE_KEEPS_WINDOWS));
    set(UI_KEY_CANCEL, takesKeys);
}
