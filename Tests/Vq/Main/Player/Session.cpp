#include "Tests/Vq/Main/Player/Session.h"

#include "Base/Rtl/Log.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Protocol/TradeMsg.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

// Whether there is one depends on who runs this.
static constexpr std::string_view FOREIGN_ERRORS = "keyring";

CSession::CSession()
    : stage({.makeCharacter =
                 [this](CClientStage& client) { return ada = client.MakeCharacter(u"Ada Quill"); }}),
      ben(stage.client.AddPlayer(u"Ben Marl")),
      cleo(stage.client.AddPlayer(u"Cleo Varn")),
      m_logSink(LogAddSink([this](ELogSeverity severity, std::string_view line) {
          const std::scoped_lock lock(m_mutex);
          const bool isOurs = line.find(FOREIGN_ERRORS) == line.npos;
          if (severity >= LOG_ERROR && isOurs) (m_errors += line) += '\n';
      })) {
    TellInput();
}

CSession::~CSession() {
    LogRemoveSink(m_logSink);
    ui.ForgiveErrors(FOREIGN_ERRORS);
}

// Before anybody acts on it, so that a crash is told with what led to it.
void CSession::TellInput() {
    const auto on = [&](auto input, auto tell) {
        m_inputHandlers.Add(EventRegister(input, std::move(tell), INT_MAX));
    };
    on(INPUT_MOUSE_DOWN, [](const InputMouse& mouse) {
        TrialTell("  mouse button %u on %s", mouse.button, FrameGetPath(FrameGetMouseFocus()));
    });
    on(INPUT_MOUSE_WHEEL,
       [](const InputWheel&) { TrialTell("  wheel on %s", FrameGetPath(FrameGetMouseFocus())); });
    on(INPUT_TOUCH_DOWN, [](const InputTouch& touch) {
        TrialTell("  finger %u at %.2f, %.2f", touch.contact, touch.x, touch.y);
    });
    on(INPUT_KEY_DOWN, [](const InputKey& key) {
        TrialTell("  key %u + %u in %s", key.key, key.modifiers, FrameGetPath(FrameGetFocus()));
    });
    on(INPUT_GAMEPAD_DOWN,
       [](const InputGamepadButton& pad) { TrialTell("  gamepad button %u", pad.button); });
    on(INPUT_GAMEPAD_AXIS, [](const InputGamepadAxis& pad) {
        TrialTell("  gamepad stick %u at %.1f, %.1f", pad.axis, pad.x, pad.y);
    });
}

void CSession::CheckLog() {
    const std::scoped_lock lock(m_mutex);
    if (!m_errors.empty()) TrialFail("In the log: " + m_errors);
    if (testing::Test::HasFailure()) TrialFail("");
}

bool CSession::IsPlaying() const {
    const CPlayer* player = stage.client.GetWorld().FindPlayer(ada.info.id);
    return UiGetState() == UI_STATE_GAME && stage.GetView() && player && player->GetActor();
}

void CSession::HearCleo(const Choose& choose) {
    const CPlayer* her = stage.client.GetWorld().FindPlayer(cleo.character.info.id);
    if (!IsPlaying() || !her || !her->GetActor()) return;
    const auto say = [&](std::string_view what, const auto& message) {
        TrialTell("Cleo %s", what);
        MsgConnSend(cleo, message);
    };
    const auto type = [&](std::u16string_view line) {
        TrialTell("Cleo types %s", line);
        cleo.Type(line);
    };
    const std::u16string_view ada = u"Ada Quill";
    switch (choose(12)) {
        case 0:
        case 1: return say("invites her", PartyMsgInviteByName{ada});
        case 2: return say("leaves her party", PartyMsgLeave{});
        case 3:
        case 4: return say("asks her to trade", CharMsgRequestTrade{stage.GetOwn().agent});
        case 5: return say("offers gold", TradeMsgSubmit{choose(100)});
        case 6: return say("withdraws her offer", TradeMsgWithdraw{});
        case 7: return say("accepts the trade", TradeMsgAccept{});
        case 8: return say("ends the trade", TradeMsgCancel{});
        case 9: return say("challenges her", PartyMsgBattleChoose{0, ada});
        case 10: return type(u"\"Ada Quill,<b>Look</b> [x]");
        default: return type(u"!<b>Look</b> [x]");
    }
}
