// What the files behind NetGameClient.h share.
#pragma once

#include "Vq/Net/Cli/NetClient.h"
#include "Vq/Net/Cli/NetGameClient.h"

// Before everybody else, who may ask the accessors.
constexpr int NET_HANDLER_PRIORITY = 1000;

// Has the function called on the network's thread. Nothing happens where there is no client: in a playback,
// under a CNetRecording, and before and after its run.
void NetRun(std::function<void(CNetClient& client)> function);

// Null unless there is a CNetRecording.
IMsgConn* NetGetRecorder();

// The parts of the interactive half. Each runs until what it returns goes.
std::shared_ptr<void> NetAccountStart();
std::shared_ptr<void> NetGameConnStart();
std::shared_ptr<void> NetCredentialsStart(const NetServers& servers);

// Before the server confirms it, since the selection shows it at once.
void NetAccountSetSummary(const NetGuid& id, std::span<const std::byte> summary);
void NetAccountForget();
void NetCredentialsForget();

// Takes one kind of what is posted as bytes, and keeps it from all other handlers.
[[nodiscard]] EventHandler NetRegisterBytes(uint32_t id,
                                            std::function<void(std::span<const std::byte>)> function);
