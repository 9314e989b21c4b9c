// What sound files hold, by name: a voice with the decoded samples, which playing sounds copy; a script; or,
// for long files, the file itself, out of which each sound streams. What nobody uses stays until the cache is
// full.
#pragma once

#include "Base/File/PendingFile.h"
#include "Base/Rtl/List.h"
#include "Engine/Sound/SndSound.h"

class CSndData {
public:
    CSndData(FilePath path, uint32_t flags) : m_path(std::move(path)), m_flags(flags) {}
    ~CSndData();

    void AddSound(CSound& sound);
    void RemoveSound(CSound& sound);
    bool HasSounds() const { return !m_sounds.IsEmpty(); }
    // Goes on loading, and starts the sounds that wait. True when some still do.
    bool Update();

    SndVoice MakeVoice() const;
    SndDecode StartStream(uint32_t flags) const;
    const SndFormat& GetFormat() const { return m_format; }
    const std::shared_ptr<CSndLevelFilter>& GetLevels() const { return m_levels; }
    void AddBytes(ptrdiff_t bytes);
    bool IsScript() const { return m_script != nullptr; }

    TLink<CSndData> pendingLink;
    TLink<CSndData> idleLink;

private:
    enum EState {
        DATA_NEW,
        DATA_OPENING,
        DATA_DECODING,
        DATA_READY,
        DATA_SCRIPT,
        DATA_STREAMED,
        DATA_MISSING
    };

    void Load();
    void Open();
    void Begin(std::span<const std::byte> file);
    void StartSounds();
    void DropWaiting();

    const FilePath m_path;
    const uint32_t m_flags;
    EState m_state = DATA_NEW;
    uint32_t m_missingMs = 0;
    bool m_isToldMissing = false;
    CPendingFile m_pending{m_path};
    HFile m_file;
    SndDecode m_decode;
    SndVoice m_master;
    SndFormat m_format;
    std::shared_ptr<CSndLevelFilter> m_levels;
    std::shared_ptr<const CSndScriptCode> m_script;
    size_t m_bytes = 0;
    TArray<CSound*> m_sounds;
};

// Null when SND_FLAG_UNIQUE forbids another sound of this name.
CSndData* SndCacheFind(const FilePath& name, uint32_t flags);
void SndCacheUpdate();
void SndCacheEvict();
void SndCacheDropAudio();  // what a device made
void SndCacheClear();
void SndCacheSetBudget();
uint32_t SndCacheGetBytes();
