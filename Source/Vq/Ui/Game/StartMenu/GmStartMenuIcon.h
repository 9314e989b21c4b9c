// An item's icon, as a button on the view, and what it shares with the item's row in the menu. What it tells
// the view stands in GmStartMenuMsg.h.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

extern const TFrameProc<EStartMenuItem> GmStartMenuIconProc;
// Each in the place of the view's child with that code. The icon stands where the player has put it; he puts
// it there; and he takes it off.
void GmStartMenuCreateIcon(EStartMenuItem item, FrameId view, uint32_t code);
void GmStartMenuPlaceIcon(EStartMenuItem item, FrameId view, uint32_t code, Coord2f point);
void GmStartMenuUnpinIcon(EStartMenuItem item, FrameId view, uint32_t code);

constexpr float START_MENU_ICON_EDGE = 24;
void GmStartMenuDrawIcon(FrameId frame, EStartMenuItem item, Coord2f corner, bool isLit,
                         bool isPushed = false);

// Drags the icon. GmStartMenuGetDroppedCorner returns its corner in the source's coordinates.
void GmStartMenuDragIcon(CGmDrag& drag, EStartMenuItem item, EGmDrag kind);
Coord2f GmStartMenuGetDroppedCorner(const FrameMsgDrag& drag);
