// The string files that hold the game's texts, for each language.
#pragma once

#include <array>

#include "Engine/Text/Text.h"

constexpr uint32_t CONST_TEXT_COUNT = TEXT_ID_NONE;
constexpr uint32_t CONST_TEXTS_PER_FILE = 1024;
constexpr uint32_t CONST_TEXT_FILES = 99;
constexpr uint32_t CONST_TEXT_LANGUAGES = TEXT_LANGUAGE_RUSSIAN + 1;  // those that have files

constexpr FileId ConstTextGetFileId(ETextLanguage language, uint32_t index) {
    constexpr FileId FIRST = 0x100000, PER_LANGUAGE = 0x80;
    return FIRST + language * PER_LANGUAGE + index;
}
// Empty paths for a language without files.
std::array<FilePath, CONST_TEXT_FILES> ConstTextGetFileIds(ETextLanguage language);
// A bit for each text that only servers may name.
std::span<const uint32_t> ConstTextGetProtectedSet();

// Tells the current context's text module all this.
void ConstTextRegisterFiles();
