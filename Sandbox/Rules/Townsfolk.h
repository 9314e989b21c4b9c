// The people who live in the sandbox's places. Each is one model file, dressed for good and with all of a
// player's motions: a class needs no skin, no composite list and no flag for it.
#pragma once

#include <cstdint>

enum ETownsfolk : uint32_t {
    TOWNSFOLK_GUARD,
    TOWNSFOLK_CAPTAIN,  // a woman
    TOWNSFOLK_MERCHANT,
    TOWNSFOLK_DYER,  // a woman
    TOWNSFOLK_SMITH,
    TOWNSFOLK_HEALER,  // a woman
    TOWNSFOLK_ELDER,
    TOWNSFOLK_SCOUT,  // a woman
    TOWNSFOLK_FARMER,
    TOWNSFOLK_SCHOLAR,  // a woman
    TOWNSFOLK_BANDIT,
    TOWNSFOLK_RINGER,  // a woman
    TOWNSFOLK_STOREKEEPER,
    TOWNSFOLK_STEWARD,  // a woman
    TOWNSFOLK_QUARTERMASTER,
    TOWNSFOLK_SETTER,  // a woman
    TOWNSFOLK_PRISER,
    TOWNSFOLK_KINDS,
};

constexpr uint32_t TownsfolkGetModelFile(ETownsfolk kind) { return 0x211000 + 4 * kind; }
