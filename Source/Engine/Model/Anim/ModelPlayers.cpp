#include "Engine/Model/Anim/ModelPlayers.h"

namespace {

// Returns whether it moved.
bool AdvancePlayer(ModelPlayer& player, int32_t ticks, IModelPassageListener* listener) {
    const ModelSequence& sequence = *player.sequence;
    if (sequence.start == sequence.end) return false;
    if (player.flags & MODEL_PLAY_FROZEN) return true;
    const auto pass = [&](int32_t from, int32_t to) {
        if (listener && ticks > 0 && from < to) listener->OnPassage(sequence, from, to);
    };

    const int32_t before = player.time, loopStart = sequence.start + sequence.loopStart;
    const int64_t time = int64_t{before} + ticks;
    if (time >= sequence.start && time < sequence.end) {
        player.time = static_cast<int32_t>(time);
        pass(before, player.time);
        return true;
    }

    player.time = sequence.end;
    pass(before, sequence.end);
    // A loop without a length holds at the end too.
    const int32_t loopLength = sequence.end - loopStart;
    if (player.flags & MODEL_PLAY_ONCE || !loopLength) return before < sequence.end;
    if (time > sequence.end) {
        player.time = loopStart + static_cast<int32_t>((time - loopStart) % loopLength);
        pass(loopStart, player.time);
    } else {
        player.time -= static_cast<int32_t>((sequence.end - time) % loopLength);
    }
    return true;
}

}  // namespace

float CModelPlayers::GetRampedWeight() const {
    const auto [length, rampIn, rampOut] = m_times;
    if (m_elapsed >= length) return 0;
    const auto part = [](int64_t ticks, int32_t whole) {
        return static_cast<float>(ticks) / static_cast<float>(whole);
    };
    if (m_elapsed < rampIn) return (1 - part(rampIn - m_elapsed, rampIn)) * m_ratio;
    if (m_elapsed > length - rampOut) return (1 - part(m_elapsed + rampOut - length, rampOut)) * m_ratio;
    return m_ratio;
}

// The one of the two visible sequences that weighs more fades out.
void CModelPlayers::StartCrossFade() {
    const float weight = GetRampedWeight();
    if (weight >= 0.5f) return;
    m_second = m_main;
    if (m_isBlend) {
        const int32_t length = ModelTicks(weight * 0.2f);
        m_times = {length, 0, length};
        m_ratio = 1 - weight;
    } else {
        m_times = {CROSS_FADE_TICKS, 0, CROSS_FADE_TICKS};
        m_ratio = 1;
        m_elapsed = 0;
    }
}

bool CModelPlayers::Play(const ModelSequence& sequence, uint32_t flags) {
    if (flags & MODEL_PLAY_CONTINUE && &sequence == m_main.sequence) {
        m_main.flags = flags;
        return false;
    }
    if (flags & MODEL_PLAY_CUT) {
        m_times = {};
        m_isBlend = false;
    } else {
        StartCrossFade();
    }
    m_main = {&sequence, flags & MODEL_PLAY_FROM_END ? sequence.end : sequence.start, flags};
    return true;
}

bool CModelPlayers::Blend(const ModelSequence& sequence, int32_t startOffset, BlendTimes times, float ratio) {
    if (m_isBlend) return false;
    m_isBlend = true;
    m_times = times;
    m_ratio = ratio;
    m_elapsed = 0;
    m_second = {&sequence, sequence.start + std::clamp(startOffset, 0, sequence.end - sequence.start)};
    return true;
}

void CModelPlayers::AddLayers(const ModelSequence& sequence, std::span<const uint32_t> bones, float weight,
                              uint32_t flags) {
    for (const uint32_t bone : bones)
        if (bone)
            m_layers.Add({{&sequence, sequence.start, flags}, bone - 1, std::clamp(weight, 0.0f, 1.0f)});
    std::ranges::stable_sort(m_layers, {}, &ModelLayerPlayer::bone);
}

bool CModelPlayers::RestartLayers(const ModelSequence& sequence, uint32_t flags) {
    bool isFound = false;
    for (ModelLayerPlayer& layer : m_layers) {
        if (layer.sequence != &sequence) continue;
        isFound = true;
        layer.flags = flags;
        if (!(flags & MODEL_PLAY_CONTINUE)) layer.time = sequence.start;
    }
    return isFound;
}

void CModelPlayers::SetLayerTime(const ModelSequence& sequence, float fraction) {
    const int32_t length = sequence.end - sequence.start;
    const float offset = (fraction > 0 ? std::min(fraction, 1.0f) : 0) * static_cast<float>(length);
    for (ModelLayerPlayer& layer : m_layers)
        if (layer.sequence == &sequence)
            layer.time = sequence.start + std::min(MathFloorToInt(offset), length);
}

void CModelPlayers::RemoveLayers(const ModelSequence& sequence) {
    m_layers.RemoveIf([&](const ModelLayerPlayer& layer) { return layer.sequence == &sequence; });
}

// A loop whose ends don't meet is led towards the middle between them.
void CModelPlayers::SmoothLoopSeam() {
    const ModelSequence& sequence = *m_main.sequence;
    if (m_main.flags & (MODEL_PLAY_ONCE | MODEL_PLAY_CUT) || sequence.loopStart ||
        sequence.end - sequence.start <= CROSS_FADE_TICKS)
        return;
    const int32_t sinceStart = m_main.time - sequence.start, untilEnd = sequence.end - m_main.time;
    const int32_t distance = std::min(sinceStart, untilEnd);
    if (distance >= CROSS_FADE_TICKS / 2) return;
    m_second = {&sequence, sinceStart < untilEnd ? sequence.end : sequence.start};
    m_secondWeight = 0.5f - static_cast<float>(distance) / CROSS_FADE_TICKS;
}

bool CModelPlayers::Advance(int32_t ticks, IModelPassageListener* listener) {
    bool hasMoved = AdvancePlayer(m_main, ticks, listener);

    m_secondWeight = 0;
    m_elapsed += ticks;
    if (m_elapsed >= 0 && m_elapsed < m_times.length) {
        m_secondWeight = GetRampedWeight();
        AdvancePlayer(m_second, ticks, listener);
        hasMoved = true;  // the weight does, even between two still poses
    } else {
        m_times = {};
        m_elapsed = 0;
        m_isBlend = false;
        SmoothLoopSeam();
    }

    // The layers of a sequence go in step, and what lies in it happens once for all of them.
    for (size_t i = 0; i < m_layers.Count();) {
        ModelLayerPlayer& layer = m_layers[i];
        const bool isFirst = &*std::ranges::find(m_layers, layer.sequence, &ModelPlayer::sequence) == &layer;
        hasMoved = true;
        if (AdvancePlayer(layer, ticks, isFirst ? listener : nullptr))
            ++i;
        else
            m_layers.RemoveAt(i);
    }
    return hasMoved;
}
