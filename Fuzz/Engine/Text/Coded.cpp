// Coded strings from outside, through everything that a client does with them.
#include <filesystem>

#include "Base/File/File.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Text/Text.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Text/TextContent.h"

namespace {

void Ignore(int, std::u16string_view) {}
void Finish(bool* isDone, std::u16string_view) { *isDone = true; }
void CheckForTags(int, std::u16string_view text) { ASSERT(text.find(u'<') == text.npos); }

// A context whose texts are loaded.
void Prepare() {
    TextContextRegister();
    PropContextSetDefault(new PropContext(true));
    const std::u16string_view texts[] = {
        u"",
        u"%str1%%str1% %str2%%str3%",
        u"[the] %str1% has %num1% coin[s], %num2%%%",
        u"[f]arrow[s]\\",
        u"a\tb",
        u"%str1%",
    };
    ByteArray file;
    for (const std::u16string_view text : texts) file.Append(TextContentBuildRecord(text));
    const FilePath path = FilePath::FromDisk(std::filesystem::temp_directory_path() / "fuzz-texts");
    ASSERT(FileWrite(path, file));
    TextSetDownloadFunc([](FileId) {}, std::size(texts));
    TextSetLanguageFiles(TEXT_LANGUAGE_ENGLISH, std::span(&path, 1));
    bool isDone = false;
    TextDecodeAsync(TextEncodeId(1), Finish, &isDone);
    while (!isDone) TextCacheAdvance(1);
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    static const bool s_isPrepared = (Prepare(), true);
    (void)s_isPrepared;
    const std::u16string words = FuzzGetText(input);
    // Whatever a player has written, and however it was sent, it is no markup.
    const std::u16string said =
        words.substr(0, std::ranges::find_if(words, [](char16_t c) { return c < 10; }) - words.begin());
    const std::u16string line = u"\x0105\x0107" + said + u'\x0001';
    TextDecodeStart(*TextValidateCoded(line), TextCallback(CheckForTags, 0), TEXT_FORM_MARKUP);

    const auto coded = TextValidateCoded(words);
    if (!coded) return;
    const CodedView named =
        TextSubstitute(*coded, [&](uint32_t id) { return id % 2 ? *coded : CodedView(); });
    ASSERT(TextValidateCoded(named.GetWords()));
    for (const CodedView text :
         {*coded, named, TextEncodeFromCoded(named, 5, *coded), TextEncodeId(1, named, words)})
        TextDecodeAsync(TextConcatCoded(text, *coded), Ignore, 0);
    TextDecodeCancel(Ignore, 0);
    TextBuffersTrim();
}

std::vector<ByteArray> FuzzSeeds() {
    return {
        FuzzSeedText(u"\x0102\x010A\x0103\x0001\x0101\x8101\x0100\x0102\x0105\x0002\x0101\x0107name\x0001"),
        FuzzSeedText(u"\x0101\x8101\x0100\x010D\x0105\x010E\x0106\x0003literal\\[\x0001\x0104"),
        FuzzSeedText(u"\x0101\x010A\x0101\x010A\x0101\x010A\x0103\x0001\x0001\x0001\x0002\x7FFF"),
    };
}
