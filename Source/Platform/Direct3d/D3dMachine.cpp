#include "Platform/Direct3d/D3dMachine.h"

ED3dResult CD3dMachine::Enter(const D3dCall& call) {
    ++m_counts[call.call];
    if (records) calls.Add(call);
    if (const ED3dResult result = onCall ? onCall(call) : D3D_OK) return result;
    Failing& failing = m_failures[call.call];
    if (!failing.times) return D3D_OK;
    if (failing.times != ALWAYS) --failing.times;
    return failing.result;
}

bool CD3dMachine::TakeVideoMemory(uint64_t bytes) {
    if (m_usedVideoMemory + bytes > videoMemory) return false;
    m_usedVideoMemory += bytes;
    return true;
}
