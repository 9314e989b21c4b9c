// The outline by which the player moves and resizes a part of the HUD. While the player drags the outline,
// the part follows it; otherwise the outline follows the part.
#include "Base/Rtl/Math.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Msg/UiMsgOptions.h"
#include "Vq/Ui/Options/IOptions.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr uint32_t COLOR_FOCUSED = 0xFFFFFF00, COLOR_HOVERED = 0xFFFFFFFF, COLOR_IDLE = 0xFFC8C8C8;
constexpr uint32_t COLOR_TITLE = 0xFFFFFF00;
constexpr uint32_t SOLID = ~0u, DASHED = 0x0F0F0F0F;
constexpr uint32_t LAYER_LINES = FRAME_CONTENT_DECORATION, LAYER_TITLE = FRAME_CONTENT_DECORATION + 2;
constexpr float HANDLE_LENGTH = 8, TITLE_MARGIN = 1;

struct Handle {
    uint32_t element;
    Coord2f place;  // as a share of the outline's size

    RectF GetRect(const RectF& outline) const {
        const Coord2f middle = {std::lerp(outline.x0, outline.x1, place.x),
                                std::lerp(outline.y0, outline.y1, place.y)};
        constexpr float half = HANDLE_LENGTH / 2;
        return {middle.x - half, middle.y - half, middle.x + half, middle.y + half};
    }
};
constexpr Handle HANDLES[] = {
    {FRAME_HIT_TOP_LEFT, {0, 1}},    {FRAME_HIT_TOP_RIGHT, {1, 1}}, {FRAME_HIT_BOTTOM_RIGHT, {1, 0}},
    {FRAME_HIT_BOTTOM_LEFT, {0, 0}}, {FRAME_HIT_TOP, {0.5f, 1}},    {FRAME_HIT_RIGHT, {1, 0.5f}},
    {FRAME_HIT_BOTTOM, {0.5f, 0}},   {FRAME_HIT_LEFT, {0, 0.5f}},
};

RectF GetRect(FrameId frame) {
    const FramePosSize place = FrameGetPosSize(frame);
    return RectF::At(place.position, place.size);
}

class COutline final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP;
        return {};
    }

    void OnFrameCreate(const UiCtlPlace& place) {
        m_place = place;
        FrameRegisterMsg(m_frame, UI_MSG_CUSTOMIZE_CLOSED, UI_MSG_CUSTOMIZE_ACTIVE, FRAME_MSG_PREPARE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CUSTOMIZE_CLOSED, [&] {
            if (m_drag != DRAG_NONE && GetPart()) {
                LeadPart();
                Store();
            }
            FrameDestroy(m_frame);
        });
        msg.On(UI_MSG_CUSTOMIZE_ACTIVE, [&](bool isActive) {
            m_isActive = isActive;
            FollowPart();
        });
        msg.On(FRAME_MSG_NONCLIENT_STATE, [&](const FrameMsgNonclientState& state) {
            if (state.clickElement) {
                m_element = state.clickElement;
                FrameSetFocus(m_frame);
            }
            FrameClearContent(m_frame);
        });
        msg.On(FRAME_MSG_MOVE_BEGIN, [&] { m_drag = DRAG_GOING; });
        msg.On(FRAME_MSG_RESIZE_BEGIN, [&] { m_drag = DRAG_GOING; });
        msg.On(FRAME_MSG_MOVE_END, [&] { m_drag = DRAG_ENDING; });
        msg.On(FRAME_MSG_RESIZE_END, [&] { m_drag = DRAG_ENDING; });
    }

    // In FRAME_MSG_PREPARE, the rectangles include the effect of the last input.
    void OnFramePrepare(float) override {
        if (m_drag == DRAG_NONE || !GetPart()) return FollowPart();
        LeadPart();
        if (m_drag != DRAG_ENDING) return;
        m_drag = DRAG_NONE;
        Store();
    }

    void OnFrameKeyDown(const FrameMsgKey& key) override {
        if (key.key == KEY_ESCAPE) return FrameSetFocus({});  // so that the next closes the page
        const Coord2i way = {(key.key == KEY_RIGHT) - (key.key == KEY_LEFT),
                             (key.key == KEY_UP) - (key.key == KEY_DOWN)};
        if (way == Coord2i{} || !GetPart()) return;
        const FramePosSize part = FrameGetPosSize(GetPart());
        const Coord2f step =
            Coord2f{static_cast<float>(way.x), static_cast<float>(way.y)} * FrameGetPixelSize();
        Place(GetPart(), RectF::At(part.position + step, part.size));
        Store();
    }

    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        const RectF outline = RectF::At({}, hit.size);
        const Handle* handle = std::ranges::find_if(
            HANDLES, [&](const Handle& each) { return MathRectContains(each.GetRect(outline), hit.point); });
        element = handle != std::end(HANDLES)            ? handle->element
                  : MathRectContains(outline, hit.point) ? FRAME_HIT_TITLE
                                                         : FRAME_HIT_NONE;
    }

    void OnFrameFocus(bool) override { FrameClearContent(m_frame); }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const bool isFocused = FrameHasFocus(m_frame);
        const uint32_t color = isFocused ? COLOR_FOCUSED : update.trackElement ? COLOR_HOVERED : COLOR_IDLE;
        const RectF part = m_drag == DRAG_NONE ? update.frameRect : m_partRect;
        if (update.HasLayer(LAYER_LINES)) {
            FrameAddDashedRect(m_frame, part, color, SOLID, LAYER_LINES);
            // A dashed outline shows the size that the player asks for, if the part can't take it.
            if (MathLength(part.Size() - update.size) > HANDLE_LENGTH)
                FrameAddDashedRect(m_frame, update.frameRect, color, DASHED, LAYER_LINES);
            if (isFocused)
                for (const Handle& handle : HANDLES)
                    FrameAddColor(m_frame, handle.GetRect(part), color, LAYER_LINES);
        }
        if (update.HasLayer(LAYER_TITLE)) DrawTitle(part);
    }

