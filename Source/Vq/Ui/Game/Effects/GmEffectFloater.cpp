#include "Vq/Ui/Game/Effects/GmEffectFloater.h"

#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Ui/Controls/UiArt.h"

namespace {

class CFloater final : public CFrameClass {
public:
    void OnFrameCreate(const GmEffectFloaterParams& params) {
        m_params = params;
        FrameSetOpacity(FrameIgnoreMouse(m_frame), params.opacity.front().value);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
    }

    void OnFrameUpdate(const FrameMsgUpdate& update) override {
        m_seconds += update.seconds;
        FrameSetOpacity(m_frame, GmCurveEvaluate(m_params.opacity, m_seconds));
        Pose();
        if (m_seconds < std::max(m_params.opacity.back().seconds, m_params.scale.back().seconds)) return;
        FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
        FrameNotify(m_frame, EFFECT_FLOATER_NOTIFY_DONE);
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_TOP) || !m_params.model) return;
        Pose();
        FrameAddModels(m_frame, {&m_params.model, 1}, FRAME_CONTENT_TOP);
    }

private:
    void Pose() const {
        const Coord2f frame = FrameGetClientSize(m_frame),
                      size = frame * GmCurveEvaluate(m_params.scale, m_seconds);
        if (!m_params.model || size.x <= 0 || size.y <= 0) return;
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, {(frame.x - size.x) / 2, (frame.y - size.y) / 2, 0});
        GrTransformScale(GR_TRANSFORM_WORLD, {size.x, size.y, 1});
        GrModelSetTransform(m_params.model, 0);
    }

    GmEffectFloaterParams m_params;
    float m_seconds = 0;
};

}  // namespace

constinit const TFrameProc<GmEffectFloaterParams> GmEffectFloaterProc =
    FrameProcOf<CFloater>("GmEffectFloater");

HGrModel GmEffectBuildModel(const HFrameImageList& list, uint32_t index) {
    const FrameImage image = FrameImageListGetImage(list, index);
    const Coord2f end = image.texPosition + image.texSize;
    const RectF part = {image.texPosition.x, image.texPosition.y, end.x, end.y};
    // The material of an image list may have two layers.
    const RectF parts[] = {part, part};
    return UiArtBuildModel(UiArtBuildQuadGeoset({1, 1}, parts), image.material);
}
