// What a device shares with the things that it has made, since those may outlive it: the books of its video
// memory.
#pragma once

#include "Platform/Direct3d/D3dMachine.h"

class CD3dTexture;
class CSoftRenderer;

struct D3dMemory {
    CD3dMachine& machine;
    CSoftRenderer* renderer = nullptr;  // while the device lives
    uint32_t defaultPoolCount = 0;
    TArray<CD3dTexture*> managed = {};  // those in video memory
    uint64_t clock = 0;                 // tells which was used last
    uint32_t frameMs = 0;               // when the last frame was shown
};

// Video memory, until this goes.
class CD3dClaim {
public:
    // Null when there isn't as much.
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

// Hands any result but D3D_OK on to the caller.
#define D3D_TRY(...) \
    if (const ED3dResult tried_ = (__VA_ARGS__)) return tried_
