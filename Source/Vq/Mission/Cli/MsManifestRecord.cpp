#include "Vq/Mission/Cli/MsManifestRecord.h"

#include "Base/File/File.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Time.h"
#include "Base/Services/Riff.h"

namespace {

constexpr auto RIFF_TYPE_MANIFEST_RECORD = static_cast<ERiffType>(4);
enum : uint32_t { CHUNK_HEADER, CHUNK_MASK, CHUNK_VERSIONS };
constexpr uint64_t MASK_LIFETIME = 24 * 60 * 60 * TIME_FILETIME_PER_SECOND;

}  // namespace

uint32_t CManifestRecord::GetVersion(uint32_t mission) {
    ASSERT(mission < MISSIONS);
    Load();
    return m_versions[mission];
}

const CManifestRecord::Mask& CManifestRecord::GetMask() {
    Load();
    return m_mask;
}

void CManifestRecord::Mark(uint32_t mission, uint32_t version) {
    const std::byte bit = std::byte{1} << mission % 8;
    if (GetVersion(mission) == version && (m_mask[mission / 8] & bit) == bit) return;
    m_mask[mission / 8] |= bit;
    m_versions[mission] = version;
    m_isChanged = true;
}

void CManifestRecord::ClearMask() {
    Load();
    m_mask = {};
    m_maskClearedAt = TimeGetFileTime();
    m_isChanged = true;
}

void CManifestRecord::Save() {
    if (!std::exchange(m_isChanged, false)) return;
    ByteWriter header;
    header.Write(m_maskClearedAt);
    header.Write(uint32_t{MISSIONS});
    CRiffWriter file(RIFF_TYPE_MANIFEST_RECORD);
    file.Set(CHUNK_HEADER, header.Take());
    file.Set(CHUNK_MASK, ByteArray(m_mask));
    file.Set(CHUNK_VERSIONS, ByteArray(std::as_bytes(std::span(m_versions))));
    if (const auto written = FileWrite(MANIFEST_RECORD_FILE, file.Save()); !written)
        LogPrintfThrottled(LOG_ERROR, "The list of downloaded maps can't be kept: %s", written.Error());
}

void CManifestRecord::Load() {
    if (std::exchange(m_isLoaded, true)) return;
    const HFile file = FileOpen(MANIFEST_RECORD_FILE);
    // A new record has a mask without a time, which the next game clears once more.
    if (!Read(FileLockData(file)))
        m_isChanged = true;
    else if (TimeGetFileTime() - m_maskClearedAt > MASK_LIFETIME)
        ClearMask();
}

bool CManifestRecord::Read(std::span<const std::byte> bytes) {
    const auto file = CRiffReader::Open(bytes);
    if (!file || file->GetType() != RIFF_TYPE_MANIFEST_RECORD) return false;
    ByteCursor header(file->Find(CHUNK_HEADER));
    const auto clearedAt = header.Read<uint64_t>();
    const auto mask = file->Find(CHUNK_MASK), versions = file->Find(CHUNK_VERSIONS);
    if (!clearedAt || header.Read<uint32_t>() != MISSIONS || !header.IsAtEnd() ||
        mask.size() != sizeof(m_mask) || versions.size() != sizeof(m_versions))
        return false;
    m_maskClearedAt = *clearedAt;
    std::ranges::copy(mask, m_mask.begin());
    std::memcpy(m_versions.data(), versions.data(), versions.size());
    return true;
}
