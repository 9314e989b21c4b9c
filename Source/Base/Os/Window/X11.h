// What the X server knows and SDL doesn't tell. On other window systems there is nothing to know, and
// everything gives 0 or false where it doesn't say otherwise.
#pragma once

#include <cstdint>

struct SDL_SysWMmsg;
struct SDL_Window;

// The size of text that the user chose, in dots per inch.
uint32_t X11GetDpi(SDL_Window* window);
uint32_t X11GetVisual(SDL_Window* window);

// The key code when the message tells of a key, pressed or released.
uint32_t X11GetKey(const SDL_SysWMmsg& message);
// Whether the right Alt key is one that types further characters. Where nobody knows it is, since typing
// matters more than a second Alt.
bool X11HasAltGr(SDL_Window* window);
// The accent that the key adds to the next character.
uint32_t X11GetAccent(SDL_Window* window, uint32_t x11Key);
// Types the key as if it came from the keyboard.
bool X11SendKey(SDL_Window* window, uint32_t x11Key);
// Called when the server is gone. It must not return.
void X11SetLostHandler(void (*lost)());
