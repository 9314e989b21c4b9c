// The four kinds of books, each as the content of the window in BkMain.cpp. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> BkStoryProc, BkCipherProc, BkCollectionProc, BkLetterProc;

inline constexpr TFrameMsg<> BOOK_MSG_BEGIN;    // the server has opened the book, perhaps again
inline constexpr TFrameMsg<> BOOK_MSG_REFRESH;  // the book has changed, or the carried pages
inline constexpr TFrameNotify<> BOOK_NOTIFY_CLOSE;
