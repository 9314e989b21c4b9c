// The picture of one world: parchment, on it the explored land in detail or from afar, frontiers, the
// player's footprints, and the marks of the active quest. Each map window owns one:
//
//     m_view.SetVisibleArea(area);                        loads what is seen there
//     m_view.SetViewRect(area);                           what the window shows
//     m_view.Update(seconds);
//     ...
//     m_view.Render();                                    on FRAME_MSG_RENDER_3D
//     m_view.RenderMarks();                               after what lies under them
//
// Points are in the world map's units, with y growing southward. On the interactive thread.
#pragma once

#include "Vq/Ui/Game/Map/GmMapChunks.h"
#include "Vq/Ui/Game/Map/GmMapFrontiers.h"
#include "Vq/Ui/Game/Map/GmMapOverview.h"
#include "Vq/Ui/Game/Map/GmMapQuestMarks.h"
#include "Vq/Ui/Game/Map/GmMapTrail.h"

enum EGmMapViewFlags : uint32_t { MAP_VIEW_MIST = 0x1 };  // drifts over the land from afar

class CGmMapView {
public:
    explicit CGmMapView(uint32_t world, uint32_t flags = 0);

    void SetVisibleArea(const RectF& area) { m_chunks.SetVisibleArea(area); }
    void SetViewRect(const RectF& rect);
    // The area outside is dark. At first this is the part of the world where one can travel.
    void SetMapRect(const RectF& rect);
    void SetOpacity(float opacity);
    // From 0, the land from afar, to 1, all in detail.
    void SetDetailAmount(float amount);

    // The map that the player is on, and his position.
    void SetReferenceRect(const WorldMapRect& rect);
    void SetReferencePoint(Coord2f point);
    void SetFootprintsShown(bool isShown) { m_showsTrail = isShown; }

    // Marks for a quest: its goal in this world and, if that isn't on this map, where the way leaves the map.
    void SetMarks(uint32_t quest, std::optional<Coord2f> wayOut, std::optional<Coord2f> goal);
    void ClearMarks();
    std::optional<uint32_t> GetMarkedQuest() const { return m_markedQuest; }
    void SetMarkScale(float scale) { m_marks.SetScale(scale); }

    void OnExploredChanged();                            // on UI_MSG_EXPLORED_CHANGED
    void OnFrontiersChanged() { m_frontiers.Update(); }  // on UI_MSG_FRONTIERS_CHANGED

    void Update(float seconds);
    void Render();
    void RenderMarks() const;

private:
    void UpdateBorder();
    void MoveMist();
    void RenderLand();
    void Render(std::span<const HGrModel> models, uint32_t color) const;

    const uint32_t m_world;
    const RectF m_worldRect;  // all that has pictures
    CGmMapExplored m_explored;
    CGmMapChunks m_chunks;
    CGmMapOverview m_overview;
    CGmMapFrontiers m_frontiers;
    CGmMapTrail m_trail;
    CGmMapQuestMarks m_marks;
    std::optional<uint32_t> m_markedQuest;
    HGrModel m_paper, m_parchment, m_grain;
    HGrModel m_mist, m_cloudShadows;  // null without MAP_VIEW_MIST
    HGrModel m_border;

    RectF m_viewRect = {}, m_mapRect = {}, m_borderRect = {};
    WorldMapRect m_referenceRect = {};
    Coord2f m_referencePoint = {};
    float m_opacity = 1, m_detail = 1, m_seconds = 0;
    bool m_showsTrail = false;
    TArray<HGrModel> m_seenChunks;  // used while rendering
};
