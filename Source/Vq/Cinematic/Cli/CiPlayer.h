// Plays a cinematic's script: its camera, and its actions on characters, sounds, effects and captions. The
// destructor undoes what it has changed.
#pragma once

#include "Vq/Cinematic/Cli/CiCamera.h"

class CCinematicScript {
public:
    CCinematicScript(ICineHost& host, CineScript script);
    ~CCinematicScript();

    CCineCast& GetCast() { return m_cast; }
    const CCineCamera& GetCamera() const { return m_camera; }

    void Start();
    // Sequence 1 starts from the game's camera again. Sequence 0 doesn't continue from the present view.
    void PlaySequence(uint32_t sequence);
    void Advance(float seconds);
    void RequestEnd() { m_isEnding = true; }
    // Drops all waiting actions.
    void Stop();

    bool IsStarted() const { return m_isStarted; }
    bool HasEnded() const { return m_isEnding && m_actions.empty(); }

private:
    void Schedule(const CineStatement& action, double from);
    void Repeat(const CineStatement& action, double from);

    void Run(const CineStatement& action, double due);
    void RunOnActor(const CineStatement& action);
    HSound PlaySound(FileId file, uint32_t type, uint32_t volume, const std::optional<Coord3f>& at = {});
    void PlaySoundOfActor(const CineStatement& action, uint32_t type);
    void Say(const CineStatement& action);
    CodedView GetText(uint32_t index) const;

    ICineHost& m_host;
    const CineScript m_script;
    CCineCast m_cast;
    CCineCamera m_camera{m_cast};
    TArray<TArray<CineStatement>> m_sequences;

    double m_seconds = 0;
    TCineQueue<CineStatement> m_actions;
    TArray<HSound> m_sounds;
    CodedString m_laterText;  // shown when a sound's script calls for it
    bool m_isStarted = false, m_isEnding = false;
};
