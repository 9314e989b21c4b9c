#include "Base/Services/Profile.h"

#include "Base/Rtl/Str.h"
#include "Fuzz/Fuzz.h"

// What was read once stays the same from then on, however often it is written and read.
void FuzzInput(std::span<const std::byte> input) {
    CProfile profile, again;
    profile.AddText(StrFromFile(input));
    for (const ProfileSection& section : profile.GetSections())
        for (const ProfileKey& key : section.keys) {
            key.value.ToString();
            key.value[1].ToFloat();
            key.value.ToInt();
        }
    const std::string text = profile.Write();
    again.AddText(StrFromUtf8(text));
    ASSERT(again.Write() == text);
}

std::vector<ByteArray> FuzzSeeds() {
    constexpr std::string_view text =
        "first=1\n[Section]\nkey = 0x12, \"a, \"\"b\"\"\", -1.5e3\n; comment\n[]\nword\n";
    return {ByteArray(std::as_bytes(std::span(text)))};
}
