// Constants only, for those who make the model too.
#pragma once

#include <cstdint>

// It reads a page, or gives it back.
constexpr uint32_t CIPHER_SEQUENCE_WORK = 0x30502BC2;
