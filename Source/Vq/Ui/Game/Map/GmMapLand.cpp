// The lowest layer of the map window: the land, or a picture of the place.
#include "Base/File/PendingFile.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Img/ImageFile.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Game/Chart/GmMapFade.h"
#include "Vq/Ui/Game/Chart/GmMapPlaces.h"
#include "Vq/Ui/Game/Map/GmMapLayers.h"
#include "Vq/Ui/Game/Map/GmMapQuest.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"
#include "Vq/Ui/Game/Map/GmMapWindowView.h"
#include "Vq/Ui/Msg/UiMsgChar.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

class CLandLayer final : public IGmMapLayer {
public:
    explicit CLandLayer(const CGmMapWindowView& view) : m_view(view), m_land(MissionCliGetMissionWorld()) {
        m_land.SetReferenceRect(view.GetPlace());
        m_land.SetMapRect(view.GetBounds());
        m_land.SetFootprintsShown(GmMapShowsFootprints());
        m_land.SetDetailAmount(1);
        GmMapShowQuest(m_land, view.GetPlace(), false);
    }

    void Update(float seconds) override {
        m_land.SetVisibleArea(m_view.GetChart().GetArea());
        m_land.SetReferencePoint(m_view.GetFollowedPoint());
        m_land.Update(seconds);
    }
    void Render(const RectF& area) override {
        m_land.SetViewRect(area);
        m_land.Render();
    }
    void RenderAfterAll() override { m_land.RenderMarks(); }

    void OnMessage(FrameMsg& msg) override {
        if (msg.Is(UI_MSG_EXPLORED_CHANGED)) m_land.OnExploredChanged();
        if (msg.Is(UI_MSG_FRONTIERS_CHANGED)) m_land.OnFrontiersChanged();
        GmMapFollowQuest(m_land, m_view.GetPlace(), false, msg);
    }

private:
    const CGmMapWindowView& m_view;
    CGmMapView m_land;
};

// A mission's own picture of its map. A unit of the map is a texel.
class CPictureLayer final : public IGmMapLayer {
    static constexpr uint32_t TILE = 256;

public:
    explicit CPictureLayer(const CGmMapWindowView& view) : m_view(view) {
        if (const FileId file = ConstMissionGetClientData(MissionCliGetMissionId()).mapPicture)
            m_awaited = CPendingFile(file);
    }

    void Update(float) override {
        if (!m_awaited) return;
        const EFileArrival arrival = m_awaited->Poll();
        if (arrival == FILE_READY) Load(m_awaited->Take());
        if (arrival == FILE_READY || arrival == FILE_MISSING) m_awaited.reset();
    }

    void Render(const RectF& area) override {
        if (!m_picture) return;
        if (std::exchange(m_area, area) != area) {
            constexpr float BAND = 32;
            const RectF land = GmMapToModel(m_view.GetBounds()), seen = GmMapToModel(area);
            if (m_fade)
                GmMapUpdateFadeFrameModel(m_fade, land, BAND, seen);
            else
                m_fade = GmMapCreateFadeFrameModel(land, BAND, seen);
        }
        const HGrModel models[] = {m_picture, m_fade};
        for (const HGrModel& model : models) {
            GrModelSetCamera(model);
            GrDeviceRenderModels({&model, 1});
        }
    }

private:
    void Load(const HFile& file) {
        const Result<GrImageFile> loaded = GrImageLoadFromMemory(FileLockData(file));
        if (!loaded) return LogPrintf(LOG_ERROR, "The mission's map can't be read: %s", loaded.Error());
        const ImgConstView picture = loaded->image.GetView();
        if (picture.format != GR_FORMAT_DXT1)
            return LogPrintf(LOG_ERROR, "The mission's map isn't in the format DXT 1");
        const Coord2u tiles = {(picture.dims.x + TILE - 1) / TILE, (picture.dims.y + TILE - 1) / TILE};
        TArray<HGrMaterial> materials;
        for (uint32_t i = 0; i < tiles.x * tiles.y; ++i) {
            const Coord2u from = {i % tiles.x * TILE, i / tiles.x * TILE},
                          size = {std::min(TILE, picture.dims.x - from.x),
                                  std::min(TILE, picture.dims.y - from.y)};
            CImage tile(GR_FORMAT_DXT1, {TILE, TILE}, 1);
            std::ranges::fill(tile.GetBits(), std::byte{});
            ImgBlt(tile.GetView().Crop({0, 0, size.x, size.y}),
                   picture.Crop(TRect<uint32_t>::At(from, size)));
            materials.Add(GrMaterialCreate({{GrTextureCreate(std::move(tile), GR_TEXTURE_NO_MIPS),
                                             GR_TEXOP_BLEND, GR_TEXFLAG_TINTED | GR_TEXFLAG_CLAMP}},
                                           GR_MATERIAL_INTERFACE));
        }
        m_picture = GmMapBuildTileGrid({0, 0, float(tiles.x * TILE), float(tiles.y * TILE)}, tiles, TILE, 0,
                                       materials);
    }

    const CGmMapWindowView& m_view;
    std::optional<CPendingFile> m_awaited;
    HGrModel m_picture, m_fade;
    RectF m_area = {};  // covered by the dark around the picture
};

}  // namespace

std::unique_ptr<IGmMapLayer> GmMapCreateLandLayer(const CGmMapWindowView& view) {
    return std::make_unique<CLandLayer>(view);
}
std::unique_ptr<IGmMapLayer> GmMapCreatePictureLayer(const CGmMapWindowView& view) {
    return std::make_unique<CPictureLayer>(view);
}
