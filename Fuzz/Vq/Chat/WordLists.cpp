// A word list, which then filters its own text.
#include "Fuzz/Fuzz.h"
#include "Vq/Chat/ChatFilter.h"

std::vector<ByteArray> FuzzSeeds() {
    return {FuzzSeedText(u"[ChatFilter]\ndarn=Censor,Word\na-b=\nzz=Suppress,Word")};
}

void FuzzInput(std::span<const std::byte> input) {
    std::u16string text = FuzzGetText(input);
    CProfile profile;
    profile.AddText(text);
    ChatFilterLists lists;
    lists.Add(profile);
    lists.Apply(text);
    ASSERT(text.empty() || text.size() == input.size() / 2);
}
