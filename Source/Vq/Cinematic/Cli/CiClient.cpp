#include "Vq/Cinematic/Cli/CiClient.h"

#include "Base/Rtl/Log.h"

static constexpr size_t SCRIPT_BYTES_MAX = 1 << 20;

void CCinematicCli::Listen(CMsgChannel& channel) {
    using Self = CCinematicCli;
    channel.Register(
        MsgHandlers<&Self::OnData, &Self::OnCreate, &Self::OnBindCharacter, &Self::OnStart,
                    &Self::OnPlaySequence, &Self::OnRequestEnd, &Self::OnStop, &Self::OnSkipCount>(),
        *this);
}

void CCinematicCli::Reset() {
    m_received = {};
    if (m_script) Drop();
}

CineFrame CCinematicCli::GetCamera(float seconds) {
    ASSERT(m_script);
    m_script->Advance(seconds);
    const CineFrame frame = {m_script->GetCamera().GetView(), m_script->GetCamera().IsMoving(),
                             m_script->HasEnded()};
    if (frame.isLast) End();
    return frame;
}

void CCinematicCli::SendSkip() {
    if (m_script) MsgConnSend(m_host.GetConn(), CineMsgSkip{});
}

void CCinematicCli::OnData(const CineMsgData& message) {
    MakeRoom();
    const std::span<const std::byte> chunk(message.bytes);
    if (chunk.empty())
        m_script.emplace(m_host, CiScriptParse(std::exchange(m_received, {})));
    else if (m_received.Count() < SCRIPT_BYTES_MAX)
        m_received.Append(chunk);
}

void CCinematicCli::OnCreate(const CineMsgCreate& message) {
    MakeRoom();
    m_received = {};
    m_script.emplace(m_host, CineScript());
    Start();
    FrameBroadcastMsg(UI_MSG_CINEMATIC_START, false);
    if (message.forbidsSkipping) FrameBroadcastMsg(UI_MSG_CINEMATIC_SKIP_DISABLE);
}

void CCinematicCli::OnBindCharacter(const CineMsgBindCharacter& message) {
    if (ExpectScript()) m_script->GetCast().Bind(message.token, message.agent, message.name);
}

void CCinematicCli::OnStart(const CineMsgStart&) {
    if (!ExpectScript()) return;
    Start();
    FrameBroadcastMsg(UI_MSG_CINEMATIC_START, true);
}

void CCinematicCli::OnPlaySequence(const CineMsgPlaySequence& message) {
    if (ExpectScript()) m_script->PlaySequence(message.sequence);
}

void CCinematicCli::OnRequestEnd(const CineMsgRequestEnd&) {
    if (ExpectScript()) m_script->RequestEnd();
}

void CCinematicCli::OnStop(const CineMsgStop&) {
    if (m_script) m_script->Stop();
}

void CCinematicCli::OnSkipCount(const CineMsgSkipCount& message) {
    if (m_script && m_script->IsStarted())
        FrameBroadcastMsg(UI_MSG_CINEMATIC_SKIP_COUNT, {message.count, message.total});
}

bool CCinematicCli::ExpectScript() const {
    if (!m_script) LogPrintfThrottled(LOG_ERROR, "A message of a cinematic came without its script");
    return IsRunning();
}

void CCinematicCli::Start() {
    const bool isNew = !m_script->IsStarted();
    m_script->Start();
    if (isNew) m_host.SetCinematicMode(true);
}

void CCinematicCli::MakeRoom() {
    if (!m_script) return;
    LogPrintf(LOG_ERROR, "Cinematic already running (map #%d)", m_host.GetMapId());
    End();
}

void CCinematicCli::End() {
    Drop();
    FrameBroadcastMsg(UI_MSG_CINEMATIC_END);
}

void CCinematicCli::Drop() {
    if (m_script->IsStarted()) m_host.SetCinematicMode(false);
    m_script.reset();
}
