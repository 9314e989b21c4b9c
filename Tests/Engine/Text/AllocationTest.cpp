// Frames encode and decode hundreds of texts: once everything is warm, that must leave the heap alone.

#include "Tests/Allocations.h"
#include "Tests/Engine/Text/TextFixture.h"

static void Count(size_t* characters, std::u16string_view text) { *characters += text.size(); }

TEST_F(TextTest, WarmTextsAllocateNothing) {
    SetTexts({u"You find [an] %str1% and %num1% coin[s].", u"[m]golden apple that isn't short"});
    EXPECT_EQ(Decode(TextEncodeId(0, TextEncodeId(1), 5)),
              u"You find a golden apple that isn't short and 5 coins.");
    size_t before = 0, characters = 0;
    for (int frame = 0; frame < 3; ++frame) {
        before = AllocationsGetCount();
        for (int i = 0; i < 500; ++i)
            TextDecodeAsync(TextEncodeId(0, TextEncodeId(1), i), Count, &characters);
        TextCacheAdvance(16);
        TextBuffersTrim();
    }
    EXPECT_GT(characters, 0u);
    EXPECT_EQ(AllocationsGetCount(), before);
}
