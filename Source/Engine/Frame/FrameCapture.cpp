#include "Engine/Frame/FrameCapture.h"

#include <filesystem>

#include "Base/Os/Path.h"
#include "Base/Rtl/Log.h"
#include "Engine/Event/Event.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Img/ImageFile.h"

std::unique_ptr<CFrameCapture> CFrameCapture::Start() {
    std::error_code error;
    if (!EventIsPlayback() || !std::filesystem::is_directory(FRAME_CAPTURE_FOLDER, error)) return nullptr;
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_WIDTH, SIZE.x);
    GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_HEIGHT, SIZE.y);
    GrDeviceSetMode(GR_MODE_HIDDEN);
    return std::make_unique<CFrameCapture>();
}

void CFrameCapture::WritePicture() {
    GrDeviceReadBack(m_read);
    ImgBlt(m_written, m_read);
    const auto written =
        GrImageWriteFile(PathCombine(FRAME_CAPTURE_FOLDER, StrPrintf("%08u.bmp", m_count++)), m_written);
    if (!written) LogPrintfThrottled(LOG_ERROR, "Frame: A picture can't be captured: %s", written.Error());
}
