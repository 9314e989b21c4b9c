#include "Vq/Ui/Loading/LdFrame.h"

#include <bit>

#include "Base/Os/Heap.h"
#include "Base/Rtl/Str.h"
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Img/ImgScale.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Map/Map.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Download/Download.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Loading/Assets.h"

namespace {

constexpr uint32_t TEXTURE_FLAGS = GR_TEXTURE_FULL_DETAIL | GR_TEXTURE_NO_MIPS;

CtlImgTexture GetRegionPicture(uint32_t mission) {
    constexpr PictureAsset pictures[] = {
        PICTURE_LOADING_ANYWHERE, PICTURE_LOADING_TOWN,   PICTURE_LOADING_COUNTRY, PICTURE_LOADING_ARENA,
        PICTURE_LOADING_RUIN,     PICTURE_LOADING_SQUARE, PICTURE_LOADING_WOOD,    PICTURE_LOADING_PASTURE,
        PICTURE_LOADING_MARKET,   PICTURE_LOADING_GARDEN, PICTURE_LOADING_KILNS,   PICTURE_LOADING_RIVER,
        PICTURE_LOADING_MILL,     PICTURE_LOADING_HAMLET, PICTURE_LOADING_BRIDGE,  PICTURE_LOADING_CROSSROADS,
        PICTURE_LOADING_JETTY,    PICTURE_LOADING_LAGOON, PICTURE_LOADING_BEACH,   PICTURE_LOADING_LAKE,
        PICTURE_LOADING_HARBOUR,  PICTURE_LOADING_DUSK,   PICTURE_LOADING_TERRACE, PICTURE_LOADING_STONE_RING,
        PICTURE_LOADING_CLEARING, PICTURE_LOADING_DOME,   PICTURE_LOADING_STANDS};
    const uint32_t region = ConstMissionGetClientData(mission).region;
    const PictureAsset& picture = pictures[region < std::size(pictures) ? region : 0];
    DownloadRequest(picture.fileId, DOWNLOAD_FLAG_HIGH_PRIORITY);
    return {UiArtCreateMaterial(GrTextureCreateFromFile(picture, GR_TEXTURE_FULL_DETAIL), GR_TEXFLAG_FADED),
            {1024, 768}};
}

std::optional<CtlImgTexture> RenderPreview(uint32_t mission) {
    constexpr uint32_t longestSide = 1024;
    const Coord2u dims = {GrDeviceGetMetric(GR_METRIC_WIDTH), GrDeviceGetMetric(GR_METRIC_HEIGHT)};
    if (mission == MISSION_WITHOUT_PREVIEW || !MapIsCreated() || std::min(dims.x, dims.y) < 4 ||
        !(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_RENDER_TARGETS))
        return {};
    LdRenderMap(MapGetPreviewCamera());
    CImage screen(GR_FORMAT_ARGB8888, dims, 1);
    GrDeviceReadBack(screen);
    CImage scaled(
        GR_FORMAT_ARGB8888,
        {std::min(std::bit_ceil(dims.x), longestSide), std::min(std::bit_ceil(dims.y), longestSide)}, 1);
    ImgScale(scaled, screen, 0.5f);
    // The back buffer's alpha is undefined.
    CImage opaque(GR_FORMAT_XRGB8888, scaled.GetDims(), 1);
    ImgBlt(opaque, scaled);
    return CtlImgTexture{
        UiArtCreateMaterial(GrTextureCreate(std::move(opaque), TEXTURE_FLAGS), GR_TEXFLAG_FADED),
        {static_cast<float>(dims.x), static_cast<float>(dims.y)}};
}

class CLdFrame final : public CUiPanel {
    enum { BAND, SERVER, BAR, MISSION, STATE, REMAINING, PICTURE, ORNAMENT = 8 };
    // Limits the frame rate, since loading needs the processor more than this screen does.
    static constexpr uint32_t FRAME_CAP = 60;
    static constexpr uint32_t PROGRESS_PAUSE_MS = 100;

