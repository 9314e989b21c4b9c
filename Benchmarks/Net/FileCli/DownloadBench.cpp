// Filling an archive over loopback, beside only storing the same files, and what the game feels of it.
#include <atomic>
#include <filesystem>
#include <random>
#include <thread>

#include "Base/Rtl/Time.h"
#include "Benchmarks/Bench.h"
#include "Net/FileCli/FileClient.h"
#include "Sandbox/Server/File/FileServer.h"

namespace {

constexpr FileId FIRST = 0x1000;
constexpr uint32_t FILES = 20'000;

// Mostly a few kilobytes, some a megabyte. Half of them pack well, as models do; the others don't, like
// sounds.
TArray<ByteArray> MakeFiles() {
    std::mt19937_64 random(1);
    std::lognormal_distribution<double> sizes(9.2, 1.3);
    TArray<ByteArray> files;
    for (uint32_t i = 0; i < FILES; ++i) {
        TArray<uint64_t> words;
        for (auto left = static_cast<size_t>(sizes(random) / 8) + 1; left; --left)
            words.Add(i % 2 ? random() : random() & 0x0101'0303'0F0F'0107);
        files.Emplace(std::as_bytes(std::span(words)));
    }
    return files;
}

HArchive CreateArchive() {
    const std::string path =
        std::filesystem::temp_directory_path() / StrPrintf("tessarine-bench-%x.dat", TimeGetRealNs());
    const HArchive archive = *ArchiveCreate(path);
    std::filesystem::remove(path);
    return archive;
}

double Store(const TArray<ByteArray>& files) {
    const HArchive archive = CreateArchive();
    return BenchSecondsOnce([&] {
        for (uint32_t i = 0; i < FILES; ++i) *FileWrite(archive, FIRST + i, files[i]);
        *ArchiveCommit(archive);
    });
}

struct Downloaded {
    double seconds = 1e9;
    double frameSeconds = 1e9;  // the longest that a frame's looks into the archive took
};

Downloaded Download(const TArray<ByteArray>& files, uint32_t roundTripMs) {
    FileServerContent content = {{},
                                 [&](FileId fileId) -> Result<ByteArray> { return files[fileId - FIRST]; }};
    for (uint32_t i = 0; i < FILES; ++i) content.index.Add({FIRST + i, FILE_STAGE_ON_REQUEST, 1});
    CNetLoop serverLoop(NET_LOOP_THREAD), clientLoop(NET_LOOP_THREAD);
    std::unique_ptr<CServerPort> port;
    std::optional<CFileServer> server;
    serverLoop.Call([&] {
        port = *CServerPort::Open(serverLoop);
        server.emplace(*port, content).GetLine().delayMs = roundTripMs / 2;
    });

    const HArchive archive = CreateArchive();
    std::optional<CFileClient> client;
    std::atomic<bool> isDone = false;
    FileClientDesc desc = {{port->GetHost()}, port->GetPublicKey(), archive};
    desc.onIndex = [&] { client->Want(client->GetIndex().List({}), FILE_PRIORITY_NORMAL); };
    desc.onChange = [&] { isDone = client->GetStatus().storedFiles == FILES; };

    Downloaded result = {.frameSeconds = 0};
    result.seconds = BenchSecondsOnce([&] {
        clientLoop.Call([&] { client.emplace(clientLoop, std::move(desc)); });
        for (; !isDone; std::this_thread::sleep_for(std::chrono::milliseconds(4)))
            result.frameSeconds = std::max(result.frameSeconds, BenchSecondsOnce([&] {
                                               for (uint32_t i = 0; i < FILES; i += 200)
                                                   BenchKeep(FileExists(archive, FIRST + i));
                                           }));
        *ArchiveCommit(archive);
    });
    clientLoop.Call([&] { client.reset(); });
    serverLoop.Call([&] {
        server.reset();
        port.reset();
    });
    return result;
}

}  // namespace

int main() {
    const TArray<ByteArray> files = MakeFiles();
    double megabytes = 0, storing = 1e9;
    for (const ByteArray& file : files) megabytes += static_cast<double>(file.Count()) / 1e6;
    Downloaded near, far;
    for (int run = 0; run < 3; ++run) {
        storing = std::min(storing, Store(files));
        for (Downloaded* best : {&near, &far}) {
            const Downloaded one = Download(files, best == &far ? 100 : 0);
            *best = {std::min(best->seconds, one.seconds), std::min(best->frameSeconds, one.frameSeconds)};
        }
    }
    BenchReport(StrPrintf("Store 20,000 files of %.0f MB", megabytes), storing, "s");
    BenchReport("Download them over loopback", near.seconds, "s", near.seconds / storing, "times as long");
    BenchReport("The same with a round trip of 100 ms", far.seconds, "s", far.seconds / storing,
                "times as long");
    BenchReport("The longest that a frame's 100 looks for files took meanwhile", near.frameSeconds * 1e3,
                "ms");
}
