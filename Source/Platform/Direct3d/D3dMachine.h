// The computer as the Direct3D layer sees it: its adapters, its video memory, and their failures. By default
// there is one adapter with all capabilities, and nothing fails. Tests change it. It must outlive everything
// that was created from it.
//
//     CD3dMachine machine;
//     machine.draws = false, machine.records = true;
//     machine.adapters[0].caps.pixelShaderVersion = 0x101;
//     machine.Fail(D3D_CALL_CREATE_TEXTURE, D3D_OUT_OF_VIDEO_MEMORY);
//     auto d3d = D3dCreate(machine);
#pragma once

#include <bitset>
#include <functional>

#include "Base/Rtl/Array.h"
#include "Platform/Direct3d/D3dTypes.h"

// The comments list the arguments that a D3dCall records.
enum ED3dCall : uint32_t {
    D3D_CALL_CREATE,
    D3D_CALL_GET_CAPS,          // adapter
    D3D_CALL_GET_DESKTOP_MODE,  // adapter
    D3D_CALL_CREATE_DEVICE,     // width, height, depth format, multisample type, behaviour
    D3D_CALL_RESET,             // width, height, depth format, multisample type
    D3D_CALL_PRESENT,
    D3D_CALL_SET_GAMMA_RAMP,
    D3D_CALL_SET_DIALOG_BOX_MODE,   // on
    D3D_CALL_CREATE_TEXTURE,        // width, height, format, usage, pool
    D3D_CALL_CREATE_SURFACE,        // width, height, format, usage, pool
    D3D_CALL_CREATE_BUFFER,         // kind, bytes, pool
    D3D_CALL_CREATE_DECLARATION,    // elements
    D3D_CALL_CREATE_VERTEX_SHADER,  // version, tokens
    D3D_CALL_CREATE_PIXEL_SHADER,   // version, tokens
    D3D_CALL_EVICT,
    D3D_CALL_LOCK_SURFACE,       // width, height, flags
    D3D_CALL_LOCK_BUFFER,        // kind, offset, bytes, flags
    D3D_CALL_SET_DETAIL,         // the texture's width, height, skipped levels
    D3D_CALL_SET_RENDER_TARGET,  // width, height
    D3D_CALL_SET_DEPTH_SURFACE,  // width, height; zeros for none
    D3D_CALL_SET_VIEWPORT,       // x, y, width, height
    D3D_CALL_STRETCH_RECT,       // filter
    D3D_CALL_GET_RENDER_TARGET_DATA,
    D3D_CALL_UPDATE_TEXTURE,
    D3D_CALL_SET_RENDER_STATE,   // state, value
    D3D_CALL_SET_SAMPLER_STATE,  // sampler, state, value
    D3D_CALL_SET_STAGE_STATE,    // stage, state, value
    D3D_CALL_SET_TEXTURE,        // sampler, width, height, format; zeros for none
    D3D_CALL_SET_VERTICES,       // the buffer's bytes, stride
    D3D_CALL_SET_INDICES,        // the buffer's bytes
    D3D_CALL_SET_DECLARATION,
    D3D_CALL_SET_VERTEX_SHADER,     // version, or 0
    D3D_CALL_SET_PIXEL_SHADER,      // version, or 0
    D3D_CALL_SET_VERTEX_CONSTANTS,  // first, count
    D3D_CALL_SET_PIXEL_CONSTANTS,   // first, count
    D3D_CALL_BEGIN_SCENE,
    D3D_CALL_END_SCENE,
    D3D_CALL_CLEAR,  // flags, colour
    D3D_CALL_DRAW,   // primitive, count, first or base vertex, is indexed, first index
    D3D_CALLS,
};

struct D3dCall {
    ED3dCall call;
    std::array<uint32_t, 5> arguments = {};
};

struct D3dAdapter {
    D3dIdentifier identifier;
    D3dCaps caps;
    std::bitset<D3D_FORMATS> refusedFormats;  // for all uses
    std::bitset<D3D_FORMATS> refusedTargets;  // for render targets and depth surfaces
    // The renderer always takes one sample per pixel, whatever a device may request.
    uint32_t sampleCounts = 0;  // bit n: n samples
    uint32_t nonmaskableQualities = 0;
    TArray<D3dDisplayMode> modes;  // the first is the desktop's; if empty, the real desktop is asked
};

class CD3dMachine {
public:
    static constexpr uint32_t ALWAYS = ~0u;

    TArray<D3dAdapter> adapters = {D3dAdapter{}};
    uint64_t videoMemory = 512 << 20;
    uint32_t threads = 0;  // for drawing; 0 for one per core
    bool draws = true;     // if false, calls are only checked, and no pixels change
    bool records = false;
    TArray<D3dCall> calls;  // while `records` is set
    // Called before each call is carried out. If it doesn't return D3D_OK, the call does nothing and returns
    // that result.
    std::function<ED3dResult(const D3dCall&)> onCall;

    // The next `times` calls of this kind do nothing and return `result`. 0 times ends this.
    void Fail(ED3dCall call, ED3dResult result, uint32_t times = 1) { m_failures[call] = {result, times}; }
    // Simulates another program taking over the screen: devices are lost, and none can be reset or created
    // until GiveScreenBack.
    void TakeScreen() { m_isTaken = true, ++m_losses; }
    void GiveScreenBack() { m_isTaken = false; }

    uint64_t GetCount(ED3dCall call) const { return m_counts[call]; }  // also without `records`
    uint64_t GetUsedVideoMemory() const { return m_usedVideoMemory; }

    // Only for the Direct3D layer.
    ED3dResult Enter(const D3dCall& call);
    bool IsScreenTaken() const { return m_isTaken; }
    uint32_t GetLosses() const { return m_losses; }
    bool TakeVideoMemory(uint64_t bytes);
    void GiveVideoMemoryBack(uint64_t bytes) { m_usedVideoMemory -= bytes; }

private:
    struct Failing {
        ED3dResult result;
        uint32_t times;
    };

    std::array<Failing, D3D_CALLS> m_failures = {};
    std::array<uint64_t, D3D_CALLS> m_counts = {};
    uint64_t m_usedVideoMemory = 0;
    uint32_t m_losses = 0;
    bool m_isTaken = false;
};
