#include "Vq/Ui/Game/Doll/GmPortrait.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"

namespace {

class CPortrait final : public CFrameClass {
public:
    static FrameRecipe Base() { return GmDollProc(); }

    void OnFrameCreate(AgentId agent) {
        FrameSendMsg(m_frame, DOLL_MSG_SET_COMPOSITE, AvCharBuildPreview(agent).composite);
        FrameSendMsg(m_frame, DOLL_MSG_SET_FRAMING, {DOLL_PRESET_BUST, true});
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    }
    void OnFramePrepare(float) override {
        FrameSendMsg(m_frame, DOLL_MSG_SET_OPACITY, FrameGetOpacity(FrameGetParent(m_frame)));
    }
};

}  // namespace

constinit const TFrameProc<AgentId> GmPortraitProc = FrameProcOf<CPortrait>("GmPortrait");
