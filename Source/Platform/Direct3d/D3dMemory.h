// The accounting of video memory, which a device shares with the objects it has created, as those may outlive
// it.
#pragma once

#include "Platform/Direct3d/D3dMachine.h"

class CD3dTexture;
class CSoftRenderer;

struct D3dMemory {
    CD3dMachine& machine;
    CSoftRenderer* renderer = nullptr;  // null after the device's end
    uint32_t defaultPoolCount = 0;
    TArray<CD3dTexture*> managed = {};  // textures that are in video memory
    uint64_t clock = 0;                 // increases with each use of a texture
    uint32_t frameMs = 0;               // the time of the last frame
};

// A share of the video memory. Destroying it frees the memory.
class CD3dClaim {
public:
    // Null if there isn't enough memory.
    static std::unique_ptr<CD3dClaim> Take(std::shared_ptr<D3dMemory> memory, ED3dPool pool, uint64_t bytes) {
        if (!memory->machine.TakeVideoMemory(bytes)) return nullptr;
        return std::unique_ptr<CD3dClaim>(new CD3dClaim(std::move(memory), pool == D3D_POOL_DEFAULT, bytes));
    }
    CD3dClaim(const CD3dClaim&) = delete;
    ~CD3dClaim() {
        m_memory->machine.GiveVideoMemoryBack(m_bytes);
        m_memory->defaultPoolCount -= m_isDefault;
    }

private:
    CD3dClaim(std::shared_ptr<D3dMemory> memory, bool isDefault, uint64_t bytes)
        : m_memory(std::move(memory)), m_isDefault(isDefault), m_bytes(bytes) {
        m_memory->defaultPoolCount += m_isDefault;
    }

    std::shared_ptr<D3dMemory> m_memory;
    bool m_isDefault;
    uint64_t m_bytes;
};

// Returns any result except D3D_OK to the caller.
#define D3D_TRY(...) \
    if (const ED3dResult tried_ = (__VA_ARGS__)) return tried_
