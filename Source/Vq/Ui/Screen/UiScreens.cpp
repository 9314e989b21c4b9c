#include "Vq/Ui/Screen/UiScreens.h"

static UiScreens s_screens;

void UiScreensSet(const UiScreens& screens) { s_screens = screens; }
const UiScreens& UiScreensGet() { return s_screens; }
