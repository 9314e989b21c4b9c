#include "Vq/Download/Splash.h"

#include "Tests/Gallery/Gallery.h"

GALLERY_SCENE(Splash) {
    const DownloadStats stats = {.state = DOWNLOAD_STATE_DOWNLOADING,
                                 .percent = 62,
                                 .receivedBytes = 48'300'000,
                                 .bytesPerSecond = 2'150'000,
                                 .remainingFiles = 1187,
                                 .remainingSeconds = {}};
    return {.draw = [stats, splash = std::make_shared<CSplash>()] { splash->Draw(stats, false); }};
}
