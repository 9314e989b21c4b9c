// A cinematic's camera. Its target, its angle and its field of view each follow keyframes of their own.
#pragma once

#include "Vq/Cinematic/Cli/CiCast.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

// Waiting entries by time in seconds. Entries for the same time keep their order.
template <class T>
using TCineQueue = std::multimap<double, T>;
constexpr size_t CINE_QUEUE_MAX = 4096;

class CCineCamera {
public:
    explicit CCineCamera(const CCineCast& cast) : m_cast(cast) {}

    // Starts from the game's camera.
    void Start(const UiCameraView& game);
    // Returns to the game's camera, and drops all keyframes.
    void Stop();

    // Adds a keyframe for the present view, from which the next ones glide.
    void Pin(double seconds);
    // False if the statement isn't a keyframe.
    bool Add(const CineStatement& statement, double seconds);
    void SetHeightOffset(float height) { m_heightOffset = height; }

    void Advance(double seconds);
    UiCameraView GetView() const;
    bool IsMoving() const { return m_isMoving; }

private:
    struct Angle {
        float distance = 1, yaw = 0, pitch = 0;
    };
    template <class Value>
    struct TTrack {
        struct Key {
            CineStatement statement;
            uint32_t approach = CINE_CUT;
            std::optional<Value> pinned = {};
        };
        Value start{}, now{};
        TCineQueue<Key> pending;
        // The time and keyframe that was passed last, and its value then.
        std::optional<std::pair<double, Key>> passed;
        Value passedValue{};
    };

    template <class Value>
    void Advance(TTrack<Value>& track, double seconds);
    // The value of a keyframe. `otherwise` is the camera's value without it.
    Angle Resolve(const CineStatement& key, const Angle& otherwise) const;
    float Resolve(const CineStatement& key, float otherwise) const;
    Coord3f Resolve(const CineStatement& key, const Coord3f& otherwise) const;
    static Angle Mix(const Angle& from, const Angle& to, float part, uint32_t approach);
    static auto Mix(const auto& from, const auto& to, float part, uint32_t) {
        return from + (to - from) * part;
    }
    void VisitTracks(auto&& visit) { visit(m_angle), visit(m_fov), visit(m_lookAt); }

    const CCineCast& m_cast;
    TTrack<Angle> m_angle;
    TTrack<float> m_fov;
    TTrack<Coord3f> m_lookAt;
    float m_heightOffset = 0;
    bool m_isMoving = false;
};
