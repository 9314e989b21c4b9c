// The sound module's settings: the categories that scripts can choose, and the reverb of rooms.
#include <span>
#include <string_view>

#include "Base/Rtl/Array.h"

namespace {

// All sound files are equally loud, and the volumes here set what stands above what: what happens, then the
// interface, which has the default category, then music and the surroundings. Levels are in hundredths of
// decibels. SoundType is an ESndType. Sounds in a category with a 3DMode come from the position at which the
// script was started.
constexpr std::string_view CATEGORIES = R"(
[default]
Volume=-500
Effects=-600
MinSounds=8
MaxSounds=24
[ambient]
Volume=-700
Effects=-1500
MinSounds=4
MaxSounds=8
[steps]
Volume=-300
Effects=-600
MinSounds=2
MaxSounds=8
SoundType=1
3DMode=1
[fight]
Volume=-400
Effects=-300
MinSounds=6
MaxSounds=16
SoundType=1
3DMode=1
[voice]
Effects=-900
MinSounds=2
MaxSounds=4
SoundType=4
3DMode=2
[tune]
SoundType=3
[music]
Volume=-600
[ui]
Volume=-500
MinSounds=4
MaxSounds=8
SoundType=2
)";

// In the order of ESoundRoom.
constexpr std::string_view ROOMS = R"(
[Field]
RoomEffect=-2200
RoomEffectHF=-1800
DecayTime=0.9
Reflections=-2800
EnvironmentDiffusion=1
Reverb=-1600
[Wood]
RoomEffect=-1500
RoomEffectHF=-2800
DecayTime=1.3
DecayHFRatio=0.5
ReflectionsDelay=0.09
EnvironmentDiffusion=1
Reverb=-500
[Street]
RoomEffect=-1200
RoomEffectHF=-700
DecayTime=1.1
Reflections=-1300
ReflectionsDelay=0.02
EnvironmentDiffusion=1
Reverb=-900
[Hall]
RoomEffect=-900
RoomEffectHF=-450
DecayTime=2.6
DecayHFRatio=0.7
Reflections=-1000
ReflectionsDelay=0.025
EnvironmentDiffusion=1
Reverb=0
)";

}  // namespace

ByteArray MakeSoundCategories() { return ByteArray(std::as_bytes(std::span(CATEGORIES))); }
ByteArray MakeSoundRooms() { return ByteArray(std::as_bytes(std::span(ROOMS))); }
