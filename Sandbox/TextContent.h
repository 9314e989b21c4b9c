// String files for all languages, made from the sentences in TextContent.txt. Add a window's texts there, and
// they show; a text that nobody has written yet shows its number.
#pragma once

#include <map>

#include "Base/Rtl/Array.h"
#include "Engine/Text/Text.h"

// Texts for tests. Things stand in the sentences as parameters.
enum ETextContent : TextId {
    TEXT_CONTENT_FIND = 100'300,  // str1
    TEXT_CONTENT_DROP,            // str1
    TEXT_CONTENT_GOLD,            // num1
    TEXT_CONTENT_ATTACK,          // str1 and str2, names
    TEXT_CONTENT_READY,           // speaks to the player
    TEXT_CONTENT_ARRIVE,          // str1, a name
    TEXT_CONTENT_APPLE = 100'310,
    TEXT_CONTENT_SHIELD,
    TEXT_CONTENT_AXE,
    TEXT_CONTENT_WINTERFANG,
};

constexpr uint32_t TEXT_CONTENT_PER_FILE = 1024;

class CTextContent {
public:
    // `source` is written like TextContent.txt.
    static Result<CTextContent> Parse(std::string_view source);
    // Reads TextContent.txt, from the project's folder.
    static Result<CTextContent> Load();

    // The texts from fileIndex * TEXT_CONTENT_PER_FILE. The last file ends with the last text, and what would
    // come after it is empty.
    ByteArray BuildFile(ETextLanguage language, uint32_t fileIndex) const;

private:
    using Languages = std::map<ETextLanguage, std::u16string>;
    std::map<TextId, Languages> m_texts;
};

// One text as string files hold it, in as few bytes as its alphabet allows.
ByteArray TextContentBuildRecord(std::u16string_view text);
