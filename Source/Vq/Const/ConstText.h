// The string files of the game's texts, for each language.
#pragma once

#include <array>

#include "Engine/Text/Text.h"

constexpr uint32_t CONST_TEXT_COUNT = TEXT_ID_NONE;
constexpr uint32_t CONST_TEXTS_PER_FILE = 1024;
constexpr uint32_t CONST_TEXT_FILES = 99;
constexpr uint32_t CONST_TEXT_LANGUAGES = TEXT_LANGUAGE_RUSSIAN + 1;  // that somebody may speak

constexpr auto CONST_TEXT_LANGUAGE_PLAYFUL = static_cast<ETextLanguage>(17);

constexpr bool ConstTextHasFiles(ETextLanguage language) {
    return language < CONST_TEXT_LANGUAGES || language == CONST_TEXT_LANGUAGE_PLAYFUL;
}
constexpr FileId ConstTextGetFileId(ETextLanguage language, uint32_t index) {
    constexpr FileId FIRST = 0x100000, PER_LANGUAGE = 0x80;
    return FIRST + language * PER_LANGUAGE + index;
}
// All paths are empty if the language has no files.
std::array<FilePath, CONST_TEXT_FILES> ConstTextGetFileIds(ETextLanguage language);
// A mask of the texts that only servers may refer to.
std::span<const uint32_t> ConstTextGetProtectedSet();

// Registers the files and the protected texts with the current context's text module.
void ConstTextRegisterFiles();
