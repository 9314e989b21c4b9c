// What party members show each other on the compass: drawn lines, and pings at a point or an agent. Both
// fade. On the interactive thread.
//
//     m_canvas.BeginStroke(disc.ToWorld(mouse.point));
//     m_canvas.Update(disc);                                                            in each frame
#pragma once

#include <map>

#include "Base/Rtl/Time.h"
#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Protocol/CharSceneMsg.h"
#include "Vq/Ui/Game/Chart/GmMapQuads.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

class CCompassCanvas {
public:
    // Pings are heard only while `compass` is visible.
    explicit CCompassCanvas(FrameId compass);

    // The player's own line, which is sent to the party piece by piece. A line without a length is a ping. A
    // new line must wait until the last has been sent.
    void BeginStroke(Coord2f worldPoint);
    void ExtendStroke(Coord2f worldPoint);
    void EndStroke(Coord2f worldPoint);

    void AddStroke(uint32_t player, uint32_t stroke, std::span<const Coord2i> knots);
    void AddTrail(std::span<const Coord2f> worldPoints);
    void AddPing(Coord2f worldPoint, uint32_t color = PING_COLOR);
    void AddPing(AgentId agent);

    void Update(const CompassDisc& disc);
    const HGrModel& GetStrokes() const { return m_strokesModel; }
    std::span<const HGrModel> GetPings() const { return m_pingModels; }

    static constexpr uint32_t PING_COLOR = 0xFFFF0000;
    static constexpr size_t PINGS_MAX = 8, KNOTS_MAX = 4096;

private:
    static constexpr uint32_t SEND_MS = 250;

    struct Knot {
        Coord2f point;
        uint32_t addedMs, appearsAtMs;
    };
    struct Stroke {
        uint32_t color = 0xFFFFFFFF;
        TArray<Knot> knots;
    };
    struct Ping {
        Coord2f point;
        AgentId agent;
        uint32_t color, startMs;
    };
    static Coord2f GetPoint(const Ping& ping);
    using Key = std::pair<uint32_t, uint32_t>;  // the player, and the number of his line

    void AddKnot(Stroke& stroke, Coord2f point, uint32_t appearsAtMs);
    void Queue(Coord2f worldPoint);
    void Send();
    void EndExpired();
    void BuildStrokes(const CompassDisc& disc);
    void BuildPings(const CompassDisc& disc);
    void BuildWaves(const CompassDisc& disc);
    void PlayPing() const;

    const FrameId m_compass;
    std::map<Key, Stroke> m_strokes;
    TArray<Ping> m_pings;
    // The player's own line: the current one, or the last.
    uint32_t m_ownStroke = 0;
    // The numbers that can be used again, and the first that never was.
    TArray<uint32_t> m_freeStrokes = {7, 6, 5, 4, 3, 2, 1, 0};
    uint32_t m_nextStroke = 8;
    bool m_isDrawing = false;
    uint32_t m_lastKnotMs = 0;
    uint32_t m_lastUpdateMs = TimeGetMs(), m_untilSendMs = SEND_MS;
    TArray<CharKnot> m_pending;

    TArray<Coord2f> m_points;  // the points of one line, in the frame
    HGrDynaset m_ribbons, m_waves;
    HGrModel m_strokesModel;
    CGmMapQuads m_icons;
    std::array<HGrModel, 2> m_pingModels;
};
