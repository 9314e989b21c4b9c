// For tests of everything that talks to a server: the sandbox's servers and the real network client, over
// real sockets on loopback, on one thread and a clock that the test steps. It makes the thread's event
// context.
//
//     CNetStage stage(testing::TempDir());
//     stage.sandbox->game->AddRules<CWalking>();                    // or all: AddGameRules
//     stage.LogIn(stage.AddAccount(u"ada@example.com", {u"Ada Quill"}));
//     stage.EnterGame(u"Ada Quill");
//     MsgConnSend(NetGameClientGetGameConn(), CharMsgMove{...});
//     stage.Advance(500);
#pragma once

#include "Engine/Event/EventContext.h"
#include "Sandbox/Server/All/SandboxServers.h"
#include "Vq/Net/Cli/NetGameClient.h"

constexpr char16_t NET_STAGE_PASSWORD[] = u"a pass<word>&ü😀";

// A context on a loop's time.
class CNetStageClock final : public IClock {
public:
    explicit CNetStageClock(const CNetLoop& loop) : m_loop(loop) {}
    uint32_t GetMs() override { return static_cast<uint32_t>(m_loop.GetMs()); }
    uint64_t GetFileTime() override {
        return m_startTime + m_loop.GetMs() * (TIME_FILETIME_PER_SECOND / 1000);
    }

private:
    const CNetLoop& m_loop;
    const uint64_t m_startTime = TimeGetFileTime();
};

class CNetStage {
public:
    // The servers keep their state in the folder. The client is connected, and not logged in.
    explicit CNetStage(const std::string& folder, EventContextDesc desc = {}, FileServerContent files = {});
    ~CNetStage();

    // A new client in place of the one before.
    void StartClient(const NetServers& servers);
    void StopClient();
    // New servers on the same port and with the same accounts.
    void RestartServers();

    // Steps until client and servers have nothing more to say, without time passing.
    void Settle();
    void Advance(uint32_t ms, uint32_t frameMs = 50);

    // Makes the request, settles, and returns the event, of which exactly one must have come.
    template <class Record>
    Record Await(TEventMessage<Record> event, const std::function<void()>& request, uint32_t waitMs = 0) {
        TArray<Record> records;
        const EventHandler handler = EventRegister(event, [&](const Record& record) { records.Add(record); });
        request();
        Advance(waitMs);
        ASSERT(records.Count() == 1);
        return records[0];
    }

    // With NET_STAGE_PASSWORD.
    Account AddAccount(std::u16string_view name, std::initializer_list<std::u16string_view> characters = {});
    NetLoginResult LogIn(const Account& account);
    NetGameTarget RequestGame(std::u16string_view character, uint32_t gameType = 0, uint32_t mission = 0);
    ENetError Connect(const NetGameTarget& target);
    ENetError EnterGame(std::u16string_view character) { return Connect(RequestGame(character)); }

    CNetLoop loop{NET_LOOP_STEPPED};
    std::unique_ptr<CSandboxServers> sandbox;
    CNetStageClock clock{loop};
    EventContext context;

private:
    const std::string m_folder;
    const FileServerContent m_files;
    const EventScope m_scope{context};
    uint32_t m_messages = 0;
    const EventHandler m_counter;
    std::shared_ptr<void> m_client;
};
