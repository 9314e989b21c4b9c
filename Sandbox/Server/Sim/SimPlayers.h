// Company for whoever plays alone: thirty simulated players in the town's first district, of whom ten come to
// him in any other. They stroll, gather, sit and dance, talk now and then, answer whispers, accept
// invitations, go along and fight, buy what they are offered, and some come and go. Two more fight in the
// yard, for whoever watches. All they do goes through the protocol; to decide, they look at the world itself.
//
//     const CSimPlayers company(*servers.port, *servers.auth);          // it goes before the servers do
#pragma once

#include "Sandbox/Server/Sim/SimClient.h"

class CSimPlayer;
struct Wording;

class CSimPlayers {
public:
    // The simulated players come once somebody has logged in.
    CSimPlayers(CServerPort& port, CAuthServer& auth);
    ~CSimPlayers();

    bool Contains(const NetGuid& account) const;
    // Returns the words in the account's language, for a whisper to it.
    std::u16string_view Word(const Wording& wording, const NetGuid& account) const;
    // Returns small talk, with the mark of its channel. Nobody repeats a line before all have been said.
    const Wording& DrawLine();

private:
    void AwaitVisitor();

    CServerPort& m_port;
    CAuthServer& m_auth;
    TArray<std::unique_ptr<CSimPlayer>> m_players;
    CNetTimer m_timer;
    size_t m_lineCount = 0;  // that have been said
};
