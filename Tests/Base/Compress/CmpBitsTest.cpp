#include "Base/Compress/CmpBits.h"

#include <gtest/gtest.h>

#include <random>

TEST(CmpBits, HasItsExactLayout) {
    CCmpBitWriter writer;
    writer.Write(4, 0xA);
    writer.Write(0, 0);
    writer.Write(31, 0x12345678);
    EXPECT_EQ(writer.GetBitCount(), 35u);
    // 1010, then 0010010001101000101011001111000 from the top bit down
    EXPECT_EQ(writer.Finish(), (TArray<uint32_t>{0xA2468ACF, 0x00000000}));

    const uint32_t words[] = {0xA2468ACF, 0x80000001};
    CCmpBitReader reader(std::as_bytes(std::span(words)));
    EXPECT_EQ(reader.GetEndPosition(), 0u);
    EXPECT_EQ(reader.Peek(), 0xA2468ACF);
    EXPECT_EQ(reader.Read(4), 0xAu);
    EXPECT_EQ(reader.Peek(), 0x2468ACF8u);
    EXPECT_EQ(reader.Read(28), 0x2468ACFu);
    EXPECT_EQ(reader.GetEndPosition(), 4u);
    EXPECT_EQ(reader.Read(1), 1u);
    EXPECT_EQ(reader.GetEndPosition(), 8u);
    reader.Skip(30);
    EXPECT_EQ(reader.Read(31), 1u << 30);
    EXPECT_EQ(reader.Peek(), 0u);
    EXPECT_EQ(reader.GetEndPosition(), 8u);
    EXPECT_DEATH(reader.Skip(32), "bitCount < 32");

    CCmpBitReader cut(std::as_bytes(std::span(words)).first(3));
    EXPECT_EQ(cut.Read(31), 0u);
}

TEST(CmpBits, ReadsWhatWasWritten) {
    std::mt19937 random(1);
    struct Item {
        uint32_t bitCount, value;
    };
    std::vector<Item> items;
    CCmpBitWriter writer;
    for (int i = 0; i < 10000; ++i) {
        const uint32_t bitCount = random() % 32;
        items.push_back({bitCount, static_cast<uint32_t>(random()) & ((1u << bitCount) - 1)});
        writer.Write(bitCount, items.back().value);
    }
    const uint64_t total = writer.GetBitCount();
    const TArray<uint32_t> words = writer.Finish();
    CCmpBitReader reader(std::as_bytes(std::span(words)));
    for (const Item& item : items) ASSERT_EQ(reader.Read(item.bitCount), item.value);
    EXPECT_EQ(reader.GetEndPosition(), (total + 31) / 32 * 4);
}