    class COrnament final : public CFrameClass {
    public:
        void OnFrameCreate() { FrameIgnoreMouse(m_frame); }
        void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
            if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
                UiArtDrawStrip(m_frame, update.size, FRAME_CONTENT_BACKGROUND);
        }
    };
    static const TFrameProc<> OrnamentProc;

public:
    void OnFrameCreate(const LdParams& params) {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, FRAME_MSG_UPDATE);
        SetFrameCap(FRAME_CAP);
        DownloadCancelAll();
        DownloadPromoteAll();
        DownloadTrackBegin(DOWNLOAD_TRACK_LOADING_SCREEN);

        const std::optional<CtlImgTexture> preview =
            params.showsMap ? RenderPreview(params.mission) : std::nullopt;
        const FrameId picture =
            Create(PICTURE, CtlImgProc(preview ? *preview : GetRegionPicture(params.mission)),
                   FRAME_STYLE_FILL_PARENT | CTL_IMG_STYLE_COVER);
        FrameSetLayer(picture, -1);
        FrameSetHideWithUi(picture, false);
        Create(BAND, CtlImgProc({UiArtCreateMaterial(
                         GrTextureCreateFromFile(PICTURE_LOADING_BAND, TEXTURE_FLAGS), GR_TEXFLAG_FADED)}));
        FrameSetLayer(Create(ORNAMENT, OrnamentProc()), 1);

        FrameSetLayer(Create(BAR, UiCtlProgressActionProc(),
                             FRAME_STYLE_PARENT_LAYOUT | CTL_PROGRESS_STYLE_TEXT_PERCENT),
                      2);
        UiCtlProgressActionSetSkin(Child(BAR), UI_ACTION_SKIN_TURQUOISE);
        constexpr uint32_t line = CTLTEXT_STYLE_SINGLE_LINE, outline = GR_FONT_FLAG_OUTLINE;
        AddText(MISSION, ConstMissionGetClientData(params.mission).name,
                {.textStyle = TEXT_STYLE_HEADER2,
                 .color = UI_COLOR_WHITE,
                 .styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER,
                 .name = u"Mission"});
        AddText(STATE, TEXT_LOADING_CONNECTING, {.fontFlags = outline, .styles = line});
        AddText(REMAINING, TEXT_ID_EMPTY, {.fontFlags = outline, .styles = line | FRAME_STYLE_HIDDEN});
        AddText(SERVER, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_DEEMPHASIS,
                 .color = 0xFF7F7F7F,
                 .styles = line | CTLTEXT_STYLE_RIGHT | FRAME_STYLE_HIDDEN,
                 .name = u"ServerIp"});
        for (const uint32_t text : {MISSION, STATE, REMAINING, SERVER}) FrameSetLayer(Child(text), 2);
        FrameSetForm(m_frame, u"Loading");
    }

    void OnFrameDestroy() override {
        SetFrameCap(m_frameCapBefore);
        EndTracking();
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float gap = 4, ornamentHeight = 128, ornamentDip = 40;
        const auto [width, height] = layout.size;
        const auto measure = [&](uint32_t code) { return FrameMeasure(Child(code), {width, 0}); };
        const Coord2f barSize = {width * 0.8f, FrameMeasure(Child(BAR), {width * 0.8f, 0}).y};
        const float left = (width - barSize.x) / 2, right = left + barSize.x, barY = height / 48;
        FrameSetPosSize(Child(BAR), {left, barY}, barSize);

        const float textY = barY + barSize.y + gap;
        const Coord2f state = measure(STATE), remaining = measure(REMAINING);
        FrameSetPosSize(Child(STATE), {left, textY}, state);
        FrameSetPosSize(Child(REMAINING), {right - remaining.x, textY}, remaining);
        FrameShow(Child(REMAINING), m_stats.remainingSeconds && state.x + remaining.x < barSize.x);

        const float bandHeight = height * 100 / 768;
        FrameSetPosSize(Child(BAND), {}, {width, bandHeight});
        // The ornament's lower edge dips in the middle, and must hide the band's edge there too.
        FrameSetPosSize(Child(ORNAMENT), {}, {width, std::max(ornamentHeight, bandHeight + ornamentDip)});
    }

    void OnFrameUpdate(const FrameMsgUpdate&) override {
        if (const NetAddress server = MissionCliGetLoadInfo();
            !server.IsEmpty() && !FrameIsShown(Child(SERVER))) {
            CtlTextSetText(Child(SERVER), StrFromUtf8(NetAddressGetHost(server).name));
            FrameShow(Child(SERVER), true);
        }
        const DownloadStats stats = DownloadGetStats();
        if (stats.changeCount == m_stats.changeCount || TimeGetMs() - m_shownMs < PROGRESS_PAUSE_MS) return;
        m_stats = stats;
        m_shownMs = TimeGetMs();
        CtlProgressSetPercent(Child(BAR), stats.percent);
        CtlTextSetCodedText(Child(STATE), LdGetStateText(stats));
        if (stats.remainingSeconds)
            CtlTextSetCodedText(Child(REMAINING),
                                TextEncodeId(TEXT_LOADING_REMAINING, *stats.remainingSeconds));
        FrameInvalidateLayout(m_frame);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(LD_MSG_CLOSE, [&] {
            FrameUnregisterMsg(m_frame, FRAME_MSG_UPDATE);
            EndTracking();
            // Loading may have left much of the heap unused.
            HeapTrim();
            FrameFadeOpacity(m_frame, 1, 0, LD_FADE_SECONDS, FRAME_FADE_DESTROY);
        });
    }

