// The start menu's items, and when each may be used.
#pragma once

#include <optional>

#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"
#include "Vq/Ui/Game/Panels/GmCodes.h"

CodedView GmStartMenuGetItemName(EStartMenuItem item);
uint32_t GmStartMenuGetKey(EStartMenuItem item);  // its command
EPrefWindow GmStartMenuGetWindowPref(EStartMenuItem item);
uint32_t GmStartMenuGetIcon(EStartMenuItem item);
TArray<EStartMenuItem> GmStartMenuFindByKey(uint32_t key);

// Why the place doesn't allow it, if so.
std::optional<TextId> GmStartMenuGetRefusal(EStartMenuItem item);
// It is listed; the place allows it; both, and it would do something.
bool GmStartMenuIsItemVisible(EStartMenuItem item);
inline bool GmStartMenuIsItemEnabled(EStartMenuItem item) { return !GmStartMenuGetRefusal(item); }
bool GmStartMenuIsItemAvailable(EStartMenuItem item);
bool GmStartMenuIsItemPinned(EStartMenuItem item);
