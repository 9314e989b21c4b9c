// What the skins (frame classes that only draw) of this folder share. For this folder alone.
#pragma once

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"

// The cells of PICTURE_WINDOW_BUTTONS.
enum EUiWindowImage : uint32_t {
    UI_WINDOW_IMAGE_CLOSE,
    UI_WINDOW_IMAGE_CLOSE_HOVERED,
    UI_WINDOW_IMAGE_CLOSE_PRESSED,
    UI_WINDOW_IMAGE_PIN,
    UI_WINDOW_IMAGE_PIN_HOVERED,
    UI_WINDOW_IMAGE_PINNED,
};

// The rectangle of a caption button. Its top right corner lies `inside` the frame's.
inline RectF IUiGetCornerButton(const RectF& frame, Coord2f inside) {
    constexpr float size = 16;
    const float x = frame.x1 - inside.x, y = frame.y1 - inside.y;
    return {x - size, y - size, x, y};
}
inline bool IUiHitsCornerButton(const FrameMsgHitTest& hit, Coord2f inside) {
    return MathRectContains(IUiGetCornerButton(RectF::At({}, hit.size), inside), hit.point);
}

// The window's title, followed by the key that opens it.
std::u16string IUiGetCaption(FrameId frame);

inline FrameInsets IUiSink(FrameInsets insets, Coord2f by) {
    return {insets.left + by.x, insets.bottom - by.y, insets.right - by.x, insets.top + by.y};
}

constexpr uint32_t UI_LAYER_BUTTONS = FRAME_CONTENT_DECORATION + 1,
                   UI_LAYER_TITLE = FRAME_CONTENT_DECORATION + 2;

class CUiSkin : public CFrameClass {
protected:
    bool HasFlag(uint32_t classFlags) const { return GetClassFlags() & classFlags; }
    bool IsEnabled() const { return FrameIsEnabled(m_frame); }
    bool IsHovered() const { return FrameHasMouseFocus(m_frame) && IsEnabled(); }

    HGrModel AddThirds(const RectF& rect, const FrameArt& art, uint32_t layer) const {
        return FrameAddArtFrameThirds(m_frame, rect, art, layer);
    }
    // Brightens what has already been drawn in the layer.
    void AddHoverGlow(const RectF& rect, uint32_t layer) const {
        FrameAddArt(m_frame, rect, {PICTURE_HOVER_GLOW, GR_TEXOP_MODULATE_2X, GR_TEXFLAG_DXTL}, layer);
    }
    void AddCloseButton(const FrameMsgUpdateContent& update, Coord2f inside) const {
        const uint32_t image = update.trackElement != FRAME_HIT_CLOSE   ? UI_WINDOW_IMAGE_CLOSE
                               : update.clickElement != FRAME_HIT_CLOSE ? UI_WINDOW_IMAGE_CLOSE_HOVERED
                                                                        : UI_WINDOW_IMAGE_CLOSE_PRESSED;
        FrameAddImage(m_frame, IUiGetCornerButton(update.frameRect, inside),
                      UiArtGetImages<PICTURE_WINDOW_BUTTONS>(), image, UI_LAYER_BUTTONS);
    }
    void RedrawButtonsOnHover(FrameMsg& msg) const {
        msg.On(FRAME_MSG_NONCLIENT_STATE, [&](const FrameMsgNonclientState& state) {
            if (state.changed & (1 << FRAME_HIT_CLOSE | 1 << FRAME_HIT_TOGGLE))
                FrameClearContentLayers(m_frame, FrameContentMask(UI_LAYER_BUTTONS));
        });
    }

    // Both answer a message instead of the classes below.

    template <class Reply>
    void Answer(Reply& reply, const std::type_identity_t<Reply>& answer) {
        reply = answer;
        Stop();
    }
    void AnswerText(FrameTextRequest request, uint32_t color, uint32_t fontFlags = 0,
                    uint32_t layoutFlags = 0) {
        request.fontFlags |= fontFlags;
        request.layoutFlags |= layoutFlags;
        CtlAddText(m_frame, request, color);
        Stop();
    }
};
