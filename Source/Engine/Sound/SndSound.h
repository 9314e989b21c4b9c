// One playing sound: from its name being asked for, over the wait for its data, to its end.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Sound/SndCategory.h"
#include "Engine/Sound/SndReverb.h"
#include "Engine/Sound/SndScript.h"
#include "Engine/Sound/SndTask.h"

class CSndData;
class CSound;

constexpr uint32_t SND_KEY_DEFAULT = SndKeyFromName("default");

class CSoundHandle final : public CHandleObject {
public:
    ~CSoundHandle() override;

    CSound* sound = nullptr;  // null once it ended or was detached
};

// Plays with all that the record says. The handle is null with SND_FLAG_NO_HANDLE.
HSound SndCreate(const FilePath& name, SndPlayInfo info);

class CSound {
public:
    CSound(CSndData& data, SndPlayInfo info, CSoundHandle* handle);

    // Starts the sound when its data is there. False when it may not play: too far, too many.
    bool Play();
    void AttachScript(std::shared_ptr<const CSndScriptCode> code);
    // Whether the sound still waits for its data.
    bool IsWaiting() const { return !m_isStarted && !m_isDead; }
    // Whether a stream's voice is there, which the first call asks for.
    enum EStream { STREAM_WAITS, STREAM_READY, STREAM_FAILED };
    EStream StartStream();

    // Lets go of everything at once; the object itself goes with the next update.
    void Destroy();
    bool IsDead() const { return m_isDead; }
    // When the handle goes, the sound goes on by itself, or ends when it never would.
    void ForgetHandle();
    void EndWithHandle();
    void FadeOut(uint32_t ms);

    void SetVolume(float volume);
    bool SetPosition(const Coord3f& position);
    void SetVariable(uint32_t key, int32_t value);
    float GetLevel() const;
    void UpdateVolume();
    void RestartScript();

    // Parts of the frame's update.
    void UpdateEnd();
    void UpdateScript();
    void UpdateEnvelopes();
    void UpdateSend();
    void MakeVirtual();
    void MakeHeard();

    const SndPlayInfo& GetInfo() const { return m_info; }
    int32_t GetReverbPreset() const { return m_script ? m_script->GetReverbPreset() : -1; }
    bool IsScripted() const { return m_script != nullptr; }
    bool IsVirtual() const { return m_isVirtual; }
    bool IsStreaming() const { return m_stream != nullptr; }
    bool HasVoice() const { return m_voice != nullptr && !m_isVirtual; }
    // Loops with a place come and go as the listener moves.
    bool IsPlacedLoop() const;
    bool IsInRange() const;
    uint32_t GetCategoryKey() const { return m_info.categoryKey; }
    int32_t GetCategoryLimit() const { return m_category.limit; }
    // What is most easily done without has the lowest rank.
    int GetRank() const;

private:
    void StartVoice();
    SndReverbSend GetSend();

    CSndData& m_data;
    SndPlayInfo m_info;
    CSoundHandle* m_handle;
    SndCategory& m_category;
    SndVoice m_voice;
    SndDecode m_stream;
    SndFormat m_format;
    std::shared_ptr<CSndLevelFilter> m_levels;
    std::unique_ptr<CSndScript> m_script;
    TArray<std::pair<uint32_t, int32_t>> m_variables;  // for a script that isn't there yet
    SndOcclusion m_occlusion;
    SndReverbSend m_send;
    float m_level = 0;
    uint32_t m_startMs = 0, m_envelopeMs = 0, m_levelMs = 0, m_scriptDueMs = 0;
    bool m_isStarted = false;
    bool m_isVirtual = false;
    bool m_wasHeard = false;
    bool m_hasStreamBytes = false;
    bool m_isDead = false;
};

// All of them, for the module's own round through a frame. Sounds that begin meanwhile join the next one.
void SndSoundsUpdate();
void SndSoundsUpdateVoices();   // after the listener moved
void SndSoundsUpdateEffects();  // envelopes, and what rooms and walls do
void SndSoundsUpdateVolumes(int type = -1);
void SndSoundsStopAll(uint32_t ms);
void SndSoundsDestroyAll();
// Scripts begin anew and everything else ends, for another device.
void SndSoundsRestart();
uint32_t SndSoundsCount(bool (*counts)(const CSound& sound));
