// Forms say where a dialog's controls are, and how they follow its size. They come from form files, which are
// profiles with a section for each form and a key for each control:
//
//     [DlgRename]
//     DefSize = 400, 120              the size that the form was drawn for
//     ScaleMode = contain             optional: all of it grows and shrinks alike
//     Name = 20, 30, 360, 24, LRT     x, y, width, height, anchors; then, optionally, the largest size
//     Confirm = 280, 80, 100, 26, RB
//
// Unlike everywhere else in the interface, y goes down, from the parent's top. The case of names doesn't
// matter. Forms last until the frame engine stops. On the interactive thread.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Base/Services/Profile.h"

// Written as letters in a file. Opposite edges together stretch the control; without either it keeps its
// distance from the parent's centre.
enum EFrameFormFlags : uint32_t {
    FRAME_FORM_BOTTOM = 0x1,     // B
    FRAME_FORM_LEFT = 0x2,       // L
    FRAME_FORM_RIGHT = 0x4,      // R
    FRAME_FORM_TOP = 0x8,        // T
    FRAME_FORM_SCREEN = 0x10,    // S: on the screen, not in the parent
    FRAME_FORM_H_CENTER = 0x20,  // H: x is the distance between the centres
    FRAME_FORM_V_CENTER = 0x40,  // V
};

struct FrameFormControl {
    uint32_t childCode = 0;  // counts where there is no name
    Coord2i position = {};
    Coord2i size = {};         // 0: the control's own
    uint32_t flags = 0;        // EFrameFormFlags
    Coord2i maxSize = {};      // to which the player may stretch it; 0: any
    std::u16string name = {};  // of the child frame
};

enum EFrameFormScale : uint8_t { FRAME_FORM_SCALE_NONE, FRAME_FORM_SCALE_CONTAIN };

struct FrameFormSpec {
    Coord2i size = {};
    EFrameFormScale scale = FRAME_FORM_SCALE_NONE;
    TArray<FrameFormControl> controls = {};
};

// Adds the file's forms; of two with one name the first stays. What is wrong with it goes to the log.
void FrameLoadForms(const FilePath& path);

// The rest is for the frame engine.

void IFrameFormLoad(const CProfile& profile);
// The form that has the name afterwards.
const FrameFormSpec& IFrameFormAdd(std::u16string_view name, FrameFormSpec form);
const FrameFormSpec* IFrameFormFind(std::u16string_view name);  // null when there is none
void IFrameFormShutdown();

struct FrameFormRoom {
    Coord2i parentSize;
    Coord2i screenSize;
    Coord2i parentCorner = {};  // its top left, from the screen's
};
Coord2i IFrameFormGetSize(const FrameFormSpec& form, const FrameFormControl& control,
                          const FrameFormRoom& room);
// From the parent's top left corner to that of a control that has come out at `size`.
Coord2i IFrameFormGetPosition(const FrameFormSpec& form, const FrameFormControl& control,
                              const FrameFormRoom& room, Coord2i size);
