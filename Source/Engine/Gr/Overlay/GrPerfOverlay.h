// Shows one performance graph at a time over the finished picture, with whichever driver draws it. While it
// shows, Tab and Shift+Tab go through the graphs, and Alt with a digit or letter switches a toggle. There is
// one at most, on the interactive thread, and it goes before the default device does.
//
//     m_overlay.emplace();
//     GrDeviceSetDebugMode(GR_DEBUG_PERF);
//     GrPerfGraphSetValues(graph, values);    // a graph joins with its first values
#pragma once

#include "Engine/Event/Event.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Overlay/GrPerfPlot.h"

class CGrPerfOverlay final : IGrPerfOverlay {
public:
    CGrPerfOverlay();
    ~CGrPerfOverlay();

    const GrPerfGraph* GetCurrent() const;

private:
    struct Stroke {
        HGrDynaset shape;
        HGrModel model;
    };

    void OnValues(GrPerfGraph& graph, std::span<const float> values) override;
    void OnClose(const GrPerfGraph& graph) override;
    void Draw() override;
    void OnKey(const InputKey& key);

    size_t Find(const GrPerfGraph& graph) const;
    Stroke MakeStroke(uint32_t color) const;
    void MakeModels(const CGrPerfPlot& plot, float screenHeight);

    TArray<CGrPerfPlot> m_plots;
    size_t m_current = 0;
    HGrFont m_font = GrFontCreateDefault();
    HGrMaterial m_ink;
    TArray<HGrModel> m_models;  // of the current graph, in the order of drawing; none: they are to be made
    TArray<HGrDynaset> m_curves;
    TArray<RectI> m_rects;
    EventHandler m_onKey;
};
