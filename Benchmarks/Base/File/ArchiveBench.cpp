// The archive beside LMDB, SQLite and plain files, all holding the same 100,000 files of 1 to 64 KiB. Every
// read hands over bytes of the caller's own.
#include <lmdb.h>
#include <sqlite3.h>

#include <cmath>
#include <cstring>
#include <filesystem>
#include <numeric>
#include <random>

#include "Base/File/Archive.h"
#include "Base/Os/DiskFile.h"
#include "Benchmarks/Bench.h"

namespace {

constexpr uint32_t FILES = 100'000;

std::mt19937 s_random(1);

// A file's bytes; those of different versions differ. They don't pack, as most of a game's files.
std::span<const std::byte> MakeBytes(uint32_t fileId, uint32_t version) {
    static const ByteArray s_noise = [] {
        ByteArray noise;
        noise.SetCount(4 << 20);
        for (std::byte& byte : noise) byte = std::byte(s_random());
        return noise;
    }();
    std::mt19937 random(fileId * 31 + version);
    const auto size = static_cast<size_t>(1024 * std::pow(64.0, random() / 4294967296.0));
    return std::span(s_noise).subspan(random() % (s_noise.Count() - size), size);
}

class IStore {
public:
    virtual ~IStore() = default;
    virtual const char* GetName() const = 0;
    virtual void Fill() = 0;
    virtual void Open() = 0;
    virtual ByteArray Read(uint32_t fileId) = 0;
    // Comes back when the bytes lie on the disk.
    virtual void Replace(uint32_t fileId, std::span<const std::byte> bytes) = 0;
};

class CArchiveStore final : public IStore {
public:
    explicit CArchiveStore(const std::string& folder) : m_path(folder + "/files.dat") {}
    const char* GetName() const override { return "the archive"; }
    void Fill() override {
        m_archive = *ArchiveCreate(m_path);
        for (uint32_t i = 1; i <= FILES; ++i) Check(FileWrite(m_archive, i, MakeBytes(i, 0)));
        Check(ArchiveCommit(m_archive));
    }
    void Open() override {
        m_archive.Close();
        m_archive = *ArchiveOpen(m_path, ARCHIVE_WRITE);
    }
    ByteArray Read(uint32_t fileId) override { return *FileRead(m_archive, fileId); }
    void Replace(uint32_t fileId, std::span<const std::byte> bytes) override {
        Check(FileSetAutoCommit(m_archive, true));
        Check(FileWrite(m_archive, fileId, bytes));
    }

private:
    static void Check(const Result<void>& result) { ASSERT(result); }

    std::string m_path;
    HArchive m_archive;
};

class CLmdbStore final : public IStore {
public:
    explicit CLmdbStore(const std::string& folder) : m_path(folder + "/lmdb") {}
    ~CLmdbStore() override { mdb_env_close(m_env); }
    const char* GetName() const override { return "LMDB"; }
    void Fill() override {
        Open();
        MDB_txn* write;
        ASSERT(!mdb_txn_begin(m_env, nullptr, 0, &write));
        ASSERT(!mdb_dbi_open(write, nullptr, MDB_INTEGERKEY, &m_table));
        for (uint32_t i = 1; i <= FILES; ++i) Put(write, i, MakeBytes(i, 0));
        ASSERT(!mdb_txn_commit(write));
    }
    void Open() override {
        if (m_env) mdb_env_close(m_env);
        std::filesystem::create_directories(m_path);
        ASSERT(!mdb_env_create(&m_env) && !mdb_env_set_mapsize(m_env, size_t(16) << 30));
        ASSERT(!mdb_env_open(m_env, m_path.c_str(), 0, 0644));
        ASSERT(!mdb_txn_begin(m_env, nullptr, MDB_RDONLY, &m_read));
        mdb_dbi_open(m_read, nullptr, MDB_INTEGERKEY, &m_table);
        mdb_txn_reset(m_read);
    }
    ByteArray Read(uint32_t fileId) override {
        mdb_txn_renew(m_read);
        MDB_val key = {sizeof(fileId), &fileId}, value;
        ASSERT(!mdb_get(m_read, m_table, &key, &value));
        ByteArray bytes;
        bytes.SetCountRaw(value.mv_size);
        std::memcpy(bytes.data(), value.mv_data, value.mv_size);
        mdb_txn_reset(m_read);
        return bytes;
    }
    void Replace(uint32_t fileId, std::span<const std::byte> bytes) override {
        MDB_txn* write;
        ASSERT(!mdb_txn_begin(m_env, nullptr, 0, &write));
        Put(write, fileId, bytes);
        ASSERT(!mdb_txn_commit(write));
    }

private:
    void Put(MDB_txn* write, uint32_t fileId, std::span<const std::byte> bytes) {
        MDB_val key = {sizeof(fileId), &fileId}, value = {bytes.size(), const_cast<std::byte*>(bytes.data())};
        ASSERT(!mdb_put(write, m_table, &key, &value, 0));
    }

