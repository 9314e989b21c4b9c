// A fixture with the sandbox's servers and a client that can reach them.
#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "Base/File/Archive.h"
#include "Base/File/File.h"
#include "Tests/Vq/Net/Stage/NetStage.h"
#include "Vq/Net/Cli/NetClient.h"

// A folder for the servers, and an archive for the client.
struct Home {
    Home() {
        std::filesystem::create_directories(folder);
        ArchiveSetDefault(*ArchiveCreate(folder + "/Client.dat"));
    }
    ~Home() {
        ArchiveSetDefault({});
        std::filesystem::remove_all(folder);
    }
    std::string ReadFile(const std::string& name) const {
        const ByteArray bytes = *FileRead(FilePath::FromDisk(folder + "/" + name));
        return {reinterpret_cast<const char*>(bytes.data()), bytes.Count()};
    }

    const std::string folder = testing::TempDir() + "/net";
};

// The events of one kind so far.
template <class Record>
struct Seen : TArray<Record> {
    explicit Seen(TEventMessage<Record> event)
        : handler(EventRegister(event, [this](const Record& record) { this->Add(record); })) {}
    const EventHandler handler;
};

struct NetTest : testing::Test, Home, CNetStage {
    NetTest() : CNetStage(folder) {}

    template <class Record>
    ENetError ResultOf(TEventMessage<Record> event, const std::function<void()>& request,
                       uint32_t waitMs = 0) {
        return Await(event, request, waitMs).result;
    }
    ENetError LogInAs(std::u16string_view name, std::u16string_view password = NET_STAGE_PASSWORD) {
        return ResultOf(NET_EVENT_LOGIN, [&] { NetGameClientLogin(name, password); });
    }
    void Change(const Account& account, const std::function<void(Account&)>& change) {
        ASSERT_TRUE(sandbox->accounts->Change(account.id, change));
    }
    // Somebody at another machine.
    std::unique_ptr<CNetClient> LogInElsewhere(const Account& account) {
        auto client =
            std::make_unique<CNetClient>(loop, sandbox->GetServersForClient(), NetPoster{[](auto, auto) {}});
        client->login.Start(account.name, CSecret(NET_STAGE_PASSWORD), {});
        Settle();
        return client;
    }

    const Account ada = AddAccount(u"ada@example.com", {u"Ada Quill", u"Old Name"});
};

// Whether the bytes hold a text in UTF-8 or UTF-16.
inline bool Holds(std::string_view bytes, std::u16string_view text) {
    const std::string_view wide(reinterpret_cast<const char*>(text.data()), 2 * text.size());
    return bytes.find(wide) != bytes.npos || bytes.find(StrToUtf8(text)) != bytes.npos;
}
