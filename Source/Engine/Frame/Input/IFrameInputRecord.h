// What the modules for input, text and forms keep in a frame's record.
#pragma once

#include <map>

#include "Base/Rtl/Time.h"
#include "Engine/Frame/Input/FrameGamepad.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Engine/Text/Text.h"

struct FrameFormSpec;
struct FrameFormControl;

// The texture never changes: another look is another texture.
struct FrameCursorArt {
    HGrTexture texture;
    Coord2u hotSpot = {};
    bool isArrow = false;

    bool operator==(const FrameCursorArt&) const = default;
};

struct FrameTipRecord {
    FrameRecipe recipe;
    uint32_t styles = 0;
    uint32_t placement = FRAME_TIP_TOP | FRAME_TIP_RIGHT;
    uint32_t alignment = FRAME_TIP_BOTTOM | FRAME_TIP_LEFT;
    Coord2f offset = {};
};

struct FrameCaption {
    CodedString coded;
    std::u16string text;
    CTextDecoding decoding;
};

// The time since a device was last used.
class CIdleClock {
public:
    void Touch() { m_usedMs = TimeGetMs(); }
    uint32_t GetIdleMs() const { return m_usedMs ? TimeGetMs() - *m_usedMs : UINT32_MAX; }

private:
    std::optional<uint32_t> m_usedMs;
};

// What few frames have, and get when they first need it.
struct FrameExtras {
    FrameCursorArt cursor;
    FrameTipRecord tip;
    FrameCaption title, hotkeyText;
    std::map<uint32_t, CTextDecoding> decodes;  // by their codes
    TArray<FrameGamepadOverride> gamepadOverrides;
    float gamepadBias = 0;
    bool hasRegisteredKeys = false;
};

struct FrameInputRecord {
    uint32_t gamepadFlags = 0;
    const FrameFormSpec* form = nullptr;        // that lays out its children
    const FrameFormSpec* parentForm = nullptr;  // that holds its control
    const FrameFormControl* formControl = nullptr;
    std::unique_ptr<FrameExtras> extras;

    FrameExtras& NeedExtras() {
        if (!extras) extras = std::make_unique<FrameExtras>();
        return *extras;
    }
};
