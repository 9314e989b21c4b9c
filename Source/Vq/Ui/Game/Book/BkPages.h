// The halves of a book's spreads. Each is a frame of BOOK_PAGE_SIZE. BOOK_PAGE_MSG_SHOW sets its page, and
// has to be sent again when the page may have changed. On the interactive thread.
//
//     Create(RIGHT, BkPageRightProc());
//     FrameSendMsg(Child(RIGHT), BOOK_PAGE_MSG_SHOW, 3);
#pragma once

#include "Vq/Ui/Game/Book/BkArt.h"

inline constexpr TFrameMsg<uint32_t> BOOK_PAGE_MSG_SHOW;
inline constexpr TFrameNotify<uint32_t> BOOK_PAGE_NOTIFY_TURN_TO;
inline constexpr TFrameNotify<uint32_t> BOOK_PAGE_NOTIFY_ADD;  // only from an entry of the contents

// A page's left half has its picture and title, the right half its text.
extern const TFrameProc<> BkPageLeftProc, BkPageRightProc;
// Both halves of the table of contents. The parameter is the first page that a half lists; BOOK_PAGE_MSG_SHOW
// only refreshes it.
constexpr uint32_t BOOK_TOC_LEFT = 1, BOOK_TOC_RIGHT = 10, BOOK_TOC_PAGES = 9;
extern const TFrameProc<uint32_t> BkTocProc;

// The paper under a page, which also sets its margins.
enum EBkPaper : uint8_t { BOOK_PAPER_LEFT, BOOK_PAPER_LEFT_PLAIN, BOOK_PAPER_RIGHT, BOOK_PAPER_CIPHER };
struct BkPaper {
    EBkPaper kind;
    bool hasCorner = false;  // by which the page is turned
    bool operator==(const BkPaper&) const = default;
};
extern const TFrameProc<BkPaper> BkPaperProc;
inline constexpr TFrameMsg<BkPaper> BOOK_PAPER_MSG_SET;

// Shows its child 0, a page, cut off where there is no room.
extern const TFrameProc<> BkPageHolderProc;

// A line of the contents. The parameter is its page.
extern const TFrameProc<uint32_t> BkTocEntryProc;
