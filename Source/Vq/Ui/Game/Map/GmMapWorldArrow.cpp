#include "Vq/Ui/Game/Map/GmMapWorldArrow.h"

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Chart/Assets.h"

namespace {

constexpr Coord2f WORLD_ARROW_SIZE = {32, 32};

class CWorldArrow final : public CFrameClass {
public:
    static FrameRecipe Base() {
        const HGrMaterial material =
            GrMaterialCreate({{UiArtLoadTexture(PICTURE_MAP_ARROW), GR_TEXOP_BLEND,
                               GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP | GR_TEXFLAG_TRANSFORM}},
                             GR_MATERIAL_INTERFACE);
        return CtlImgProc({material, WORLD_ARROW_SIZE});
    }

    void OnFrameCreate() {
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        Turn();
    }
    void OnFrameUpdate(const FrameMsgUpdate&) override { Turn(); }

private:
    void Turn() {
        const Coord3f view = GmCamGetViewDir();
        const Coord2f way = {view.x, view.y};
        if (std::exchange(m_way, way) == way || way == Coord2f{}) return;
        const auto [x, y] = MathNormalize(way);
        const CtlImgTexTransform turn = {
            0, {{y, x, 0, (1 - y - x) / 2}, {-x, y, 0, (1 - y + x) / 2}, {0, 0, 1, 0}}};
        CtlImgSetTexTransforms(m_frame, {&turn, 1});
    }

    Coord2f m_way = {};
};

}  // namespace

constinit const TFrameProc<> GmMapWorldArrowProc = FrameProcOf<CWorldArrow>("GmMapWorldArrow");

void GmMapWorldArrowPlace(FrameId arrow, Coord2f point) {
    FrameSetPosSize(arrow, point - WORLD_ARROW_SIZE * 0.5f, WORLD_ARROW_SIZE);
}
