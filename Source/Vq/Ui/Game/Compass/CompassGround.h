// The land on the compass, from the same charts as the world map's. On the interactive thread.
//
//     m_ground.Update(disc);                                                            in each frame
//     FrameAddModels(m_frame, m_ground.GetModels().subspan(1), LAYER_LAND);
#pragma once

#include "Base/File/PendingFile.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Game/Compass/CompassDisc.h"

class CCompassGround {
public:
    CCompassGround();

    void Update(const CompassDisc& disc);
    // The models stay the same, and only their geometry changes. The first is the ground beyond the map, and
    // belongs under the charts.
    std::span<const HGrModel> GetModels() const { return m_models; }

private:
    // As many as can meet at a corner.
    static constexpr uint32_t CHARTS = 4;
    struct Chart {
        FileId file = 0;
        HGrDynaset geometry;
        uint32_t lastUse = 0;
    };

    const HGrDynaset& GetChart(FileId file);
    void AwaitPicture();
    void LoadPicture(const HFile& file);

    HGrDynaset m_beyond;
    std::array<Chart, CHARTS> m_charts;
    std::array<HGrModel, 1 + CHARTS> m_models;
    uint32_t m_useCount = 0;

    // The mission's own picture, which repeats over the whole map. The sides are powers of two.
    std::optional<CPendingFile> m_awaited;
    HGrTexture m_picture;
    Coord2u m_pictureSize = {};
};
