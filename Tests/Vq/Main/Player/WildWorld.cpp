#include "Engine/Frame/Input/FrameKey.h"
#include "Sandbox/Server/Match/Matches.h"
#include "Tests/Vq/Main/Player/Deeds.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/WildDeeds.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstKey.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"

void WildDeeds::Talk(CSession& session, const Choose& choose) {
    if (!session.GoTo(UI_STATE_GAME)) return;
    TArray<AgentId> speakers = ListSpeakers(session.stage.client.GetPlayer().game);
    if (speakers.IsEmpty()) return;
    const AgentId speaker = speakers[choose(speakers.Count())];
    TrialTell("talks to agent %u", speaker);
    GoTo(session.stage.client.GetPlayer(), speaker);
    session.stage.Wait(0.3f);
    CharCliTalk(speaker, false);
    session.stage.Wait(1);
    // And asks on, until something else is shown.
    for (uint32_t left = choose(4); left && session.ui.Shows("GmNpcPage"); --left) {
        const TArray<FrameId> replies = CtlGetChildren(session.ui.Find("GmNpcPage"));
        if (replies.IsEmpty()) break;
        const UiTarget reply(session.ui, replies[choose(replies.Count())]);
        TrialTell("says %s", reply.GetText());
        session.ui.ClickAt(reply.GetPoint());
        session.stage.Wait(1);
    }
    OrderCheckScreen(session);
    for (uint32_t left = choose(6); left; --left) ClickInWindow(session, choose);
}

// As a clumsy player does, but in the middle of all the rest. Half the time he stops before he has begun.
void WildDeeds::MeanSomething(CSession& session, const Choose& choose) {
    if (!session.GoTo(UI_STATE_GAME) || MissionCliGetMissionId() != MISSION_TOWN) return;
    const auto& deed = DeedsGetAll()[choose(static_cast<uint32_t>(DeedsGetAll().size()))];
    const bool isPatient = choose(2);
    TrialTell("%s somebody who %s", isPatient ? "acts as" : "gets ready as", deed.name);
    deed.prepare(session);
    CHand hand(session, EHandDevice{choose(HAND_DEVICES)},
               {{EMistake{choose(MISTAKES)}, choose(4), choose(1000)}});
    if (isPatient) deed.act(hand);
    OrderCheckScreen(session);
}

void WildDeeds::Travel(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    constexpr std::pair<uint32_t, bool> goals[] = {
        {MISSION_TOWN, false}, {MISSION_COUNTRY, true}, {MISSION_RUIN, true}, {MISSION_SEALED, false}};
    const auto [mission, isGameMap] = goals[choose(std::size(goals))];
    TrialTell("is sent to mission %u", mission);
    if (TravelSend(session.stage.client.GetPlayer(), {mission, isGameMap})) session.stage.Wait(2);
}

void WildDeeds::HearCleo(CSession& session, const Choose& choose) { session.HearCleo(choose); }

// In open land, beside a hero, and now and then beside somebody or something else there.
void WildDeeds::Hunt(CSession& session, const Choose& choose) {
    constexpr uint32_t commands[] = {CONST_KEY_TARGET_NEAREST,   CONST_KEY_TARGET_ITEM_NEAREST,
                                     CONST_KEY_INTERACT,         CONST_KEY_CALL_TARGET,
                                     CONST_KEY_SKILL1,           CONST_KEY_HERO1_SKILL1,
                                     CONST_KEY_COMMAND_HENCHMEN, CONST_KEY_COMMAND_HERO1,
                                     CONST_KEY_PANEL_HERO1,      CONST_KEY_WEAPON_SET_NEXT};
    if (!session.IsPlaying()) return;
    TrialTell("hunts with a hero");
    CharCliHeroAdd(1 + choose(FOLK_HEROES));
    session.stage.Wait(1);
    if (!session.IsPlaying() || !TravelSend(session.stage.client.GetPlayer(), {MISSION_COUNTRY, true}))
        return;
    session.stage.Wait(5);
    for (uint32_t left = 20 + choose(40); left && session.IsPlaying(); --left) {
        CPlayer& player = session.stage.client.GetPlayer();
        const TArray<CActor*> actors = player.game.GetActors();
        if (left % 8 == 0) GoTo(player, actors[choose(actors.Count())]->agent);
        session.stage.Command(commands[choose(std::size(commands))],
                              choose(4) ? 0 : uint32_t{KEY_MODIFIER_CTRL});
        if (choose(4) == 0) session.ui.ClickAt(UiTarget(session.ui, session.stage.GetView()).GetPoint());
        session.stage.Wait(0.5f);
    }
}

void WildDeeds::SetOut(CSession& session, const Choose& choose) {
    constexpr TravelGoal goals[] = {{.mission = MISSION_ARENA},
                                    {.mission = MISSION_RUIN},
                                    {.mission = MISSION_DUELS},
                                    {.mission = MISSION_HALL, .hasKey = true}};
    if (!session.IsPlaying()) return;
    const TravelGoal& goal = goals[choose(std::size(goals))];
    TrialTell("sets out from mission %u", goal.mission);
    if (!TravelSend(session.stage.client.GetPlayer(), goal)) return;
    session.stage.Wait(5);
    if (!session.ui.Shows("Party/PtFormation/0")) return;
    session.ui.ClickAt(session.ui.Find("Party/PtFormation/0").GetPoint());
    for (uint32_t left = choose(10); left; --left) {
        session.stage.Wait(1);
        ClickInWindow(session, choose);
    }
}

// To its end, unless her hands lead her away from it. Without keepers she wins.
void WildDeeds::FightMatch(CSession& session, const Choose& choose) {
    constexpr uint32_t secondsMax = 330;
    if (!session.IsPlaying()) return;
    const bool hasKeepers = choose(2);
    TrialTell("fights in the arena %s keepers", hasKeepers ? "against the" : "without");
    if (!TravelSend(session.stage.client.GetPlayer(), {MISSION_ARENA, true})) return;
    session.stage.Wait(5);
    for (uint32_t second = 0; second < secondsMax && session.IsPlaying(); ++second) {
        CPlayer& player = session.stage.client.GetPlayer();
        if (!player.game.FindState<CMatch>()) return;
        for (CActor* actor : hasKeepers ? TArray<CActor*>() : player.game.GetActors())
            if (actor->IsCharacter() && actor->teamToken != player.teamToken) player.game.RemoveActor(*actor);
        if (second % 10 == 0)
            player.game.GetMoves().Teleport(player.GetActor()->agent,
                                            GameGetPoint(player.game.GetPlace().GetSpot("middle")));
        if (second % 4 == 0) ClickInWindow(session, choose);
        session.stage.Wait(1);
    }
}

void WildDeeds::WatchMatch(CSession& session, const Choose& choose) {
    if (!session.IsPlaying()) return;
    MissionCliObserveRefresh();
    session.stage.Wait(1);
    const std::span<const ObservedGame> games = MissionCliObserveGetGames();
    if (games.empty()) return;
    TrialTell("watches a match");
    MissionCliObserveGame(games[choose(static_cast<uint32_t>(games.size()))].key);
    session.stage.Wait(5);
}
