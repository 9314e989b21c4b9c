#include "Engine/Map/Sound/MapSound.h"

#include "Base/Rtl/Math.h"
#include "Engine/Map/Base/MsChunk.h"

namespace {

constexpr size_t GROUP_SOUNDS_MAX = 4;
constexpr uint32_t LEAVE_FADE_MS = 1000, DISABLE_FADE_MS = 500;

Result<MapSoundNames> GetNames(const MapSoundStoredNames& stored, std::span<const FilePath> files) {
    const auto get = [&](uint16_t index) -> Result<FilePath> {
        if (index == MAP_SOUND_NONE) return FilePath();
        if (index >= files.size()) return Fail("there is no sound %u", index);
        return files[index];
    };
    FilePath ambience = TRY(get(stored.ambience)), music = TRY(get(stored.music));
    return MapSoundNames{std::move(ambience), std::move(music)};
}

Result<MapSoundStoredEmitter> ReadEmitter(ByteCursor& cursor, uint32_t version) {
    if (version == MAP_SOUND_VERSION) return MsRead<MapSoundStoredEmitter>(cursor);
    MapSoundStoredEmitter emitter;
    const auto bytes = TRY(MsReadBytes(cursor, offsetof(MapSoundStoredEmitter, middleRadius)));
    std::memcpy(&emitter, bytes.data(), bytes.size());
    emitter.middleRadius = (uint64_t(emitter.innerRadius) + emitter.outerRadius + 1) / 2;
    return emitter;
}

// 1 within the first circle, and 0 on the second.
float GetFalloff(float distanceSq, float fromSq, float toSq) {
    if (distanceSq < fromSq) return 1;
    return toSq > fromSq ? (toSq - distanceSq) / (toSq - fromSq) : 0;
}

// An emitter's bid to play the music. The lowest wins.
struct Claim {
    enum ERing { INNER, MIDDLE, OUTER } ring;
    float distanceSq;
    int32_t key;

    Claim(const MapSoundEmitter& emitter, float distanceSq, int32_t key)
        : ring(distanceSq <= emitter.innerRadiusSq    ? INNER
               : distanceSq <= emitter.middleRadiusSq ? MIDDLE
                                                      : OUTER),
          distanceSq(distanceSq),
          key(key) {}

    bool Beats(const Claim& best) const {
        return std::tie(ring, distanceSq) <= std::tie(best.ring, best.distanceSq);
    }
};

void WantMusic(const MapSoundData& data, const std::optional<Claim>& best, CMapSoundGroup& music) {
    if (!best) return music.Want(CMapSoundGroup::KEY_EVERYWHERE, data.everywhere.music, 1);
    const MapSoundEmitter& emitter = data.emitters[best->key];
    if (best->ring == Claim::OUTER)
        music.Want(CMapSoundGroup::KEY_EVERYWHERE, data.everywhere.music,
                   1 - GetFalloff(best->distanceSq, emitter.middleRadiusSq, emitter.outerRadiusSq));
    else
        music.Want(best->key, emitter.names.music,
                   best->ring == Claim::INNER
                       ? 1
                       : GetFalloff(best->distanceSq, emitter.innerRadiusSq, emitter.middleRadiusSq));
}

}  // namespace

Result<MapSoundData> MapSoundLoad(std::span<const std::byte> bytes, std::span<const FilePath> files) {
    ByteCursor cursor(bytes);
    if (cursor.Read<uint32_t>() != MAP_SOUND_MAGIC) return Fail("wrong magic number");
    const uint32_t version = TRY(MsRead<uint32_t>(cursor));
    if (!version || version > MAP_SOUND_VERSION) return Fail("wrong version");

    MapSoundData data;
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MAP_SOUND_TAG_EVERYWHERE));
    data.everywhere = TRY(GetNames(TRY(MsRead<MapSoundStoredNames>(cursor)), files));

    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MAP_SOUND_TAG_EMITTERS));
    const auto square = [](float radius) { return radius * radius; };
    for (uint16_t count = TRY(MsRead<uint16_t>(cursor)); count; --count) {
        const auto [stored, at, inner, outer, middle] = TRY(ReadEmitter(cursor, version));
        if (!inner || inner > middle || middle > outer) continue;
        MapSoundNames names = TRY(GetNames(stored, files));
        data.emitters.Add(
            {std::move(names), Coord2f(at.x, at.y), square(inner), square(middle), square(outer)});
    }
    TRY(MsChunkRead(MAP_STAGE_BLOAT, cursor, MS_TAG_END));
    return data;
}

void CMapSoundGroup::SetEnabled(bool enable) {
    m_isEnabled = enable;
    if (enable) return;
    for (const Entry& entry : m_entries)
        if (entry.sound) SndFadeOut(entry.sound, DISABLE_FADE_MS);
    m_entries.Clear();
}

void CMapSoundGroup::Want(int32_t key, const FilePath& name, float weight) {
    if (!m_isEnabled || name.IsEmpty()) return;
    // Only those of the last update can have the key: each is wanted once.
    const auto known = std::span(m_entries).first(std::min(m_entries.Count(), GROUP_SOUNDS_MAX));
    const auto found = std::ranges::find(known, key, &Entry::key);
    if (found == known.end()) {
        m_entries.Add({key, name, weight});
    } else {
        found->weight = weight;
        found->isWanted = true;
    }
}

void CMapSoundGroup::Update() {
    // Among equal sounds, one that plays already stays.
    std::ranges::sort(m_entries, std::greater(), [](const Entry& entry) {
        return std::tuple(entry.isWanted, entry.weight, entry.isStarted, -entry.key);
    });
    while (m_entries.Count() > GROUP_SOUNDS_MAX || (!m_entries.IsEmpty() && !m_entries.Top().isWanted))
        if (const HSound sound = m_entries.Pop().sound) SndFadeOut(sound, LEAVE_FADE_MS);

    float total = 0;
    for (const Entry& entry : m_entries) total += entry.weight;
    for (Entry& entry : m_entries) {
        if (!std::exchange(entry.isStarted, true)) entry.sound = SndPlay(entry.name, m_playFlags);
        entry.volume = entry.weight / std::max(total, 1.0f);
        if (entry.sound) SndSetVolume(entry.sound, entry.volume);
        entry.isWanted = false;
    }
}

void CMapSound::SetEnabled(bool music, bool ambience) {
    m_music.SetEnabled(music);
    m_ambience.SetEnabled(ambience);
}

void CMapSound::Update(Coord2f listener) {
    float total = 0;
    std::optional<Claim> best;
    for (int32_t key = 0; key < std::ssize(m_data.emitters); ++key) {
        const MapSoundEmitter& emitter = m_data.emitters[key];
        const float distanceSq = MathLengthSq(emitter.at - listener);
        if (distanceSq > emitter.outerRadiusSq) continue;
        if (!emitter.names.ambience.IsEmpty()) {
            const float weight = GetFalloff(distanceSq, emitter.innerRadiusSq, emitter.outerRadiusSq);
            m_ambience.Want(key, emitter.names.ambience, weight);
            total += weight;
        }
        const Claim claim(emitter, distanceSq, key);
        if (!emitter.names.music.IsEmpty() && (!best || claim.Beats(*best))) best = claim;
    }
    if (total < 1) m_ambience.Want(CMapSoundGroup::KEY_EVERYWHERE, m_data.everywhere.ambience, 1 - total);
    WantMusic(m_data, best, m_music);
    m_ambience.Update();
    m_music.Update();
}
