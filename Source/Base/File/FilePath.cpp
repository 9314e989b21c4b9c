#include "Base/File/FilePath.h"

#include <algorithm>

#include "Base/Rtl/Format.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Str.h"

namespace {

// Coded units stay above the characters of ordinary short names.
constexpr uint32_t UNIT_FIRST = 0x100;
constexpr uint32_t UNIT_VALUES = 65280;

bool IsCoded(std::u16string_view text) {
    return (text.size() == 2 || text.size() == 3) &&
           std::all_of(text.begin(), text.end(), [](char16_t unit) { return unit >= UNIT_FIRST; });
}

}  // namespace

FilePath::FilePath(std::u16string_view text) {
    text = StrUntilZero(text);
    if (IsCoded(text)) {
        m_fileId = text[0] - UNIT_FIRST + (text[1] - UNIT_FIRST) * UNIT_VALUES + 1;
        if (text.size() == 3) m_stream = text[2] - UNIT_FIRST;
    } else {
        m_diskPath = StrToUtf8(text);
        std::replace(m_diskPath.begin(), m_diskPath.end(), '\\', '/');
    }
}

FilePath FilePath::FromDisk(std::string path) {
    FilePath result;
    result.m_diskPath = std::move(path);
    return result;
}

std::u16string FilePath::GetCoded() const {
    if (!m_fileId) {
        std::u16string text = StrFromUtf8(m_diskPath);
        // A short name in another script would read as an archive file.
        return IsCoded(text) ? u"./" + text : text;
    }
    const uint32_t low = (m_fileId - 1) % UNIT_VALUES, high = (m_fileId - 1) / UNIT_VALUES;
    if (high >= UNIT_VALUES || m_stream >= UNIT_VALUES) return {};
    std::u16string text = {static_cast<char16_t>(UNIT_FIRST + low), static_cast<char16_t>(UNIT_FIRST + high)};
    if (m_stream) text += static_cast<char16_t>(UNIT_FIRST + m_stream);
    return text;
}

std::string FilePath::GetDisplayName() const { return m_fileId ? StrPrintf("%#08x", m_fileId) : m_diskPath; }

FilePath FilePath::ToLower() const { return IsArchive() ? *this : FromDisk(StrLower(m_diskPath)); }

uint32_t FilePath::GetHash() const {
    return HashBytes(std::as_bytes(std::span(m_diskPath)), HashValue(uint64_t(m_stream) << 32 | m_fileId));
}
