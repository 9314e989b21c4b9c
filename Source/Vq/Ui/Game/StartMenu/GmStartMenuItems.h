// The start menu's items, and the conditions for their use.
#pragma once

#include <optional>

#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

CodedView GmStartMenuGetItemName(EStartMenuItem item);
uint32_t GmStartMenuGetKey(EStartMenuItem item);  // the command that opens it
EPrefWindow GmStartMenuGetWindowPref(EStartMenuItem item);
uint32_t GmStartMenuGetIcon(EStartMenuItem item);
TArray<EStartMenuItem> GmStartMenuFindByKey(uint32_t key);

// Why the item can't be used in this place; none if it can.
std::optional<TextId> GmStartMenuGetRefusal(EStartMenuItem item);
// Visible: the item is listed. Enabled: the place allows it. Available: both, and the window can open.
bool GmStartMenuIsItemVisible(EStartMenuItem item);
inline bool GmStartMenuIsItemEnabled(EStartMenuItem item) { return !GmStartMenuGetRefusal(item); }
bool GmStartMenuIsItemAvailable(EStartMenuItem item);
bool GmStartMenuIsItemPinned(EStartMenuItem item);
