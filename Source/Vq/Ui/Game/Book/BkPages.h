// The halves of a book's spreads. Each is a frame of BOOK_PAGE_SIZE that is told which page it shows, and
// told so again when that may have changed. On the interactive thread.
//
//     Create(RIGHT, BkPageRightProc());
//     FrameSendMsg(Child(RIGHT), BOOK_PAGE_MSG_SHOW, 3);
#pragma once

#include "Vq/Ui/Game/Book/BkArt.h"

inline constexpr TFrameMsg<uint32_t> BOOK_PAGE_MSG_SHOW{84};
inline constexpr TFrameNotify<uint32_t> BOOK_PAGE_NOTIFY_TURN_TO{7};
inline constexpr TFrameNotify<uint32_t> BOOK_PAGE_NOTIFY_ADD{8};  // only of an entry

// The picture and the title, and the words.
extern const TFrameProc<> BkPageLeftProc, BkPageRightProc;
// Both halves of the contents, by the first page that each lists; the number that it is shown doesn't count.
constexpr uint32_t BOOK_TOC_LEFT = 1, BOOK_TOC_RIGHT = 10, BOOK_TOC_PAGES = 9;
extern const TFrameProc<uint32_t> BkTocProc;

// The paper below them, which sets the margins.
enum EBkPaper : uint8_t { BOOK_PAPER_LEFT, BOOK_PAPER_LEFT_PLAIN, BOOK_PAPER_RIGHT, BOOK_PAPER_CIPHER };
struct BkPaper {
    EBkPaper kind;
    bool hasCorner = false;  // to turn it by
    bool operator==(const BkPaper&) const = default;
};
extern const TFrameProc<BkPaper> BkPaperProc;
inline constexpr TFrameMsg<BkPaper> BOOK_PAPER_MSG_SET{110};

// Shows as much of its child 0, a page, as there is room for.
extern const TFrameProc<> BkPageHolderProc;

// A line of the contents, by its page.
extern const TFrameProc<uint32_t> BkTocEntryProc;
