// Input methods, as the edit box with the keyboard focus drives them. They compose text in place: the edit
// box tells its text and selection, and gets the whole text back with each change of the composition (see
// INPUT_IME_COMPOSITION). What is committed arrives as INPUT_IME_CHAR. First thread only.
#pragma once

#include <string_view>

#include "Base/Rtl/Coord.h"

// Off at first, so that keys which move the character reach no input method. Typing works either way.
void ImeEnable();
void ImeDisable();

// After every change that the edit box makes itself.
void ImeSetText(std::u16string_view text);
void ImeSetSelection(uint32_t cursor, uint32_t oneEnd, uint32_t otherEnd);
// Where the text is, in the window's pixels from its top left, so that the system can put its windows there.
void ImeSetRect(const RectI& rect);

// Drops the composition, or leaves it in the text as it stands.
void ImeCancelComposition();
void ImeCompleteComposition();

// Candidates are numbered through the whole list. Input methods of this system show their lists themselves,
// and take no choice from outside.
void ImeCloseCandidateList();
void ImeSelectCandidate(uint32_t candidate);
void ImeSetCandidatePage(uint32_t firstCandidate);

// The keyboard on the screen, for players without another. False when the system has none.
bool OsInputOskShow(const RectI& textRect);
void OsInputOskHide();
