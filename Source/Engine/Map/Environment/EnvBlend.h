// Finds how the world looks at a point, from all environments that reach it. No graphics; any thread.
//
//     CEnvBlender blender;
//     const EnvBlend& here = blender.Blend(data, point);
#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "Engine/Map/Environment/EnvRecord.h"

// From 0 on its edge to 1; nothing outside.
std::optional<float> EnvGetWeight(const EnvLocated& place, Coord2f point);

struct EnvShare {
    int32_t id;
    float weight;
};

// Textures can't be mixed like numbers: those of the two heaviest environments are drawn over each other.
constexpr size_t ENV_LAYERS_MAX = 2;

// The heaviest first; the weights add up to 1.
struct EnvSelection {
    std::array<EnvShare, ENV_LAYERS_MAX> shares{};
    size_t count = 0;

    std::span<const EnvShare> Get() const { return {shares.data(), count}; }
    bool HasSameIds(const EnvSelection& other) const {
        return std::ranges::equal(Get(), other.Get(), {}, &EnvShare::id, &EnvShare::id);
    }
};

struct EnvBlend {
    EnvRecord record;
    EnvSelection clouds, sky;
};

// Keeps its room from call to call.
class CEnvBlender {
public:
    // Valid until the next call.
    const EnvBlend& Blend(const EnvData& data, Coord2f point);

private:
    void Weigh(const EnvData& data, Coord2f point);
    void Mix(const EnvData& data);
    void Pick(const EnvData& data);
    EnvSelection Select(const EnvData& data, EEnvFlags component) const;

    TArray<EnvShare> m_shares;  // of located ones; together at most 1
    float m_globalWeight = 1;
    EnvBlend m_result;
};
