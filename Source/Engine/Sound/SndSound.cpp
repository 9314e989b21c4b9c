#include "Engine/Sound/SndSound.h"

#include <algorithm>

#include "Base/Rtl/Recall.h"
#include "Engine/Sound/SndCache.h"

namespace {

constexpr size_t VOICES_MAX = 256;
// With those that have no voice, such as scripts. More only come of scripts that play themselves.
constexpr size_t SOUNDS_MAX = 2048;

TArray<std::unique_ptr<CSound>> s_sounds;

// Calls the function with each sound that was there at the start; others may begin and end meanwhile.
template <class Function>
void ForEachSound(Function&& function) {
    const size_t count = s_sounds.Count();
    for (size_t i = 0; i < count; ++i)
        if (CSound& sound = *s_sounds[i]; !sound.IsDead()) function(sound);
}

void RemoveDead() {
    s_sounds.RemoveIf([](const std::unique_ptr<CSound>& sound) { return sound->IsDead(); });
}

// Every sound has a category from here on.
SndCategory& SettleCategory(SndPlayInfo& info) {
    if (!(info.flags & SND_FLAG_CATEGORY)) info.categoryKey = SND_KEY_DEFAULT;
    info.flags |= SND_FLAG_CATEGORY;
    return SndCategoryGet(info.categoryKey);
}

// What the limit on all sounds counts: those that have a voice, or are about to.
bool TakesVoice(const CSound& sound) {
    return !sound.IsVirtual() && !sound.IsScripted() && !sound.IsWaiting();
}

}  // namespace

CSoundHandle::~CSoundHandle() {
    if (sound) sound->EndWithHandle();
}

HSound SndCreate(const FilePath& name, SndPlayInfo info) {
    // A playback may have no sound device, and then looks for no files.
    const CRecallScope unheard(nullptr);
    ASSERT(!name.IsEmpty());
    ASSERT(info.GetType() < SND_NUM_TYPES);
    const bool hasHandle = !(info.flags & SND_FLAG_NO_HANDLE);
    ASSERT(hasHandle || !(info.flags & SND_FLAG_LOOPING));
    HSound handle = hasHandle ? HandleCreate<CSoundHandle>() : nullptr;
    if (!hasHandle) info.flags |= SND_FLAG_ORPHAN;
    if (!SndGetState().IsOn() || s_sounds.Count() >= SOUNDS_MAX) return handle;
    if (info.range <= 0) info.flags &= ~SND_FLAG_RANGE;
    if (info.flags & SND_FLAG_PAN) info.flags &= ~SND_FLAG_3D;
    if (CSndData* data = SndCacheFind(name, info.flags)) {
        CSoundHandle* object = HandleGetObject(handle);
        s_sounds.Add(std::make_unique<CSound>(*data, std::move(info), object));
        data->AddSound(*s_sounds.Top());
        data->Update();
    }
    return handle;
}

CSound::CSound(CSndData& data, SndPlayInfo info, CSoundHandle* handle)
    : m_data(data), m_info(std::move(info)), m_handle(handle), m_category(SettleCategory(m_info)) {
    if (m_handle) m_handle->sound = this;
    if (!(m_info.flags & SND_FLAG_KEEP_VOLUME)) m_info.scriptVolume = 0;
    if (m_info.flags & SND_FLAG_VOLUME_ENV) m_info.volumeEnvelope.Advance(0, m_info.scriptVolume);
    if (m_info.flags & SND_FLAG_PITCH_ENV) m_info.pitchEnvelope.Advance(0, m_info.pitch);
    if (m_info.flags & SND_FLAG_PAN_ENV) m_info.panEnvelope.Advance(0, m_info.pan);
    if (m_info.GetType() == SND_TYPE_CATEGORY) m_info.SetType(static_cast<uint32_t>(m_category.soundType));
    UpdateVolume();
}

int CSound::GetRank() const {
    if (m_info.flags & SND_FLAG_LOOPING) return 6;
    if (m_info.GetType() >= SND_TYPE_INTERFACE) return static_cast<int>(m_info.GetType()) + 1;
    if (m_info.flags & SND_FLAG_PRIORITY) return 2;
    return m_info.GetType() == SND_TYPE_EFFECT ? 1 : 0;
}

