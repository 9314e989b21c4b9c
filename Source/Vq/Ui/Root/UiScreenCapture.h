// Screenshots: draws the next frame in the best quality and without the cursor. A worker writes it into the
// user's folder "Screens", and the chat shows the result. On the interactive thread.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Event/Event.h"
#include "Engine/Frame/Msg/FrameMsg.h"

class CUiScreenCapture {
public:
    CUiScreenCapture();
    ~CUiScreenCapture();

    // Does nothing while another screenshot waits for its frame.
    void Begin(bool withUi);

private:
    class CBestLook;
    void Save();

    std::unique_ptr<CBestLook> m_look;
    FrameSubscription m_onEndFrame;
    EventHandler m_onWritten;
};

// The name after the highest number in the folder, or else the first free one. Creates the folder.
Result<std::string> UiScreenGetFileName(const std::string& folder);
