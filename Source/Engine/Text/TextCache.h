// The texts of recently used ids, and the string files that hold them. A missing text makes its file be
// fetched, polled until it can be read, and taken in whole; a text that nobody used for a minute goes.
#pragma once

#include <array>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/HashTable.h"
#include "Base/Rtl/Pool.h"
#include "Engine/Text/Text.h"

// A decode. It waits for one text at a time.
struct TextDecode {
    explicit TextDecode(const TextCallback& callback) : callback(callback) {}

    TextCallback callback;
    std::u16string coded;
    std::u16string text;
    ETextLanguage language = TEXT_LANGUAGE_ENGLISH;
    ETextGender gender = TEXT_GENDER_MASCULINE;
    ETextForm form = TEXT_FORM_PLAIN;
    THashLink<TextDecode> activeLink;
    TLink<TextDecode> waitLink;
};
using TextDecodeQueue = TList<TextDecode, &TextDecode::waitLink>;

struct TextString {
    TextId textId;
    ETextLanguage language;
    bool isLoaded = false;
    uint32_t lastUseMs = 0;
    HFile file;                         // keeps the record
    std::span<const std::byte> record;  // empty: so is the text
    TextDecodeQueue waiters;
    THashLink<TextString> hashLink;
    TLink<TextString> ageLink;
};

class CTextCache {
public:
    ~CTextCache();

    void SetDownloadFunc(TextDownloadFunc download, uint32_t stringsPerFile);
    void SetTextCount(uint32_t count) { m_textCount = count; }
    void SetLanguageFiles(ETextLanguage language, std::span<const FilePath> files);

    // Null when no file holds this text. One that isn't loaded yet is on its way.
    TextString* Request(ETextLanguage language, TextId textId);
    void Advance(uint32_t elapsedMs);
    bool IsLoading() const { return !m_pending.IsEmpty(); }
    // The next decode whose text has arrived, no longer waiting; null when there is none.
    TextDecode* TakeServed();

private:
    struct StringFile {
        FilePath path;
        ETextLanguage language;
        TextId firstId;
        bool isPending = false;
        bool wasPolled = false;
        bool wasRequested = false;
        uint32_t waitedMs = 0;
        CPendingFile file{path};
    };

    void Age();
    // Whether the file is done with.
    bool Poll(StringFile& file, uint32_t elapsedMs);
    void Load(const StringFile& file, const HFile& data);
    void Serve(TextString& string);
    TextString* Find(ETextLanguage language, TextId textId) const;
    TextString& Add(ETextLanguage language, TextId textId);
    void Touch(TextString& string);

    TextDownloadFunc m_download = nullptr;
    uint32_t m_stringsPerFile = 0;
    uint32_t m_textCount = UINT32_MAX;
    std::array<TArray<StringFile>, TEXT_LANGUAGES> m_files;
    TArray<StringFile*> m_pending;
    bool m_isPolling = false;

    CPool<TextString> m_pool;
    THashTable<TextString, &TextString::hashLink> m_strings;
    TList<TextString, &TextString::ageLink> m_byAge;  // the least recently used first
    TextDecodeQueue m_served;
    uint32_t m_clockMs = 0;
};
