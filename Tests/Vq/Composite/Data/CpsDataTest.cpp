#include "Vq/Composite/Data/CpsData.h"

#include <gtest/gtest.h>

#include "Base/Rtl/ByteCursor.h"
#include "Vq/Const/ConstChar.h"

namespace {

ByteArray WithoutRaces(std::initializer_list<uint32_t> words, size_t strayBytes = 0) {
    ByteWriter writer;
    writer.Write<uint8_t>(0);
    for (const uint32_t word : words) writer.Write(word);
    for (size_t i = 0; i < strayBytes; ++i) writer.Write<uint8_t>(0xFF);
    return writer.Take();
}

TEST(CpsData, RecordsAreReadBySlotAndDamageIsRefused) {
    constexpr uint32_t HEADER = 15 << 22 | 7 << 18 | CPS_RECORD_OVERLAY | 1 << 10 | 1 << 3 | 1;
    const CpsData data = *CpsDataParse(WithoutRaces({0, HEADER, 5, 6, 7}, 3));
    ASSERT_EQ(data.records.Count(), 2u);
    EXPECT_EQ(data.records[1],
              (CpsRecord{CPS_TYPE_CHEST, 7, CPS_RECORD_OVERLAY, {5, 0, 0, 6, 0, 0, 0, 0, 0, 0, 7}}));

    EXPECT_TRUE(CpsDataParse(WithoutRaces({})));
    EXPECT_FALSE(CpsDataParse({}));
    EXPECT_FALSE(CpsDataParse(WithoutRaces({HEADER, 5, 6}, 3)));
    EXPECT_FALSE(CpsDataParse(WithoutRaces({1, 0x80000000})));
    EXPECT_FALSE(CpsDataParse(ByteArray{std::byte{1}, std::byte{0}, std::byte{0}}));
}

TEST(CpsData, ListsFallBackOnTheProfessionsChapterAndNameOnlyRecords) {
    CpsData data;
    data.races.SetCount(3);
    data.records.SetCount(3);
    data.races[1][CHAR_PROFESSION_FOWLER][CPS_TYPE_EMBLEM] = {2, 0, 3, 1};
    data.races[0][CHAR_PROFESSION_CUTLER][CPS_TYPE_EMBLEM] = {1};
    CpsDataSet(*CpsDataParse(CpsDataWrite(data)));

    EXPECT_EQ(TArray(CpsDataGetIds(CPS_TYPE_EMBLEM, 0, CHAR_PROFESSION_FOWLER)), (TArray<uint16_t>{2, 1}));
    EXPECT_TRUE(CpsDataGetIds(CPS_TYPE_EMBLEM, 3, CHAR_PROFESSION_FOWLER).empty());
    EXPECT_TRUE(CpsDataGetIds(CPS_TYPE_EMBLEM, 1, CHAR_PROFESSION_CUTLER).empty());
    EXPECT_TRUE(CpsDataGetIds(CPS_TYPE_EMBLEM, 0, 15).empty());
    EXPECT_EQ(CpsGetCompositeType(3), CPS_TYPE_NONE);
}

TEST(CpsData, OnlyTheListOfAllFilesNamesCompanions) {
    CpsDataSet({{},
                {{},
                 {CPS_TYPE_FEET, 1, 0, {10, 20, 0, 0, 0, 30, 0, 0, 0, 40, 50}},
                 {CPS_TYPE_FEET, 1, CPS_RECORD_DEVELOPMENT, {60}}}});
    TArray<FileId> some, all;
    CpsGetManifest(TArray<uint32_t>{2, 1, 9999}, some);
    CpsGetAllFiles(all);
    EXPECT_EQ(some, (TArray<FileId>{10, 20, 30, 40, 50}));
    EXPECT_EQ(all, (TArray<FileId>{10, 21, 30, 41, 50}));
}

}  // namespace