bool CSound::IsPlacedLoop() const {
    constexpr uint32_t both = SND_FLAG_3D | SND_FLAG_LOOPING;
    return (m_info.flags & both) == both && m_isStarted && !m_script;
}

bool CSound::IsInRange() const {
    if (!(m_info.flags & SND_FLAG_3D)) return true;
    const SndState& state = SndGetState();
    const float range = m_info.flags & SND_FLAG_RANGE ? m_info.range : state.params3d.defaultDistance;
    const float reach = range * state.params3d.maxScale;
    return state.GetDistanceSq(m_info.position) < reach * reach;
}

bool CSound::Play() {
    const SndState& state = SndGetState();
    m_startMs = m_envelopeMs = state.nowMs;
    m_format = m_stream ? m_stream->GetFormat() : m_data.GetFormat();
    // Only one channel can come from one place.
    if (m_format.channels > 1) m_info.flags &= ~(SND_FLAG_3D | SND_FLAG_3D_FOLLOW);
    if (m_info.flags & SND_FLAG_3D && m_info.flags & SND_FLAG_LOOPING) {
        // The next look at the listener gives it a voice.
        m_isStarted = m_isVirtual = true;
        SndGetState().isListenerDirty = true;
        return true;
    }
    if (!m_stream && !IsInRange()) return false;

    CSound* weakest = nullptr;
    size_t count = 0;
    ForEachSound([&](CSound& sound) {
        if (!TakesVoice(sound)) return;
        ++count;
        if (!weakest || sound.GetRank() < weakest->GetRank()) weakest = &sound;
    });
    if (count >= VOICES_MAX) {
        if (weakest->GetRank() >= GetRank()) return false;
        weakest->Destroy();
    }
    if (m_category.playing >= m_category.limit) return false;

    if (!m_stream) m_voice = m_data.MakeVoice();
    if (!m_voice) return false;
    m_isStarted = true;
    ++m_category.playing;
    m_info.flags |= SND_FLAG_COUNTED;
    StartVoice();
    // Heard from where the listener is now, not where the device last saw him.
    if (m_info.flags & SND_FLAG_3D) SndGetState().isListenerDirty = true;
    return true;
}

void CSound::StartVoice() {
    m_levels = m_stream ? m_stream->GetLevels() : m_data.GetLevels();
    if (m_levels) m_levels->Restart();
    m_levelMs = SndGetState().nowMs;
    UpdateVolume();
    m_occlusion = {};
    if (m_info.flags & SND_FLAG_3D) m_send = GetSend();
    m_voice->Play(m_info, m_send);
}

SndReverbSend CSound::GetSend() { return SndReverbGetSend(m_info.position, m_category.effects, m_occlusion); }

CSound::EStream CSound::StartStream() {
    if (!m_stream) m_stream = m_data.StartStream(m_info.flags);
    if (!m_stream->IsDone()) return STREAM_WAITS;
    if (m_voice) return STREAM_READY;
    m_voice = m_stream->GetVoice();
    if (!m_voice) return STREAM_FAILED;
    m_data.AddBytes(static_cast<ptrdiff_t>(m_stream->GetBytes()));
    m_hasStreamBytes = true;
    return STREAM_READY;
}

void CSound::MakeVirtual() {
    if (m_isVirtual) return;
    m_isVirtual = true;
    // A stream keeps its voice, silenced, so that it needn't start anew.
    if (m_stream)
        m_voice->SetVolume(SND_SILENT);
    else
        m_voice = nullptr;
}

void CSound::MakeHeard() {
    if (!m_isVirtual) return;
    if (!m_voice) m_voice = m_data.MakeVoice();
    if (!m_voice) return;
    const bool isPaused = m_stream && m_wasHeard;
    m_isVirtual = false;
    m_wasHeard = true;
    if (isPaused)
        UpdateVolume(), m_voice->SetVolume(m_info.finalVolume);
    else
        StartVoice();
}

void CSound::AttachScript(std::shared_ptr<const CSndScriptCode> code) {
    ASSERT(!m_voice);
    ASSERT(!m_script);
    m_script = std::make_unique<CSndScript>(std::move(code), m_info);
    for (const auto& [key, value] : m_variables) m_script->SetVariable(key, value);
    m_isStarted = true;
    m_scriptDueMs = SndGetState().nowMs;
}

