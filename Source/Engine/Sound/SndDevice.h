// Output devices. Voices are made on the decode thread too, and may go on any thread; everything else belongs
// to the interactive one.
#pragma once

#include <memory>
#include <span>
#include <string>

#include "Base/Rtl/Result.h"
#include "Engine/Sound/SndPlayInfo.h"
#include "Engine/Sound/SndReverbProps.h"

struct SndFormat {
    uint32_t rate = 0;
    uint32_t channels = 0;  // 1 or 2, of 16 bits
};

// A sound that the device can play. When the last reference goes it ends, without a click.
class ISndVoice {
public:
    virtual ~ISndVoice() = default;

    // From the start, with all that the record says. The send counts for a sound with a place.
    virtual void Play(const SndPlayInfo& info, const SndReverbSend& send) = 0;
    virtual bool IsPlaying() const = 0;
    virtual void SetVolume(int32_t db) = 0;
    virtual void SetPan(float pan) = 0;
    virtual void SetPitch(float pitch) = 0;
    virtual void SetPosition(const Coord3f& position) = 0;
    virtual void SetReverbSend(const SndReverbSend& send) = 0;

    // For streams: how many samples they still take, and more of them. What was written before the end of the
    // stream plays out.
    virtual size_t GetRoom() const { return 0; }
    virtual void Write(std::span<const int16_t>) {}
    virtual void EndStream() {}
};
using SndVoice = std::shared_ptr<ISndVoice>;

struct Snd3dParams {
    float rolloff = 1.5f;
    float minScale = 0.3f;  // of a sound's range: full volume inside
    float maxScale = 40;    // no further change beyond
    float defaultDistance = 480;
};

class ISndDevice {
public:
    virtual ~ISndDevice() = default;

    // Fails when nothing can be heard through it.
    virtual Result<void> Init(bool forceStereo) = 0;
    virtual void Close() = 0;
    // Null when it fails, which the log tells.
    virtual SndVoice CreateSound(uint32_t flags, const SndFormat& format,
                                 std::span<const int16_t> samples) = 0;
    virtual SndVoice CreateStream(uint32_t flags, const SndFormat& format, size_t samples) = 0;
    // Another voice with the same samples.
    virtual SndVoice Duplicate(const SndVoice& voice) = 0;

    virtual void Set3dParams(const Snd3dParams& params) = 0;
    virtual void UpdateListener(const Coord3f& position, const Coord3f& front) = 0;
    virtual void SetReverb(const SndReverbProps& props) = 0;
    virtual void Update(uint32_t elapsedMs) = 0;  // once a frame
    virtual bool HasFailed() const = 0;           // for good: the device is gone

    virtual std::string GetDeviceName() const { return "Unknown Device"; }
    virtual std::string GetVendorName() const { return "Unknown Vendor"; }
    virtual int GetReverbVersion() const { return 0; }  // 0: no reverb
    virtual int Get2dChannelCount() const { return 0; }
    virtual int Get3dChannelCount() const { return 0; }
};

// Each device exists once. The null device refuses everything.
ISndDevice& SndDeviceGetNull();
ISndDevice& SndDeviceGetMute();
ISndDevice& SndDeviceGetOpenAl();
// The default one for an empty name. "silent" lets a test render by hand (see OpenAl.h).
void SndDeviceSetOpenAlName(std::string name);
ISndDevice& SndDeviceGetDirectSound();
ISndDevice& SndDeviceGetFmod();
