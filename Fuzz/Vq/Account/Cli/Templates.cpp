// A text as a template's code, and as its name.
#include "Fuzz/Fuzz.h"
#include "Tests/Vq/Clients/ClientsAlone.h"
#include "Vq/Account/Cli/AccountCliTemplate.h"

std::vector<ByteArray> FuzzSeeds() {
    return {FuzzSeedText(u"OQAAAAAAAAAAAAAA"), FuzzSeedText(u"PkZQACEA"), FuzzSeedText(u"\\..\\Arena\\ a.b")};
}

void FuzzInput(std::span<const std::byte> input) {
    const std::u16string text = FuzzGetText(input);
    if (const std::optional<AccountTemplateData> data = AccountTemplateDecodeAny(text))
        std::visit(
            [&](const auto& each) { ASSERT(AccountTemplateDecodeAny(*AccountTemplateEncode(each)) == data); },
            *data);

    const CClientsAlone clients;
    const bool isSaved = bool(AccountCliTemplateSave(text, AccountTemplateDataEquip()));
    const std::string folder = AccountCliTemplateGetDirPath(ACCOUNT_TEMPLATE_TYPE_EQUIP) + '/';
    size_t files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(clients.home))
        files += entry.is_regular_file() && entry.path().string().starts_with(folder);
    ASSERT(files == isSaved);
}
