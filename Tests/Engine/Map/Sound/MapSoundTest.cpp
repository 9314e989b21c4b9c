#include "Engine/Map/Sound/MapSound.h"

#include <gtest/gtest.h>

#include "Engine/Map/Base/MsChunk.h"
#include "Sandbox/Content/Scenery/SceneryWriters.h"

namespace {

constexpr int32_t EVERYWHERE = CMapSoundGroup::KEY_EVERYWHERE;
const MapSoundNames BOTH = {0x111, 0x222};

// Volumes in hundredths, by key.
using Heard = std::map<int32_t, int32_t>;

Heard Hear(const CMapSoundGroup& group) {
    Heard heard;
    for (const CMapSoundGroup::Entry& entry : group.GetEntries())
        heard[entry.key] = MathRoundToInt(100 * entry.volume);
    return heard;
}

MapSoundEmitter Emitter(float x, float inner, float middle, float outer) {
    return {BOTH, {x, 0}, inner * inner, middle * middle, outer * outer};
}

}  // namespace

TEST(MapSound, LoadsBothVersionsAndSkipsWhatHasNoReach) {
    const MapChunkDesc chunk =
        SceneryWriteSounds({{{}, 0x333}, {Emitter(1, 0, 5, 9), Emitter(2, 3, 4, 9), Emitter(3, 5, 4, 9)}});
    const MapSoundData data = *MapSoundLoad(chunk.data, chunk.files);
    EXPECT_TRUE(data.everywhere.ambience.IsEmpty());
    EXPECT_EQ(data.everywhere.music, FilePath(0x333));
    ASSERT_EQ(data.emitters.Count(), 1);
    EXPECT_EQ(data.emitters[0].middleRadiusSq, 16);
    EXPECT_FALSE(MapSoundLoad(chunk.data, std::span(chunk.files).first(2)));
    EXPECT_FALSE(MapSoundLoad(std::span(chunk.data).first(chunk.data.Count() - 1), chunk.files));

    ByteWriter old;
    MsWriteSignature<uint32_t>(old, MAP_SOUND_MAGIC, 1);
    MsChunkWrite(MAP_STAGE_BLOAT, old, MAP_SOUND_TAG_EVERYWHERE, [&] { old.Write(~0u); });
    const std::array<int32_t, 5> emitters[] = {{0, -7, 8, 10, 21}};
    MsChunkWrite(MAP_STAGE_BLOAT, old, MAP_SOUND_TAG_EMITTERS, [&] { MsWriteList<uint16_t>(old, emitters); });
    MsChunkWrite(MAP_STAGE_BLOAT, old, MS_TAG_END);
    const MapSoundEmitter emitter = MapSoundLoad(old.Bytes(), chunk.files)->emitters[0];
    EXPECT_EQ(emitter.at, (Coord2f{-7, 8}));
    EXPECT_EQ(emitter.middleRadiusSq, 16 * 16);
}

TEST(MapSound, AmbienceSharesOneVolumeAndMusicIsChosen) {
    CMapSound sound({BOTH, {Emitter(0, 10, 30, 50), Emitter(-20, 5, 5, 50), Emitter(1000, 10, 10, 10)}});
    const struct {
        float x;
        Heard ambience, music;
    } steps[] = {{500, {{EVERYWHERE, 100}}, {{EVERYWHERE, 100}}},
                 {50, {{EVERYWHERE, 100}, {0, 0}}, {{EVERYWHERE, 100}}},
                 {40, {{EVERYWHERE, 63}, {0, 38}}, {{EVERYWHERE, 44}}},
                 {20, {{0, 71}, {1, 29}}, {{0, 63}}},
                 // The second is nearer, but only in its outer ring.
                 {-12, {{0, 50}, {1, 50}}, {{0, 95}}},
                 {-20, {{0, 47}, {1, 53}}, {{1, 100}}},
                 {1010, {{EVERYWHERE, 100}, {2, 0}}, {{2, 100}}}};
    for (const auto& [x, ambience, music] : steps) {
        sound.Update({x, 0});
        EXPECT_EQ(Hear(sound.GetAmbience()), ambience) << x;
        EXPECT_EQ(Hear(sound.GetMusic()), music) << x;
    }
    sound.SetEnabled(false, true);
    sound.Update({});
    EXPECT_EQ(Hear(sound.GetMusic()), Heard());
    EXPECT_EQ(Hear(sound.GetAmbience()).size(), 2);
}

TEST(MapSound, TheFourHeaviestStayWhileOthersLeave) {
    CMapSoundGroup group(SND_TYPE_CATEGORY);
    group.Want(9, BOTH.ambience, 1);
    group.Update();
    for (const int32_t key : {3, 1, 5, 2, 4}) group.Want(key, BOTH.ambience, key * 0.01f);
    group.Update();
    EXPECT_EQ(Hear(group), (Heard{{2, 2}, {3, 3}, {4, 4}, {5, 5}}));
}
