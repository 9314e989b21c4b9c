#include "Vq/Ui/Icons/UiTabard.h"

#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Vq/Composite/CpsUi.h"
#include "Vq/Ui/Icons/Assets.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

struct Picture {
    UiTabard shown;
    uint32_t styles;
    HGrMaterial material = nullptr;  // made when the picture is first drawn
};

HGrMaterial CreateMaterial(const Picture& picture) {
    const auto& [teamColorId, tabard] = picture.shown;
    const ECpsResolution resolution =
        picture.styles & UI_TABARD_STYLE_SMALL ? CPS_RESOLUTION_HALF : CPS_RESOLUTION_FULL;
    const HGrTexture texture = CpsCreateTabardTexture(resolution);
    CpsBlitTeamColors(texture, resolution, teamColorId, tabard ? &*tabard : nullptr);
    GrTextureUnpack(texture);

    const GrLayer cloth = {texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP};
    if (picture.styles & UI_TABARD_STYLE_FOLDS) {
        const GrLayer folds = {GrTextureCreateFromFile(PICTURE_TABARD_FOLDS, GR_TEXTURE_FULL_DETAIL),
                               GR_TEXOP_MODULATE, GR_TEXFLAG_CLAMP};
        const HGrMaterial material = GrMaterialCreate({cloth, folds}, GR_MATERIAL_INTERFACE);
        if (material && GrDeviceValidateMaterial(material)) return material;
    }
    return GrMaterialCreate({cloth}, GR_MATERIAL_INTERFACE);
}

class CTabard final : public CFrameClass {
public:
    // A screen shows a few dozen tabards at most, so a linear search will do.
    struct Shared {
        std::vector<std::weak_ptr<Picture>> pictures;
    };

    void OnFrameCreate(const UiTabard& shown) {
        FrameIgnoreMouse(m_frame);
        if (!HasStyle(UI_TABARD_STYLE_OWN_GUILD)) return Set(shown);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_CHANGED);
        ShowOwnGuild();
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = Fit({std::min(available.x, 64.0f), available.y});
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!m_picture || !update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        if (!m_picture->material) m_picture->material = CreateMaterial(*m_picture);
        const Coord2f margin = (update.size - Fit(update.size)) * 0.5f, end = update.size - margin;
        // A cape's texture lies on its side with the hem at the left, so the model is rotated as for a
        // vertical progress bar.
        const RectF lying = CtlProgressRotateRect({margin.x, margin.y, end.x, end.y});
        const HGrModel model =
            FrameAddMaterial(m_frame, lying, m_picture->material, {1, 1}, {}, FRAME_CONTENT_IMAGE);
        CtlProgressRotateModels({&model, 1});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_TABARD_MSG_SET, [&](const UiTabard& shown) { Set(shown); });
        msg.On(UI_MSG_GUILD_CHANGED, [&] { ShowOwnGuild(); });
    }

private:
    static Coord2f Fit(Coord2f room) { return {std::min(room.x, room.y / 2), std::min(2 * room.x, room.y)}; }

    void ShowOwnGuild() {
        const GuildTabard* tabard = GuildCliGetTabard(GUILD_OWN);
        Set(tabard ? UiTabard{.tabard = *tabard} : UiTabard{});
    }
    void Set(const UiTabard& shown) {
        m_picture = shown == UiTabard{} ? nullptr : Acquire(shown);
        FrameClearContent(m_frame);
    }

    std::shared_ptr<Picture> Acquire(const UiTabard& shown) const {
        const uint32_t styles = FrameTestStyles(m_frame, UI_TABARD_STYLE_SMALL | UI_TABARD_STYLE_FOLDS);
        auto& pictures = FrameGetShared<Shared>().pictures;
        std::erase_if(pictures, [](const auto& picture) { return picture.expired(); });
        for (const auto& known : pictures)
            if (const auto picture = known.lock(); picture->shown == shown && picture->styles == styles)
                return picture;
        const auto picture = std::make_shared<Picture>(Picture{shown, styles});
        pictures.push_back(picture);
        return picture;
    }

    std::shared_ptr<Picture> m_picture;
};

}  // namespace

constinit const TFrameProc<UiTabard> UiTabardProc = FrameProcOf<CTabard>("UiTabard");
