// How the game's key codes stand to those of the system: SDL's scancodes and the X server's key codes.
#pragma once

#include <cstdint>

uint32_t KeyFromScancode(uint32_t scancode);  // KEY_NONE when the game doesn't know the key
uint32_t KeyToScancode(uint32_t key);         // 0 for none, also below
uint32_t KeyToX11(uint32_t key);
uint32_t KeyGetUsChar(uint32_t key);
