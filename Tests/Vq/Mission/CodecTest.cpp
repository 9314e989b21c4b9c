#include <gtest/gtest.h>

#include "Net/Msg/MsgCodec.h"
#include "Vq/Mission/MsnManifest.h"
#include "Vq/Mission/MsnSummary.h"
#include "Vq/Protocol/MissionBoardMsg.h"
#include "Vq/Protocol/MissionEntryMsg.h"

namespace {

ByteArray Bytes(std::initializer_list<uint8_t> values) { return ByteArray(std::as_bytes(std::span(values))); }

ByteArray Encode(const auto& message) { return ByteArray(std::span<const std::byte>(TMsgEncoded(message))); }

// Mission 2, an appearance with profession 8, every bit set, and one item.
ByteArray MakeSummary(uint8_t version) {
    ByteArray bytes = Bytes({version, 0, 2, 0, 9, 0, 0, 0, 0, 0, 0x80, 0});
    bytes.SetCount(28);
    bytes.Append(Bytes({0xff, 0xff, 0xff, 0xff, 1}));
    if (version > 3) bytes.SetCount(37);
    bytes.Append(Bytes({0x34, 0x12, 5, 0}));
    if (version > 5) bytes.Add(std::byte{7});
    return bytes;
}

}  // namespace

TEST(MissionWire, MessagesHaveTheirBytes) {
    EXPECT_EQ(Encode(MissionMsgEnter{{7, 0x123, MISSION_MAP_GAME, 2, 3, true}}),
              Bytes({0x99, 1, 7, 0, 0, 0, 0x23, 1, 1, 2, 0, 0, 0, 3, 1}));
    EXPECT_EQ(Encode(MissionMsgOffer{{0x310010, {1, -2}, 3, 255, 1}, 0x0807060504030201}),
              Bytes({0x95, 1, 0x10, 0,   0x31, 0, 0, 0, 0x80, 0x3f, 0, 0, 0,
                     0xc0, 3, 0,    255, 1,    1, 2, 3, 4,    5,    6, 7, 8}));
    EXPECT_EQ(Encode(MissionMsgCreate{u"A", 0x11223344, 0, 2}),
              Bytes({0x8b, 0, 1, 0, 'A', 0, 0x44, 0x33, 0x22, 0x11, 0, 0, 0, 0, 2, 0, 0, 0}));
    EXPECT_EQ(Encode(MissionMsgTeamAdd{1, 2, 3, 4, 5, u""}),
              Bytes({0xad, 1, 1, 0, 2, 0, 0, 0, 3, 4, 5, 0, 0}));
    EXPECT_EQ(Encode(MissionMsgTournAdd{}).Count(), 2u + 55);
}

TEST(Manifest, ListsAreDecoded) {
    const struct {
        ByteArray bytes;
        std::optional<TArray<uint32_t>> ids;
    } cases[] = {
        {Bytes({3, 0, 0x10, 0, 0, 0, 0, 254, 1, 0}), {{16, 17, 273}}},
        {Bytes({1, 0, 5, 0, 0, 0, 255, 255, 255, 255, 255}), {{5, 4}}},
        {Bytes({0, 0, 1, 2, 3}), TArray<uint32_t>()},
        {Bytes({1}), std::nullopt},
        {Bytes({1, 0, 5, 0, 0}), std::nullopt},
        {Bytes({2, 0, 5, 0, 0, 0, 254, 1}), std::nullopt},
    };
    for (const auto& [bytes, ids] : cases) {
        const auto decoded = MsManifestDecode(bytes);
        EXPECT_EQ(decoded ? std::optional(*decoded) : std::nullopt, ids) << bytes.Count();
    }
}

TEST(Manifest, EachDifferenceTakesItsShortestCode) {
    for (const auto& [difference, bytes] :
         {std::pair{1u, 1u}, {254, 1}, {255, 3}, {65'790, 3}, {65'791, 5}, {0, 5}, {UINT32_MAX, 5}}) {
        const TArray<uint32_t> ids = {100, 100 + difference};
        EXPECT_EQ(MsManifestEncode(ids).Count(), 6 + bytes) << difference;
        EXPECT_EQ(*MsManifestDecode(MsManifestEncode(ids)), ids) << difference;
    }
}

TEST(Summary, EachVersionGivesWhatItHas) {
    for (uint8_t version = 3; version <= 7; ++version) {
        SCOPED_TRACE(int{version});
        const ByteArray bytes = MakeSummary(version);
        CharacterSummary summary = *MissionCliDecodeCharacterSummary(bytes);
        EXPECT_EQ(summary.mission, 2u);
        EXPECT_EQ(summary.isStale, version == 3);
        EXPECT_EQ(summary.chapter, version == 3 ? 2u : 15u);
        EXPECT_EQ(summary.level, version == 3 ? 0u : 31u);
        EXPECT_EQ(summary.playModes[1], version == 7);
        EXPECT_EQ(summary.items[0], (SummaryItem{0x1234, 5, uint8_t(version > 5 ? 7 : 0)}));
        EXPECT_FALSE(MissionCliDecodeCharacterSummary(std::span(bytes).first(bytes.Count() - 1)));

        summary.isStale = false;
        EXPECT_EQ(*MissionCliDecodeCharacterSummary(MissionCliEncodeCharacterSummary(summary)), summary);
    }
    EXPECT_FALSE(MissionCliDecodeCharacterSummary(MakeSummary(8)));
    ByteArray crowded = MakeSummary(7);
    crowded[32] = std::byte{6};
    crowded.SetCount(100);
    EXPECT_FALSE(MissionCliDecodeCharacterSummary(crowded));
}
