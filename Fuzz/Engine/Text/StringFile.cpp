// The records of string files, with and without a key.
#include "Engine/Text/TextRecord.h"
#include "Fuzz/Fuzz.h"
#include "Sandbox/Content/Text/TextContent.h"

void FuzzInput(std::span<const std::byte> input) {
    static CTextRecordReader s_reader;
    std::u16string text;
    for (auto record = TextRecordFind(input); !record.empty(); record = TextRecordFind(input)) {
        input = input.subspan(record.size());
        for (const uint64_t security : {0, 1}) {
            s_reader.Read(record, security, text);
            ASSERT(text.size() <= record.size() * 8);
        }
    }
}

std::vector<ByteArray> FuzzSeeds() {
    ByteArray file;
    for (const std::u16string_view text : {u"%str1% has %num1% coin[s]", u"", u"漢字とかな", u"a\uFF01"})
        file.Append(TextContentBuildRecord(text));
    return {file};
}
