// Another player for tests, who has no client: he gets into maps and follows transfers by himself, and beyond
// that only sends what he is told to and keeps what he hears.
//
//     MsgConnSend(ben, TradeMsgAccept{});
//     stage.Settle();
//     EXPECT_EQ(ben.heard.Find<TradeMsgCompleted>().Count(), 1u);
#pragma once

#include "Sandbox/Server/All/SandboxServers.h"
#include "Sandbox/Server/Sim/SimClient.h"

class CBarePlayer final : public CSimClient {
public:
    CBarePlayer(CSandboxServers& sandbox, Character itsCharacter)
        : CSimClient(*sandbox.port, *sandbox.auth, std::move(itsCharacter)) {}

    CMsgRecorder heard;
    TArray<NetWhisper> whispers;

private:
    void OnGameMessage(const MsgDef& def, std::span<const std::byte> bytes) override {
        heard.Send(def, bytes);
    }
    void OnWhisper(const NetWhisper& whisper) override { whispers.Add(whisper); }
};
