// Decoding and changing textures is rationed by the frame, so that frames stay short. Where they are long
// anyway, as without a GPU, that would leave people undressed for a minute: such a frame gets the rations of
// the short ones that would have fitted into it. On the interactive thread.
#pragma once

#include <cstdint>

// How long the last frame took. Down to 30 frames a second it changes nothing.
void GrTextureSetFrameTime(uint32_t ms);
// 1 or more.
uint32_t IGrTextureGetRations();
