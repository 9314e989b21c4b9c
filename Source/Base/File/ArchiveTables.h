// What an archive holds: the directory of files and the master file table of contents, with all counting of
// links. No disk and no locks: those are the archive's.
#pragma once

#include <optional>

#include "Base/File/ArchiveFormat.h"

class CArchiveTables {
public:
    CArchiveTables() : m_contentsByHash({&m_contents}) {}
    CArchiveTables(const CArchiveTables&) = delete;
    CArchiveTables& operator=(const CArchiveTables&) = delete;

    struct Entry {
        ArchiveContent content;
        uint64_t time;
    };
    std::optional<Entry> Find(FileId fileId, uint32_t stream) const;
    TArray<uint32_t> FindStreams(FileId fileId) const;
    // The lowest and highest id of the files (not their other streams) that have the same content.
    std::optional<std::pair<FileId, FileId>> GetLinkRange(FileId fileId) const;
    template <class Visit>
    void ForEachFile(Visit&& visit) const {
        m_files.ForEach([&](const ArchiveFile& file) {
            if (const ArchiveContent* content = GetContent(file)) visit(file, *content);
        });
    }

    // Counts the links and finds out what is free. Files whose content doesn't lie within the blocks are
    // lost, and then it returns false. Comes once before the functions below.
    bool Prepare(uint32_t blockCount);
    template <class Visit>
    void ForEachContent(Visit&& visit) const {
        for (const auto& block : m_contents.Blocks())
            for (const ArchiveContent& content : block.items)
                if (content.linkCount) visit(content);
    }
    // Null when no file holds this yet. The hash may lie, so compare the bytes.
    const ArchiveContent* FindContent(uint64_t hash, uint32_t size) const;
    bool HasContent(const ArchiveContent& content) const { return FindIndex(content) != nullptr; }
    // Both return the content that no file holds any more, or an empty one.
    ArchiveContent Set(FileId fileId, uint32_t stream, uint64_t time, const ArchiveContent& content);
    ArchiveContent Remove(FileId fileId, uint32_t stream);

    // For files to be found again after blocks were lost.
    void CloseGaps() { m_files.Rebuild(m_files.Slots().Blocks().Count() + 1); }
    // As they lie on the disk.
    uint32_t GetBlockCount() const {
        return static_cast<uint32_t>(m_contents.Blocks().Count() + m_files.Slots().Blocks().Count());
    }
    TBlockTable<ArchiveContent>& Contents() { return m_contents; }
    TBlockTable<ArchiveFile>& Files() { return m_files.Slots(); }

private:
    struct FileRules {
        uint32_t GetHash(const ArchiveFile& file) const { return HashFileId(file.fileId); }
        bool IsFree(const ArchiveFile& file) const { return !file.fileId; }
    };
    // A slot is 0 or one more than an index of the master file table.
    struct ContentRules {
        const TBlockTable<ArchiveContent>* contents;
        uint32_t GetHash(uint32_t slot) const { return HashContent((*contents)[slot - 1].hash); }
        bool IsFree(uint32_t slot) const { return !slot; }
    };
    static uint32_t HashFileId(FileId fileId) { return fileId * 2654435761u; }
    static uint32_t HashContent(uint64_t hash) { return static_cast<uint32_t>(hash >> 32); }

    const ArchiveFile* FindFile(FileId fileId, uint32_t stream) const;
    const ArchiveContent* GetContent(const ArchiveFile& file) const;
    const uint32_t* FindIndex(const ArchiveContent& content) const;
    uint32_t AddLink(const ArchiveContent& content);
    ArchiveContent RemoveLink(uint32_t index);

    TBlockTable<ArchiveContent> m_contents;
    TSlotTable<ArchiveFile, FileRules> m_files;
    TSlotTable<uint32_t, ContentRules> m_contentsByHash;
    TArray<uint32_t> m_freeContents;
};
