// Shared by the source files of NetGameClient.h.
#pragma once

#include "Vq/Net/Cli/NetClient.h"
#include "Vq/Net/Cli/NetGameClient.h"

// Runs before all other handlers, since those may call the accessors.
constexpr int NET_HANDLER_PRIORITY = 1000;

// Calls the function on the network's thread. Does nothing without a client: in a playback, with a
// CNetRecording, and before and after the client's run.
void NetRun(std::function<void(CNetClient& client)> function);

// Null without a CNetRecording.
IMsgConn* NetGetRecorder();

// Start the parts that run on the interactive thread. Each runs until the result is destroyed.
std::shared_ptr<void> NetAccountStart();
std::shared_ptr<void> NetGameConnStart();
std::shared_ptr<void> NetCredentialsStart(const NetServers& servers);

// What a password is remembered for: this user folder, and who gets the password. Servers with the key never
// see it, wherever they are reached; a portal does, so each has passwords of its own.
std::string NetCredentialsGetRealm(const NetServers& servers);

// Changes the summary before the server confirms it, since the selection screen shows it at once.
void NetAccountSetSummary(const NetGuid& id, std::span<const std::byte> summary);
void NetAccountForget();
void NetCredentialsForget();

// Handles posted messages with this id, and hides them from all other handlers.
[[nodiscard]] EventHandler NetRegisterBytes(uint32_t id,
                                            std::function<void(std::span<const std::byte>)> function);
