// The ground cover round the camera that is larger than a tuft. Each level has a window of cells, and each
// prop in it a model. On the interactive thread.
#pragma once

#include <deque>

#include "Engine/Map/Props/PrFade.h"
#include "Engine/Map/Props/PrPrimers.h"
#include "Engine/Map/Zones/ZnFrame.h"
#include "Engine/Model/Model.h"

class CZnProps {
public:
    // Waits for the models' files. The data stays the caller's.
    CZnProps(const ZnData& data, uint32_t detail);

    void Update(const ZnFrame& frame, const CMapVisBits& visible);
    void Render(EMapVisType view, float seconds, uint32_t frameStamp, TArray<HGrModel>& models);
    void SetFadeEnabled(bool enable) { m_view.isFadeEnabled = enable; }
    void Visit(const std::function<void(const ZnProp& prop, uint8_t alpha)>& visit);

private:
    struct Kind {
        ZnModelInfo info;
        HModel specimen;  // keeps the file and its textures at hand
    };
    struct Prop : ZnProp {
        HModel model = {};
        float fadeStart = 0;
        float distance = 0;  // from the camera, in the plane, while it is visible
        float reach = 0;
        bool canFade = false;  // in the camera's way
        PrFade fade = {};
        uint8_t alpha = 255;
        uint32_t frameStamp = ~0u;
    };
    using Cell = TArray<Prop>;
    struct Level {
        uint32_t number;
        RectI mapCells;
        int32_t radius;  // of the window, in cells
        float reach;
        TCellWindow<Cell> window;
    };
    struct Unbuilt {
        Level* level;
        Coord2i cell;
    };

    void FollowCamera(const ZnFrame& frame, Level& level);
    void CollectVisible(const ZnFrame& frame, Level& level, const CMapVisBits& visible);
    void BuildSome(const ZnFrame& frame);
    void Build(const ZnFrame& frame, Prop& prop) const;

    const ZnData& m_data;
    const uint32_t m_detail;
    TArray<Kind> m_kinds;  // by model
    CPrPrimers m_primers;
    TArray<Level> m_levels;  // from 1 up
    std::deque<Unbuilt> m_unbuilt;
    std::array<TArray<Prop*>, MAP_VIS_TYPES> m_visible;
    PrView m_view;
};
