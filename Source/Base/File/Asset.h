// What the build makes of a folder's table of assets. A folder that shows texts, pictures, sounds or forms by
// id lists them in a file Assets.txt beside its code, and includes the constants as "FOLDER/Assets.h". The
// sandbox's catalogue makes the files from the same lines.
//
//     text     TEXT_COSTS     3100      %str1% costs %num1% gold.
//         de   %str1% kostet %num1% Gold.
//     picture  PICTURE_PANEL  0x110001  64x64  border=12  PaintPanel
//     picture  PICTURE_ARROW  0x110002  64x16  cells=4x1  PaintArrows
//     picture  PICTURE_SIGNS  0x110006  128x64  cell=24x24  PaintSigns
//     sound    SOUND_CLICK    0x110003  SynthClick
//     form     FORM_OPTIONS   0x110004  Options.form
//     file     FILE_LICENCE   0x110005  MakeLicence
//
// - A text takes the parameters that its English wording shows (TTextId, in CodedString.h). Other languages
//   (de, ko, fr, it, es, tw, cn, ja, pl, ru) follow on indented lines. German is required; where another is
//   missing, English serves.
//   \n is a line feed and \s a space at an end. The name "-" makes no constant.
// - A new text takes a free id from 100,600 to 101,375, a new file one from 0x150100 to 0x15FFFF.
// - A picture's painter is a function void PaintPanel(CCanvas&), a sound's CSynth SynthClick(), any other
//   file's ByteArray MakeLicence(). For a table in Source/Vq/Ui/Game/Talk they stand in
//   Sandbox/Content/Ui/Game/Talk, or in a kit that windows share. A form's source stands beside the table.
// - A picture's cut is its nine-slice border (one number, or x0,y0,x1,y1; "thirds" is that of
//   FrameAddArtFrameThirds) or its cells. Where images don't fill their sheet, "cell" tells the size of each
//   in place of their number. Such a sheet may have any size: it is kept in the texture whose sides are the
//   nearest powers of two, and must be drawn, never copied.
// - A size with "@2x" is painted with twice the texels each way, which stays sharp on dense screens.
//   Only what is drawn and never copied may have it.
// - "start" behind a file's id: the client needs the file before it shows anything.
#pragma once

#include "Base/File/FilePath.h"
#include "Base/Rtl/Coord.h"

struct PictureAsset {
    FileId fileId;
    Coord2u dims;
    TRect<uint32_t> border;  // pixels from each edge that don't stretch
    Coord2u cells;           // columns and rows of images
    Coord2u cellDims;

    operator FilePath() const { return fileId; }
};
