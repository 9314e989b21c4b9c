#include "Engine/Sound/SndMusic.h"

#include <algorithm>

#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Base/Services/Riff.h"
#include "Engine/Sound/SndCategory.h"
#include "Engine/Sound/SndPlugin.h"
#include "Engine/Sound/SndTask.h"

constexpr uint32_t KEY_MUSIC = SndKeyFromName("music");
constexpr uint32_t FADE_MS = 1000;
constexpr uint32_t FADE_MAX_MS = 3500;
constexpr uint32_t ENVELOPE_PERIOD_MS = 50;

class CSndMusic {
public:
    CSndMusic(const FilePath& path, SndPlayInfo info, const SndMusicStart& start)
        : m_path(path), m_info(std::move(info)), m_start(start) {
        m_info.flags |= SND_FLAG_STREAMING | SND_FLAG_CATEGORY;
        m_info.categoryKey = KEY_MUSIC;
        if (m_info.flags & SND_FLAG_VOLUME_ENV) m_info.volumeEnvelope.Advance(0, m_info.scriptVolume);
        UpdateVolume();
    }
    ~CSndMusic() {
        if (m_isPlugin) SndPluginStop();
    }

    // False once it's over.
    bool Update();
    void FadeOut(uint32_t ms);
    // Whether a piece that is asked for now may cut this one short.
    bool IsInterruptible() const { return !(m_info.flags & SND_FLAG_UNINTERRUPTED); }
    bool HasVoice() const { return m_voice != nullptr; }
    bool IsStopping() const { return m_isStopping; }

    void SetVolume(float volume) {
        m_info.ownVolume = SndVolumeToDb(volume);
        UpdateVolume();
    }
    void UpdateVolume();

private:
    bool Open();

    const FilePath m_path;
    SndPlayInfo m_info;
    const SndMusicStart m_start;
    CPendingFile m_file;
    SndDecode m_decode;
    SndVoice m_voice;
    uint32_t m_envelopeMs = 0;
    bool m_isOpen = false;
    bool m_isPlugin = false;
    bool m_isStopping = false;
};

// The first one plays, and the last one is next.
static TArray<std::shared_ptr<CSndMusic>> s_pieces;

class CSndMusicHandle {
public:
    explicit CSndMusicHandle(std::weak_ptr<CSndMusic> music) : m_music(std::move(music)) {}
    ~CSndMusicHandle() {
        if (const auto music = Get()) music->FadeOut(FADE_MS);
    }
    CSndMusicHandle(const CSndMusicHandle&) = delete;
    CSndMusicHandle& operator=(const CSndMusicHandle&) = delete;

    std::shared_ptr<CSndMusic> Get() const { return m_music.lock(); }  // null once it's over

private:
    const std::weak_ptr<CSndMusic> m_music;
};

void CSndMusic::UpdateVolume() {
    const SndState& state = SndGetState();
    int32_t volume = SND_SILENT;
    if (state.hasFocus || state.playsInBackground)
        volume = state.GetTypeVolume(SND_TYPE_MUSIC) + m_info.ownVolume + m_info.scriptVolume +
                 SndCategoryGet(KEY_MUSIC).volume;
    volume = std::clamp(volume, SND_SILENT, 0);
    if (std::exchange(m_info.finalVolume, volume) != volume && m_voice) m_voice->SetVolume(volume);
}

