// TessarineContent, the program behind ./sandbox: shows the contents of the catalogue.
#include <cstdio>

#include "Base/File/File.h"
#include "Base/Os/LogSinks.h"
#include "Base/Os/Path.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Sandbox/Content/Content.h"
#include "Sandbox/Content/Paint/Png.h"

namespace {

constexpr char USAGE[] =
    R"(usage: ./sandbox FILE...    writes files, by id or name, into Build/Files; pictures as PNG
       ./sandbox --list     lists all files
       ./sandbox --make     makes all files that aren't kept
       ./sandbox --check    fails when an id stands twice
)";
constexpr char OUTPUT_FOLDER[] = "Build/Files";

Result<const CatalogFile*> FindFile(const CCatalog& catalog, std::string_view wanted) {
    std::string_view rest = wanted;
    const auto fileId = StrToUnsigned(rest, 0);
    const CatalogFile* file = fileId && rest.empty() ? catalog.Find(*fileId) : catalog.Find(wanted);
    if (!file) return Fail("The sandbox has no file %s: see ./sandbox --list", wanted);
    return file;
}

Result<void> WriteOut(const CCatalog& catalog, std::string_view wanted) {
    const CatalogFile& file = *TRY(FindFile(catalog, wanted));
    const ByteArray bytes = TRY(catalog.Read(file.fileId));
    std::string path = PathCombine(OUTPUT_FOLDER, file.name);
    TRY(PathCreateDirectory(std::string(PathRemoveFileName(path))));
    if (const auto picture = GrImageLoadFromMemory(bytes)) {
        CImage pixels(GR_FORMAT_ARGB8888, picture->image.GetDims(), 1);
        ImgBlt(pixels, *picture);
        TRY(PngWrite(path += ".png", pixels, PNG_WITH_ALPHA));
    } else {
        TRY(FileWrite(FilePath::FromDisk(path), bytes));
    }
    std::printf("%s\n", path.c_str());
    return {};
}

void MakeAll(const CCatalog& catalog) {
    TArray<FileId> fileIds;
    for (const CatalogFile* file : catalog.GetFiles()) fileIds.Add(file->fileId);
    constexpr size_t REPORTS = 10;
    catalog.Prepare(fileIds, [count = fileIds.Count()](size_t done) {
        if (done * REPORTS / count == (done - 1) * REPORTS / count) return;
        std::printf("\rMaking the sandbox's files: %zu of %zu%s", done, count, done == count ? "\n" : "");
        std::fflush(stdout);
    });
}

Result<void> Run(std::string_view argument) {
    if (argument == "--check") return CCatalog("").Fill(ContentGetAreas());
    const CCatalog& catalog = ContentGetCatalog();
    if (argument == "--make") {
        MakeAll(catalog);
    } else if (argument == "--list") {
        for (const CatalogFile* file : catalog.GetFiles())
            std::printf("%#08x %s\n", file->fileId, file->name.c_str());
    } else {
        TRY(WriteOut(catalog, argument));
    }
    return {};
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 2 || std::string_view(arguments[1]).ends_with("-help")) {
        std::fputs(USAGE, count < 2 ? stderr : stdout);
        return count < 2 ? EXIT_FAILURE : EXIT_SUCCESS;
    }
    LogToTerminal();
    for (const char* argument : std::span(arguments, count).subspan(1)) {
        const Result<void> done = Run(argument);
        if (done) continue;
        std::fprintf(stderr, "%s\n", done.Error().c_str());
        return EXIT_FAILURE;
    }
    return EXIT_SUCCESS;
}
