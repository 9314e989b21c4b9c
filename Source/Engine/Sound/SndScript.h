// Sound scripts: compiled byte code that plays sounds and music, waits, and reacts to what goes on.
#pragma once

#include <memory>

#include "Base/Services/Riff.h"
#include "Engine/Sound/SndMusic.h"
#include "Engine/Sound/SndPlayInfo.h"

class CSndScriptCode {
public:
    // Null when the file is no script. The path is that of the script: see FileResolveName.
    static std::shared_ptr<const CSndScriptCode> Load(const FilePath& path, std::span<const std::byte> file);

    std::span<const uint8_t> GetCode() const { return m_code; }
    // Empty when there is no such file.
    FilePath GetFile(int32_t index) const;

private:
    TArray<uint8_t> m_code;
    TArray<std::u16string> m_names;
    FilePath m_path;
};

// One playing script.
class CSndScript {
public:
    CSndScript(std::shared_ptr<const CSndScriptCode> code, const SndPlayInfo& owner);

    // Runs until the script waits. Returns after how many milliseconds it goes on; 0 when it and all that it
    // plays are over.
    uint32_t Run();
    void Stop(uint32_t ms);
    void Restart();

    void SetVariable(uint32_t key, int32_t value) { m_variables[key] = value; }
    void SetPosition(const Coord3f& position);
    void SetVolume(float volume);
    float GetLevel() const;
    int32_t GetReverbPreset() const { return m_reverbPreset; }  // −1: none

private:
    static constexpr size_t STACK_SIZE = 32;
    static constexpr size_t LOCALS = 32;

    void Execute(uint8_t op);
    // What comes next in the code; past its end the script ends.
    uint32_t ReadOperand(size_t bytes);
    int32_t Pop();
    void Push(int32_t value);
    // Ends the script when the value is outside, and gives the low end.
    int32_t PopWithin(int32_t low, int32_t high);
    void Jump(bool condition);
    void End() { m_isEnded = true; }

    void Play(int32_t index);
    void PlayMusic(int32_t index, const SndMusicStart& start);
    void ResetNext();

    const std::shared_ptr<const CSndScriptCode> m_code;
    const uint32_t m_baseFlags;
    SndPlayInfo m_next;  // how the next sound will be played
    TArray<HSound> m_children;
    SndMusic m_music;
    int32_t m_mode3d;
    int32_t m_reverbPreset = -1;

    size_t m_pc = 0;
    bool m_isEnded = false;
    uint32_t m_waitMs = 0;
    int32_t m_stack[STACK_SIZE];
    size_t m_stackCount = 0;
    int32_t m_locals[LOCALS] = {};
    std::unordered_map<uint32_t, int32_t> m_variables;
};