void CSound::Destroy() {
    if (std::exchange(m_isDead, true)) return;
    ForgetHandle();
    if (m_hasStreamBytes) m_data.AddBytes(-static_cast<ptrdiff_t>(m_stream->GetBytes()));
    m_data.RemoveSound(*this);
    if (m_info.flags & SND_FLAG_COUNTED) {
        ASSERT(m_category.playing);
        --m_category.playing;
    }
    m_voice = nullptr;
    m_stream = nullptr;
    // A script may be running right now, so it goes with the sound.
    if (m_script) m_script->Stop(0);
}

void CSound::ForgetHandle() {
    if (m_handle) m_handle->sound = nullptr;
    m_handle = nullptr;
}

void CSound::EndWithHandle() {
    ForgetHandle();
    if (m_script || m_info.flags & SND_FLAG_LOOPING) Destroy();
}

void CSound::FadeOut(uint32_t ms) {
    if (m_script) m_script->Stop(ms);
    if (HasVoice() && ms) SndFadeStart(m_voice, ms, m_info.finalVolume);
    Destroy();
}

void CSound::UpdateVolume() {
    const SndState& state = SndGetState();
    int32_t volume = SND_SILENT;
    if (state.hasFocus || state.playsInBackground)
        volume = state.GetTypeVolume(m_info.GetType()) + m_info.ownVolume + m_info.scriptVolume +
                 m_category.volume;
    volume = std::clamp(volume, SND_SILENT, 0);
    if (std::exchange(m_info.finalVolume, volume) != volume && HasVoice()) m_voice->SetVolume(volume);
}

void CSound::SetVolume(float volume) {
    m_info.ownVolume = SndVolumeToDb(volume);
    UpdateVolume();
    if (m_script) m_script->SetVolume(volume);
}

bool CSound::SetPosition(const Coord3f& position) {
    const Coord3f way = position - m_info.position;
    const bool follows = m_info.flags & SND_FLAG_3D_FOLLOW || m_script || IsWaiting();
    if (follows && MathLengthSq(way) >= SndGetState().GetQuality().moveThresholdSq) {
        m_info.position = position;
        SndGetState().isListenerDirty = true;
        // Also that of a stream which is out of earshot, and goes on when the listener comes back.
        if (m_voice) m_voice->SetPosition(position);
        if (m_script) m_script->SetPosition(position);
    }
    return true;
}

void CSound::SetVariable(uint32_t key, int32_t value) {
    if (m_script)
        m_script->SetVariable(key, value);
    else
        m_variables.Add({key, value});
}

float CSound::GetLevel() const { return m_script ? m_script->GetLevel() : m_level; }

void CSound::RestartScript() {
    m_script->Restart();
    m_scriptDueMs = SndGetState().nowMs;
}

void CSound::UpdateEnd() {
    if (!m_isStarted || m_script || m_isVirtual) return;
    // The stream of a loop ends only when there is nothing to hear in it.
    if (m_info.flags & SND_FLAG_LOOPING && !m_stream) return;
    const bool isActive = m_info.flags & SND_FLAG_TIMED ? SndGetState().nowMs - m_startMs < m_info.durationMs
                                                        : m_voice->IsPlaying();
    if (!isActive) Destroy();
}

void CSound::UpdateScript() {
    const uint32_t now = SndGetState().nowMs;
    if (!m_script || static_cast<int32_t>(m_scriptDueMs - now) > 0) return;
    const int32_t preset = m_script->GetReverbPreset();
    const uint32_t wait = m_script->Run();
    // The room changes at the next look at the listener.
    if (m_script->GetReverbPreset() != preset) SndGetState().isListenerDirty = true;
    if (wait)
        m_scriptDueMs = now + wait;
    else
        Destroy();
}

