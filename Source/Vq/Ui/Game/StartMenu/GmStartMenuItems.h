// The start menu's items, and the conditions for their use.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Ui/Game/Panels/GmMenuItem.h"

// From the bottom.
TArray<const GmMenuItem*> GmStartMenuGetItems();
TArray<const GmMenuItem*> GmStartMenuFindByKey(uint32_t key);
CodedView GmStartMenuGetItemName(const GmMenuItem& item);

// Visible: the item is listed. Enabled: the place allows it. Available: both, and the window can open.
bool GmStartMenuIsItemVisible(const GmMenuItem& item);
bool GmStartMenuIsItemEnabled(const GmMenuItem& item);
bool GmStartMenuIsItemAvailable(const GmMenuItem& item);
bool GmStartMenuIsItemPinned(const GmMenuItem& item);
