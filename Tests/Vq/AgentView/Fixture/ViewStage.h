// The views' world (ViewWorld.h) on a level plain, for tests, benchmarks and fuzz targets. Its device draws
// nothing.
#pragma once

#include "Engine/Event/EventContext.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Sandbox/Content/Content.h"
#include "Tests/Vq/AgentView/Fixture/ViewWorld.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"

class CAvChar;

// What has to be there before the world is.
class CViewGround : private IClock {
public:
    CViewGround();
    ~CViewGround();

    // Ends the device's frame, so that textures may be changed again.
    void Present();

    // Moves TimeGetMs on, which otherwise stands.
    void StepClock(uint32_t ms);

    FileId plain;

private:
    uint32_t GetMs() override { return m_clockMs; }
    uint64_t GetFileTime() override { return 0; }

    uint32_t m_clockMs = 0;
    CContentArchive m_content;
    EventContext m_context;
    EventScope m_scope{m_context};
    CDdiRecorder m_driver;
    HGrDevice m_device;
};

class CViewStage : public CViewGround, public CViewWorld {
public:
    explicit CViewStage(EMissionMap kind = MISSION_MAP_GAME) : CViewWorld(plain, kind) {}

    // Until all that is to be seen has its textures.
    void Settle();
    // The agent must have a view.
    static CAvChar& GetView(AgentId agent);

    // Calls the function for each such broadcast, as long as the stage lives.
    template <class Message, class Function>
    void Hear(const Message& message, Function function) {
        m_subscriptions.Add(FrameSubscribe(message, function));
    }

private:
    TArray<FrameSubscription> m_subscriptions;
};
