#include "Base/Rtl/Random.h"

#include "Base/Rtl/Assert.h"
#include "Base/Rtl/Prop.h"

constexpr uint32_t SEED_FOR_ZERO = 123459876;

void CRandom::Init(uint32_t seed) { m_state = seed ? seed : SEED_FOR_ZERO; }

uint32_t CRandom::GetUnsigned() {
    // Schrage's method for 48271·s. Stored worlds rely on adding 2^31 here, not the modulus 2^31 − 1.
    uint32_t state = 48271 * (m_state % 44488) - 3399 * (m_state / 44488);
    if (state >> 31) state += 1u << 31;
    m_state = state ? state : SEED_FOR_ZERO;
    return m_state;
}

float CRandom::GetFloat() { return static_cast<float>(GetUnsigned()) * 0x1p-31f; }

int32_t CRandom::GetRange(int32_t low, int32_t high) {
    ASSERT(low <= high);
    const uint64_t count = static_cast<uint64_t>(static_cast<int64_t>(high) - low) + 1;
    return static_cast<int32_t>(low + static_cast<int64_t>(GetUnsigned() % count));
}

void CContextRandom::Init(uint64_t seed) {
    // Neither half may start at 0, where it would stay.
    m_high = static_cast<uint32_t>(seed >> 32) ^ 362436069;
    m_low = static_cast<uint32_t>(seed) ^ 521288629;
    if (!m_high) m_high = 362436069;
    if (!m_low) m_low = 521288629;
}

uint32_t CContextRandom::GetUnsigned() {
    m_high = 36969 * (m_high & 0xFFFF) + (m_high >> 16);
    m_low = 18000 * (m_low & 0xFFFF) + (m_low >> 16);
    return (m_high << 16) + (m_low & 0xFFFF);
}

uint32_t RandomGetUnsigned() {
    PropContext* context = PropContextGet();
    ASSERT(context);
    return context->GetRandom().GetUnsigned();
}

// The top 24 bits, so that rounding never reaches 1.
float RandomGetFloat() { return static_cast<float>(RandomGetUnsigned() >> 8) * 0x1p-24f; }

int32_t RandomGetRange(int32_t low, int32_t high) {
    ASSERT(low < high);
    const auto count = static_cast<uint32_t>(high) - static_cast<uint32_t>(low);
    return static_cast<int32_t>(static_cast<uint32_t>(low) + RandomGetUnsigned() % count);
}

float RandomGetRangeFloat(float low, float high) {
    const float value = low + (high - low) * RandomGetFloat();
    return value < high ? value : low;
}
