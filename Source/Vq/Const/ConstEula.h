// The licence agreement that a player accepts before playing: archive files of UTF-16 text.
#pragma once

#include <array>

#include "Base/File/FilePath.h"
#include "Engine/Text/Text.h"

constexpr uint32_t CONST_EULA_TERRITORIES = 7, CONST_EULA_LANGUAGES = TEXT_LANGUAGE_RUSSIAN + 1;
constexpr FileId CONST_EULA_FILE_ENGLISH = 386'840, CONST_EULA_FILE_GERMAN = 0x40E000;

struct EulaData {
    uint32_t territory;
    uint32_t version;  // accounts that have accepted an older version are asked again
    std::array<FileId, CONST_EULA_LANGUAGES> files;

    constexpr FileId GetFile(uint32_t language) const {
        return files[language < files.size() ? language : 0];
    }
};

constexpr FileId ConstEulaGetFileId() { return CONST_EULA_FILE_ENGLISH; }

// All territories have the same agreement.
constexpr EulaData ConstEulaGet(uint32_t territory) {
    ASSERT(territory < CONST_EULA_TERRITORIES);
    EulaData eula = {territory, 25, {}};
    eula.files.fill(CONST_EULA_FILE_ENGLISH);
    eula.files[TEXT_LANGUAGE_GERMAN] = CONST_EULA_FILE_GERMAN;
    return eula;
}
