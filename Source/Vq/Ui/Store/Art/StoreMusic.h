// Values for the script that plays the music before the game.
//
//     SndSetMusicContext(STORE_MUSIC_STATE, STORE_MUSIC_CHAPTER_2);
#pragma once

#include <cstdint>

constexpr int32_t STORE_MUSIC_STATE = 4;
constexpr int32_t STORE_MUSIC_CHAPTER_1 = static_cast<int32_t>(0xA916DEDA),
                  STORE_MUSIC_CHAPTER_2 = 0x41BDBC26, STORE_MUSIC_CHAPTER_3 = 0x6838B489;
// The music of the fourth chapter, which is also played outside the store.
constexpr int32_t STORE_MUSIC_USUAL = static_cast<int32_t>(0xF1145736);
