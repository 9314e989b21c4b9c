#include "Engine/Sound/SndCache.h"

#include <algorithm>
#include <map>

#include "Base/Os/Exe.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"

namespace {

constexpr size_t STREAM_BYTES = 0x40000;  // longer files aren't decoded whole
constexpr size_t MIB = 1 << 20;
// Sounds that differ in these have data of their own.
constexpr uint32_t CLASS_FLAGS = SND_FLAG_PAN | SND_FLAG_PITCH | SND_FLAG_3D | SND_FLAG_LEVEL;
constexpr uint32_t MISSING_AGAIN_MS = 5000;  // a file may come by download meanwhile

std::map<std::pair<FilePath, uint32_t>, std::unique_ptr<CSndData>> s_data;
TList<CSndData, &CSndData::pendingLink> s_pending;
TList<CSndData, &CSndData::idleLink> s_lru;
size_t s_cacheBytes;
size_t s_budget = 16 * MIB;

bool IsSilent(uint32_t type) { return SndDbToGain(SndGetState().GetTypeVolume(type)) < 0.01f; }

}  // namespace

CSndData::~CSndData() {
    ASSERT(m_sounds.IsEmpty());
    AddBytes(-static_cast<ptrdiff_t>(m_bytes));
}

void CSndData::AddSound(CSound& sound) {
    idleLink.Unlink();
    m_sounds.Add(&sound);
    if (!pendingLink.IsLinked()) s_pending.LinkTail(*this);
}

void CSndData::RemoveSound(CSound& sound) {
    for (size_t i = 0; i < m_sounds.Count(); ++i)
        if (m_sounds[i] == &sound) m_sounds.RemoveAt(i--);
    if (m_sounds.IsEmpty()) s_lru.LinkTail(*this);
}

void CSndData::AddBytes(ptrdiff_t bytes) {
    ASSERT(bytes >= 0 || m_bytes >= static_cast<size_t>(-bytes));
    m_bytes += static_cast<size_t>(bytes);
    s_cacheBytes += static_cast<size_t>(bytes);
}

SndVoice CSndData::MakeVoice() const {
    return m_master ? SndGetState().device->Duplicate(m_master) : nullptr;
}

SndDecode CSndData::StartStream(uint32_t flags) const {
    return SndDecodeStartStream(*SndGetState().device, m_file, flags);
}

bool CSndData::Update() {
    Load();
    if (m_state >= DATA_READY) StartSounds();
    for (const CSound* sound : m_sounds)
        if (sound->IsWaiting()) return true;
    return false;
}

void CSndData::Load() {
    const uint32_t now = SndGetState().nowMs;
    if (m_state == DATA_MISSING && now - m_missingMs >= MISSING_AGAIN_MS) m_state = DATA_NEW;
    if (m_state == DATA_NEW || m_state == DATA_OPENING) Open();
    if (m_state != DATA_DECODING || !m_decode->IsDone()) return;
    m_master = m_decode->GetVoice();
    m_format = m_decode->GetFormat();
    m_levels = m_decode->GetLevels();
    AddBytes(static_cast<ptrdiff_t>(m_decode->GetBytes()));
    m_decode = nullptr;
    m_missingMs = now;
    m_state = m_master ? DATA_READY : DATA_MISSING;
}

void CSndData::Open() {
    const EFileArrival arrival = m_pending.Poll();
    m_state = DATA_OPENING;
    if (arrival == FILE_READING || arrival == FILE_FETCHING) return;
    if (arrival == FILE_READY) {
        m_file = m_pending.Take();
        return Begin(FileLockData(m_file));
    }
    // Whoever wants it may ask again and again.
    if (!std::exchange(m_isToldMissing, true))
        LogPrintf(LOG_ERROR, "Sound '%s' not found", m_path.GetDisplayName());
    m_missingMs = SndGetState().nowMs;
    m_state = DATA_MISSING;
}

