#include "Sandbox/Content/Catalog/Catalog.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <random>

#include "Base/File/File.h"
#include "Base/Os/Path.h"
#include "Base/Os/Thread.h"
#include "Base/Rtl/ByteCursor.h"
#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"

namespace {

// Follows the bytes of a kept file. The checksum finds incomplete files, so writing needn't wait for the
// disk.
struct KeptTrailer {
    uint64_t version;
    uint64_t checksum;
};

}  // namespace

Result<void> CCatalog::Fill(std::span<const CatalogArea> areas) {
    for (const CatalogArea& area : areas) {
        m_areaDigest = area.digest;
        area.list(*this);
    }
    if (!m_doubles.empty()) return Fail("The catalogue has these twice:%s", m_doubles);
    return {};
}

void CCatalog::Add(FileId fileId, std::string name, CatalogMaker maker, uint32_t flags, uint32_t recipe) {
    const auto [place, isNew] = m_entries.try_emplace(fileId);
    Entry& entry = place->second;
    if (!isNew) {
        m_doubles += StrPrintf("\n    file %#x, as %s and %s", fileId, entry.file.name, name);
        return;
    }
    entry.file = {fileId, std::move(name), flags, m_areaDigest + recipe};
    entry.maker = std::move(maker);
    if (!m_byName.emplace(entry.file.name, &entry.file).second)
        m_doubles += StrPrintf("\n    the name %s", entry.file.name);
}

void CCatalog::AddText(TextId textId, const Wording& wording) {
    AddText(textId, std::u16string(wording.english), TEXT_LANGUAGE_ENGLISH);
    AddText(textId, std::u16string(wording.german), TEXT_LANGUAGE_GERMAN);
}

void CCatalog::AddText(TextId textId, std::u16string wording, ETextLanguage language) {
    if (!m_texts.try_emplace({textId, language}, std::move(wording)).second)
        m_doubles += StrPrintf("\n    text %u", textId);
}

const CatalogFile* CCatalog::Find(FileId fileId) const {
    const auto found = m_entries.find(fileId);
    return found != m_entries.end() ? &found->second.file : nullptr;
}

const CatalogFile* CCatalog::Find(std::string_view name) const {
    const auto found = m_byName.find(name);
    return found != m_byName.end() ? found->second : nullptr;
}

TArray<const CatalogFile*> CCatalog::GetFiles() const {
    TArray<const CatalogFile*> files;
    for (const auto& [fileId, entry] : m_entries) files.Add(&entry.file);
    return files;
}

std::optional<std::u16string_view> CCatalog::FindText(TextId textId, ETextLanguage language) const {
    const auto found = m_texts.find({textId, language});
    if (found == m_texts.end()) return {};
    return found->second;
}

uint32_t CCatalog::HashTexts(TextId first, TextId end) const {
    uint32_t hash = 0;
    for (auto text = m_texts.lower_bound({first, {}}); text != m_texts.end() && text->first.first < end;
         ++text) {
        const uint32_t key[] = {text->first.first, text->first.second};
        hash = CrcCompute(hash, std::as_bytes(std::span(key)));
        hash = CrcCompute(hash, std::as_bytes(std::span(text->second)));
    }
    return hash;
}

Result<ByteArray> CCatalog::Read(FileId fileId) const {
    const auto found = m_entries.find(fileId);
    if (found == m_entries.end()) {
        const Failure failure = Fail("The sandbox has no file %#x", fileId);
        LogPrintfThrottled(LOG_ERROR, "%s", failure.text);
        return failure;
    }
    const Entry& entry = found->second;
    const std::lock_guard lock(entry.making);
    if (auto kept = ReadKept(entry.file)) return *std::move(kept);
    ByteArray bytes = entry.maker();
    Keep(entry.file, bytes);
    return bytes;
}

void CCatalog::Prepare(std::span<const FileId> fileIds, const std::function<void(size_t)>& onProgress) const {
    std::atomic<size_t> next = 0;
    std::mutex progressMutex;
    size_t done = 0;
    const auto work = [&](const std::stop_token&) {
        for (size_t i = next++; i < fileIds.size(); i = next++) {
            (void)Read(fileIds[i]);  // logs missing files
            const std::lock_guard lock(progressMutex);
            if (onProgress) onProgress(++done);
        }
    };
    TArray<std::jthread> threads;
    for (uint32_t i = 0; i < std::max(std::thread::hardware_concurrency(), 1u); ++i)
        threads.Add(ExeThreadCreate("Catalog", work));
}

std::string CCatalog::GetKeptPath(const CatalogFile& file) const {
    return PathCombine(m_folder, StrPrintf("%08x", file.fileId));
}

std::optional<ByteArray> CCatalog::ReadKept(const CatalogFile& file) const {
    auto bytes = FileRead(FilePath::FromDisk(GetKeptPath(file)));
    if (!bytes || bytes->Count() < sizeof(KeptTrailer)) return {};
    const size_t size = bytes->Count() - sizeof(KeptTrailer);
    const KeptTrailer trailer = *ByteCursor(std::span(*bytes).subspan(size)).Read<KeptTrailer>();
    bytes->SetCount(size);
    if (trailer.version != file.version || trailer.checksum != CrcCompute(0, *bytes)) return {};
    return *std::move(bytes);
}

// If this fails, the file is just made again next time.
void CCatalog::Keep(const CatalogFile& file, std::span<const std::byte> bytes) const {
    if (!PathCreateDirectory(m_folder)) return;
    const KeptTrailer trailer = {file.version, CrcCompute(0, bytes)};
    const std::string path = GetKeptPath(file), fresh = StrPrintf("%s.%x", path, std::random_device()());
    std::ofstream(fresh, std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes))
        .write(reinterpret_cast<const char*>(&trailer), sizeof(trailer));
    std::error_code ignored;
    std::filesystem::rename(fresh, path, ignored);
}
