// Names a file: one of the data archive, by its id, or one on disk. Data files hold such names as UTF-16
// text, where an archive file is coded in two or three units of 256 or more; everything that loads a file
// takes this type, so nobody needs to know.
//
//     GrTextureCreateFromFile(0x1234);                     an archive file
//     GrTextureCreateFromFile(FilePath(nameFromTheData));  whatever the data names
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

using FileId = uint32_t;  // 0 means none

class FilePath {
public:
    FilePath() = default;
    FilePath(FileId fileId, uint32_t stream = 0) : m_fileId(fileId), m_stream(stream) {}
    // Text as data files hold it, coded or ordinary.
    explicit FilePath(std::u16string_view text);
    static FilePath FromDisk(std::string path);

    bool IsEmpty() const { return !m_fileId && m_diskPath.empty(); }
    bool IsArchive() const { return m_fileId != 0; }
    FileId GetFileId() const { return m_fileId; }  // 0 for a file on disk
    uint32_t GetStream() const { return m_stream; }
    const std::string& GetDiskPath() const { return m_diskPath; }

    // As data files hold it, without the terminating zero. Empty for the ids from 0xfe010001 up, which the
    // code can't reach.
    std::u16string GetCoded() const;
    // For messages: "%#08x" of the id, or the path.
    std::string GetDisplayName() const;

    // For caches, which share files whatever the case of their names.
    FilePath ToLower() const;

    bool operator==(const FilePath&) const = default;
    auto operator<=>(const FilePath&) const = default;
    uint32_t GetHash() const;

private:
    FileId m_fileId = 0;
    uint32_t m_stream = 0;
    std::string m_diskPath;
};