    std::string m_path;
    MDB_env* m_env = nullptr;
    MDB_txn* m_read = nullptr;
    MDB_dbi m_table = 0;
};

class CSqliteStore final : public IStore {
public:
    explicit CSqliteStore(const std::string& folder) : m_path(folder + "/files.sqlite") {}
    ~CSqliteStore() override { Close(); }
    const char* GetName() const override { return "SQLite"; }
    void Fill() override {
        ASSERT(!sqlite3_open(m_path.c_str(), &m_database));
        Run("PRAGMA journal_mode=WAL; CREATE TABLE files (id INTEGER PRIMARY KEY, bytes BLOB); BEGIN");
        Prepare();
        for (uint32_t i = 1; i <= FILES; ++i) Replace(i, MakeBytes(i, 0));
        Run("COMMIT; PRAGMA wal_checkpoint(TRUNCATE)");
    }
    void Open() override {
        Close();
        ASSERT(!sqlite3_open(m_path.c_str(), &m_database));
        Run("PRAGMA synchronous=FULL; PRAGMA mmap_size=17179869184");
        Prepare();
    }
    ByteArray Read(uint32_t fileId) override {
        sqlite3_bind_int64(m_select, 1, fileId);
        ASSERT(sqlite3_step(m_select) == SQLITE_ROW);
        const void* data = sqlite3_column_blob(m_select, 0);
        ByteArray bytes;
        bytes.SetCountRaw(static_cast<size_t>(sqlite3_column_bytes(m_select, 0)));
        std::memcpy(bytes.data(), data, bytes.Count());
        sqlite3_reset(m_select);
        return bytes;
    }
    void Replace(uint32_t fileId, std::span<const std::byte> bytes) override {
        sqlite3_bind_int64(m_replace, 1, fileId);
        sqlite3_bind_blob(m_replace, 2, bytes.data(), static_cast<int>(bytes.size()), SQLITE_STATIC);
        ASSERT(sqlite3_step(m_replace) == SQLITE_DONE);
        sqlite3_reset(m_replace);
    }

private:
    void Run(const char* statements) {
        ASSERT(!sqlite3_exec(m_database, statements, nullptr, nullptr, nullptr));
    }
    void Prepare() {
        sqlite3_prepare_v2(m_database, "SELECT bytes FROM files WHERE id = ?", -1, &m_select, nullptr);
        sqlite3_prepare_v2(m_database, "REPLACE INTO files VALUES (?, ?)", -1, &m_replace, nullptr);
    }
    void Close() {
        sqlite3_finalize(std::exchange(m_select, nullptr));
        sqlite3_finalize(std::exchange(m_replace, nullptr));
        sqlite3_close(std::exchange(m_database, nullptr));
    }

