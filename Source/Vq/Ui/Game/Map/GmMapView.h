// The picture of one world: parchment, and on it the land as far as it is explored, in detail or from afar,
// with frontiers, the way one has come, and where the quest leads. The windows of the maps own one each:
//
//     m_view.SetVisibleArea(area);                        loads what is seen there
//     m_view.SetViewRect(area);                           what the window shows
//     m_view.Update(seconds);
//     ...
//     m_view.Render();                                    on FRAME_MSG_RENDER_3D
//     m_view.RenderMarks();                               after what lies under them
//
// Places are in the world map's units, with y growing southward. On the interactive thread.
#pragma once

#include "Vq/Ui/Game/Map/GmMapChunks.h"
#include "Vq/Ui/Game/Map/GmMapFrontiers.h"
#include "Vq/Ui/Game/Map/GmMapOverview.h"
#include "Vq/Ui/Game/Map/GmMapQuestMarks.h"
#include "Vq/Ui/Game/Map/GmMapTrail.h"

enum EGmMapViewFlags : uint32_t { MAP_VIEW_MIST = 0x1 };  // drifts over what is seen from afar

class CGmMapView {
public:
    explicit CGmMapView(uint32_t world, uint32_t flags = 0);

    void SetVisibleArea(const RectF& area) { m_chunks.SetVisibleArea(area); }
    void SetViewRect(const RectF& rect);
    // Around this it is dark. At first it is where one can go in this world.
    void SetMapRect(const RectF& rect);
    void SetOpacity(float opacity);
    // From 0, the land from afar, to 1, all in detail.
    void SetDetailAmount(float amount);

    // The map that the player is on, and where he is.
    void SetReferenceRect(const WorldMapRect& rect);
    void SetReferencePoint(Coord2f point);
    void SetFootprintsShown(bool isShown) { m_showsTrail = isShown; }

    // A quest may lead out of this map, to somewhere else in the world.
    void SetMarks(std::optional<Coord2f> wayOut, std::optional<Coord2f> goal);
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
    const RectF m_worldRect;  // all that there are pictures of
    CGmMapExplored m_explored;
    CGmMapChunks m_chunks;
    CGmMapOverview m_overview;
    CGmMapFrontiers m_frontiers;
    CGmMapTrail m_trail;
    CGmMapQuestMarks m_marks;
    HGrModel m_paper, m_parchment, m_grain;
    HGrModel m_mist, m_cloudShadows;  // null without MAP_VIEW_MIST
    HGrModel m_border;

    RectF m_viewRect = {}, m_mapRect = {}, m_borderRect = {};
    WorldMapRect m_referenceRect = {};
    Coord2f m_referencePoint = {};
    float m_opacity = 1, m_detail = 1, m_seconds = 0;
    bool m_showsTrail = false;
    TArray<HGrModel> m_seenChunks;  // while it renders
};
