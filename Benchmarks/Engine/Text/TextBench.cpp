#include <filesystem>
#include <thread>

#include "Base/File/File.h"
#include "Base/Rtl/Prop.h"
#include "Benchmarks/Bench.h"
#include "Engine/Text/TextCache.h"
#include "Sandbox/Content/Text/TextContent.h"

namespace {

constexpr uint32_t TEXTS = 1024;

void Store(size_t* length, std::u16string_view text) { *length = text.size(); }

// Only the part that the interactive thread does: a worker reads the file meanwhile.
double SecondsToTakeIn(const FilePath& path) {
    double best = 1e9;
    for (int run = 0; run < 50; ++run) {
        CTextCache cache;
        cache.SetDownloadFunc([](FileId) {}, TEXTS);
        cache.SetLanguageFiles(TEXT_LANGUAGE_ENGLISH, std::span(&path, 1));
        const TextString* string = cache.Request(TEXT_LANGUAGE_ENGLISH, 0);
        while (!string->isLoaded) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            const auto before = std::chrono::steady_clock::now();
            cache.Advance(1000);
            const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - before;
            if (string->isLoaded) best = std::min(best, elapsed.count());
        }
    }
    return best;
}

}  // namespace

int main() {
    TextContextRegister();
    PropContext context(true);
    const CPropScope scope(&context);

    ByteArray file = TextContentBuildRecord(u"You find [an] %str1% and %num1% gold coin[s].");
    file.Append(TextContentBuildRecord(u"[m]golden apple"));
    while (file.Count() < TEXTS * 40)
        file.Append(TextContentBuildRecord(u"A sentence of the usual length, in English."));
    const FilePath path =
        FilePath::FromDisk(std::filesystem::temp_directory_path() / "tessarine-bench-texts");
    if (!FileWrite(path, file)) return 1;
    TextSetDownloadFunc([](FileId) {}, TEXTS);
    TextSetLanguageFiles(TEXT_LANGUAGE_ENGLISH, std::span(&path, 1));

    const double encode = BenchSeconds([] {
        for (uint32_t i = 0; i < 500; ++i) BenchKeep(TextEncodeId(50'000 + i, u"Brightwater", i));
        TextBuffersTrim();
    });
    const double printEach = BenchSeconds([] {
        for (uint32_t i = 0; i < 500; ++i) BenchKeep(StrPrintf(u"%u%s%u", 50'000 + i, u"Brightwater", i));
    });
    BenchReport("Encode 500 texts with two parameters, and trim", encode * 1e6, "us", printEach / encode,
                "times the speed of StrPrintf");

    size_t length = 0;
    TextDecodeAsync(TextEncodeId(0), Store, &length);
    while (!length) TextCacheAdvance(1000);
    const CodedString coded(TextEncodeId(0, TextEncodeId(1), 1500));
    const double decode = BenchSeconds([&] {
        for (int i = 0; i < 1000; ++i) TextDecodeAsync(coded, Store, &length);
    });
    const double print = BenchSeconds([&] {
        for (int i = 0; i < 1000; ++i)
            BenchKeep(StrPrintf(u"You find %s %s and %u gold coin%s.", u"a", u"golden apple", 1500, u"s"));
    });
    BenchReport("Decode a cached text with a nested one", decode * 1e6, "ns", print / decode,
                "times the speed of StrPrintf");

    BenchReport("Take in a file of 1,024 texts", SecondsToTakeIn(path) * 1e6, "us");
    std::filesystem::remove(path.GetDiskPath());
}
