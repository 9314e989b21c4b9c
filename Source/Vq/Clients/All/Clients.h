// The game-state clients as one: what the game server has said, and the player's commands. Their records
// belong to a context, and so to the interactive thread.
//
//     ClientsRegister();                       // before the context is made
//     const auto clients = ClientsStart();     // in it, after the network client
#pragma once

#include <memory>

// Gives every context that is made from now on the records of all clients, with the texts and agents that
// they rest on, and the game channel its handlers. Once is enough, and more do no harm.
void ClientsRegister();

// The clients run until what this returns goes.
[[nodiscard]] std::shared_ptr<void> ClientsStart();

// For the mission client, when a game has been left: all others forget it.
void ClientsResetGame();
