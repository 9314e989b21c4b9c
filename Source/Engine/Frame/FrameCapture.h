// Makes a film of a playback: each picture becomes a numbered file in the folder "Capture". For the engine
// alone.
#pragma once

#include <memory>

#include "Engine/Gr/Img/Image.h"

constexpr char FRAME_CAPTURE_FOLDER[] = "Capture";

class CFrameCapture {
public:
    // Null unless an event file is played back and the folder is there. The device then draws out of sight.
    static std::unique_ptr<CFrameCapture> Start();

    void WritePicture();

private:
    static constexpr Coord2u SIZE = {640, 480};

    CImage m_read{GR_FORMAT_ARGB8888, SIZE, 1};
    CImage m_written{GR_FORMAT_RGB888, SIZE, 1};
    uint32_t m_count = 0;
};
