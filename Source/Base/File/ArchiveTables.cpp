#include "Base/File/ArchiveTables.h"

#include <bit>

std::optional<CArchiveTables::Entry> CArchiveTables::Find(FileId fileId, uint32_t stream) const {
    const ArchiveFile* file = FindFile(fileId, stream);
    const ArchiveContent* content = file ? GetContent(*file) : nullptr;
    if (!content) return {};
    return Entry{*content, std::bit_cast<uint64_t>(file->time)};
}

TArray<uint32_t> CArchiveTables::FindStreams(FileId fileId) const {
    TArray<uint32_t> streams;
    m_files.Find(HashFileId(fileId), [&](const ArchiveFile& file) {
        if (file.fileId == fileId) streams.Add(file.stream);
        return false;
    });
    return streams;
}

std::optional<std::pair<FileId, FileId>> CArchiveTables::GetLinkRange(FileId fileId) const {
    const ArchiveFile* linked = FindFile(fileId, 0);
    const ArchiveContent* content = linked ? GetContent(*linked) : nullptr;
    if (!content) return {};
    std::pair range(fileId, fileId);
    if (content->linkCount == 1) return range;
    m_files.ForEach([&](const ArchiveFile& file) {
        if (file.content != linked->content || file.stream) return;
        range.first = std::min(range.first, file.fileId);
        range.second = std::max(range.second, file.fileId);
    });
    return range;
}

bool CArchiveTables::Prepare(uint32_t blockCount) {
    // Counting in an array of its own stays within the processor's cache.
    constexpr uint32_t LOST = UINT32_MAX;
    TArray<uint32_t> linkCounts;
    linkCounts.Reserve(m_contents.Count());
    for (const auto& block : m_contents.Blocks())
        for (const ArchiveContent& content : block.items)
            linkCounts.Add(content.linkCount && content.GetRun().IsWithin(blockCount) ? 0 : LOST);

    size_t fileCount = 0;
    bool isDamaged = false;
    for (auto& block : m_files.Slots().Blocks()) {
        for (ArchiveFile& file : block.items) {
            if (!file.fileId) continue;
            if (file.content < linkCounts.Count() && linkCounts[file.content] != LOST) {
                ++linkCounts[file.content];
                ++fileCount;
            } else {
                file = {};
                isDamaged = true;
            }
        }
    }
    m_files.SetUsedCount(fileCount);
    if (isDamaged || fileCount == m_files.Slots().Count()) CloseGaps();

    m_contentsByHash.Rebuild(fileCount * 5 / 4 / TBlockTable<uint32_t>::BLOCK_ITEMS + 1);
    m_freeContents.Clear();
    for (size_t i = m_contents.Count(); i-- > 0;) {
        const auto index = static_cast<uint32_t>(i);
        m_contents[i].linkCount = linkCounts[i] == LOST ? 0 : linkCounts[i];
        if (m_contents[i].linkCount)
            m_contentsByHash.Add(index + 1);
        else
            m_freeContents.Add(index);
    }
    return !isDamaged;
}

const ArchiveContent* CArchiveTables::FindContent(uint64_t hash, uint32_t size) const {
    const uint32_t* slot = m_contentsByHash.Find(HashContent(hash), [&](uint32_t candidate) {
        const ArchiveContent& content = m_contents[candidate - 1];
        return content.hash == hash && content.size == size;
    });
    return slot ? &m_contents[*slot - 1] : nullptr;
}

ArchiveContent CArchiveTables::Set(FileId fileId, uint32_t stream, uint64_t time,
                                   const ArchiveContent& content) {
    const uint32_t index = AddLink(content);
    const auto timeHalves = std::bit_cast<std::array<uint32_t, 2>>(time);
    if (auto* file = const_cast<ArchiveFile*>(FindFile(fileId, stream))) {
        file->time = timeHalves;
        return RemoveLink(std::exchange(file->content, index));
    }
    m_files.Add({fileId, stream, index, timeHalves});
    return {};
}

ArchiveContent CArchiveTables::Remove(FileId fileId, uint32_t stream) {
    const ArchiveFile* file = FindFile(fileId, stream);
    if (!file) return {};
    const uint32_t content = file->content;
    m_files.Remove(file);
    return RemoveLink(content);
}

const ArchiveFile* CArchiveTables::FindFile(FileId fileId, uint32_t stream) const {
    return m_files.Find(HashFileId(fileId), [&](const ArchiveFile& file) {
        return file.fileId == fileId && file.stream == stream;
    });
}

const ArchiveContent* CArchiveTables::GetContent(const ArchiveFile& file) const {
    if (file.content >= m_contents.Count()) return nullptr;
    const ArchiveContent& content = m_contents[file.content];
    return content.linkCount ? &content : nullptr;
}

const uint32_t* CArchiveTables::FindIndex(const ArchiveContent& content) const {
    return m_contentsByHash.Find(HashContent(content.hash), [&](uint32_t slot) {
        const ArchiveContent& candidate = m_contents[slot - 1];
        return candidate.hash == content.hash && candidate.block == content.block;
    });
}

uint32_t CArchiveTables::AddLink(const ArchiveContent& content) {
    if (const uint32_t* slot = FindIndex(content)) {
        ++m_contents[*slot - 1].linkCount;
        return *slot - 1;
    }
    if (m_freeContents.IsEmpty()) {
        const size_t oldCount = m_contents.Count(), blockCount = m_contents.Blocks().Count();
        m_contents.SetBlockCount(blockCount + blockCount / 16 + 1);
        for (size_t i = m_contents.Count(); i-- > oldCount;) m_freeContents.Add(static_cast<uint32_t>(i));
    }
    const uint32_t index = m_freeContents.Pop();
    m_contents[index] = content;
    m_contents[index].linkCount = 1;
    m_contentsByHash.Add(index + 1);
    return index;
}

ArchiveContent CArchiveTables::RemoveLink(uint32_t index) {
    ArchiveContent& content = m_contents[index];
    if (--content.linkCount) return {};
    m_contentsByHash.Remove(FindIndex(content));
    m_freeContents.Add(index);
    return content;
}
