#include "Vq/Download/Splash.h"

#include <bit>

#include "Base/File/File.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Vq/Const/ConstTxtEmb.h"
#include "Vq/Download/Assets.h"

namespace {

constexpr uint32_t COLOR_GROUND = 0xFF1A2438, COLOR_FRAME = 0xFF8A7040, COLOR_TROUGH = 0xFF10141F;
constexpr uint32_t COLOR_BAR = 0xFFD99A2B, COLOR_BAR_SHINE = 0xFFF7CF6A, COLOR_TEXT = 0xFFF2E8D0;
// In pixels, from the lower left corner.
constexpr float MARGIN = 28, BAR_BOTTOM = 26, BAR_HEIGHT = 10, TEXT_BOTTOM = 43, TEXT_HEIGHT = 17;

std::string DescribeBytes(const DownloadStats& stats) {
    const uint64_t kB = stats.receivedBytes / 1024, rate = (stats.bytesPerSecond + 512) / 1024;
    if (!rate) return ConstTxtEmbGet(TEXTEMB_DOWNLOADING);
    if (kB < 1000) return ConstTxtEmbFormat(TEXTEMB_DOWNLOADING_KB, kB, rate);
    return ConstTxtEmbFormat(TEXTEMB_DOWNLOADING_MB, kB / 1000, kB / 100 % 10, rate);
}

std::string DescribeState(const DownloadStats& stats) {
    switch (stats.state) {
        case DOWNLOAD_STATE_CONNECTING: return ConstTxtEmbGet(TEXTEMB_CONNECTING);
        case DOWNLOAD_STATE_DOWNLOADING: return DescribeBytes(stats);
        case DOWNLOAD_STATE_EXPANDING: return ConstTxtEmbGet(TEXTEMB_DECOMPRESSING);
        case DOWNLOAD_STATE_LOADING: return ConstTxtEmbGet(TEXTEMB_LOADING);
        case DOWNLOAD_STATE_FAILED: return ConstTxtEmbGet(TEXTEMB_DOWNLOAD_FAILED);
    }
    ASSERT_NO_CASE(stats.state);
}

std::string DescribeRest(uint32_t files) {
    return files == 1 ? ConstTxtEmbFormat(TEXTEMB_FILE_REMAINING, files)
                      : ConstTxtEmbFormat(TEXTEMB_FILES_REMAINING, files);
}

}  // namespace

void CSplash::Draw(const DownloadStats& stats, bool isDiskFull) {
    if (!m_hasLooked) LookForPicture();
    GrTransformPixels();
    const auto width = static_cast<float>(GrDeviceGetMetric(GR_METRIC_WIDTH));
    const auto height = static_cast<float>(GrDeviceGetMetric(GR_METRIC_HEIGHT));
    m_models.Clear();
    if (m_picture) m_models.Add(GrBuildImageModel({0, 0, width, height}, 0.5f, *m_picture));

    const RectF bar = {MARGIN, BAR_BOTTOM, width - MARGIN, BAR_BOTTOM + BAR_HEIGHT};
    const float filled = bar.x0 + (bar.x1 - bar.x0) * static_cast<float>(stats.percent) / 100;
    AddBox({bar.x0 - 2, bar.y0 - 2, bar.x1 + 2, bar.y1 + 2}, COLOR_FRAME);
    AddBox({bar.x0 - 1, bar.y0 - 1, bar.x1 + 1, bar.y1 + 1}, COLOR_TROUGH);
    AddBox({bar.x0, bar.y0, filled, bar.y1}, COLOR_BAR);
    AddBox({bar.x0, bar.y1 - BAR_HEIGHT / 3, filled, bar.y1}, COLOR_BAR_SHINE);

    AddText(isDiskFull ? ConstTxtEmbGet(TEXTEMB_DISK_FULL) : DescribeState(stats), bar.x0, false);
    if (stats.remainingFiles && !isDiskFull) AddText(DescribeRest(stats.remainingFiles), bar.x1, true);

    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, COLOR_GROUND);
    // In a separate call for each, since a single one would sort the models.
    for (const HGrModel& model : m_models) {
        GrModelSetCamera(model);
        GrDeviceRenderModels({&model, 1});
    }
}

void CSplash::LookForPicture() {
    const Result<ByteArray> file = FileRead(FILE_SPLASH);
    if (!file) return;
    m_hasLooked = true;
    const Result<CImage> picture = SplashDecodePicture(*file);
    if (!picture) return LogPrintf(LOG_ERROR, "The splash has no picture: %s", picture.Error());

    const Coord2u dims = picture->GetDims();
    CImage sheet(GR_FORMAT_ARGB8888,
                 {std::bit_ceil(std::max(dims.x, 4u)), std::bit_ceil(std::max(dims.y, 4u))}, 1);
    ImgBlt(sheet.GetView().Crop({0, 0, dims.x, dims.y}), *picture);
    m_picture = {GrTextureCreate(std::move(sheet), GR_TEXTURE_NO_MIPS), {0, 0, dims.x, dims.y}};
}

void CSplash::AddBox(const RectF& rect, uint32_t color) {
    if (rect.x1 <= rect.x0) return;
    m_models.Add(GrBuildQuadModel(rect, 0.5f, GR_BUILD_UV_TEXTURE,
                                  GrBuildColorMaterial(color, GR_MATERIAL_INTERFACE)));
}

void CSplash::AddText(std::string_view text, float x, bool endsThere) {
    const std::u16string line = StrFromUtf8(text);
    if (endsThere) x -= std::ceil(GrFontMeasureText(m_font, line, TEXT_HEIGHT).width);
    m_models.Add(GrFontBuildModel(m_font, line, TEXT_HEIGHT, {x, TEXT_BOTTOM, 0.5f}, COLOR_TEXT));
}
