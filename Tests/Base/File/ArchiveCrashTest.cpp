// What is left of an archive when the power goes or the disk fails.
#include <gtest/gtest.h>

#include <map>
#include <optional>

#include "Base/File/ArchiveStore.h"
#include "Tests/Base/File/SimulatedDisk.h"

namespace {

using Files = std::map<FilePath, ByteArray>;

constexpr FileId FILE_IDS = 125;

// Whether the archive holds exactly these files.
bool Holds(CArchive& archive, const Files& files) {
    size_t count = 0;
    for (FileId fileId = 1; fileId <= FILE_IDS; ++fileId)
        for (uint32_t stream = 0; stream < 2; ++stream)
            count += archive.Find(FilePath(fileId, stream)).has_value();
    return count == files.size() && std::all_of(files.begin(), files.end(), [&](const auto& file) {
               const auto bytes = archive.Read(file.first);
               return bytes && bytes->Count() == file.second.Count() &&
                      !std::memcmp(bytes->data(), file.second.data(), bytes->Count());
           });
}

ByteArray MakeRandom(std::mt19937& random, size_t size) {
    ByteArray bytes;
    bytes.SetCount(size);
    const uint32_t range = size > 20'000 || random() % 2 ? 256 : 3;  // some pack well
    for (std::byte& byte : bytes) byte = std::byte(random() % range);
    return bytes;
}

// Changes an archive in all ways that it treats differently, and knows what must be in it.
class CSession {
public:
    CSession(SimulatedDisk& disk, uint32_t seed) : m_disk(disk), m_random(seed) {}

    // Opens the archive, or creates it. A killed program doesn't close it.
    void Run(int stepCount, bool isKilled) {
        auto file = std::make_unique<CSimulatedDiskFile>(m_disk);
        CSimulatedDiskFile& programFile = *file;
        const auto archive = HandleCreate<CArchive>("test.dat", std::move(file), true);
        m_archive = HandleGetObject(archive);
        const bool isNew = m_commits.empty();
        const auto opened = isNew ? m_archive->Create() : m_archive->Load();
        if (isNew && !opened) {
            // Who creates an archive deletes the file again when that fails.
            m_disk.seen.Clear();
            m_disk.actions.Clear();
            return;
        }
        if (isNew) m_commits.push_back({0, m_disk.actions.Count(), {}});
        ASSERT_TRUE(opened);
        m_isAutoCommit = false;
        // What a killed program hadn't committed is gone.
        const CommitRecord* commit = FindHeld(*m_archive, m_disk.actions.Count());
        ASSERT_TRUE(commit);
        m_files = commit->files;
        for (int step = 0; step < stepCount; ++step) Step();
        if (isKilled) return programFile.Kill();
        Commit([&] { return m_archive->Commit(); });
    }

    // Whether a power cut before this action may leave the archive so: as the last finished commit made it,
    // or one that had begun since.
    bool MayHold(CArchive& archive, size_t action) const { return FindHeld(archive, action); }
    bool IsCreated(size_t action) const { return m_commits[0].end <= action; }

private:
    struct CommitRecord {
        size_t begin, end;
        Files files;
    };

