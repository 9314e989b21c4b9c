// A map's ambient sounds. Emitters lie on the ground, and sounds of the whole map fill in where they leave
// room. Of the ambience the four loudest are mixed; of the music one is chosen. On the interactive thread.
//
//     CMapSound sound(TRY(MapSoundLoad(data, files)));
//     sound.Update(listener);                              // each frame
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Engine/Sound/Snd.h"

// The chunk: a signature, and sub-chunks with lengths. Sounds are named by their place among its files.
constexpr uint32_t MAP_SOUND_MAGIC = 0x6D736E64;
constexpr uint32_t MAP_SOUND_VERSION = 2;
constexpr uint8_t MAP_SOUND_TAG_EVERYWHERE = 0, MAP_SOUND_TAG_EMITTERS = 1;
constexpr uint16_t MAP_SOUND_NONE = 0xFFFF;

struct MapSoundStoredNames {
    uint16_t ambience, music;
};

struct MapSoundStoredEmitter {
    MapSoundStoredNames names;
    Coord2i at;
    uint32_t innerRadius, outerRadius;
    uint32_t middleRadius;  // not in version 1
};

struct MapSoundNames {
    FilePath ambience, music;
};

// Ambience fades from the inner to the outer circle. Music is gone at the middle one, and from there that of
// the map comes back.
struct MapSoundEmitter {
    MapSoundNames names;
    Coord2f at;
    float innerRadiusSq, middleRadiusSq, outerRadiusSq;
};

struct MapSoundData {
    MapSoundNames everywhere;
    TArray<MapSoundEmitter> emitters;
};

// Any thread.
Result<MapSoundData> MapSoundLoad(std::span<const std::byte> data, std::span<const FilePath> files);

// Sounds that share one volume.
class CMapSoundGroup {
public:
    static constexpr int32_t KEY_EVERYWHERE = -1;  // the others are the emitters' places

    struct Entry {
        int32_t key;
        FilePath name;
        float weight;
        float volume = 0;
        bool isWanted = true;
        bool isStarted = false;  // or has failed to, which isn't tried again
        HSound sound = {};
    };

    explicit CMapSoundGroup(uint32_t playFlags) : m_playFlags(playFlags) {}

    void SetEnabled(bool enable);
    // What isn't wanted anew before each update fades out.
    void Want(int32_t key, const FilePath& name, float weight);
    void Update();
    std::span<const Entry> GetEntries() const { return m_entries; }  // the loudest first

private:
    uint32_t m_playFlags;
    bool m_isEnabled = true;
    TArray<Entry> m_entries;
};

class CMapSound {
public:
    explicit CMapSound(MapSoundData data = {}) : m_data(std::move(data)) {}

    void SetEnabled(bool music, bool ambience);
    void Update(Coord2f listener);

    const CMapSoundGroup& GetAmbience() const { return m_ambience; }
    const CMapSoundGroup& GetMusic() const { return m_music; }

private:
    MapSoundData m_data;
    CMapSoundGroup m_ambience{SND_TYPE_CATEGORY}, m_music{SND_TYPE_MUSIC};
};
