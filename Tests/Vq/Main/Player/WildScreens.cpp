#include "Engine/Frame/Input/FrameKey.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/WildDeeds.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Ui/Pregame/Select/UiCharSelect.h"
#include "Vq/Ui/Store/Store.h"

namespace {

// Somebody has the first two.
constexpr std::u16string_view NAMES[] = {u"Ben Marl",  u"Cleo Varn",  u"<b>Bold",   u"Ada Thorn",
                                         u"Ada Quill", u"Wren Tally", u"Hale Osier"};

void Fill(UiTest& ui, std::string_view edit, std::u16string_view text) {
    ui.ClickAt(ui.Find(edit).GetPoint());
    ui.Key(KEY_A, KEY_MODIFIER_CTRL);
    ui.Type(text);
}

// A button that may be hidden or disabled.
bool Press(CSession& session, std::string_view button) {
    if (!session.ui.Shows(button)) return false;
    const UiTarget target = session.ui.Find(button);
    if (!FrameIsEnabled(target) || !target.IsReachable()) return false;
    session.ui.ClickAt(target.GetPoint());
    session.stage.Wait(1);
    return true;
}

}  // namespace

void WildDeeds::Leave(CSession& session, const Choose& choose) {
    const EUiState screen = choose(2) ? UI_STATE_PREGAME_LOGIN : UI_STATE_PREGAME_CHAR_SELECT;
    TrialTell("leaves for the %s", screen == UI_STATE_PREGAME_LOGIN ? "log-in" : "selection");
    session.GoTo(screen);
}

void WildDeeds::ChangeCharacter(CSession& session, const Choose& choose) {
    TrialTell("plays as %s", session.other.info.name.View());
    std::swap(session.ada, session.other);
    if (!session.GoTo(UI_STATE_PREGAME_CHAR_SELECT) || !session.GoTo(UI_STATE_GAME)) return;
    // Only the one for matches has this window.
    session.stage.Command(CONST_KEY_PANEL_PVP_EQUIPMENT);
    session.stage.Wait(1);
    for (uint32_t left = choose(6); left; --left) ClickInWindow(session, choose);
    Press(session, "PvpItemCreate/1");
}

void WildDeeds::LogInWrongly(CSession& session, const Choose& choose) {
    constexpr std::u16string_view names[] = {u"nobody@example.com", u"player1@example.com", u"<b>", u""};
    const std::u16string_view name = names[choose(std::size(names))];
    TrialTell("logs in as \"%s\" with a wrong password", name);
    if (!session.GoTo(UI_STATE_PREGAME_LOGIN) || !session.ui.Shows("EditPassword")) return;
    if (session.ui.Shows("UiMsgBox")) session.ui.Key(KEY_RETURN);  // of the last time
    Fill(session.ui, "EditAccount", name);
    Fill(session.ui, "EditPassword", u"wrong");
    session.ui.Key(KEY_RETURN);
    session.stage.Wait(1);
    OrderCheckScreen(session);  // before the next click closes what it says
}

// Some steps are left as they are, others played with.
void WildDeeds::MakeCharacter(CSession& session, const Choose& choose) {
    const std::u16string_view name = NAMES[choose(std::size(NAMES))];
    TrialTell("makes a character named %s", name);
    if (!session.GoTo(UI_STATE_PREGAME_CHAR_SELECT)) return;
    if (!Press(session, "CharCreate") && !Press(session, "CharCreateNoChar")) return;
    session.stage.Wait(2);
    if (choose(2)) session.ui.Key(KEY_RIGHT);  // to the other way of playing
    session.ui.Key(KEY_RETURN);
    session.stage.Wait(3);
    while (Press(session, "StateNext"))
        for (uint32_t left = choose(6); left; --left) ClickInWindow(session, choose);
    if (!session.ui.Shows("CrName")) return;
    Fill(session.ui, "CrName/UiCtlEdit", name);
    Press(session, "StateCreate");
    OrderCheckScreen(session);
}

void WildDeeds::Rename(CSession& session, const Choose& choose) {
    const std::u16string_view name = NAMES[choose(std::size(NAMES))];
    TrialTell("renames her character to %s", name);
    if (!session.GoTo(UI_STATE_PREGAME_CHAR_SELECT) || !Press(session, "CharRename")) return;
    session.ui.Type(session.ui.Find("Info/3").GetText());
    session.ui.Key(KEY_TAB);
    session.ui.Type(name);
    session.ui.Key(KEY_RETURN);
    Press(session, "UiQuestion/Yes");
    OrderCheckScreen(session);
}

void WildDeeds::Shop(CSession& session, const Choose& choose) {
    TrialTell("goes to the store");
    if (!session.GoTo(UI_STATE_PREGAME_CHAR_SELECT) || !session.ui.Shows("UiCharSelect")) return;
    FrameNotify(session.ui.Find("UiCharSelect"), UI_CHAR_SELECT_NOTIFY_STORE, {});
    if (!session.ui.Shows("Store")) return;
    FrameSendMsg(session.ui.Find("Store"), STORE_MSG_SET_FILTER, StoreFilterPriced);
    session.stage.Wait(3);
    for (uint32_t left = choose(30); left && UiGetState() == UI_STATE_STORE; --left) {
        ClickInWindow(session, choose);
        session.stage.Wait(0.5f);
    }
}