private:
    enum EDrag : uint8_t { DRAG_NONE, DRAG_GOING, DRAG_ENDING };

    FrameId GetPart() const { return FrameGetChild(FrameGetParent(m_frame), m_place.childCode); }

    // Anchors the frame to the nearest edges of the view, so that it stays there when the window is resized.
    void Place(FrameId frame, const RectF& rect) const {
        const uint32_t anchors = UiGetPlacementAnchors(rect, FrameGetClientSize(FrameGetParent(m_frame)),
                                                       !FrameTestStyles(GetPart(), UI_STYLE_NEVER_CENTERED));
        FrameSetPosSizeAnchored(frame, {rect.x0, rect.y0}, rect.Size(), anchors);
    }

    // A part may be created, destroyed or resized at any time.
    void FollowPart() {
        const FrameId part = m_isActive ? GetPart() : FrameId();
        const RectF rect = part ? GetRect(part) : RectF{};
        FrameShow(m_frame, !MathRectIsEmpty(rect));
        if (MathRectIsEmpty(rect)) return;
        if (m_title.GetCoded().IsEmpty()) m_title.SetCoded(FrameGetTitle(part));
        if (rect != GetRect(m_frame)) Place(m_frame, rect);
    }

    // If the part takes another size than the outline's, the edges that aren't dragged stay in place.
    void LeadPart() {
        const FramePosSize own = FrameGetPosSize(m_frame);
        Coord2f position = own.position, size = own.size;
        if (const Handle* handle = std::ranges::find(HANDLES, m_element, &Handle::element);
            handle != std::end(HANDLES)) {
            const Coord2f wanted = FrameMeasure(GetPart(), size);
            size = {wanted.x ? wanted.x : size.x, wanted.y ? wanted.y : size.y};
            if (handle->place.x == 0) position.x += own.size.x - size.x;
            if (handle->place.y != 1) position.y += own.size.y - size.y;
        }
        Place(GetPart(), RectF::At(position, size));
        m_partRect = RectF::At(position - own.position, size);
        FrameClearContent(m_frame);
    }

    void Store() const {
        PrefSetWindow(m_place.pref,
                      UiPrefFromPlacement(FrameGetPlacement(GetPart()), PrefIsWindowVisible(m_place.pref)));
    }

    // A title that is wider than the part stands above it, and extends towards the middle of the screen.
    void DrawTitle(const RectF& part) const {
        const FrameTextFormat format = {FRAME_TEXT_SINGLE_LINE, FRAME_TEXT_STYLE_DEFAULT, GR_FONT_FLAG_GLOW,
                                        COLOR_TITLE};
        const Coord2f size =
            FrameMeasureText(m_frame, m_title.Get(), RectF::At({}, FrameGetScreenSize()), format);
        Coord2f corner = {part.x0 + TITLE_MARGIN,
                          part.y1 - std::min(size.y + 1, (part.Height() + size.y) / 2)};
        if (size.x + TITLE_MARGIN > part.Width()) {
            const bool isOnRight = FrameGetScreenRect(m_frame).x0 > FrameGetScreenSize().x / 2;
            corner = {isOnRight ? part.x1 - size.x : part.x0, part.y1};
        }
        FrameAddText(m_frame, m_title.Get(), RectF::At(corner, size + Coord2f{1, 1}), format, LAYER_TITLE);
    }

    UiCtlPlace m_place;
    CFrameText m_title{m_frame};
    bool m_isActive = false;
    EDrag m_drag = DRAG_NONE;
    uint32_t m_element = FRAME_HIT_NONE;  // the last that was pressed
    RectF m_partRect = {};                // the part's, during a drag
};

}  // namespace

constinit const TFrameProc<UiCtlPlace> UiCtlPlaceProc = FrameProcOf<COutline>("UiCtlPlace");
