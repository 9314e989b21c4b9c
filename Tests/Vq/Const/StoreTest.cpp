#include <gtest/gtest.h>

#include <set>

#include "Sandbox/Content/Content.h"
#include "Vq/Const/ConstEula.h"
#include "Vq/Const/ConstFont.h"
#include "Vq/Const/ConstStore.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Const/ConstWorldMap.h"

TEST(ConstStore, EachVariantOffersEachProductOnceWithItsWordsAndPicture) {
    const CCatalog& catalog = ContentGetCatalog();
    for (uint32_t variant = 1; variant <= 6; ++variant) {
        std::set<uint32_t> products;
        for (const uint32_t category : {STORE_CATEGORY_CHAPTERS, STORE_CATEGORY_EXTRAS}) {
            for (const uint8_t index : ConstStoreGetCategory(category)) {
                const StoreEntry& entry = ConstStoreGet(index);
                EXPECT_EQ(entry.category, category);
                EXPECT_TRUE(!entry.IsOffered(variant) || products.insert(entry.product).second)
                    << entry.index;
                EXPECT_TRUE(entry.pictures[0]);
                for (const FileId picture : entry.pictures) EXPECT_TRUE(!picture || catalog.Find(picture));
                for (const TextId text : {entry.name, entry.summary, entry.description})
                    EXPECT_TRUE(catalog.FindText(text, TEXT_LANGUAGE_ENGLISH));
            }
        }
        EXPECT_EQ(products.size(), 75u);
    }
    for (const FileId file : ConstEulaGet(0).files) EXPECT_TRUE(catalog.Find(file));
}

TEST(ConstWorldMap, EveryTileHasItsFileAndThePlacesLieOnLand) {
    for (uint32_t world = 0; world < WORLDS; ++world) {
        for (const EWorldMapLayer layer : {WORLD_MAP_CHUNKS, WORLD_MAP_PARCHMENT, WORLD_MAP_SATELLITE}) {
            const Coord2u grid = ConstWorldMapGetGrid(world, layer);
            for (uint32_t i = 0; i < grid.x * grid.y; ++i) {
                const FileId file = ConstWorldMapGetFile(world, layer, {i % grid.x, i / grid.x});
                EXPECT_EQ(ContentGetCatalog().Find(file) != nullptr, world < WORLDS_WITH_TILES);
            }
        }
    }
    const MissionClientData& town = ConstMissionGetClientData(MISSION_TOWN);
    const Coord2u chunk = {town.location.x / CONST_WORLD_CHUNK_SIZE,
                           town.location.y / CONST_WORLD_CHUNK_SIZE};
    EXPECT_NE(ConstWorldMapGetChunkFile(town.world, chunk), ConstWorldMapGetSeaFile(WORLD_MAP_CHUNKS));
}

// A pin is 32 pixels wide, and the smallest screen shows a world in 600.
TEST(ConstWorldMap, PinsDontOverlapAndTheFactionsMeet) {
    constexpr uint32_t TYPES[] = {MISSION_TYPE_GUILD_HALL, MISSION_TYPE_STORY, 12, MISSION_TYPE_TOWN};
    constexpr float FRONTIER_MAX = 190;  // between the places of two factions
    const auto getDistance = [](const MissionClientData& a, const MissionClientData& b) {
        return std::hypot(float(a.location.x) - float(b.location.x),
                          float(a.location.y) - float(b.location.y));
    };
    for (const uint32_t world : {0u, 2u}) {
        const float room = float(ConstWorldGetData(world).rect.Height()) / 600 * 32;
        TArray<const MissionClientData*> pinned;
        for (const uint16_t mission : ConstMissionGetWorldMissions(world)) {
            const MissionClientData& data = ConstMissionGetClientData(mission);
            const bool hasPin = std::ranges::count(TYPES, data.type) || data.flags & MISSION_FLAG_BY_PORT;
            if (data.location.x && hasPin) pinned.Add(&data);
        }
        EXPECT_FALSE(pinned.IsEmpty());
        for (const MissionClientData* a : pinned)
            for (const MissionClientData* b : pinned) EXPECT_TRUE(a == b || getDistance(*a, *b) > room);
    }
    const MissionClientData& haven = ConstMissionGetClientData(MISSION_HAVEN);
    uint32_t foes = 0;
    for (const uint16_t mission : ConstMissionGetWorldMissions(haven.world)) {
        const MissionClientData& data = ConstMissionGetClientData(mission);
        foes += data.faction == 1 && getDistance(data, haven) < FRONTIER_MAX;
    }
    EXPECT_EQ(foes, 2u);
}

TEST(ConstFont, ReachesTheLastCharacterOfEachRange) {
    for (const char16_t ch : std::u16string_view(u"ÿƀѠ♫〠ㄪ"))
        EXPECT_EQ(std::ranges::count_if(
                      ConstFontGetRanges(),
                      [&](const ConstFontRange& range) { return ch >= range.first && ch < range.end; }),
                  1)
            << uint32_t{ch};
}

TEST(ConstTxtEmb, EachLanguageTakesTheSameNumbers) {
    for (const ETextEmb text : {TEXTEMB_DOWNLOADING_MB, TEXTEMB_DOWNLOADING_KB, TEXTEMB_FILE_REMAINING,
                                TEXTEMB_FILES_REMAINING, TEXTEMB_ALERT_CAPTION}) {
        const auto count = [&](uint32_t language) {
            return std::ranges::count(std::string_view(ConstTxtEmbGet(text, language)), '%');
        };
        for (uint32_t language = 0; language < TEXT_LANGUAGES; ++language)
            EXPECT_EQ(count(language), count(0));
    }
}
