#include "Vq/Ui/Game/Status/GmAgentStatusDot.h"

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Protocol/CharEventMsg.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Status/Assets.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgChar.h"

namespace {

class CStatusDot final : public CFrameClass {
    // In the order of their images.
    static constexpr uint32_t BITS[] = {CHAR_STATUS_BLESSED, CHAR_STATUS_AILING, CHAR_STATUS_CURSED,
                                        CHAR_STATUS_KINDLED};
    static constexpr uint32_t COMBO_STATES = 4;
    static constexpr float EDGE_MAX = 16;

public:
    struct Shared {
        HFrameImageList dots = UiArtCreateImageList(PICTURE_STATUS_DOTS);
        HFrameImageList combos = UiArtCreateImageList(PICTURE_COMBO_DOTS);
    };

    void OnFrameCreate(AgentId agent) {
        FrameIgnoreMouse(m_frame);
        Bind(agent);
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STATUS_CHANGED, UI_MSG_CHAR_COMBO_CHANGED);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const auto count =
            std::ranges::count_if(BITS, [&](uint32_t bit) { return m_status & bit; }) + (m_combo != 0);
        const float edge = std::min(available.y, EDGE_MAX);
        desired = {edge * static_cast<float>(count), edge};
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_IMAGE)) return;
        const float edge = std::min(update.size.y, EDGE_MAX), y = (update.size.y - edge) / 2;
        float x = update.size.x;
        const auto add = [&](const HFrameImageList& list, uint32_t image) {
            x -= edge;
            FrameAddImage(m_frame, {x, y, x + edge, y + edge}, list, image, FRAME_CONTENT_IMAGE);
        };
        if (m_combo) add(FrameGetShared<Shared>().combos, m_combo - 1);
        for (uint32_t image = 0; image < std::size(BITS); ++image)
            if (m_status & BITS[image]) add(FrameGetShared<Shared>().dots, image);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) { Bind(agent); });
        msg.On(UI_MSG_CHAR_STATUS_CHANGED, [&](const UiCharStatusChange& change) {
            if (change.agent == m_agent) Show(change.status, m_combo);
        });
        // The player has one combo at a time, so one against another agent ends this one.
        msg.On(UI_MSG_CHAR_COMBO_CHANGED,
               [&](const UiAgentValue& combo) { Show(m_status, combo.agent == m_agent ? combo.value : 0); });
    }

private:
    void Bind(AgentId agent) {
        m_agent = agent;
        const bool isThere = AvValidate(agent) && AvGetType(agent) == AV_TYPE_CHAR;
        Show(isThere ? AvCharGetFlags(agent) : 0, isThere ? AvCharGetMarker(agent) : 0);
    }

    void Show(uint32_t status, uint32_t combo) {
        if (status == m_status && combo == m_combo) return;
        m_status = status;
        m_combo = combo < COMBO_STATES ? combo : 0;
        CtlInvalidate(m_frame);
    }

    AgentId m_agent = 0;
    uint32_t m_status = 0, m_combo = 0;
};

}  // namespace

constinit const TFrameProc<AgentId> GmAgentStatusDotProc = FrameProcOf<CStatusDot>("GmAgentStatusDot");
