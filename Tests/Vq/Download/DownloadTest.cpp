#include "Vq/Download/Download.h"

#include <gtest/gtest.h>

#include "Base/Rtl/Log.h"
#include "Engine/Event/EventContext.h"
#include "Tests/Net/FileCli/FileWorld.h"
#include "Vq/Alert/Alert.h"
#include "Vq/Download/DownloadTracker.h"
#include "Vq/Download/DownloadUpdate.h"

namespace {

using FileIds = TArray<FileId>;

std::string s_called;
void OnAwaited() { s_called += "awaited "; }
void OnAll() { s_called += "all "; }

struct Download : testing::Test, FileWorld {
    Download() {
        AlertSetUnattended();
        s_called.clear();
        files = {{100, {.stage = FILE_STAGE_START}},
                 {101, {.stage = FILE_STAGE_PREGAME}},
                 {102, {5000, {103}}},
                 {103, {3000}},
                 {104, {}}};
        Serve();
    }

    Result<EDownloadUpdate> Update(bool wantsAll = false) {
        const auto wait = [this](const DownloadStats&, bool) {
            loop.Advance(100);
            return true;
        };
        return DownloadUpdate(downloader, {wantsAll, wait});
    }
    ~Download() override { LogRemoveSink(sink); }
    // How many alerts and other lines for the player begin so.
    size_t CountTold(std::string_view start) const {
        return static_cast<size_t>(
            std::ranges::count_if(told, [&](const auto& line) { return line.starts_with(start); }));
    }
    // Returns the callbacks that it called.
    std::string RunFrame(uint32_t ms = 200) {
        loop.Advance(ms);
        context.Step();
        DownloadPoll();
        return std::exchange(s_called, {});
    }

    TArray<std::string> told;
    const int sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity == LOG_PLAYER) told.Emplace(line);
    });
    EventContext context{{.interactive = true}};
    const EventScope scope{context};
    CDownloader downloader{loop, Describe()};
    const CDownloads downloads{&downloader};
};

}  // namespace

TEST_F(Download, TheStartFetchesItsFilesOrAll) {
    ASSERT_EQ(*Update(), DOWNLOAD_UPDATE_DONE);
    EXPECT_EQ(GetArrived(), FileIds{100});
    DownloadSetMode(DOWNLOAD_MODE_PREGAME);
    RunFrame();
    EXPECT_EQ(GetArrived(), (FileIds{100, 101}));
    ASSERT_EQ(*Update(true), DOWNLOAD_UPDATE_DONE);
    EXPECT_EQ(GetArrived(), GetFileIds());
}

