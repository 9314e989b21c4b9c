#include "Vq/Ui/Game/Map/GmMapWedge.h"

#include "Engine/Frame/Frame.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"

void GmMapDrawWedge(FrameId frame, const RectF& frameRect, Coord2f anchor, uint32_t layer) {
    constexpr uint32_t COLOR = 0x6000'0000;
    const auto [x, y] = FrameConvertPoint(FrameGetParent(frame), anchor, frame);
    // The wedge ends inside the window's rim.
    const RectF rim = {frameRect.x0 + 5, frameRect.y0 + 4, frameRect.x1 - 4, frameRect.y1 + 3};
    auto [farX, nearX] = std::pair(rim.x0, rim.x1);
    auto [farY, nearY] = std::pair(rim.y0, rim.y1);
    if (x < (frameRect.x0 + frameRect.x1) / 2) std::swap(farX, nearX);
    if (y < (frameRect.y0 + frameRect.y1) / 2) std::swap(farY, nearY);

    const Coord3f vertices[] = {{x, y, 0}, {nearX, nearY, 0}, {farX, nearY, 0}, {nearX, farY, 0}};
    TArray<uint16_t> indices;
    if (y < rim.y0 || y > rim.y1) indices.Append({{0, 2, 1}});
    if (x < rim.x0 || x > rim.x1) indices.Append({{0, 1, 3}});
    if (indices.IsEmpty()) return;
    const HGrModel model = GrBuildModel(GrGeosetCreate(GR_FVF_POSITION, vertices, indices),
                                        GrBuildColorMaterial(COLOR, GR_MATERIAL_INTERFACE));
    FrameAddModels(frame, {&model, 1}, layer);
}