    std::string m_path;
    sqlite3* m_database = nullptr;
    sqlite3_stmt* m_select = nullptr;
    sqlite3_stmt* m_replace = nullptr;
};

class CPlainStore final : public IStore {
public:
    explicit CPlainStore(const std::string& folder) : m_folder(folder + "/plain") {}
    const char* GetName() const override { return "plain files"; }
    void Fill() override {
        for (uint32_t i = 0; i < 256; ++i) std::filesystem::create_directories(GetPath(i).parent_path());
        for (uint32_t i = 1; i <= FILES; ++i) {
            const auto file = DiskFileOpen(GetPath(i), DISK_FILE_CREATE);
            ASSERT(file && (*file)->Write(0, MakeBytes(i, 0)));
        }
    }
    void Open() override {}
    ByteArray Read(uint32_t fileId) override { return *FileRead(FilePath::FromDisk(GetPath(fileId))); }
    void Replace(uint32_t fileId, std::span<const std::byte> bytes) override {
        ASSERT(FileWrite(FilePath::FromDisk(GetPath(fileId)), bytes));
    }

private:
    std::filesystem::path GetPath(uint32_t fileId) const {
        return m_folder + "/" + std::to_string(fileId % 256) + "/" + std::to_string(fileId);
    }
    std::string m_folder;
};

double Median(std::vector<double>& values) {
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

template <class Function>
double Seconds(Function&& function) {
    const auto start = std::chrono::steady_clock::now();
    function();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}  // namespace

int main() {
    const std::string folder = std::filesystem::temp_directory_path() / "tessarine-archive-bench";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::vector<std::unique_ptr<IStore>> stores;
    stores.push_back(std::make_unique<CArchiveStore>(folder));
    stores.push_back(std::make_unique<CLmdbStore>(folder));
    stores.push_back(std::make_unique<CSqliteStore>(folder));
    stores.push_back(std::make_unique<CPlainStore>(folder));

    const auto report = [&](const char* what, const std::vector<double>& seconds, double unit,
                            const char* unitName) {
        for (size_t i = 0; i < stores.size(); ++i)
            BenchReport(StrPrintf("%s, %s", what, stores[i]->GetName()), seconds[i] / unit, unitName,
                        i ? seconds[i] / seconds[0] : 0, "times as long as the archive");
    };
    std::vector<double> fill, open;
    for (auto& store : stores) fill.push_back(Seconds([&] { store->Fill(); }));
    report("Store 100,000 files", fill, 1, "s");
    for (auto& store : stores)
        open.push_back(BenchSeconds([&] {
            store->Open();
            store->Read(1);
        }));
    report("Open and read one file", open, 1e-3, "ms");

    std::vector<double> read(stores.size(), 1e9);
    for (int round = 0; round < 10; ++round)  // the first ones warm up
        for (size_t i = 0; i < stores.size(); ++i)
            read[i] = std::min(read[i], Seconds([&] {
                                            for (uint32_t k = 0; k < FILES; ++k)
                                                BenchKeep(stores[i]->Read(1 + s_random() % FILES));
                                        }) / FILES);
    report("Read a file at random, warm", read, 1e-6, "us");

    // All take turns, so that what else happens on the machine hits them alike.
    constexpr uint32_t REPLACES = 1500;
    std::vector<std::vector<double>> replace(stores.size());
    std::vector<double> sync, replaceMedian;
    const auto plain = DiskFileOpen(folder + "/sync", DISK_FILE_CREATE);
    ByteArray zeros;
    zeros.SetCount(64 << 20);
    ASSERT(plain && (*plain)->Write(0, zeros) && (*plain)->Sync());
    for (uint32_t k = 0; k < REPLACES; ++k) {
        const uint32_t fileId = 1 + s_random() % FILES;
        const auto bytes = MakeBytes(fileId, k + 1);
        sync.push_back(
            Seconds([&] { ASSERT((*plain)->Write(s_random() % 15'000 * 4096, bytes) && (*plain)->Sync()); }));
        for (size_t i = 0; i < stores.size(); ++i)
            replace[i].push_back(Seconds([&] { stores[i]->Replace(fileId, bytes); }));
    }
    const double average = std::accumulate(replace[0].begin(), replace[0].end(), 0.0) / REPLACES;
    const double syncAverage = std::accumulate(sync.begin(), sync.end(), 0.0) / REPLACES;
    for (auto& times : replace) replaceMedian.push_back(Median(times));
    report("Replace a file for good", replaceMedian, 1e-6, "us");
    BenchReport("  write in place and fdatasync", Median(sync) * 1e6, "us", replaceMedian[0] / Median(sync),
                "times that for the archive");
    BenchReport("  the same on average", syncAverage * 1e6, "us", average / syncAverage,
                "times that for the archive");

    stores.clear();
    std::filesystem::remove_all(folder);
}
