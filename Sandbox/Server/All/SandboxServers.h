// All the sandbox's servers together, on loopback: what the program TessarineSandbox runs, and what a test
// starts on a loop that it steps. They are made, used and destroyed on the loop's thread.
//
//     CNetLoop loop(NET_LOOP_STEPPED);
//     const auto sandbox = *CSandboxServers::Start(loop, testing::TempDir());
//     NetGameClientInitialize(loop, sandbox->GetServersForClient());
#pragma once

#include "Sandbox/Server/File/FileServer.h"
#include "Sandbox/Server/Portal/PortalServer.h"
#include "Vq/Net/Servers/Servers.h"

class CSandboxServers {
public:
    // The servers keep all that they have in the folder: their key, the database, the portal's authority, and
    // Mail.txt with what they would have mailed. With port 0 the system chooses one.
    static Result<std::unique_ptr<CSandboxServers>> Start(CNetLoop& loop, const std::string& folder,
                                                          uint16_t port = 0, FileServerContent files = {});

    // The whole game. Without this the game server only admits, and a test adds the rules that it is about.
    Result<void> AddGameRules();

    NetServers GetServersForClient(bool isByPortal = false) const;
    TArray<CBadLine*> GetLines() const { return {&auth->GetLine(), &game->GetLine(), &file->GetLine()}; }

    // In the order in which they start.
    std::unique_ptr<CAccounts> accounts;
    std::unique_ptr<CServerPort> port;
    std::unique_ptr<CFileServer> file;
    std::unique_ptr<CGameServer> game;
    std::unique_ptr<CAuthServer> auth;
    std::unique_ptr<CPortalServer> portal;

private:
    std::function<Result<ByteArray>(FileId)> m_readFile;
    std::string m_authorityPath;
};
