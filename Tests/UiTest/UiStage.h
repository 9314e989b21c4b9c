// All that a window needs around it: content, event loop, texts, device and frame engine.
#pragma once

#include "Engine/Event/EventContext.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Sandbox/Content/Content.h"
#include "Tests/UiTest/UiTest.h"

class CUiStage final : IClock {
public:
    explicit CUiStage(const UiTestDesc& desc);
    ~CUiStage() override;

    // Files that are on their way arrive first, so that no test depends on the disk's speed.
    void Step(uint32_t ms);
    void Resize(Coord2u pixels);
    bool IsOwn(FrameId frame) const;

private:
    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return TimeSecondsToFileTime(0) + uint64_t{m_ms} * 10'000; }
    EventContextDesc DescribeContext(const UiTestDesc& desc);

    const CContentArchive m_content;
    uint32_t m_ms = 1'000'000;
    EventContext m_context;
    const EventScope m_scope{m_context};
    CDdiRecorder m_recorder;
    HGrDevice m_device;
    FrameId m_backdrop;
};

// Waits for the string files that decodes have asked for.
void UiStageLoadTexts();
