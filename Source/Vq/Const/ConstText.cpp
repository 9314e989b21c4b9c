#include "Vq/Const/ConstText.h"

#include "Base/File/PendingFile.h"

std::array<FilePath, CONST_TEXT_FILES> ConstTextGetFileIds(ETextLanguage language) {
    ASSERT(language < TEXT_LANGUAGES);
    std::array<FilePath, CONST_TEXT_FILES> files;
    if (ConstTextHasFiles(language))
        for (uint32_t i = 0; i < CONST_TEXT_FILES; ++i) files[i] = ConstTextGetFileId(language, i);
    return files;
}

std::span<const uint32_t> ConstTextGetProtectedSet() {
    static constexpr std::array<uint32_t, (CONST_TEXT_COUNT + 31) / 32> s_none{};
    return s_none;
}

void ConstTextRegisterFiles() {
    TextSetSecurity(CONST_TEXT_COUNT, ConstTextGetProtectedSet());
    TextSetDownloadFunc(
        [](FileId fileId) {
            if (!FileExists(fileId)) FileRequest(fileId);
        },
        CONST_TEXTS_PER_FILE);
    for (uint32_t i = 0; i < TEXT_LANGUAGES; ++i) {
        const auto language = static_cast<ETextLanguage>(i);
        if (ConstTextHasFiles(language)) TextSetLanguageFiles(language, ConstTextGetFileIds(language));
    }
}
