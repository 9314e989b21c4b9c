// Marks for the active quest on a picture of the world: a star that turns at its goal and, when the goal lies
// off the player's map, a pointer where he has to leave that map. On the interactive thread.
#pragma once

#include <optional>

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Const/ConstMission.h"

class CGmMapQuestMarks {
public:
    CGmMapQuestMarks();

    // The map that the player is on, and his position. The pointer points away from them.
    void SetMap(const WorldMapRect& rect);
    void SetPlayer(Coord2f point);
    // Without a way out only the star is shown.
    void SetPoints(std::optional<Coord2f> wayOut, std::optional<Coord2f> goal);
    void SetScale(float scale) { m_scale = scale; }
    void Update(float seconds);

    // `detail` goes from 0, the land from afar, to 1, all in detail. In detail a mark fades as the player
    // reaches it.
    void Render(float detail, float opacity) const;

private:
    void Aim();

    struct Mark {
        HGrModel model;
        std::optional<Coord2f> point = {};
        float radians = 0;
    };
    Mark m_star, m_pointer;
    WorldMapRect m_map = {};
    Coord2f m_player = {};
    float m_scale = 1;
};
