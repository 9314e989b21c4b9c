// Where the quest leads, on a picture of the world: a star that turns, and in detail a pointer where one has
// to leave the map for it. On the interactive thread.
#pragma once

#include <optional>

#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Const/ConstMission.h"

class CGmMapQuestMarks {
public:
    CGmMapQuestMarks();

    // The map that the player is on, and his place. The pointer points away from them.
    void SetMap(const WorldMapRect& rect);
    void SetPlayer(Coord2f point);
    // Without a way out there is only the star.
    void SetPoints(std::optional<Coord2f> wayOut, std::optional<Coord2f> goal);
    void SetScale(float scale) { m_scale = scale; }
    void Update(float seconds);

    // From 0, as seen from afar, to 1, all in detail. There a mark dies away as the player reaches it.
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
