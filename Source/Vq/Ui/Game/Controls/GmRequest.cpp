#include "Vq/Ui/Game/Controls/GmRequest.h"

#include "Vq/Ui/Game/Controls/Assets.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

void CGmRequest::Begin(float patienceSeconds) {
    m_refusal = CodedString(TextEncodeId(TEXT_ID_EMPTY));
    m_timeout = EventTimerAdd(patienceSeconds, [this] { Refuse(TextEncodeId(TEXT_REQUEST_UNANSWERED)); });
    m_onCut = FrameSubscribe(UI_MSG_MISSION_GAME_CLOSED, [this] { End(); });
    m_onChange();
}

void CGmRequest::End() { Stop(TextEncodeId(TEXT_ID_EMPTY)); }
void CGmRequest::Refuse(CodedView why) { Stop(why); }

void CGmRequest::Stop(CodedView refusal) {
    if (!IsWaiting()) return;
    m_refusal = CodedString(refusal);
    m_timeout.reset();
    m_onCut.reset();
    m_onChange();
}
