// A file server and an archive on a disk that can fill up or die, on one stepped loop.
#pragma once

#include <atomic>
#include <filesystem>
#include <random>

#include "Base/File/ArchiveStore.h"
#include "Base/Rtl/Time.h"
#include "Net/FileCli/FileClient.h"
#include "Sandbox/Server/File/FileServer.h"

inline ByteArray MakeFileBytes(uint64_t seed, size_t size) {
    std::mt19937_64 random(seed);
    TArray<uint64_t> words;
    for (size_t i = 0; i <= size / sizeof(uint64_t); ++i) words.Add(random());
    return ByteArray(std::as_bytes(std::span(words)).first(size));
}

class FileWorld {
public:
    struct File {
        size_t size = 100;
        TArray<FileId> dependencies = {};
        EFileStage stage = FILE_STAGE_ON_REQUEST;
        uint64_t version = 1;
    };

    FileWorld() { OpenArchive(DISK_FILE_CREATE); }
    ~FileWorld() {
        client.reset();
        ArchiveSetDefault({});
        std::filesystem::remove(m_path);
    }

    ByteArray GetBytes(FileId fileId) const {
        const File& file = files.at(fileId);
        return MakeFileBytes(file.version << 32 | fileId, file.size);
    }
    TArray<FileId> GetFileIds() const {
        TArray<FileId> fileIds;
        for (const auto& [fileId, file] : files) fileIds.Add(fileId);
        return fileIds;
    }
    // The files that the archive has as the server does.
    TArray<FileId> GetArrived() const {
        TArray<FileId> arrived;
        for (const auto& [fileId, file] : files)
            if (const auto bytes = FileRead(fileId); bytes && *bytes == GetBytes(fileId)) arrived.Add(fileId);
        return arrived;
    }

    // With the files as they are now, in place of the one before.
    CBadLine& Serve() {
        FileServerContent content = {
            .index = {},
            .read = [this](FileId fileId) -> Result<ByteArray> { return GetBytes(fileId); },
            .findDependencies = [this](FileId fileId, auto) { return files.at(fileId).dependencies; }};
        for (const auto& [fileId, file] : files) content.index.Add({fileId, file.stage, file.version});
        server.reset();
        return server.emplace(*port, std::move(content)).GetLine();
    }
    FileClientDesc Describe(TArray<FileExpander> expanders = {}) const {
        return {{port->GetHost()}, port->GetPublicKey(), ArchiveGetDefault(), std::move(expanders)};
    }
    void Damage(const FilePath& path) {
        const ArchiveContent content = HandleGetObject(ArchiveGetDefault())->Find(path)->content;
        ASSERT(m_disk->file->Write(uint64_t{content.block} * ARCHIVE_BLOCK, CptBytes("damage")));
    }
    // Only what was committed is left.
    void KillClient() {
        m_disk->isDead = true;
        client.reset();
        ArchiveSetDefault({});
        loop.Settle();
        OpenArchive(DISK_FILE_WRITE);
    }

    std::map<FileId, File> files;
    std::atomic<uint64_t> diskBytes = UINT64_MAX;
    CNetLoop loop{NET_LOOP_STEPPED};
    const std::unique_ptr<CServerPort> port = *CServerPort::Open(loop);
    std::optional<CFileServer> server;
    std::optional<CFileClient> client;

private:
    struct Disk final : IDiskFile {
        Disk(std::unique_ptr<IDiskFile> file, const std::atomic<uint64_t>& capacity)
            : file(std::move(file)), capacity(capacity) {}

        uint64_t GetSize() const override { return file->GetSize(); }
        Result<void> Read(uint64_t offset, std::span<std::byte> bytes) override {
            return file->Read(offset, bytes);
        }
        Result<void> Write(uint64_t offset, std::span<const std::byte> bytes) override {
            return isDead ? Fail("killed") : file->Write(offset, bytes);
        }
        Result<void> Sync() override { return {}; }
        Result<void> Reserve(uint64_t size) override {
            return size > capacity ? FailCode(DISK_FILE_FULL, "the disk is full") : file->Reserve(size);
        }

        const std::unique_ptr<IDiskFile> file;
        const std::atomic<uint64_t>& capacity;
        std::atomic<bool> isDead = false;
    };

    void OpenArchive(EDiskFileMode mode) {
        auto disk = std::make_unique<Disk>(*DiskFileOpen(m_path, mode), diskBytes);
        m_disk = disk.get();
        const HArchive archive = HandleCreate<CArchive>(m_path, std::move(disk), true);
        const Result<void> opened =
            mode == DISK_FILE_CREATE ? HandleGetObject(archive)->Create() : HandleGetObject(archive)->Load();
        ASSERT(opened);
        ArchiveSetDefault(archive);
    }

    const std::string m_path =
        std::filesystem::temp_directory_path() / StrPrintf("tessarine-files-%x.dat", TimeGetRealNs());
    Disk* m_disk = nullptr;
};
