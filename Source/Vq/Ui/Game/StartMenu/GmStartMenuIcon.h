// An item's icon, as a button on the view, and what it shares with the item's row in the menu.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"
#include "Vq/Ui/Game/Panels/GmDragMsg.h"

extern const TFrameProc<EStartMenuItem> GmStartMenuIconProc;

constexpr float START_MENU_ICON_EDGE = 24;
void GmStartMenuDrawIcon(FrameId frame, EStartMenuItem item, Coord2f corner, bool isLit,
                         bool isPushed = false);

// Follows a press until the pointer has gone far enough, and then drags the icon.
class CStartMenuDrag {
public:
    void Press(const FrameMsgMouse& mouse);
    void Move(FrameId source, const FrameMsgMouse& mouse, EStartMenuItem item, EGmDrag kind);
    bool HasBegun() const { return m_hasBegun; }
    // For all of the source's messages. The function gets the target's answer, which isn't 0, and where the
    // icon's corner has come to lie in the source.
    static void OnMessage(FrameId source, const FrameMsg& msg,
                          const std::function<void(int32_t answer, Coord2f corner)>& onDrop);

private:
    std::optional<Coord2f> m_pressPoint;
    bool m_hasBegun = false;
};
