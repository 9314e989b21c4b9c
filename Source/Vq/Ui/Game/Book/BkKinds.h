// The four kinds of books, as the window's content. BkMain.cpp has the window. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> BkStoryProc, BkCipherProc, BkCollectionProc, BkLetterProc;

inline constexpr TFrameMsg<> BOOK_MSG_BEGIN{84};    // the server has opened it, maybe again
inline constexpr TFrameMsg<> BOOK_MSG_REFRESH{85};  // it has changed, or what the player carries
inline constexpr TFrameNotify<> BOOK_NOTIFY_CLOSE{7};