    const CommitRecord* FindHeld(CArchive& archive, size_t action) const {
        for (size_t i = m_commits.size(); i-- > 0;) {
            if (m_commits[i].begin <= action && Holds(archive, m_commits[i].files)) return &m_commits[i];
            if (m_commits[i].end <= action) break;
        }
        return nullptr;
    }
    void Step() {
        const FilePath path(1 + m_random() % 12, m_random() % 2);
        switch (m_random() % 20) {
            case 0: return Commit([&] { return m_archive->SetAutoCommit(m_isAutoCommit = !m_isAutoCommit); });
            case 1:
            case 2: return Change(path, {});
            case 3:
            case 4:
            case 5: return Commit([&] { return m_archive->Commit(); });
            case 6:
                // More than one record can name.
                if (!m_isAutoCommit)
                    for (FileId fileId = 20; fileId <= FILE_IDS; ++fileId) Change(fileId, MakeBytes(20));
                return;
            case 7:
                // So much that it is synced before its record is written. It goes soon, since it takes long
                // to check.
                Change(path, MakeBytes(1'100'000));
                Commit([&] { return m_archive->Commit(); });
                return Change(path, {});
            case 8:
                if (!m_files.empty()) return Change(path, m_files.begin()->second);
                return;
            default: return Change(path, MakeBytes(m_random() % 12'000));
        }
    }
    ByteArray MakeBytes(size_t size) { return MakeRandom(m_random, size); }

    // Without bytes the file is deleted.
    void Change(const FilePath& path, std::optional<ByteArray> bytes) {
        Files changed = m_files;
        if (bytes)
            changed[path] = *bytes;
        else
            std::erase_if(changed, [&](const auto& file) {
                return file.first == path ||
                       (!path.GetStream() && file.first.GetFileId() == path.GetFileId());
            });
        const auto change = [&] { return bytes ? m_archive->Write(path, *bytes) : m_archive->Delete(path); };
        if (m_isAutoCommit) {
            Commit(change, changed);
        } else if (change()) {
            m_files = changed;
        }
        // What failed has changed nothing, or waits for the next commit.
        if (!Holds(*m_archive, m_files)) {
            m_files = changed;
            ASSERT_TRUE(Holds(*m_archive, m_files));
        }
    }
    template <class Function>
    void Commit(Function&& function, std::optional<Files> files = {}) {
        const size_t begin = m_disk.actions.Count();
        m_commits.push_back({begin, SIZE_MAX, files ? *files : m_files});
        if (!function()) return;
        m_commits.back().end = m_disk.actions.Count();
        m_files = m_commits.back().files;
    }

    SimulatedDisk& m_disk;
    std::mt19937 m_random;
    CArchive* m_archive = nullptr;
    bool m_isAutoCommit = false;
    Files m_files;
    std::vector<CommitRecord> m_commits;
};

// A program that opens the archive, and is killed at the end of the scope.
class CProgram {
public:
    explicit CProgram(SimulatedDisk& disk) {
        auto file = std::make_unique<CSimulatedDiskFile>(disk);
        m_file = file.get();
        m_archive = HandleCreate<CArchive>("test.dat", std::move(file), true);
        const auto opened = disk.seen.IsEmpty() ? (*this)->Create() : (*this)->Load();
        EXPECT_TRUE(opened);
    }
    ~CProgram() { m_file->Kill(); }
    CArchive& operator*() const { return *HandleGetObject(m_archive); }
    CArchive* operator->() const { return &**this; }

private:
    CSimulatedDiskFile* m_file;
    THandle<CArchive> m_archive;
};

ByteArray Filled(size_t size, char value) {
    ByteArray bytes;
    bytes.SetCount(size);
    std::fill(bytes.begin(), bytes.end(), std::byte(value));
    return bytes;
}

// How many of the states that power cuts could leave are not what was committed.
size_t CountBadStates(const SimulatedDisk& disk, const CSession& session, size_t firstAction = 0) {
    std::mt19937 random(7);
    size_t badCount = 0;
    ForEachPowerCut(disk, firstAction, random, [&](size_t action, SimulatedDisk& left) {
        const auto archive =
            HandleCreate<CArchive>("test.dat", std::make_unique<CSimulatedDiskFile>(left), false);
        CArchive& object = *HandleGetObject(archive);
        badCount += object.Load() ? !session.MayHold(object, action) : session.IsCreated(action);
    });
    return badCount;
}

}  // namespace

TEST(ArchiveCrash, HoldsWhatWasCommittedAfterAnyPowerCut) {
    for (uint32_t seed = 0; seed < 4; ++seed) {
        SimulatedDisk disk;
        CSession session(disk, seed);
        for (const bool isKilled : {true, false, true}) session.Run(20, isKilled);
        EXPECT_EQ(CountBadStates(disk, session), 0u) << "seed " << seed;
    }
}

TEST(ArchiveCrash, ADiskThatDoesNotSyncShows) {
    SimulatedDisk disk;
    disk.ignoresSync = true;
    CSession session(disk, 1);
    session.Run(20, false);
    EXPECT_GT(CountBadStates(disk, session), 0u);
}

TEST(ArchiveCrash, GoesOnAfterAnyFailureOfTheDisk) {
    constexpr uint32_t SEED = 3;
    SimulatedDisk healthy;
    CSession(healthy, SEED).Run(15, false);
    for (const size_t failureCount : {1, 4, 1000}) {
        for (size_t first = 0; first < healthy.actions.Count(); ++first) {
            SimulatedDisk disk;
            disk.failFrom = first;
            disk.failTo = first + failureCount;
            CSession session(disk, SEED);
            session.Run(15, false);
            disk.failTo = 0;
            session.Run(5, false);
            ASSERT_EQ(CountBadStates(disk, session, disk.actions.Count()), 0u)
                << failureCount << " failures from action " << first;
        }
    }
}

TEST(ArchiveCrash, RecoveryKeepsAContentThatMovedToAnotherFile) {
    SimulatedDisk disk;
    const ByteArray moved = Filled(3000, 'm');
    {
        CProgram program(disk);
        ASSERT_TRUE(program->Write(1, moved) && program->Commit());
        ASSERT_TRUE(program->Write(2, moved) && program->Delete(1) && program->Commit());
    }
    CProgram program(disk);
    for (FileId fileId = 3; fileId < 100; ++fileId)
        ASSERT_TRUE(program->Write(fileId, Filled(3000, static_cast<char>(fileId))) && program->Commit());
    EXPECT_TRUE(program->Read(2) && *program->Read(2) == moved);
}

// The program tries again what it did before the power cut, and puts the missing bytes where they belong.
TEST(ArchiveCrash, ACommitThatWasCutOffNeverComesBack) {
    const ByteArray first = Filled(3000, '1'), second = Filled(3000, '2');
    SimulatedDisk disk;
    CProgram program(disk);
    SimulatedDisk left;
    left.seen = disk.seen;
    const size_t start = disk.actions.Count();
    ASSERT_TRUE(program->Write(1, first) && program->Write(2, second) && program->Commit());
    for (const auto& [offset, bytes, isSync] : std::span(disk.actions).subspan(start))
        if (bytes.IsEmpty() || bytes[0] != first[0]) SimulatedDisk::Apply(left.seen, offset, bytes);
    {
        const CProgram next(left);
        EXPECT_TRUE(Holds(*next, {}));
        ASSERT_TRUE(next->Write(1, first));
    }
    EXPECT_TRUE(Holds(*CProgram(left), {}));
}

// As by a copy that broke off, behind one copy of the tables at least. The file grows again over the lost
// places.
TEST(ArchiveCrash, AnArchiveThatWasCutOffKeepsWhatIsStoredSince) {
    constexpr FileId LARGE = 1000;
    for (uint32_t seed = 0; seed < 60; ++seed) {
        std::mt19937 random(seed);
        SimulatedDisk disk;
        Files files;
        const auto store = [&](CArchive& archive, FileId first, CArchive::ECommit kind) {
            for (FileId fileId = first; fileId < first + 40; ++fileId) {
                files[fileId] = MakeRandom(random, random() % 20'000);
                ASSERT_TRUE(archive.Write(fileId, files[fileId]));
                if (random() % 4) continue;
                ASSERT_TRUE(archive.Commit(random() % 4 ? CArchive::COMMIT_CHANGES : kind));
            }
            ASSERT_TRUE(archive.Commit(kind));
        };
        const ByteArray large = MakeRandom(random, 1'000'000);
        {
            // Both copies of the tables come to stand where the large file was, before all others.
            const CProgram program(disk);
            ASSERT_TRUE(program->Write(LARGE, large));
            for (const FileId first : {1, 41, 81, 121}) store(*program, first, CArchive::COMMIT_ALL);
            ASSERT_TRUE(program->Delete(LARGE));
            for (int i = 0; i < 5; ++i) ASSERT_TRUE(program->Commit(CArchive::COMMIT_ALL));
        }

        ArchiveHeaderBlock header = {};
        for (const uint32_t block : ARCHIVE_HEADER_BLOCKS) {
            ArchiveHeaderBlock copy;
            std::memcpy(&copy, &disk.seen[size_t(block) * ARCHIVE_BLOCK], sizeof(copy));
            if (copy.header.checkpoint > header.header.checkpoint) header = copy;
        }
        const ArchiveRun tables = header.header.tables;
        const size_t needed = std::min(tables.first, header.spare.run.first) + tables.count;
        disk.seen.SetCount((needed + random() % (disk.seen.Count() / ARCHIVE_BLOCK - needed)) *
                           ARCHIVE_BLOCK);

        files.clear();
        // These programs are killed before they write tables of their own accord.
        for (const FileId first : {121, 161, 201}) {
            const CProgram program(disk);
            files[LARGE + first] = large;
            ASSERT_TRUE(program->Write(LARGE + first, large));
            store(*program, first, CArchive::COMMIT_CHANGES);
        }
        const CProgram program(disk);
        for (const auto& [path, bytes] : files) {
            const auto read = program->Read(path);
            ASSERT_TRUE(read && *read == bytes) << "seed " << seed << ": " << path.GetDisplayName();
        }
    }
}
