#include "Vq/Ui/Game/StartMenu/GmStartMenuIcon.h"

#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlBtn.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"
#include "Vq/Ui/Game/Panels/GmStartMenuMsg.h"
#include "Vq/Ui/Game/StartMenu/Assets.h"
#include "Vq/Ui/Game/StartMenu/GmStartMenuItems.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

constexpr Coord2f ICON_SIZE = {START_MENU_ICON_EDGE, START_MENU_ICON_EDGE};

struct Icons {
    HFrameImageList list = UiArtCreateImageList(PICTURE_START_ICONS);
};

class CDraggedIcon final : public CFrameClass {
public:
    void OnFrameCreate(const GmMenuItem* item) {
        m_item = item;
        FrameSetOpacity(FrameIgnoreMouse(m_frame), 0.5f);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_IMAGE)) GmStartMenuDrawIcon(m_frame, *m_item, {}, false);
    }

private:
    const GmMenuItem* m_item = nullptr;
};
constinit const TFrameProc<const GmMenuItem*> DraggedIconProc = FrameProcOf<CDraggedIcon>("GmStartMenuDrag");

class CIcon final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlBtnProc(); }

    void OnFrameCreate(const GmMenuItem* item) {
        m_item = item;
        FrameSetMouseFlags(m_frame, FRAME_MOUSE_FLAG_DROP, 0);
        FrameSetTip(m_frame, 0, UiTipTextProc(GmStartMenuGetItemName(*item)));
        FrameRegisterMsg(m_frame, UI_MSG_PREF_CHANGED);
    }

    void OnFrameGetInsets(FrameInsets&) override { Stop(); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = ICON_SIZE;
        Stop();
    }
    // The tip opens towards the screen's middle, above or below the icon.
    void OnFrameRect(const FrameMsgRectChanged&) override {
        const GmCorner corner = GmCornerOf(m_frame);
        const uint32_t side = corner.isRight ? FRAME_TIP_RIGHT : FRAME_TIP_LEFT;
        const uint32_t near = side | (corner.isLow ? FRAME_TIP_TOP : FRAME_TIP_BOTTOM);
        const uint32_t far = side | (corner.isLow ? FRAME_TIP_BOTTOM : FRAME_TIP_TOP);
        FrameSetTipPlacement(m_frame, near, far);
    }
    void OnFrameDrawElement(const FrameMsgDrawElement&, HGrModel&) override { Stop(); }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_IMAGE))
            GmStartMenuDrawIcon(m_frame, *m_item, {}, FrameHasMouseFocus(m_frame) || FrameHasFocus(m_frame),
                                CtlBtnIsPushed(m_frame));
    }

    void OnFrameMouseFocus(bool) override { FrameClearContent(m_frame); }
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        m_drag.Press(mouse);
        FrameClearContent(m_frame);
    }
    void OnFrameMouseMove(const FrameMsgMouse& mouse) override {
        if (m_drag.IsPulled(mouse)) GmStartMenuDragIcon(m_drag, *m_item, MOUSE_OP_DRAG_MENU_ICON);
    }
    void OnFrameMouseUp(const FrameMsgMouse&) override { FrameClearContent(m_frame); }

    void OnMessage(FrameMsg& msg) override {
        for (const auto* offer : {&FRAME_MSG_DRAG_OVER, &FRAME_MSG_DROP})
            msg.On(*offer, [](const FrameMsgDrag& drag, int32_t& answer) {
                if (drag.kind == MOUSE_OP_DRAG_MENU_ICON) answer = MOUSE_OP_DRAG_MENU_ICON;
            });
        m_drag.OnMessage(msg, [&](const FrameMsgDrag& drag) {
            if (!drag.result) return;
            if (drag.result == MOUSE_OP_DRAG_MENU_ITEM)
                return FrameNotify(m_frame, START_MENU_ICON_NOTIFY_UNPIN);
            FrameNotify(
                m_frame, START_MENU_ICON_NOTIFY_MOVED,
                FrameConvertPoint(m_frame, GmStartMenuGetDroppedCorner(drag), FrameGetParent(m_frame)));
        });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_START_MENU_DRAGGING && !flag.value)
                FrameNotify(m_frame, START_MENU_ICON_NOTIFY_UNPIN);
        });
    }

private:
    const GmMenuItem* m_item = nullptr;
    CGmDrag m_drag{m_frame, 8};
};

FrameId MakeIcon(const GmMenuItem& item, FrameId view) {
    FrameDestroy(FrameGetChild(view, GmStartMenuGetIconCode(item)));
    return FrameCreate(view, 0, GmStartMenuGetIconCode(item), GmStartMenuIconProc(&item));
}

}  // namespace

constinit const TFrameProc<const GmMenuItem*> GmStartMenuIconProc = FrameProcOf<CIcon>("GmStartMenuIcon");

uint32_t GmStartMenuGetIconCode(const GmMenuItem& item) { return CONTROL_START_MENU_ICON_FIRST + item.place; }

void GmStartMenuCreateIcon(const GmMenuItem& item, FrameId view) {
    FrameSetPlacement(MakeIcon(item, view), UiPrefToPlacement(PrefGetWindow(item.pref)));
}

void GmStartMenuPlaceIcon(const GmMenuItem& item, FrameId view, Coord2f point) {
    const FrameId icon = MakeIcon(item, view);
    const Coord2f end = point + ICON_SIZE;
    FrameSetPosSizeAnchored(
        icon, point, ICON_SIZE,
        UiGetPlacementAnchors({point.x, point.y, end.x, end.y}, FrameGetClientSize(view), true));
    PrefSetWindow(item.pref, UiPrefFromPlacement(FrameGetPlacement(icon), true));
}

void GmStartMenuUnpinIcon(const GmMenuItem& item, FrameId view) {
    FrameDestroy(FrameGetChild(view, GmStartMenuGetIconCode(item)));
    PrefSetWindow(item.pref, {PREF_WINDOW_VISIBLE | PREF_WINDOW_UNPLACED, {}});
}

void GmStartMenuDrawIcon(FrameId frame, const GmMenuItem& item, Coord2f corner, bool isLit, bool isPushed) {
    constexpr uint32_t states = 4;
    const Coord2f end = corner + ICON_SIZE;
    FrameAddImage(frame, UiRectGrow({corner.x, corner.y, end.x, end.y}, 4), FrameGetShared<Icons>().list,
                  item.icon * states + isLit + 2 * isPushed, FRAME_CONTENT_IMAGE);
}

void GmStartMenuDragIcon(CGmDrag& drag, const GmMenuItem& item, EGmDrag kind) {
    drag.Begin({kind, &item, DraggedIconProc(&item), ICON_SIZE});
}

Coord2f GmStartMenuGetDroppedCorner(const FrameMsgDrag& drag) { return drag.point - ICON_SIZE * 0.5f; }
