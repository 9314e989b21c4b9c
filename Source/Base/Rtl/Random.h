// Random numbers. CRandom is a generator of one's own with an exact sequence that stored data relies on;
// the Random functions draw from the current context's generator, which a test or a recording seeds.
#pragma once

#include <cstdint>

class CRandom {
public:
    explicit CRandom(uint32_t seed = 0) { Init(seed); }

    void Init(uint32_t seed);
    uint32_t GetUnsigned();                       // 31 bits
    float GetFloat();                             // 0 to 1, and it can be exactly 1
    int32_t GetRange(int32_t low, int32_t high);  // both ends included

private:
    uint32_t m_state;
};

// Two multiply-with-carry halves.
class CContextRandom {
public:
    explicit CContextRandom(uint64_t seed = 0) { Init(seed); }

    void Init(uint64_t seed);
    uint32_t GetUnsigned();

private:
    uint32_t m_high;
    uint32_t m_low;
};

uint32_t RandomGetUnsigned();
float RandomGetFloat();                             // 0 to below 1
int32_t RandomGetRange(int32_t low, int32_t high);  // `high` excluded
float RandomGetRangeFloat(float low, float high);   // `high` excluded