private:
    static void SetFrameCap(uint32_t cap) {
        for (const EGrMode mode : {GR_MODE_FULLSCREEN, GR_MODE_WINDOWED})
            GrDeviceSetMetric(mode, GR_METRIC_FRAME_CAP, cap);
    }
    // A status icon may have begun to track the downloads while the screen fades out.
    static void EndTracking() {
        if (DownloadIsLoadingScreenActive()) DownloadTrackEnd();
    }

    const uint32_t m_frameCapBefore = GrDeviceGetModeMetric(GR_MODE_WINDOWED, GR_METRIC_FRAME_CAP);
    DownloadStats m_stats;
    uint32_t m_shownMs = 0;
};

constinit const TFrameProc<> CLdFrame::OrnamentProc = FrameProcOf<COrnament>("LdOrnament");

}  // namespace

constinit const TFrameProc<LdParams> LdFrameProc = FrameProcOf<CLdFrame>("LdFrame");

CodedView LdGetStateText(const DownloadStats& stats) {
    const uint64_t kb = stats.receivedBytes / 1024, kbPerSecond = (stats.bytesPerSecond + 512) / 1024;
    switch (stats.state) {
        case DOWNLOAD_STATE_CONNECTING: break;
        case DOWNLOAD_STATE_DOWNLOADING:
            return kb < 1000 ? TextEncodeId(TEXT_LOADING_KB, kb, kbPerSecond)
                             : TextEncodeId(TEXT_LOADING_MB, kb / 1000, kb / 100 % 10, kbPerSecond);
        case DOWNLOAD_STATE_EXPANDING: return TextEncodeId(TEXT_LOADING_EXPANDING);
        case DOWNLOAD_STATE_LOADING: return TextEncodeId(TEXT_LOADING_LOADING);
        case DOWNLOAD_STATE_FAILED: return TextEncodeId(TEXT_LOADING_FAILED);
    }
    return TextEncodeId(TEXT_LOADING_CONNECTING);
}

void LdRenderMap(const MapCamera& camera) {
    constexpr float fovRadians = 1.308997f, farDistance = 48'000;
    GrDeviceSetViewport({0, 0, 1, 1});
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, fovRadians, farDistance, GR_PERSPECTIVE_DIAGONAL);
    MapRenderPreview(camera);
    GrDeviceEndSubFrame();
}
