#include "Engine/Text/TextCache.h"

#include "Base/Rtl/Log.h"
#include "Engine/Text/TextRecord.h"

namespace {

constexpr uint32_t UNUSED_MAX_MS = 60'000;
constexpr int AGED_PER_ADVANCE = 128;

// A file is asked for often at first, since most are there within a frame or two.
bool IsPollDue(uint32_t beforeMs, uint32_t nowMs) {
    constexpr uint32_t soonMs = 256, shortMs = 32, longMs = 128;
    if (nowMs == beforeMs) return false;
    const uint32_t interval = beforeMs <= soonMs ? shortMs : longMs;
    return !beforeMs || beforeMs / interval != nowMs / interval;
}

}  // namespace

CTextCache::~CTextCache() {
    while (TextString* string = m_byAge.Head()) m_pool.Free(string);
}

void CTextCache::SetDownloadFunc(TextDownloadFunc download, uint32_t stringsPerFile) {
    ASSERT(download && stringsPerFile);
    m_download = download;
    m_stringsPerFile = stringsPerFile;
}

void CTextCache::SetLanguageFiles(ETextLanguage language, std::span<const FilePath> files) {
    ASSERT(language < TEXT_LANGUAGES);
    ASSERT(m_files[language].IsEmpty());
    ASSERT(m_stringsPerFile);
    TextId firstId = 0;
    for (const FilePath& path : files) {
        m_files[language].Add({.path = path, .language = language, .firstId = firstId});
        firstId += m_stringsPerFile;
    }
}

TextString* CTextCache::Request(ETextLanguage language, TextId textId) {
    TextString* string = Find(language, textId);
    if (!string) {
        if (!m_stringsPerFile || textId / m_stringsPerFile >= m_files[language].Count()) return nullptr;
        string = &Add(language, textId);
    }
    Touch(*string);
    if (string->isLoaded) {
        Serve(*string);  // whoever waited in vain for the rest of a broken file
    } else {
        StringFile& file = m_files[language][textId / m_stringsPerFile];
        if (!file.isPending) m_pending.Add(&file);
        file.isPending = true;
    }
    return string;
}

void CTextCache::Advance(uint32_t elapsedMs) {
    m_clockMs += elapsedMs;
    Age();
    // Whoever is asked to download may show a text about it, and come here again.
    if (m_isPolling) return;
    m_isPolling = true;
    for (size_t i = 0; i < m_pending.Count();) {
        StringFile& file = *m_pending[i];
        if (!Poll(file, elapsedMs)) {
            ++i;
            continue;
        }
        file.isPending = file.wasPolled = false;
        file.waitedMs = 0;
        m_pending.RemoveAt(i);
    }
    m_isPolling = false;
}

TextDecode* CTextCache::TakeServed() {
    TextDecode* decode = m_served.Head();
    if (decode) decode->waitLink.Unlink();
    return decode;
}

void CTextCache::Age() {
    for (int i = 0; i < AGED_PER_ADVANCE; ++i) {
        TextString* oldest = m_byAge.Head();
        if (!oldest || !oldest->waiters.IsEmpty()) return;
        if (m_clockMs - oldest->lastUseMs <= UNUSED_MAX_MS) return;
        m_pool.Free(oldest);
    }
}

bool CTextCache::Poll(StringFile& file, uint32_t elapsedMs) {
    const uint32_t beforeMs = file.waitedMs;
    file.waitedMs += elapsedMs;
    if (std::exchange(file.wasPolled, true) && !IsPollDue(beforeMs, file.waitedMs)) return false;
    if (file.path.IsArchive() && !std::exchange(file.wasRequested, true)) m_download(file.path.GetFileId());
    if (file.file.Poll() != FILE_READY) return false;
    Load(file, file.file.Take());
    return true;
}

void CTextCache::Load(const StringFile& file, const HFile& data) {
    const std::span<const std::byte> bytes = FileLockData(data);
    const TextId endId = file.firstId + m_stringsPerFile;
    const bool isLast = endId >= m_textCount || &file == &m_files[file.language].Top();
    size_t at = 0;
    for (TextId textId = file.firstId; textId < endId; ++textId) {
        // The last file ends with the last text.
        if (isLast && at && at == bytes.size()) break;
        const auto record = TextRecordFind(bytes.subspan(at));
        if (record.empty()) {
            LogPrintfThrottled(LOG_ERROR, "Invalid text string file data at language %u string %u",
                               file.language, textId);
            return;
        }
        at += record.size();
        TextString* string = Find(file.language, textId);
        if (!string && record.size() == sizeof(TextRecordHeader)) continue;
        if (!string) string = &Add(file.language, textId);
        Touch(*string);
        if (string->isLoaded) continue;
        string->isLoaded = true;
        string->file = data;
        string->record = record;
    }
    for (TextId textId = file.firstId; textId < endId; ++textId) {
        TextString* string = Find(file.language, textId);
        if (!string) continue;
        string->isLoaded = true;
        Serve(*string);
    }
}

void CTextCache::Serve(TextString& string) {
    while (TextDecode* decode = string.waiters.Tail()) m_served.LinkTail(*decode);
}

TextString* CTextCache::Find(ETextLanguage language, TextId textId) const {
    return m_strings.Find(textId,
                          [=](const TextString& s) { return s.textId == textId && s.language == language; });
}

TextString& CTextCache::Add(ETextLanguage language, TextId textId) {
    TextString* string = m_pool.Alloc();
    string->textId = textId;
    string->language = language;
    m_strings.Add(*string, textId);
    return *string;
}

void CTextCache::Touch(TextString& string) {
    string.lastUseMs = m_clockMs;
    m_byAge.LinkTail(string);
}
