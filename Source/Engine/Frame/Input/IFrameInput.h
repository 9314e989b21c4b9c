// What the input modules ask of each other. Positions are fractions of the screen, as the events bring them.
//
// Any message may destroy frames, move a focus or end a drag. So each module changes its state first and
// sends afterwards, and looks at its state again after every message.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Frame/Draw/IFrameDraw.h"
#include "Engine/Frame/IFrameHooks.h"
#include "Engine/Frame/Input/FrameCursor.h"
#include "Engine/Frame/Input/FrameMouse.h"

// Gives a role that one frame has at a time to another, or to none: both get the state bit and the message.
// The next one doesn't get it when the last one's handler has hidden it or named another.
void IFrameHandOver(FrameId& holder, Frame* next, uint32_t stateBit, const TFrameMsg<bool>& message);

// The open modal frames, each with the focus that it has set aside.
class CFrameModalStack {
public:
    void Push(const Frame& modal, FrameId focus) { m_entries.Add({modal.id, focus}); }
    // The focus to go back to, when it was the newest.
    std::optional<FrameId> Remove(const Frame& frame);
    // Whether it lies in the newest that can be seen, or there is none.
    bool Admits(const Frame& frame) const;
    // Where that isn't so, a frame behind it is the focus to go back to. What has opened in front of it may
    // have the focus, since it takes clicks.
    bool SetAside(const Frame& focus);

private:
    struct Entry {
        FrameId modal, focus;
    };
    std::optional<size_t> FindFront() const;

    TArray<Entry> m_entries;
};

// The mouse

struct FramePointer {
    Coord2f position = {};  // the last that was known
    bool isKnown = false;
    uint32_t flags = 0;    // EFrameMouseMsgFlags
    uint32_t buttons = 0;  // held
    uint32_t modifiers = 0;
};
const FramePointer& IFrameMouseGetPointer();
FrameHit IFrameMouseHitTest(uint32_t mouseFlags);
FrameHit IFrameMouseHitTest(uint32_t mouseFlags, Coord2f position);
// The frame that this one is a part of in the player's eyes: see FRAME_MOUSE_FLAG_ONE_WITH_PARENT.
FrameId IFrameMouseGetPlace(const Frame* frame);
// As messages give it to the frame.
Coord2f IFrameMouseToLocal(const Frame& frame, Coord2f position);
void IFrameMouseSetFocus(Frame* frame);
// Treats the pointer as if it had moved.
void IFrameMouseRefresh();
// Ends a drag, or else closes the ephemeral popup. Whether there was either.
bool IFrameMouseCancel();
// Closes the ephemeral popup, unless the press is on it or on its parent.
void IFrameMouseCloseEphemeral(const Frame* pressed);

void IFrameMouseOnDown(const InputMouse& event);
void IFrameMouseOnMove(const InputMouse& event);
void IFrameMouseOnDelta(const InputMouse& event);
void IFrameMouseOnUp(const InputMouse& event);
void IFrameMouseOnWheel(const InputWheel& event);
void IFrameMouseOnLeave();

// Who drives the pointer. What follows does nothing for another than the present one.
enum EFrameInputMode : uint8_t { FRAME_INPUT_MOUSE, FRAME_INPUT_GAMEPAD, FRAME_INPUT_TOUCH };
void IFrameMousePress(EFrameInputMode mode, Coord2f position, uint32_t inputFlags);
void IFrameMouseMove(EFrameInputMode mode, Coord2f position);
// A cancelled release clicks and drops nothing.
void IFrameMouseRelease(EFrameInputMode mode, Coord2f position, bool isCancelled = false);
void IFrameMouseGamepadScroll(Coord2f amount);
// A change of the mode releases the buttons that are held.
void IFrameMouseFollowGamepadCursor();
void IFrameMouseBeginTouch(uint32_t modifiers);
// Hides the cursor until the mouse is used again.
void IFrameMouseHideCursorForMode();
uint32_t IFrameMouseIdleMs();

void IFrameMouseOnCreate(Frame& frame);
// The frame is disabled, or dead.
void IFrameMouseWithdraw(Frame& frame);
void IFrameMouseUpdate();
void IFrameMouseReset();

// Drag and drop

bool IFrameMouseIsDragging();
Frame* IFrameMouseGetDragTarget();
void IFrameDragOnMove();
// Drops if the buttons that are held now call for it. Whether the drag has ended.
bool IFrameDragOnButton();
void IFrameDragWithdraw(Frame& frame);
void IFrameDragFrameFollow();

// The keyboard

void IFrameKeySetModifiers(uint32_t modifiers);
void IFrameKeyDown(uint32_t key, uint32_t repeat = 0);
void IFrameKeyUp(uint32_t key);
void IFrameKeyOnChar(const InputChar& event);
// The frame is disabled, or dead.
void IFrameKeyWithdraw(Frame& frame);
void IFrameKeyUnregisterAll(const Frame& frame);
void IFrameKeyReset();

// Whether it may get keys: it is seen and enabled, and no modal frame is in the way.
bool IFrameKeyIsReachable(const Frame& frame);
Frame* IFrameKeyGetReachableFocus();
void IFrameFocusOnCreate(Frame& frame);
void IFrameFocusOnHidingChange();
void IFrameFocusOnDestroy(Frame& frame);

// Touch

void IFrameTouchOnDown(const InputTouch& event);
void IFrameTouchOnMove(const InputTouch& event);
void IFrameTouchOnUp(const InputTouch& event);
void IFrameTouchOnCancel(const InputTouch& event);
void IFrameTouchWithdraw(Frame& frame);
void IFrameTouchReset();

// The cursor

void IFrameCursorStart();
void IFrameCursorReset();
// The frame whose cursor shows; without one it is the default.
void IFrameCursorSetFrame(FrameId frame);
void IFrameCursorSetDefault(EFrameCursor cursor);
const FrameCursorArt& IFrameCursorGetActive();
HGrMaterial IFrameCursorCreateMaterial(const HGrTexture& texture);

// The non-client area. Elements are those under the pointer; none when that is over another frame.

void IFrameNonclientSetFocus(Frame* frame);
FrameId IFrameNonclientGetFocus();
void IFrameNonclientOnPress(uint32_t element);
void IFrameNonclientOnMove(uint32_t element);
void IFrameNonclientOnRelease(uint32_t element, bool isCancelled);

// Tips

void IFrameTipSetOwner(Frame* owner);
bool IFrameTipIsOwner(const Frame* frame);
void IFrameTipOnDestroy(const Frame& frame);
void IFrameTipUpdate();