void CSndData::Begin(std::span<const std::byte> file) {
    if (RiffGetType(file) == RIFF_TYPE_SOUND_SCRIPT) {
        m_script = CSndScriptCode::Load(m_path, file);
        AddBytes(static_cast<ptrdiff_t>(file.size()));
        m_file.Close();
        m_missingMs = SndGetState().nowMs;
        m_state = m_script ? DATA_SCRIPT : DATA_MISSING;
        return;
    }
    const SndQuality& quality = SndGetState().GetQuality();
    const bool isBusy = SndDecodeGetRunning() >= quality.decodeLimit;
    const auto isWorthIt = [&](const CSound* sound) {
        const uint32_t flags = sound->GetInfo().flags, type = sound->GetInfo().GetType();
        return flags & SND_FLAG_LOOPING || type > SND_TYPE_INTERFACE || (!isBusy && !IsSilent(type));
    };
    if (std::ranges::none_of(m_sounds, isWorthIt)) {
        // Nobody would hear it, or it would come too late. The next one that is asked for tries again.
        DropWaiting();
        m_file.Close();
        m_state = DATA_NEW;
        return;
    }
    const SndFileHeader header = SndFileReadHeader(file);
    const bool isTrimmedLoop =
        (header.skipStart || header.skipEnd) && m_flags & (SND_FLAG_LOOPING | SND_FLAG_TIMED);
    if (file.size() > STREAM_BYTES && !isTrimmedLoop) {
        m_state = DATA_STREAMED;
        return;
    }
    m_decode =
        SndDecodeStart(*SndGetState().device, std::exchange(m_file, nullptr), m_flags, quality.decodeFrames);
    m_state = DATA_DECODING;
}

void CSndData::StartSounds() {
    // Starting one may end others, so the list is copied first.
    const TArray<CSound*> sounds = m_sounds;
    for (CSound* sound : sounds) {
        if (!sound->IsWaiting()) continue;
        if (m_state == DATA_SCRIPT) {
            sound->AttachScript(m_script);
            continue;
        }
        const CSound::EStream stream = m_state == DATA_STREAMED ? sound->StartStream() : CSound::STREAM_READY;
        if (stream == CSound::STREAM_WAITS) continue;
        if (m_state == DATA_MISSING || stream == CSound::STREAM_FAILED || !sound->Play()) sound->Destroy();
    }
}

void CSndData::DropWaiting() {
    const TArray<CSound*> sounds = m_sounds;
    for (CSound* sound : sounds)
        if (sound->IsWaiting()) sound->Destroy();
}

CSndData* SndCacheFind(const FilePath& name, uint32_t flags) {
    // Names on disk don't differ by their case.
    const FilePath key = name.ToLower();
    std::unique_ptr<CSndData>& data = s_data[{key, flags & CLASS_FLAGS}];
    if (!data) data = std::make_unique<CSndData>(name, flags);
    return flags & SND_FLAG_UNIQUE && data->HasSounds() ? nullptr : data.get();
}

void SndCacheUpdate() {
    // What is asked for meanwhile waits for the next round.
    TList<CSndData, &CSndData::pendingLink> waiting;
    waiting.TakeAll(s_pending);
    while (CSndData* data = waiting.Head()) {
        data->pendingLink.Unlink();
        if (data->Update() && !data->pendingLink.IsLinked()) s_pending.LinkTail(*data);
    }
}

static void Erase(CSndData& data) {
    std::erase_if(s_data, [&](const auto& entry) { return entry.second.get() == &data; });
}

void SndCacheEvict() {
    while (s_cacheBytes >= s_budget && !s_lru.IsEmpty()) Erase(*s_lru.Head());
}

void SndCacheDropAudio() {
    std::erase_if(s_data,
                  [](const auto& entry) { return !entry.second->IsScript() && !entry.second->HasSounds(); });
}

void SndCacheClear() {
    s_data.clear();
    ASSERT(!s_cacheBytes);
}

void SndCacheSetBudget() {
    const uint32_t memory = ExeMemGetStatus().physicalMiB;
    const bool isSmall = memory < 272 || SndGetState().choice == SND_DEVICE_OPENAL;
    s_budget = (isSmall ? 16 : memory < 400 ? 32 : 64) * MIB;
}

uint32_t SndCacheGetBytes() { return static_cast<uint32_t>(s_cacheBytes); }
