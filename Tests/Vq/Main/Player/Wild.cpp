#include "Tests/Vq/Main/Player/Wild.h"

#include "Base/Rtl/Random.h"
#include "Engine/Event/Event.h"
#include "Tests/Vq/Main/Player/Order.h"
#include "Tests/Vq/Main/Player/WildDeeds.h"
#include "Tests/Vq/Ui/Game/Fixture/RandomPlay.h"

using namespace WildDeeds;

namespace {

constexpr struct {
    Deed* act;
    uint32_t weight;
} DEEDS[] = {
    {UseHands, 40},      {ClickInWindow, 60}, {UseThing, 5},
    {Drag, 15},          {PressCommand, 15},  {OpenWindow, 20},
    {Write, 5},          {Rest, 5},           {Talk, 10},
    {MeanSomething, 25}, {Travel, 2},         {HearCleo, 10},
    {Hunt, 2},           {SetOut, 3},         {FightMatch, 1},
    {WatchMatch, 1},     {Leave, 3},          {ChangeCharacter, 2},
    {LogInWrongly, 1},   {MakeCharacter, 3},  {Rename, 1},
    {Shop, 1},           {SetPreference, 5},  {SetWindow, 2},
    {SetLanguage, 1},    {SetTouchLayout, 1}, {SetKeys, 2},
    {SetLine, 2},        {CutLine, 1},        {MixMessages, 1},
    {LookThrough, 1},    {OrderCheck, 5},
};
constexpr uint32_t CHECK = std::size(DEEDS) - 1;

}  // namespace

TrialSteps WildChoose(uint32_t seed, uint32_t steps) {
    CContextRandom random(seed);
    // Each time he has a liking for other things, so that rare ones meet.
    TArray<uint32_t> deeds;
    for (uint32_t deed = 0; deed < std::size(DEEDS); ++deed)
        for (uint32_t i = DEEDS[deed].weight * (random.GetUnsigned() % 4); i; --i) deeds.Add(deed);
    TrialSteps chosen;
    while (chosen.size() < steps)
        chosen.push_back({deeds[random.GetUnsigned() % deeds.Count()], random.GetUnsigned()});
    chosen.push_back({CHECK, 0});
    return chosen;
}

void WildDo(CSession& session, const TrialStep& step) {
    CContextRandom random(step.seed);
    DEEDS[step.deed].act(session, [&](uint32_t count) { return random.GetUnsigned() % count; });
    session.stage.Wait(0.2f);
    session.CheckLog();
    if (EventIsQuitting()) TrialEnd();  // he has chosen to
}

void WildPlay(std::span<const TrialStep> steps) {
    CSession session;
    GiveTools(session.stage.client.GetPlayer());
    session.CheckLog();
    for (const TrialStep& step : steps) {
        TrialReach(step);
        WildDo(session, step);
    }
}