void CSound::UpdateEnvelopes() {
    if (!HasVoice()) return;
    const SndState& state = SndGetState();
    // Goes by the clock, so that lips keep up with the sound through long frames.
    const uint32_t heardMs = state.nowMs - std::exchange(m_levelMs, state.nowMs);
    if (m_levels) m_level = m_levels->Advance(heardMs);
    constexpr uint32_t envelopes = SND_FLAG_VOLUME_ENV | SND_FLAG_PITCH_ENV | SND_FLAG_PAN_ENV;
    const uint32_t passed = state.nowMs - m_envelopeMs;
    if (!(m_info.flags & envelopes) || passed < state.GetQuality().faderPeriodMs) return;
    m_envelopeMs = state.nowMs;
    const auto advance = [&](uint32_t flag, auto& envelope, auto& value) {
        if (!(m_info.flags & flag)) return false;
        const auto before = value;
        if (!envelope.Advance(passed, value)) m_info.flags &= ~flag;
        return value != before;
    };
    if (advance(SND_FLAG_VOLUME_ENV, m_info.volumeEnvelope, m_info.scriptVolume)) UpdateVolume();
    if (advance(SND_FLAG_PITCH_ENV, m_info.pitchEnvelope, m_info.pitch)) m_voice->SetPitch(m_info.pitch);
    if (advance(SND_FLAG_PAN_ENV, m_info.panEnvelope, m_info.pan)) m_voice->SetPan(m_info.pan);
}

void CSound::UpdateSend() {
    if (!HasVoice() || !(m_info.flags & SND_FLAG_3D)) return;
    const SndReverbSend send = GetSend();
    if (send != std::exchange(m_send, send)) m_voice->SetReverbSend(send);
}

void SndSoundsUpdate() {
    RemoveDead();
    ForEachSound([](CSound& sound) { sound.UpdateEnd(); });
    SndCacheUpdate();
    ForEachSound([](CSound& sound) { sound.UpdateScript(); });
}

void SndSoundsUpdateVoices() {
    TArray<SndReverbZone> zones;
    struct Candidate {
        uint32_t category;
        float distanceSq;
        CSound* sound;
    };
    static TArray<Candidate> s_candidates;
    s_candidates.Clear();
    ForEachSound([&](CSound& sound) {
        if (sound.GetReverbPreset() >= 0)
            zones.Add({sound.GetReverbPreset(), SndDbToGain(sound.GetInfo().ownVolume)});
        if (!sound.IsPlacedLoop()) return;
        if (sound.IsInRange())
            s_candidates.Add(
                {sound.GetCategoryKey(), SndGetState().GetDistanceSq(sound.GetInfo().position), &sound});
        else
            sound.MakeVirtual();
    });
    SndReverbBlend(zones);
    std::stable_sort(s_candidates.begin(), s_candidates.end(), [](const Candidate& a, const Candidate& b) {
        return a.category != b.category ? a.category < b.category : a.distanceSq < b.distanceSq;
    });
    int32_t count = 0;
    uint32_t category = 0;
    for (const Candidate& candidate : s_candidates) {
        if (candidate.category != category) count = 0;
        category = candidate.category;
        if (count++ < candidate.sound->GetCategoryLimit())
            candidate.sound->MakeHeard();
        else
            candidate.sound->MakeVirtual();
    }
}

void SndSoundsUpdateEffects() {
    ForEachSound([](CSound& sound) {
        sound.UpdateEnvelopes();
        sound.UpdateSend();
    });
}

void SndSoundsUpdateVolumes(int type) {
    ForEachSound([&](CSound& sound) {
        if (type < 0 || sound.GetInfo().GetType() == static_cast<uint32_t>(type)) sound.UpdateVolume();
    });
}

void SndSoundsStopAll(uint32_t ms) {
    ForEachSound([&](CSound& sound) { sound.FadeOut(ms); });
}

void SndSoundsDestroyAll() {
    ForEachSound([](CSound& sound) { sound.Destroy(); });
    s_sounds.Clear();
}

void SndSoundsRestart() {
    ForEachSound([](CSound& sound) {
        if (sound.IsScripted())
            sound.RestartScript();
        else
            sound.Destroy();
    });
    RemoveDead();
}

uint32_t SndSoundsCount(bool (*counts)(const CSound& sound)) {
    uint32_t count = 0;
    ForEachSound([&](const CSound& sound) { count += counts(sound); });
    return count;
}
