// The smallest music plug-in: half a second of a square wave, as loud as the event's number says.
#include <cstdint>
#include <cstring>

static int32_t s_level;
static int32_t s_samplesLeft;

extern "C" {
int32_t ArtistryInitialize() { return 1; }
void ArtistryDestroy() {}
void ArtistrySetLogging(int32_t) {}
int32_t ArtistryStart(const int32_t* start) {
    s_level = start[1];
    s_samplesLeft = 22050;
    return start[0] == 1 && s_level > 0;
}
void ArtistryStop() { s_samplesLeft = 0; }
int32_t ArtistryGetFormat(void* format) {
    // PCM, mono, 44,100 Hz, 16 bits
    const uint8_t wave[18] = {1, 0, 1, 0, 0x44, 0xAC, 0, 0, 0x88, 0x58, 1, 0, 2, 0, 16, 0, 0, 0};
    std::memcpy(format, wave, sizeof(wave));
    return 1;
}
uint32_t ArtistryGetData(void* data, uint32_t bytes) {
    auto* samples = static_cast<int16_t*>(data);
    uint32_t i = 0;
    for (; i < bytes / 2 && s_samplesLeft > 0; ++i, --s_samplesLeft)
        samples[i] = static_cast<int16_t>(s_samplesLeft / 50 % 2 ? s_level : -s_level);
    return i * 2;
}
int32_t ArtistryGetVolume(uint32_t) { return 0; }
}
