#include "Vq/Mission/MsnSummary.h"

#include "Base/Rtl/ByteCursor.h"
#include "Vq/Const/ConstChar.h"

namespace {

// Versions, named for what they added.
enum : uint16_t {
    VERSION_OLDEST = 3,
    VERSION_BITS,
    VERSION_STATS_FLAG,
    VERSION_ITEM_EXTRA,
    VERSION_PLAY_MODES,
    VERSION_CURRENT = VERSION_PLAY_MODES,
};

// The size of a summary without items.
constexpr size_t FIXED_BYTES = 37;

struct BitField {
    uint32_t shift, width;

    uint32_t Get(uint32_t bits) const { return bits >> shift & ((1u << width) - 1); }
    uint32_t Put(uint32_t value) const { return (value & ((1u << width) - 1)) << shift; }
};
constexpr BitField CHAPTER = {0, 4}, LEVEL = {4, 5}, PVP = {9, 1}, SECONDARY = {10, 4}, STATS_FLAG = {14, 1};
constexpr BitField PLAY_MODES[] = {{15, 1}, {16, 1}};

// The oldest version has no chapter. Professions 7 and 8 exist only from chapter 2 on.
uint32_t GuessChapter(uint32_t appearance) {
    const uint32_t profession = BitField{20, 4}.Get(appearance);
    return profession == CHAR_PROFESSION_FOWLER || profession == CHAR_PROFESSION_TIDEWARDEN ? 2 : 1;
}

void ReadBits(uint32_t bits, uint16_t version, CharacterSummary& summary) {
    summary.chapter = CHAPTER.Get(bits);
    summary.level = LEVEL.Get(bits);
    summary.isPvp = PVP.Get(bits);
    summary.secondaryProfession = SECONDARY.Get(bits);
    if (version >= VERSION_STATS_FLAG) summary.statsFlag = STATS_FLAG.Get(bits);
    if (version >= VERSION_PLAY_MODES)
        summary.playModes = {PLAY_MODES[0].Get(bits) != 0, PLAY_MODES[1].Get(bits) != 0};
}

Result<SummaryItem> ReadItem(ByteCursor& cursor, uint16_t version) {
    const auto [compositeId, color] =
        TRY_OR((cursor.Read<std::array<uint16_t, 2>>()), "an item is cut short");
    if (version < VERSION_ITEM_EXTRA) return SummaryItem{compositeId, color};
    return SummaryItem{compositeId, color, TRY_OR(cursor.Read<uint8_t>(), "an item is cut short")};
}

}  // namespace

ByteArray MissionCliEncodeCharacterSummary(const CharacterSummary& summary) {
    ByteWriter writer;
    writer.Write(uint16_t{VERSION_CURRENT});
    writer.Write(static_cast<uint16_t>(summary.mission));
    writer.Write(summary.mapValue);
    writer.Write(summary.appearance);
    writer.Write(summary.guildKey);
    writer.Write(CHAPTER.Put(summary.chapter) | LEVEL.Put(summary.level) | PVP.Put(summary.isPvp) |
                 SECONDARY.Put(summary.secondaryProfession) | STATS_FLAG.Put(summary.statsFlag) |
                 PLAY_MODES[0].Put(summary.playModes[0]) | PLAY_MODES[1].Put(summary.playModes[1]));
    writer.Write(static_cast<uint8_t>(summary.items.Count()));
    writer.Write(uint32_t{0});
    for (const SummaryItem& item : summary.items) {
        writer.Write(item.compositeId);
        writer.Write(item.color);
        writer.Write(item.extra);
    }
    return writer.Take();
}

Result<CharacterSummary> MissionCliDecodeCharacterSummary(std::span<const std::byte> bytes) {
    if (bytes.size() < FIXED_BYTES) return Fail("a summary of %u bytes is too short", bytes.size());
    ByteCursor cursor(bytes);
    const uint16_t version = *cursor.Read<uint16_t>();
    if (version < VERSION_OLDEST || version > VERSION_CURRENT)
        return Fail("a summary has version %u", version);

    CharacterSummary summary = {.statsFlag = true, .isStale = version < VERSION_BITS};
    summary.mission = *cursor.Read<uint16_t>();
    summary.mapValue = *cursor.Read<uint32_t>();
    summary.appearance = *cursor.Read<uint32_t>();
    if (summary.isStale) cursor.Skip(sizeof(uint32_t));
    summary.guildKey = *cursor.Read<NetGuid>();
    if (summary.isStale)
        summary.chapter = GuessChapter(summary.appearance);
    else
        ReadBits(*cursor.Read<uint32_t>(), version, summary);

    const uint8_t itemCount = *cursor.Read<uint8_t>();
    if (itemCount > SUMMARY_ITEMS_MAX) return Fail("a summary has %u items", itemCount);
    if (!summary.isStale) cursor.Skip(sizeof(uint32_t));
    while (summary.items.Count() < itemCount) summary.items.Add(TRY(ReadItem(cursor, version)));
    return summary;
}
