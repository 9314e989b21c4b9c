#include "Engine/Frame/IFrameHooks.h"

void IFrameInputStart() {}
void IFrameInputStop() {}
void IFrameInputOnCreate(Frame&) {}
void IFrameInputOnStateChange(Frame&, uint32_t) {}
void IFrameInputOnDestroy(Frame&) {}
void IFrameInputUpdate(uint32_t) {}
void IFrameCursorUpload() {}
void IFrameCursorDraw() {}
void IFrameMouseInvalidateFocus() {}
void IFrameCursorOnScreenChange() {}
void IFrameNonclientOnLanguageChange() {}
void IFrameNonclientGetElements(const Frame&, uint32_t&, uint32_t&) {}
void IFrameKeySetFocus(Frame&) {}
Coord2f IFrameFormGetDefaultSize(const Frame&) { return {}; }
Coord2f IFrameFormGetSize(const Frame&, Coord2f) { return {}; }
std::optional<Coord2f> IFrameFormGetPosition(const Frame&, Coord2f, Coord2f, Coord2f) { return {}; }
Coord2f IFrameFormGetMaxSize(const Frame&) { return {}; }
