#include <fstream>

#include "Base/Os/Path.h"
#include "Benchmarks/Bench.h"
#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

int main() {
    constexpr EAccountTemplateType TYPE = ACCOUNT_TEMPLATE_TYPE_SKILL;
    const CClientsAlone clients;
    const std::string root = AccountCliTemplateGetDirPath(TYPE);
    for (int index = 0; index < 5000; ++index) {
        const std::string folder = StrPrintf("%s/Folder %d", root, index % 50);
        std::filesystem::create_directories(folder);
        std::ofstream(StrPrintf("%s/Build %d.txt", folder, index)) << "OQAAAAAAAAAAAAAA";
    }
    const auto list = [] {
        AccountCliTemplateUnload(TYPE);
        AccountCliTemplateLoad(TYPE);
    };
    const auto walk = [&] {
        PathFindFiles(root + "/*", PATH_FIND_FILES | PATH_FIND_DIRECTORIES | PATH_FIND_RECURSIVE);
    };
    const auto [ours, bare] = BenchSecondsOfTwo(list, walk, 4);
    BenchReport("List 5,000 templates", ours * 1e3, "ms", ours / bare, "times the bare walk");
}
