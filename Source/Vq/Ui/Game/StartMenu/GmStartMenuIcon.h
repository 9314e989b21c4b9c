// An item's icon, as a button on the view, and what it shares with the item's row in the menu. What it tells
// the view stands in GmStartMenuMsg.h.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Panels/GmMenuItem.h"

extern const TFrameProc<const GmMenuItem*> GmStartMenuIconProc;
// The icon stands on the view where the player has put it; he puts it there; and he takes it off.
void GmStartMenuCreateIcon(const GmMenuItem& item, FrameId view);
void GmStartMenuPlaceIcon(const GmMenuItem& item, FrameId view, Coord2f point);
void GmStartMenuUnpinIcon(const GmMenuItem& item, FrameId view);
uint32_t GmStartMenuGetIconCode(const GmMenuItem& item);  // its child code

constexpr float START_MENU_ICON_EDGE = 24;
void GmStartMenuDrawIcon(FrameId frame, const GmMenuItem& item, Coord2f corner, bool isLit,
                         bool isPushed = false);

// Drags the icon. GmStartMenuGetDroppedCorner returns its corner in the source's coordinates.
void GmStartMenuDragIcon(CGmDrag& drag, const GmMenuItem& item, EGmDrag kind);
Coord2f GmStartMenuGetDroppedCorner(const FrameMsgDrag& drag);
