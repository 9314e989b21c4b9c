// An item's icon, as a button on the view, and what it shares with the item's row in the menu.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

extern const TFrameProc<EStartMenuItem> GmStartMenuIconProc;

constexpr float START_MENU_ICON_EDGE = 24;
void GmStartMenuDrawIcon(FrameId frame, EStartMenuItem item, Coord2f corner, bool isLit,
                         bool isPushed = false);

// Drags the icon, and tells where its corner lies in the source.
void GmStartMenuDragIcon(CGmDrag& drag, EStartMenuItem item, EGmDrag kind);
Coord2f GmStartMenuGetDroppedCorner(const FrameMsgDrag& drag);
