#include "Vq/Ui/Game/Doll/GmPortrait.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

namespace {

class CFadingDoll final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmDollProc(); }

    void OnFrameCreate() { FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE); }
    void OnFramePrepare(float) override {
        FrameSendMsg(m_frame, DOLL_MSG_SET_OPACITY, FrameGetOpacity(FrameGetParent(m_frame)));
    }
};

class CPortrait final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmFadingDollProc(); }

    void OnFrameCreate(AgentId agent) {
        FrameSendMsg(m_frame, DOLL_MSG_SET_COMPOSITE, AvCharBuildPreview(agent).composite);
        FrameSendMsg(m_frame, DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
    }
};

}  // namespace

constinit const TFrameProc<> GmFadingDollProc = FrameProcOf<CFadingDoll>("GmFadingDoll");
constinit const TFrameProc<AgentId> GmPortraitProc = FrameProcOf<CPortrait>("GmPortrait");
