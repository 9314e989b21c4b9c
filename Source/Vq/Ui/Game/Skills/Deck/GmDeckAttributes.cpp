#include "Engine/Frame/Layout/FrameMargins.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiCtlGroupHeader.h"
#include "Vq/Ui/Game/Attributes/AttribList.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Skills/Deck/Assets.h"
#include "Vq/Ui/Game/Skills/Deck/GmDeckPanels.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

class CAttribPanel final : public CFrameClass {
    enum { LIST, POINTS };

public:
    void OnFrameCreate() {
        Create(LIST, AttribListProc(), FRAME_STYLE_MEASURED | ATTRIB_LIST_STYLE_NO_GROUND);
        Create(POINTS, UiCtlGroupHeaderProc(), FRAME_STYLE_MEASURED);
        ShowPoints();
        ShowList();
        FrameRegisterMsg(m_frame, UI_MSG_ATTRIB_POINTS, UI_MSG_CHAR_ATTRIB_TOTAL, UI_MSG_PREF_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_MSG_SET_AGENT, [&](AgentId agent) {
            m_agent = agent;
            FrameSendMsg(Child(LIST), GM_MSG_SET_AGENT, agent);
            ShowPoints();
        });
        for (const auto* message : {&UI_MSG_ATTRIB_POINTS, &UI_MSG_CHAR_ATTRIB_TOTAL})
            msg.On(*message, [&](const UiAgentValue& points) {
                if (points.agent == m_agent) ShowPoints();
            });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref == PREF_FLAG_DECK_ATTRIBUTES) ShowList();
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(POINTS, UI_CTL_GROUP_HEADER_NOTIFY_OPEN,
                  [](bool isOpen) { PrefSetFlag(PREF_FLAG_DECK_ATTRIBUTES, isOpen); });
    }

    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(POINTS));
        if (PrefGetFlag(PREF_FLAG_DECK_ATTRIBUTES)) margins.PlaceRow(Child(LIST));
    }

private:
    void ShowPoints() const {
        UiCtlGroupHeaderSetName(Child(POINTS),
                                TextEncodeId(TEXT_DECK_POINTS, CharCliAttribGetPointsAvail(m_agent),
                                             CharCliAttribGetPointsTotal(m_agent)));
    }

    void ShowList() const {
        const bool isOpen = PrefGetFlag(PREF_FLAG_DECK_ATTRIBUTES);
        UiCtlGroupHeaderSetOpen(Child(POINTS), isOpen);
        FrameShow(Child(LIST), isOpen);
        CtlInvalidate(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    AgentId m_agent = 0;
};

}  // namespace

constinit const TFrameProc<> GmDeckBuilderAttribPanelProc =
    FrameProcOf<CAttribPanel>("GmDeckBuilderAttribPanel");
