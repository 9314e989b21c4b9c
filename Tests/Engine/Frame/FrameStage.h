// The bare frame engine, with a clock of its own and a driver that only records: for the engine's tests and
// measurements. The screen has 1024 × 768 units of a pixel each.
#pragma once

#include "Engine/Event/EventContext.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameEngine.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Text/Text.h"

class CFrameStage : IClock {
public:
    explicit CFrameStage(IDdiDriver* driver = nullptr) {
        DdiDriverRegister(GR_INTERFACE_GLES3, driver ? driver : &recorder);
        m_device = GrDeviceCreate();
        GrDeviceSetMode(GR_MODE_HIDDEN);
        FrameInit(m_device);
        InputPost(INPUT_WINDOW_SIZE, {1024, 768});
        Step();
    }
    ~CFrameStage() {
        FrameShutdown();
        m_device = nullptr;
        DdiDriverRegister(GR_INTERFACE_GLES3, nullptr);
    }

    void Step(uint32_t ms = 20) {
        recorder.Clear();
        m_ms += ms;
        m_context.Step();
    }

    CDdiRecorder recorder;

private:
    uint32_t GetMs() override { return m_ms; }
    uint64_t GetFileTime() override { return 0; }

    EventContextDesc Prepare() {
        [[maybe_unused]] static const bool hasTexts = (TextContextRegister(), true);
        return {.interactive = true, .clock = this};
    }

    uint32_t m_ms = 1'000'000;
    EventContext m_context{Prepare()};
    EventScope m_scope{m_context};
    HGrDevice m_device;
};
