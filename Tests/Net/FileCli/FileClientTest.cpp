// The file client against the sandbox's file server, over real sockets on loopback.
#include <gtest/gtest.h>

#include "Tests/Net/FileCli/FileWorld.h"

namespace {

using FileIds = TArray<FileId>;

constexpr uint32_t LONG_MS = 20'000;

struct FileClient : testing::Test, FileWorld {
    // With one thread, so that `stored` tells the order.
    CFileClient& Start() {
        const auto note = [this](FileId fileId, ByteArray&) {
            stored.Add(fileId);
            return Result<void>();
        };
        client.emplace(loop, Describe({note}));
        client->SetThreadCount(1);
        return *client;
    }
    void AddFiles(FileId first, uint32_t count, size_t size) {
        for (uint32_t i = 0; i < count; ++i) files[first + i] = {size};
    }
    size_t GetPlace(FileId fileId) const {
        return static_cast<size_t>(std::ranges::find(stored, fileId) - stored.begin());
    }

    FileIds stored;
};

}  // namespace

TEST_F(FileClient, AFileComesAfterWhatItDependsOn) {
    files = {{100, {300'000, {101, 102, 999}}},
             {101, {0, {103}}},
             {102, {50, {103}}},
             {103, {70'000}},
             {104, {9, {105}}},
             {105, {9, {104}}},
             {106, {}}};
    Serve();
    Start().Want(FileIds{100, 104, 998, FILE_ID_INDEX}, FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_EQ(GetArrived(), (FileIds{100, 101, 102, 103, 104, 105}));
    EXPECT_LT(GetPlace(103), std::min(GetPlace(101), GetPlace(102)));
    EXPECT_LT(std::max(GetPlace(101), GetPlace(102)), GetPlace(100));
    EXPECT_LT(GetPlace(100), stored.Count());
    EXPECT_EQ(client->GetStatus().wantedFiles + client->GetStatus().failedFiles, 0u);

    // In a later session a file that is there brings back what it has lost, and nothing else.
    ASSERT_TRUE(FileDelete(103));
    const uint64_t sentBytes = server->GetSentBytes();
    Start().Want(FileIds{100, 104}, FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_TRUE(FileExists(103));
    EXPECT_EQ(server->GetSentBytes() - sentBytes, 70'000u);
    EXPECT_EQ(client->GetStatus().wantedFiles, 0u);
}

TEST_F(FileClient, ExpandersChangeFilesAndAddStreams) {
    AddFiles(100, 2, 100);
    Serve();
    const auto expand = [](FileId fileId, ByteArray& bytes) -> Result<void> {
        if (fileId == 101) return Fail("it is of no use");
        TRY(FileWrite({fileId, 1}, bytes));
        bytes.SetCount(7);
        return {};
    };
    client.emplace(loop, Describe({expand})).Want(GetFileIds(), FILE_PRIORITY_LOW);
    loop.Settle();
    EXPECT_EQ(FileRead(100)->Count(), 7u);
    EXPECT_EQ(*FileRead({100, 1}), GetBytes(100));
    EXPECT_EQ(GetArrived(), FileIds{101});
}

TEST_F(FileClient, ANewVersionReplacesTheOldWithItsStreams) {
    AddFiles(100, 4, 1000);
    Serve();
    Start().Want(FileIds{100, 101, 102}, FILE_PRIORITY_NORMAL);
    loop.Settle();
    for (const FileId fileId : {3, 100, 101}) ASSERT_TRUE(FileWrite({fileId, 1}, GetBytes(100)));

    // The server is replaced while the client runs.
    files[100].version = files[103].version = 2;
    files.erase(102);
    Serve();
    loop.Advance(LONG_MS);
    EXPECT_EQ(GetArrived(), (FileIds{100, 101}));
    EXPECT_FALSE(FileExists({100, 1}) || FileExists(102));
    EXPECT_TRUE(FileExists({101, 1}) && FileExists({3, 1}));
    EXPECT_EQ(server->GetSentBytes(), 1000 + files.size() * sizeof(FileIndexEntry));
}

TEST_F(FileClient, DamageToItsOwnNotesCostsNoGoodFile) {
    files = {{100, {5000, {101}}}, {101, {6000}}};
    Serve();
    Start().Want(GetFileIds(), FILE_PRIORITY_NORMAL);
    loop.Settle();
    ASSERT_TRUE(FileWrite({100, 1}, GetBytes(100)));

    // Without the index, the files themselves tell their versions.
    Damage(FILE_ID_INDEX);
    files[101].version = 2;
    Serve();
    Start().Want(GetFileIds(), FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_EQ(GetArrived(), GetFileIds());
    EXPECT_EQ(server->GetSentBytes(), 6000 + files.size() * sizeof(FileIndexEntry));

    // Who doesn't know any more what a file depends on asks again, and has the file until then.
    Damage({100, 0x10000});
    server->GetLine().Lie([](FileMsgBegin& begin) { begin.hash[0] ^= std::byte(1); });
    Start().Want(FileIds{100}, FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_EQ(client->GetStatus().failedFiles, 1u);
    EXPECT_EQ(GetArrived(), GetFileIds());
    EXPECT_TRUE(FileExists({100, 1}));
    server->GetLine().lie = nullptr;
    client->Want(FileIds{100}, FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_EQ(GetArrived(), GetFileIds());
    EXPECT_TRUE(ArchiveVerify({}).IsEmpty());
}

TEST_F(FileClient, UrgentFilesOvertakeAndOthersCanBeHeldOrCancelled) {
    constexpr FileId URGENT = 100, HELD = 101, CANCELLED = 102, KEPT = 103, BULK = 200;
    AddFiles(URGENT, 4, 100);
    AddFiles(BULK, 40, 1 << 20);
    Serve().delayMs = 50;
    Start();
    loop.Advance(1000);
    const FileIds all = GetFileIds();
    client->Want(std::span(all).subspan(4), FILE_PRIORITY_LOW);
    client->Want(FileIds{KEPT}, FILE_PRIORITY_LOW);
    client->Want(FileIds{CANCELLED, KEPT}, FILE_PRIORITY_LOW, true);
    loop.Advance(10);
    client->Want(FileIds{URGENT}, FILE_PRIORITY_HIGH);
    client->CancelAll();
    loop.Advance(150);
    EXPECT_LT(GetPlace(URGENT), std::min<size_t>(stored.Count(), 30));

    client->Want(FileIds{HELD}, FILE_PRIORITY_LOW);
    loop.Settle();
    client->SetLowestPriority(FILE_PRIORITY_NORMAL);
    loop.Advance(LONG_MS);
    EXPECT_FALSE(FileExists(HELD));
    client->SetLowestPriority(FILE_PRIORITY_LOW);
    loop.Advance(LONG_MS);
    EXPECT_EQ(GetArrived().Count(), files.size() - 1);
    EXPECT_FALSE(FileExists(CANCELLED));
}

TEST_F(FileClient, GoesOnWhereTheLineWasCut) {
    files = {{100, {150'000, {101}}}, {101, {40}}};
    CBadLine& line = Serve();
    for (uint64_t cut = 0; cut < 160'000; cut += cut < 400 ? 13 : 29'000) {
        line.cutAfterBytesOut = cut;
        Start().Want(FileIds{100}, FILE_PRIORITY_NORMAL);
        loop.Advance(1000);
        ASSERT_EQ(GetArrived(), GetFileIds()) << cut;
        EXPECT_LE(client->GetStatus().link.receivedBytes, 150'040 + 2 * sizeof(FileIndexEntry)) << cut;
        for (const FileId fileId : {100u, 101u, FILE_ID_INDEX}) ASSERT_TRUE(FileDelete(fileId));
    }
}

TEST_F(FileClient, ASlowServerIsAskedAgain) {
    files = {{100, {}}};
    CBadLine& line = Serve();
    line.Stall(10 * 60'000);
    Start().Want(FileIds{100}, FILE_PRIORITY_NORMAL);
    loop.Advance(10'000);
    // One that welcomes its clients, but leaves their requests unanswered.
    line.Stall(0);
    line.lie = [](const MsgDef& def, ByteArray& bytes) {
        if (def.id.code != MSG_DEF<FileMsgWelcome>.id.code) bytes.Clear();
    };
    loop.Advance(60'000);
    line.lie = nullptr;
    loop.Advance(60'000);
    EXPECT_EQ(GetArrived(), GetFileIds());
}

TEST_F(FileClient, KilledAHundredTimesItEndsWithTheServersFiles) {
    AddFiles(100, 400, 20'000);
    files[500] = {9 << 20, {100, 499}};
    const uint64_t totalBytes = 400 * 20'000 + files[500].size;
    CBadLine& line = Serve();
    uint64_t receivedBytes = 0;
    for (uint32_t life = 0; life < 100; ++life) {
        line.Stall(0);
        line.cutAfterBytesOut = totalBytes / 100 + life * 97;
        Start().Want(GetFileIds(), FILE_PRIORITY_NORMAL);
        loop.Settle();
        // Some lives end before their first commit.
        line.Stall(LONG_MS);
        if (life % 10) loop.Advance(300);
        receivedBytes += client->GetStatus().link.receivedBytes;
        KillClient();
        line.Cut();
    }
    line.Stall(0);
    line.cutAfterBytesOut.reset();
    EXPECT_GT(GetArrived().Count(), 100u);
    Start().Want(GetFileIds(), FILE_PRIORITY_NORMAL);
    loop.Settle();
    EXPECT_EQ(GetArrived(), GetFileIds());
    EXPECT_TRUE(ArchiveVerify({}).IsEmpty());
    EXPECT_LT(receivedBytes + client->GetStatus().link.receivedBytes, totalBytes * 9 / 8);
}

TEST_F(FileClient, AFullDiskPausesTheDownload) {
    AddFiles(100, 50, 100'000);
    diskBytes = 2 << 20;
    Serve();
    Start().Want(GetFileIds(), FILE_PRIORITY_NORMAL);
    loop.Advance(10 * 60'000);
    EXPECT_TRUE(client->GetStatus().isDiskFull);
    diskBytes = UINT64_MAX;
    loop.Advance(LONG_MS);
    EXPECT_FALSE(client->GetStatus().isDiskFull);
    EXPECT_EQ(GetArrived(), GetFileIds());
}

TEST_F(FileClient, NoLieGetsIntoTheArchive) {
    files = {{100, {100'000}}};
    const auto lieAboutFile = [this](auto change) {
        server->GetLine().Lie([change](FileMsgBegin& begin) {
            if (begin.fileId == 100) change(begin);
        });
    };
    const std::function<void()> lies[] = {
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.hash[0] ^= std::byte(1); }); },
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.fileId = 3; }); },
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.size = UINT32_MAX; }); },
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.size -= 10; }); },
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.size += 10; }); },  // so the rest never comes
        [&] { lieAboutFile([](FileMsgBegin& begin) { begin.offset += 10; }); },
        [&] { server->GetLine().Lie([](FileMsgWelcome& welcome) { welcome.indexHash = {}; }); },
    };
    for (const auto& lie : lies) {
        SCOPED_TRACE(&lie - lies);
        Serve();
        lie();
        Start().Want(FileIds{100}, FILE_PRIORITY_NORMAL);
        loop.Advance(LONG_MS);
        EXPECT_TRUE(!FileExists(100) || GetArrived() == GetFileIds());
        EXPECT_FALSE(FileExists(3));
        EXPECT_LT(server->GetSentBytes(), 1'000'000u);

        server->GetLine().lie = nullptr;
        client->Want(FileIds{100}, FILE_PRIORITY_NORMAL);
        loop.Advance(3 * 60'000);
        EXPECT_EQ(GetArrived(), GetFileIds());
        ASSERT_TRUE(FileDelete(100));
    }
}

TEST(FileIndex, NamesNoFileOfTheClientsOwn) {
    const auto isRead = [](std::initializer_list<FileId> fileIds) {
        TArray<FileIndexEntry> entries;
        for (const FileId fileId : fileIds) entries.Add({fileId, FILE_STAGE_START, 1});
        return bool(CFileIndex::Read(std::as_bytes(std::span(entries))));
    };
    EXPECT_TRUE(isRead({16, 17}));
    EXPECT_FALSE(isRead({3, 17}) || isRead({17, FILE_ID_INDEX}) || isRead({17, 16}) || isRead({17, 17}));
}
