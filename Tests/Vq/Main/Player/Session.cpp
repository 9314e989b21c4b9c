#include "Tests/Vq/Main/Player/Session.h"

#include "Base/Rtl/Log.h"
#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Text/Assets.h"
#include "Sandbox/Server/Entry/Creation.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/Social/GuildCommands.h"
#include "Sandbox/Server/Social/Guilds.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Protocol/CharCommandMsg.h"
#include "Vq/Protocol/GuildMsg.h"
#include "Vq/Protocol/PartyMsg.h"
#include "Vq/Protocol/TradeMsg.h"
#include "Vq/Ui/Root/Assets.h"

// Whether there is one depends on who runs this.
static constexpr std::string_view FOREIGN_ERRORS = "keyring";

// Any control may have one, such as the list of districts. Behind the store, the selection keeps its own.
static bool HoldsQuestion(FrameId parent) {
    return std::ranges::any_of(CtlGetChildren(parent), [](FrameId frame) {
        return FrameTestStyles(frame, FRAME_STYLE_MODAL) || (FrameIsShown(frame) && HoldsQuestion(frame));
    });
}

CSession::CSession()
    : stage(
          {.makeCharacter =
               [this](CClientStage& client) {
                   ada = client.MakeCharacter(u"Ada Quill");
                   // Enough for characters and names that she tries out.
                   for (const uint32_t kind : {NET_ACCOUNT_ITEM_CHARACTER_SLOT, NET_ACCOUNT_ITEM_PAID_RENAME})
                       ASSERT(client.sandbox->accounts->AddItems(ada.account, kind, 20));
                   PlayerProfile profile = CreationDrawProfile(0);
                   profile.MakeForMatches();
                   other =
                       *CreationMakeCharacter(*client.sandbox->accounts, ada.account, u"Vesna Spar", profile);
                   return ada;
               }}),
      ben(stage.client.AddPlayer(u"Ben Marl")),
      cleo(stage.client.AddPlayer(u"Cleo Varn")),
      m_logSink(LogAddSink([this](ELogSeverity severity, std::string_view line) {
          const std::scoped_lock lock(m_mutex);
          const bool isOurs = line.find(FOREIGN_ERRORS) == line.npos;
          if (severity >= LOG_ERROR && isOurs) (m_errors += line) += '\n';
      })) {
    const CSandboxServers& sandbox = *stage.client.sandbox;
    ASSERT(GuildFound({sandbox.game->FindRules<CGuilds>()->book, *sandbox.accounts, cleo.character},
                      {.name = u"Varn and Kin", .tag = u"VK"}));
    TellInput();
    m_handlers.Add(EventRegister(EVENT_TICK, [this] { AnswerForBen(); }));
}

CSession::~CSession() {
    LogRemoveSink(m_logSink);
    ui.ForgiveErrors(FOREIGN_ERRORS);
}

