// The server's file of announcements, as far as the texts that the message of the day is given.
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/Text.h"
#include "Fuzz/Fuzz.h"
#include "Vq/Ui/Account/ActAnnouncements.h"

std::vector<ByteArray> FuzzSeeds() {
    constexpr std::string_view file =
        "[ChatFilter]\nword=Censor\n[A]\nexact = LangEnglish LocAmerica\npartial = LocEurope\tLocAmerica\n"
        "header = \"One, two\"\ntext = <a=1 text=https://example.org>a</a>\n";
    return {ByteArray(std::as_bytes(std::span(file)))};
}

void FuzzInput(std::span<const std::byte> input) {
    [[maybe_unused]] static const bool isPrepared = [] {
        TextContextRegister();
        PropContextSetDefault(new PropContext(true));
        return true;
    }();
    CProfile file;
    file.AddText(StrFromFile(input));
    TArray<ActAnnouncement> list;
    ActAnnouncementsAddFromFile(list, file, 0, TEXT_LANGUAGE_ENGLISH);
    for (const ActAnnouncement& each : list)
        ASSERT(TextValidateCoded(each.header.GetWords()) && TextValidateCoded(each.text.GetWords()));
    TextBuffersTrim();
}
