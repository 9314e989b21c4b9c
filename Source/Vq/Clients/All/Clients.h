// All game-state clients together: what the game server has said, and the player's commands. Their state
// belongs to a context, on the interactive thread.
//
//     ClientsRegister();                       // before the context is made
//     const auto clients = ClientsStart();     // in it, after the network client
#pragma once

#include <memory>

// Gives the state of all clients, with texts and agents, to each context that is made afterwards, and message
// handlers to the game channel. Further calls do nothing.
void ClientsRegister();

// The clients run for as long as the returned object exists.
[[nodiscard]] std::shared_ptr<void> ClientsStart();

// Makes all other clients forget the game. The mission client calls it when a game has been left.
void ClientsResetGame();