// Before anybody acts on it, so that a crash is told with what led to it.
void CSession::TellInput() {
    const auto on = [&](auto input, auto tell) {
        m_handlers.Add(EventRegister(input, std::move(tell), INT_MAX));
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

void CSession::AnswerForBen() {
    constexpr uint32_t price = 20;
    for (const CMsgRecorder::Sent& sent : ben.heard.Take()) {
        if (MsgDecode<TradeMsgPartnerGold>(sent.bytes)) MsgConnSend(ben, TradeMsgSubmit{price});
        if (MsgDecode<TradeMsgPartnerAccepted>(sent.bytes)) MsgConnSend(ben, TradeMsgAccept{});
        if (const auto invite = MsgDecode<GuildMsgInviteAdd>(sent.bytes))
            MsgConnSend(ben, GuildMsgAccept{{0, invite->key, invite->kind}});
        const auto line = MsgDecode<CharMsgChatText>(sent.bytes);
        if (line && line->piece.View().find(GREETING) != std::u16string_view::npos) ++greetings;
    }
    cleo.heard.Take();
}

void CSession::CheckLog() {
    const std::scoped_lock lock(m_mutex);
    if (isLiedTo) {
        m_errors.clear();
        ui.ForgiveErrors("");
    }
    if (!m_errors.empty()) TrialFail("In the log: " + m_errors);
    if (testing::Test::HasFailure()) TrialFail("");
}

bool CSession::IsPlaying() const {
    const CPlayer* player = stage.client.GetWorld().FindPlayer(MissionCliGetCharacterId());
    return UiGetState() == UI_STATE_GAME && stage.GetView() && player && player->GetActor();
}

bool CSession::HasQuestion() const { return HoldsQuestion(FrameGetRoot()); }

bool CSession::GoTo(EUiState screen) {
    constexpr uint32_t patience = 60;
    for (uint32_t tries = 0; tries < patience; ++tries) {
        if (screen == UI_STATE_GAME ? IsPlaying() : UiGetState() == screen) return true;
        ui.ReleaseAll();  // no click reaches anything while another button is down
        Approach(screen);
        stage.Wait(1);
    }
    return false;
}

void CSession::Approach(EUiState screen) {
    const TextId leave = screen == UI_STATE_PREGAME_LOGIN ? TEXT_GAME_MENU_LOG_OUT : TEXT_GAME_MENU_SELECTION;
    if (ui.ShowsText(TEXT_YES))  // she really wants to leave
        return ui.ClickAt(ui.FindText(TEXT_YES).GetPoint());
    if (ui.Shows("UiMsgBox")) return ui.Key(KEY_RETURN);
    if (screen != UI_STATE_GAME && ui.ShowsText(leave)) return ui.ClickAt(ui.FindText(leave).GetPoint());
    if (HasQuestion()) return ui.Key(KEY_ESCAPE);
    if (UiGetState() == UI_STATE_GAME) FrameSetFocus({});  // as by a click beside a text box
    // Whoever watches a match has this key to leave it.
    if (MissionCliIsObserver()) return stage.Command(CONST_KEY_PANEL_OBSERVE);
    switch (UiGetState()) {
        case UI_STATE_STORE:
            if (!FrameIsUiShown()) return ui.Key('H', KEY_MODIFIER_CTRL | KEY_MODIFIER_SHIFT);
            // The cart lies over the way out.
            for (const std::string_view button : {"NavBar/3/2", "NavBar/2"})
                if (ui.Shows(button) && ui.Find(button).IsReachable()) return ui.Find(button).Click();
            return ui.Key(KEY_ESCAPE);
        case UI_STATE_PREGAME_LOGIN: return stage.client.Choose(ada);
        case UI_STATE_PREGAME_CHAR_SELECT:
            if (screen != UI_STATE_GAME) return stage.Command(CONST_KEY_GAME_MENU);
            // Another card may be chosen, and she may have another name by now, of which the client hears
            // soon.
            if (const auto character = stage.client.sandbox->accounts->GetCharacter(ada.info.id);
                character && NetGameClientFindCharacter(character->info.name))
                stage.client.BeginPlay(*character);
            return;
        case UI_STATE_GAME:
            return screen == UI_STATE_GAME ? ui.Key(KEY_RETURN) : stage.Command(CONST_KEY_GAME_MENU);
        case UI_STATE_LOADING: return;
        default: ui.Key(KEY_ESCAPE);
    }
}

const CActor* CSession::FindActor(const CBarePlayer& other) const {
    const CPlayer* player = stage.client.GetWorld().FindPlayer(other.character.info.id);
    return player ? player->GetActor() : nullptr;
}

void CSession::HearCleo(const Choose& choose) {
    if (!IsPlaying() || !FindActor(cleo)) return;
    const auto say = [&](std::string_view what, const auto& message) {
        TrialTell("Cleo %s", what);
        MsgConnSend(cleo, message);
    };
    const auto type = [&](std::u16string_view line) {
        TrialTell("Cleo types %s", line);
        cleo.Type(line);
    };
    const std::u16string_view her = stage.client.GetPlayer().GetName();
    switch (choose(15)) {
        case 0:
        case 1: return say("invites her", PartyMsgInviteByName{her});
        case 2: return say("leaves her party", PartyMsgLeave{});
        case 3:
        case 4: return say("asks her to trade", CharMsgRequestTrade{stage.GetOwn().agent});
        case 5: return say("offers gold", TradeMsgSubmit{choose(100)});
        case 6: return say("withdraws her offer", TradeMsgWithdraw{});
        case 7: return say("accepts the trade", TradeMsgAccept{});
        case 8: return say("ends the trade", TradeMsgCancel{});
        case 9: return say("challenges her", PartyMsgBattleChoose{0, her});
        case 10: return say("takes up her invitation", PartyMsgAcceptInvite{PartyCliGetPartyId()});
        case 11:
            TrialTell("Cleo leaves, and comes back");
            cleo.Leave();
            stage.Wait(0.5f);
            return cleo.Request(MISSION_TOWN);
        case 12:
            ItemsGive(*FindActor(cleo)->player, {}, ConstGuildGetInvitePrice(GUILD_INVITE_MEMBER));
            return say("invites her to her guild", GuildMsgInvite{0, her, {GUILD_INVITE_MEMBER}});
        case 13: return type(u"\"Ada Quill,<b>Look</b> [x]");
        default: return type(u"!<b>Look</b> [x]");
    }
}