TEST_F(Download, TheStartSaysWhyItFails) {
    server->SetOldestBuild(UINT32_MAX);
    EXPECT_EQ(*Update(), DOWNLOAD_UPDATE_OLD_BUILD);
    server.reset();
    loop.Advance(1000);
    const std::string failure(Update().Error());
    EXPECT_TRUE(failure.starts_with("Unable To Connect"));
    EXPECT_NE(failure.find(StrPrintf("127.0.0.1:%u", port->GetHost().port)), failure.npos) << failure;
    Serve().Lie([](FileMsgBegin& begin) { begin.hash[0] ^= std::byte(1); });
    loop.Advance(30'000);
    EXPECT_TRUE(Update().Error().starts_with("Download failed!"));
}

TEST_F(Download, CallbacksRunOnceTheirListIsThrough) {
    ASSERT_TRUE(Update());
    RunFrame();
    DownloadRunWhenComplete(OnAll, DOWNLOAD_LIST_ALL);
    EXPECT_EQ(std::exchange(s_called, {}), "all ");

    server->GetLine().delayMs = 200;
    DownloadSetMode(DOWNLOAD_MODE_LOADING);
    DownloadTrackBegin(DOWNLOAD_TRACK_LOADING_SCREEN);
    DownloadRequest(104, DOWNLOAD_FLAG_LOW_PRIORITY);
    DownloadRequest(102);
    DownloadRunWhenComplete(OnAll, DOWNLOAD_LIST_ALL);
    for (int i = 0; i < 2; ++i) DownloadRunWhenComplete(OnAwaited, DOWNLOAD_LIST_AWAITED);
    EXPECT_EQ(RunFrame(700), "");  // the file is there, but not yet what it depends on
    EXPECT_EQ(DownloadGetStats().state, DOWNLOAD_STATE_DOWNLOADING);
    EXPECT_EQ(DownloadGetStats().remainingFiles, 2u);
    EXPECT_EQ(RunFrame(5000), "awaited ");
    const DownloadStats stats = DownloadGetStats();
    EXPECT_TRUE(stats.state == DOWNLOAD_STATE_LOADING && stats.percent == 100 && stats.receivedBytes == 8000);
    EXPECT_EQ(DownloadGetStats().changeCount, stats.changeCount);

    DownloadSetMode(DOWNLOAD_MODE_GAME);
    EXPECT_EQ(RunFrame(5000), "all ");
    EXPECT_FALSE(DownloadHasRequested());

    // Cancelled files are not taken for arrived ones.
    DownloadSetPaused(true);
    DownloadRequest(101, DOWNLOAD_FLAG_LOW_PRIORITY | DOWNLOAD_FLAG_CANCELABLE);
    DownloadRunWhenComplete(OnAll, DOWNLOAD_LIST_ALL);
    EXPECT_EQ(RunFrame(5000), "");
    DownloadCancelAll();
    DownloadSetPaused(false);
    EXPECT_EQ(RunFrame(5000), "");
    EXPECT_FALSE(FileExists(101));
}

TEST(DownloadTracker, TellsHowFarLoadingIsWhereNothingIsDownloaded) {
    constexpr uint32_t USUAL_MS = 10'000;
    const FileClientStatus status = {.hasIndex = true};
    CDownloadTracker tracker(status, 0, USUAL_MS);
    uint32_t percent = 0;
    for (uint32_t ms = 1000; ms <= USUAL_MS; ms += 1000) {
        EXPECT_GT(tracker.Update(status, ms).percent, percent);
        percent = tracker.Update(status, ms).percent;
    }
    EXPECT_LT(tracker.Update(status, 100 * USUAL_MS).percent, 100u);
}

TEST_F(Download, AFullDiskIsToldOnceThoughSmallFilesStillFit) {
    files[105] = {8 << 20};
    Serve();
    ASSERT_TRUE(Update());
    diskBytes = 4 << 20;
    DownloadRequest(105, DOWNLOAD_FLAG_LOW_PRIORITY);
    for (const FileId small : {101, 103, 104}) {
        for (int i = 0; i < 50; ++i) RunFrame();
        DownloadRequest(small);
    }
    diskBytes = UINT64_MAX;
    RunFrame(10'000);
    EXPECT_TRUE(FileExists(105));
    EXPECT_EQ(CountTold("The disk is full"), 1u);
}

TEST_F(Download, DamagedFilesComeAnewForWhoReadsThem) {
    files[105] = {.size = 300'000};
    files[106] = {};
    Serve();
    ASSERT_TRUE(Update(true));
    for (const FileId fileId : {100, 102, 105}) Damage(fileId);
    const auto read = [&](FileId fileId, bool isDiskAtFault) {
        CPendingFile file(fileId);
        for (int frame = 0; frame < 500; ++frame) {
            if (isDiskAtFault && FileExists(fileId)) Damage(fileId);
            if (file.Wait() == FILE_READY) {
                const HFile opened = file.Take();
                return ByteArray(FileLockData(opened));
            }
            RunFrame(20);
        }
        ADD_FAILURE() << "It waits without end";
        return ByteArray();
    };
    for (const FileId fileId : {100, 101, 102, 105}) EXPECT_EQ(read(fileId, false), GetBytes(fileId));
    EXPECT_TRUE(told.IsEmpty());

    // What comes damaged again and again is given up, and the player learns of it once.
    const uint64_t sentBytes = server->GetSentBytes();
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(read(106, true).IsEmpty());
    RunFrame();
    EXPECT_EQ(server->GetSentBytes() - sentBytes, 300u);
    EXPECT_EQ(CountTold("Some of the game's data on this computer is damaged"), 1u);
}

TEST_F(Download, WhoseServerIsGoneLearnsThatHisDataAreDamaged) {
    ASSERT_TRUE(Update(true));
    server.reset();
    Damage(104);
    EXPECT_EQ(CPendingFile(104).Wait(), FILE_FETCHING);
    for (int i = 0; i < 100; ++i) RunFrame(1000);
    EXPECT_EQ(CountTold("Some of the game's data on this computer is damaged"), 1u);
    Serve();
    for (int i = 0; i < 100; ++i) RunFrame(1000);
    EXPECT_EQ(GetArrived(), GetFileIds());
}

TEST_F(Download, WhoWaitsForAFileGetsIt) {
    ASSERT_TRUE(Update());
    CPendingFile served(102), unknown(999);
    EXPECT_EQ(served.Wait(), FILE_FETCHING);
    EXPECT_EQ(unknown.Wait(), FILE_MISSING);
    RunFrame();
    EXPECT_EQ(served.Wait(), FILE_READY);

    server->GetLine().Lie([](FileMsgBegin& begin) { begin.hash = {}; });
    CPendingFile damaged(104);
    EXPECT_EQ(damaged.Wait(), FILE_FETCHING);
    RunFrame();
    EXPECT_EQ(damaged.Wait(), FILE_MISSING);
}