bool CSndMusic::Open() {
    SndState& state = SndGetState();
    if (!m_isOpen) {
        m_isOpen = true;
        const SndPluginStart start = {1,
                                      SndGetVariable(SND_KEY_EVENT),
                                      SndGetVariable(SND_KEY_MISSION),
                                      {m_start.values[0], m_start.values[1], m_start.values[2]}};
        if (!(m_info.flags & SND_FLAG_NO_PLUGIN)) {
            if (auto source = SndPluginPlay(start)) {
                m_isPlugin = true;
                m_info.scriptVolume = SndPluginGetVolume();
                m_decode = SndDecodeStartSource(*state.device, std::move(source), m_info.flags);
                return true;
            }
        }
        m_file = CPendingFile(m_path);
    }
    const EFileArrival arrival = m_file.Poll();
    if (arrival == FILE_READING || arrival == FILE_FETCHING) return true;
    if (arrival != FILE_READY) {
        LogPrintf(LOG_ERROR, "Music '%s' failed to open", m_path.GetDisplayName());
        return false;
    }
    const HFile file = m_file.Take();
    const auto data = FileLockData(file);
    if (data.empty() || RiffGetType(data) == RIFF_TYPE_SOUND_SCRIPT) return false;
    m_decode = SndDecodeStartStream(*state.device, file, m_info.flags);
    return true;
}

bool CSndMusic::Update() {
    if (m_isStopping) return false;
    if (!m_decode) return Open();
    const uint32_t now = SndGetState().nowMs;
    if (!m_voice) {
        if (!m_decode->IsDone()) return true;
        m_voice = m_decode->GetVoice();
        if (!m_voice) return false;
        UpdateVolume();
        m_voice->Play(m_info, {});
        m_envelopeMs = now;
        return true;
    }
    if (m_info.flags & SND_FLAG_VOLUME_ENV && now - m_envelopeMs >= ENVELOPE_PERIOD_MS) {
        if (!m_info.volumeEnvelope.Advance(now - m_envelopeMs, m_info.scriptVolume))
            m_info.flags &= ~SND_FLAG_VOLUME_ENV;
        m_envelopeMs = now;
        UpdateVolume();
    }
    return m_voice->IsPlaying();
}

void CSndMusic::FadeOut(uint32_t ms) {
    if (m_isStopping) return;
    m_isStopping = true;
    // The voice is the fade's alone from now on, and the next piece begins meanwhile.
    if (m_voice) SndFadeStart(std::exchange(m_voice, nullptr), ms, m_info.finalVolume);
}

SndMusic SndMusicPlay(const FilePath& name, const SndPlayInfo& info, const SndMusicStart& start) {
    ASSERT(!(info.flags & SND_FLAG_NO_HANDLE));
    if (!SndGetState().IsOn()) return nullptr;
    auto music = std::make_shared<CSndMusic>(name, info, start);
    if (!s_pieces.IsEmpty() && s_pieces[0]->IsInterruptible()) s_pieces[0]->FadeOut(FADE_MS);
    s_pieces.Add(music);
    return std::make_shared<CSndMusicHandle>(music);
}

bool SndMusicIsActive(const SndMusic& music) { return music && music->Get(); }

void SndMusicSetVolume(const SndMusic& handle, float volume) {
    ASSERT(handle);
    if (const auto music = handle->Get()) music->SetVolume(volume);
}

void SndMusicUpdate() {
    if (s_pieces.IsEmpty() || s_pieces[0]->Update()) return;
    // Only the piece that was asked for last is still right, if anybody still wants it.
    std::shared_ptr<CSndMusic> next = s_pieces.Pop();
    const bool isNext = !s_pieces.IsEmpty() && !next->IsStopping();
    s_pieces.Clear();
    if (isNext) s_pieces.Add(std::move(next));
}

void SndMusicUpdateVolume() {
    if (!s_pieces.IsEmpty()) s_pieces[0]->UpdateVolume();
}

void SndMusicFadeAll(uint32_t ms) {
    if (s_pieces.IsEmpty()) return;
    s_pieces.RemoveAt(1, s_pieces.Count() - 1);
    s_pieces[0]->FadeOut(std::min(ms, FADE_MAX_MS));
}

void SndMusicDestroyAll() { s_pieces.Clear(); }

uint32_t SndMusicGetStreams() { return !s_pieces.IsEmpty() && s_pieces[0]->HasVoice(); }
