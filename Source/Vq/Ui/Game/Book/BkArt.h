// The look of the books: paper, ink, and small parts of brass. On the interactive thread.
//
//     Create(TEXT, BkViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
//     BkArtAdd(m_frame, update.frameRect, PICTURE_BOOK_LETTER, {400, 500}, FRAME_CONTENT_BACKGROUND);
#pragma once

#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Book/Assets.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"

struct CtlViewPart;

constexpr Coord2f BOOK_PAGE_SIZE = {256, 450};
// The answer of a book to an item that it takes. The item's source gives it no meaning.
constexpr int32_t BOOK_DROP_TAKEN = 3;

// Adds the upper left part of the picture, in the given size.
HGrModel BkArtAdd(FrameId frame, const RectF& rect, const PictureAsset& picture, Coord2f partSize,
                  uint32_t layer, bool isMirrored = false);

// A view with a scroll bar on paper.
extern const TFrameProc<CtlViewPart> BkViewProc;

// The name of the tabs that stand out of a book, for the tests' audit of the layout.
constexpr std::u16string_view BOOK_TAB_NAME = u"StandsOut";
constexpr GmCtlPictureBtn BOOK_BUTTON_CLOSE = {
    {.sheet = PICTURE_BOOK_CLOSE, .hovered = 1, .pushed = 2, .disabled = 2}};
constexpr GmCtlPictureBtn BOOK_BUTTON_TOC = {
    {.sheet = PICTURE_BOOK_TOC, .hovered = 1, .pushed = 2, .disabled = 2}};

// Rows of PICTURE_BOOK_SMALL.
enum EBkSmallImage : uint32_t {
    BOOK_SMALL_READ = 2,  // puts in the page that has been made out
    BOOK_SMALL_HELD,      // a page that is in its place; no button
    BOOK_SMALL_ADD,       // puts in a page that the player carries
};
GmPictureCells BkArtGetSmallCells(EBkSmallImage image);
constexpr GmCtlPictureBtn BOOK_BUTTON_SMALL = {{}, {22, 22}, {5, 5, 6, 6}};

constexpr UiPanelText BOOK_TITLE = {.textStyle = TEXT_STYLE_DARK_HEADER1},
                      BOOK_HEADING = {.textStyle = TEXT_STYLE_DARK_HEADER2},
                      BOOK_BODY = {.textStyle = TEXT_STYLE_DARK_BODY};

// Lets presses through to the book, which turns its pages by them. The wheel still scrolls the view.
FrameId BkLetPressesThrough(FrameId view);

// The text of a page, with a scroll bar. A new text begins at the top.
extern const TFrameProc<> BkTextProc;
inline constexpr TFrameMsg<CodedView> BOOK_TEXT_MSG_SET;

// A page's picture, as large as in the book.
extern const TFrameProc<> BkPictureProc;
inline constexpr TFrameMsg<uint32_t> BOOK_PICTURE_MSG_SET_PAGE;
// Shows the whole picture in a small square. A missing page is grey and half transparent.
struct BkIcon {
    uint32_t page;
    bool isGrey;
};
inline constexpr TFrameMsg<BkIcon> BOOK_PICTURE_MSG_SET_ICON;
// Shows any picture file, in the size of a page's.
inline constexpr TFrameMsg<FileId> BOOK_PICTURE_MSG_SET_FILE;
