// The game's languages and their names. Stateless: any thread may call.
//
//     for (uint32_t index = 0; index < LangGetCount(); ++index)
//         list.Add(TextEncodeId(LangGetNameText(LangGetEnum(index))));
#pragma once

#include "Engine/Text/Text.h"

constexpr uint32_t LANGUAGES = TEXT_LANGUAGES;

// Whether the game has speech in the language, and not only text.
bool LangIsValid(uint32_t language);
// The language if it is valid, or else the user's own, or else English.
uint32_t LangGetValid(uint32_t language);

// The languages that have names, in the order of a list.
uint32_t LangGetCount();
uint32_t LangGetEnum(uint32_t index);

// TEXT_ID_NONE for a language without a name.
TextId LangGetNameText(uint32_t language);
TextId LangGetShortNameText(uint32_t language);
