// Screenshots: the next frame is drawn at its best and without the cursor, a worker writes it into the user's
// folder "Screens", and the chat says how that went. On the interactive thread.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Event/Event.h"
#include "Engine/Frame/Msg/FrameMsg.h"

class CUiScreenCapture {
public:
    CUiScreenCapture();
    ~CUiScreenCapture();

    // Does nothing while one waits for its frame.
    void Begin(bool withUi);

private:
    class CBestLook;
    void Save();

    std::unique_ptr<CBestLook> m_look;
    FrameSubscription m_onEndFrame;
    EventHandler m_onWritten;
};

// The one after the highest in the folder, or else the first that is free. Makes the folder.
Result<std::string> UiScreenGetFileName(const std::string& folder);
