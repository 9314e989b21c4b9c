// The game-state clients without any server: a test delivers messages, and reads what is sent and broadcast.
// The player's folder is an empty one of its own.
#pragma once

#include <filesystem>

#include "Engine/Event/EventContext.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Net/Msg/MsgChannel.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Net/Cli/NetGameClient.h"

class CClientsGround : public IClock {
public:
    CClientsGround() {
        ASSERT(mkdtemp(home.data()));
        setenv("TESSARINE_HOME", home.c_str(), true);
        ClientsRegister();
    }
    ~CClientsGround() { std::filesystem::remove_all(home); }

    uint32_t GetMs() override { return nowMs; }
    uint64_t GetFileTime() override { return TimeSecondsToFileTime(800'000'000 + nowMs / 1000); }

    std::string home = std::filesystem::temp_directory_path() / "TessarineHome.XXXXXX";
    uint32_t nowMs = 0;
};

class CClientsAlone : public CClientsGround {
public:
    template <class... Messages>
    void Deliver(const Messages&... messages) {
        (MsgChannelGet().Deliver(messages), ...);
    }
    template <class Record>
    void Post(TEventMessage<Record> event, const std::type_identity_t<Record>& record) {
        EventPost(event, record);
        Pass(0);
    }
    void Pass(uint32_t ms) {
        nowMs += ms;
        context.Step();
    }
    // The data of such broadcasts from now on.
    template <class Data>
    TArray<Data>& Watch(const TFrameMsg<Data>& message) {
        const auto heard = std::make_shared<TArray<Data>>();
        m_subscriptions.Add(FrameSubscribe(message, [heard](const Data& data) { heard->Add(data); }));
        return *heard;
    }

    EventContext context{{.interactive = true, .clock = this}};
    const EventScope scope{context};
    CNetRecording net;

private:
    TArray<FrameSubscription> m_subscriptions;
};
