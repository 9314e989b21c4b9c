// Constants of the cipher's model, also for the tool that makes the model.
#pragma once

#include <cstdint>

// The machine takes in a page, or returns it.
constexpr uint32_t CIPHER_SEQUENCE_WORK = 0x30502BC2;
