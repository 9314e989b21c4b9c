// What the books are made of: paper, ink, and small things of brass. On the interactive thread.
//
//     Create(TEXT, BkViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//     BkArtAdd(m_frame, update.frameRect, PICTURE_BOOK_LETTER, {400, 500}, FRAME_CONTENT_BACKGROUND);
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Book/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"

struct CtlViewPart;

constexpr Coord2f BOOK_PAGE_SIZE = {256, 450};
// What a book says to an item that is dropped on it: a number without a meaning for the item's source.
constexpr int32_t BOOK_DROP_TAKEN = 3;

// The picture's upper left part of that size.
HGrModel BkArtAdd(FrameId frame, const RectF& rect, const PictureAsset& picture, Coord2f partSize,
                  uint32_t layer, bool isMirrored = false);

// A view whose scroll bar lies on paper.
extern const TFrameProc<CtlViewPart> BkViewProc;

// The tabs that stand out of a book, which the tests' audit knows by this name.
constexpr std::u16string_view BOOK_TAB_NAME = u"StandsOut";
constexpr GmCtlPictureBtn BOOK_BUTTON_CLOSE = {
    {.sheet = PICTURE_BOOK_CLOSE, .hovered = 1, .pushed = 2, .disabled = 2}};
constexpr GmCtlPictureBtn BOOK_BUTTON_TOC = {
    {.sheet = PICTURE_BOOK_TOC, .hovered = 1, .pushed = 2, .disabled = 2}};

// Rows of PICTURE_BOOK_SMALL.
enum EBkSmallImage : uint32_t {
    BOOK_SMALL_READ = 2,  // puts in the page that is being made out
    BOOK_SMALL_HELD,      // a page that is in its place, and no button
    BOOK_SMALL_ADD,       // puts in a page that is carried
};
GmPictureCells BkArtGetSmallCells(EBkSmallImage image);
constexpr GmCtlPictureBtn BOOK_BUTTON_SMALL = {{}, {22, 22}, 5};

constexpr UiPanelText BOOK_TITLE = {.textStyle = TEXT_STYLE_DARK_HEADER1},
                      BOOK_HEADING = {.textStyle = TEXT_STYLE_DARK_HEADER2},
                      BOOK_BODY = {.textStyle = TEXT_STYLE_DARK_BODY};

// Has presses go to the book behind it, which turns its pages by them. The wheel still scrolls.
FrameId BkLetPressesThrough(FrameId view);

// The words of a page, which scroll. They begin at the top whenever they are others.
extern const TFrameProc<> BkTextProc;
inline constexpr TFrameMsg<CodedView> BOOK_TEXT_MSG_SET{110};

// A page's picture, in the size that its book gives it.
extern const TFrameProc<> BkPictureProc;
inline constexpr TFrameMsg<uint32_t> BOOK_PICTURE_MSG_SET_PAGE{110};
// All of it in a small square. One that isn't there is grey and half transparent.
struct BkIcon {
    uint32_t page;
    bool isGrey;
};
inline constexpr TFrameMsg<BkIcon> BOOK_PICTURE_MSG_SET_ICON{111};
// Any picture file, as large as a page's.
inline constexpr TFrameMsg<FileId> BOOK_PICTURE_MSG_SET_FILE{112};
