// Receives scripts from the game server and plays them in the host's game. On the interactive thread.
//
//     if (cinematic.IsRunning()) camera.Show(cinematic.GetCamera(seconds).view);   // in each frame
#pragma once

#include "Net/Msg/MsgChannel.h"
#include "Vq/Cinematic/Cli/CiPlayer.h"
#include "Vq/Cinematic/Cli/CinematicCli.h"
#include "Vq/Protocol/CinematicMsg.h"

class CCinematicCli {
public:
    explicit CCinematicCli(ICineHost& host) : m_host(host) {}

    void Listen(CMsgChannel& channel);
    // Call it when the game is left. Broadcasts nothing.
    void Reset();

    bool IsRunning() const { return m_script.has_value(); }
    // Advances the running script, and returns its camera. There must be one.
    CineFrame GetCamera(float seconds);
    // Asks the server to skip the cinematic. It may wait for the other players' consent.
    void SendSkip();

private:
    void OnData(const CineMsgData& message);
    void OnCreate(const CineMsgCreate& message);
    void OnBindCharacter(const CineMsgBindCharacter& message);
    void OnStart(const CineMsgStart&);
    void OnPlaySequence(const CineMsgPlaySequence& message);
    void OnRequestEnd(const CineMsgRequestEnd&);
    void OnStop(const CineMsgStop&);
    void OnSkipCount(const CineMsgSkipCount& message);

    bool ExpectScript() const;
    void Start();
    void MakeRoom();
    void End();
    void Drop();

    ICineHost& m_host;
    ByteArray m_received;
    std::optional<CCinematicScript> m_script;
};
