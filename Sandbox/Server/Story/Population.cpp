#include "Sandbox/Server/Story/Population.h"

#include "Base/Rtl/Find.h"
#include "Sandbox/Content/Spells/Spells.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Companions.h"
#include "Sandbox/Server/Fight/Foes.h"
#include "Sandbox/Server/Move/Townsfolk.h"
#include "Sandbox/Server/Social/Parties.h"
#include "Sandbox/Server/Story/Assets.h"
#include "Sandbox/Server/Story/Gadgets.h"
#include "Sandbox/Server/Story/Officials.h"
#include "Sandbox/Server/Story/Quest.h"
#include "Sandbox/Server/Story/Speakers.h"
#include "Sandbox/Server/Story/Trainer.h"
#include "Vq/Protocol/CharMapMsg.h"
#include "Vq/Ui/Game/Missions/Art/Assets.h"

namespace {

constexpr const PlaceInfo &TOWN = PLACES[PLACE_TOWN], &COUNTRY = PLACES[PLACE_COUNTRY];

// The further from the town, the worse.
constexpr struct {
    EFolk folk;
    uint32_t count;
    Coord2f home;
} LAIRS[] = {
    {FOLK_WOLF, 1, {-6500, -4100}},
    {FOLK_WOLF, 2, QUEST_WOLF_DEN},
    {FOLK_WOLF, 2, COUNTRY.GetSpot("crossroads").at},
    {FOLK_BOAR, 2, {-5200, -900}},
    {FOLK_KILN_CRAB, 3, {-600, 300}},
    {FOLK_BANDIT, 2, COUNTRY.GetSpot("wood's edge").at},
    {FOLK_WOLF, 2, COUNTRY.GetSpot("clearing").at},
    {FOLK_PACK_LEADER, 1, COUNTRY.GetSpot("clearing").at},
    {FOLK_WISP, 3, COUNTRY.GetSpot("rotunda").at},
    {FOLK_CLAY_GIANT, 1, COUNTRY.GetSpot("stone ring").at},
};

constexpr struct {
    EPlace place;
    std::string_view spot;
    FileId icon;
    TextId name;
} MARKERS[] = {
    {PLACE_TOWN, "exit to the downs", PICTURE_MARKER_WAY.fileId, TEXT_MARKER_GATE},
    {PLACE_TOWN, "forge", PICTURE_MARKER_FORGE.fileId, TEXT_MARKER_FORGE},
    {PLACE_CAMP, "exit to the downs", PICTURE_MARKER_WAY.fileId, TEXT_MARKER_GATE},
    {PLACE_HARBOUR, "exit by ship", PICTURE_MARKER_WAY.fileId, TEXT_MARKER_TOWN},
    {PLACE_COUNTRY, "exit to the town", PICTURE_MARKER_WAY.fileId, TEXT_MARKER_TOWN},
    {PLACE_COUNTRY, "exit to the yard", PICTURE_MARKER_WAY.fileId, TEXT_MARKER_YARD},
    {PLACE_COUNTRY, "stone ring", PICTURE_MARKER_SIGHT.fileId, TEXT_MARKER_RING},
    {PLACE_ARENA, "middle", PICTURE_MARKER_SIGHT.fileId, TEXT_MARKER_MIDDLE},
};

// A clay giant sleeps in the ring of stones, which is a sight on the map. When he wakes the map warns of him,
// and without him there is nothing to see.
constexpr uint32_t RING_MARKER = 3;
struct Ring {
    bool isAwake = false, isEmpty = false;
};

struct TownLife {
    std::optional<CTownsfolk> folk;
};
struct Sleeper {
    bool hasSpoken = false;
};

struct HenchmanWords {
    EFolk folk;
    TextId greets, waits, comes;
};
constexpr HenchmanWords HENCHMEN[] = {
    {FOLK_HEALER, TEXT_HEALER_GREETS, TEXT_HEALER_WAITS, TEXT_HEALER_COMES},
    {FOLK_SCOUT, TEXT_SCOUT_GREETS, TEXT_SCOUT_WAITS, TEXT_SCOUT_COMES},
};
static_assert(std::size(HENCHMEN) == std::size(FOLK_HENCHMEN));

bool IsHenchman(const CActor& actor) { return std::ranges::count(FOLK_HENCHMEN, FolkGetKind(actor)); }

void SpeakerHenchman(CTalk& talk) {
    const EFolk folk = FolkGetKind(talk.speaker);
    const bool isHired =
        FindBy(PartyOf(talk.player).companions, &PartyCompanion::kind, PartyCompanionKind{folk});
    const HenchmanWords& words = *FindBy(HENCHMEN, &HenchmanWords::folk, folk);
    talk.Say(Words(isHired ? words.waits : words.greets));
    talk.Offer(TALK_ICON_ACCEPT, Words(isHired ? TEXT_HENCHMAN_DISMISS : TEXT_HENCHMAN_ASK),
               [folk, isHired, comes = words.comes](CTalk& next) {
                   CParties& parties = *next.player.game.world.server.FindRules<CParties>();
                   if (isHired) return parties.Dismiss(next.player, folk);
                   parties.Hire(next.player, folk);
                   if (CompanionIsTaken(next.speaker))
                       MsgConnSend(next.player, CharMsgMonolog{next.speaker.agent, Words(comes)});
               });
    talk.Offer(TALK_ICON_LEAVE, Words(TEXT_SAY_FAREWELL));
}

void BringToLife(CGame& game) {
    TownsfolkPlan plan = {.spots = {}, .strollers = 10, .runners = 0, .guards = 2};
    // No spot is beyond the gate, which is too narrow to go round somebody.
    for (const std::string_view name : {"well", "potter", "fruiterer", "glazier", "forge", "garden"})
        plan.spots.Add(GameGetPoint(TOWN.GetSpot(name)));
    plan.spawn = [&game](ETownRole role, uint32_t number, const AgentPoint& point) {
        if (role == TOWN_ROLE_DOG) return FolkAdd(game, FOLK_HOUND, FolkGetSpot(point)).agent;
        const EFolk folk = role == TOWN_ROLE_GUARD ? FOLK_GUARD
                           : number % 2            ? FOLK_TOWNSMAN
                                                   : FOLK_TOWNSWOMAN;
        return TalkAddSpeaker(game, folk, FolkGetSpot(point), NPC_BANGS, SpeakerPasserBy).agent;
    };
    plan.findRoom = [&game](const AgentPoint& point) { return game.FindRoomAt(point); };
    game.GetState<TownLife>().folk.emplace(game.GetMoves(), std::move(plan));
}

// Whoever went with a player is back when they have parted.
void AddHenchmen(CGame& game) {
    const PlaceSpot* place = game.desc.isOutpost ? game.GetPlace().FindSpot("henchmen") : nullptr;
    if (!place) return;
    PlaceSpot spot = *place;
    for (const EFolk folk : FOLK_HENCHMEN) {
        const auto isHe = [=](const CActor* actor) { return FolkGetKind(*actor) == folk; };
        if (std::ranges::none_of(game.GetActors(), isHe)) FolkAdd(game, folk, spot);
        // Side by side, and so far apart that whoever talks to one doesn't have the other behind that.
        constexpr float GAP = 130;
        spot.at += Coord2f{std::sin(spot.facingRadians), -std::cos(spot.facingRadians)} * GAP;
    }
}

void WarnOfGiant(IMsgConn& to) {
    MsgConnSend(to, CharMsgMarkerIcon{RING_MARKER, PICTURE_MARKER_DANGER.fileId});
    MsgConnSend(to, CharMsgMarkerColor{RING_MARKER, TEAM_COLOR_RED});
}

void TellMarkers(CPlayer& player) {
    const Ring* ring = player.game.FindState<Ring>();
    for (uint32_t id = 0; const auto& marker : MARKERS) {
        if (marker.place != player.game.desc.place) continue;
        const bool isRing = ++id == RING_MARKER && ring;
        if (isRing && ring->isEmpty) continue;
        const AgentPoint point = GameGetPoint(player.game.GetPlace().GetSpot(marker.spot));
        // Nobody has to explore a town first.
        const uint32_t flags =
            CHAR_MARKER_ON_COMPASS | (player.game.desc.isOutpost ? uint32_t{CHAR_MARKER_ON_UNEXPLORED} : 0);
        MsgConnSend(player, CharMsgMarkerSet{id, AgentMsgFromPoint(point), 0, flags, marker.icon,
                                             Words(marker.name)});
        if (isRing && ring->isAwake) WarnOfGiant(player);
    }
}

void PeopleTown(CGame& game) {
    QuestAddGiver(game, FOLK_CAPTAIN, TOWN.GetSpot("captain"), NPC_BANG_TALK, SpeakerCaptain);
    QuestAddGiver(game, FOLK_ELDER, TOWN.GetSpot("elder"), NPC_BANG_TALK, SpeakerElder);
    TrainerAdd(game, TOWN.GetSpot("trainer"));
    TalkAddSpeaker(game, FOLK_GUARD, TOWN.GetSpot("warden"), NPC_BANG_TRAVEL,
                   SpeakerSaying(TEXT_GUARD_GREETS));
    OfficialsAdd(game);
    GadgetAdd(game, GADGET_LEVER, TOWN.GetSpot("lever"));
    BringToLife(game);
}

void PeopleCountry(CGame& game) {
    QuestAddGiver(game, FOLK_FARMER, COUNTRY.GetSpot("hamlet"), NPC_BANG_TALK, SpeakerDrover);
    GadgetAdd(game, GADGET_CHEST, COUNTRY.GetSpot("chest"));
    GadgetAdd(game, GADGET_CATAPULT, COUNTRY.GetSpot("catapult"));
    for (const auto& [folk, count, home] : LAIRS)
        for (uint32_t i = 0; i < count; ++i) FoeAdd(game, {folk, {home.x, home.y}});
}

}  // namespace

CPopulation::CPopulation(CGameServer& server) : CWorldRules(server) {
    server.GetChannel().Register(MsgHandlers<&CPopulation::OnObserveMarker>(), *this);
}

// Only an observer has no character.
void CPopulation::OnObserveMarker(CGamePlayer& connection, const CharMsgObserveChooseMarker& message) {
    const CPlayer* player = PlayerOfConnection(connection);
    if (!player || !player->HasEntered() || player->GetActor()) return;
    const auto count =
        std::ranges::count(MARKERS, player->game.desc.place, [](const auto& marker) { return marker.place; });
    if (message.marker && message.marker <= count)
        MsgConnSend(connection, CharMsgObserveMarker{message.marker, false});
}

void CPopulation::OnListFiles(const GameDesc&, WorldManifest& manifest) {
    manifest.files.Append({{PICTURE_MARKER_WAY.fileId, PICTURE_MARKER_SIGHT.fileId,
                            PICTURE_MARKER_DANGER.fileId, PICTURE_MARKER_FORGE.fileId}});
    manifest.files.Append({{MODEL_REWARD_QUEST, MODEL_REWARD_QUEST_LOGGED, MODEL_REWARD_HARD_MODE,
                            MODEL_REWARD_COUNTRY, MODEL_REWARD_STORY, MODEL_REWARD_MISSION}});
    manifest.files.Append(SpellsListModels());
}

void CPopulation::OnGameOpen(CGame& game) {
    if (game.desc.place == PLACE_TOWN) PeopleTown(game);
    if (game.desc.mission == MISSION_COUNTRY) PeopleCountry(game);
    AddHenchmen(game);
}

void CPopulation::OnGameClose(CGame& game) { game.GetState<TownLife>().folk.reset(); }

void CPopulation::OnPlayerLoad(CPlayer& player) {
    SpeakerRestoreControls(player);
    TellMarkers(player);
}

void CPopulation::OnActorAdd(CActor& actor) {
    if (FolkGetKind(actor) == FOLK_CLAY_GIANT) {
        // There may have been another before him.
        actor.game.GetState<Ring>() = {};
        for (CPlayer* player : actor.game.GetPlayers()) TellMarkers(*player);
    }
    if (!IsHenchman(actor)) return;
    actor.GetState<Speaker>() = {
        SpeakerHenchman, [&actor](CPlayer&) { return CompanionIsTaken(actor) ? NPC_BANGS : NPC_BANG_TALK; }};
}

void CPopulation::OnActorDeath(CActor& victim, CActor*) {
    if (FolkGetKind(victim) != FOLK_CLAY_GIANT) return;
    victim.game.GetState<Ring>() = {.isEmpty = true};
    MsgConnSend(victim.game, CharMsgMarkerRemove{RING_MARKER});
}

void CPopulation::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (IsHenchman(actor) && !CompanionIsTaken(actor)) MsgConnSend(viewer, CharMsgHenchmanOffer{actor.agent});
}

void CPopulation::OnGameTick(CGame& game) {
    AddHenchmen(game);
    for (CActor* actor : game.GetActors()) {
        if (FolkGetKind(*actor) != FOLK_CLAY_GIANT || !CombatGetFoe(*actor)) continue;
        if (std::exchange(actor->GetState<Sleeper>().hasSpoken, true)) continue;
        game.GetState<Ring>().isAwake = true;
        WarnOfGiant(game);
        MsgConnSend(game, CharMsgSpokenLine{actor->agent, Words(FolkGetData(FOLK_CLAY_GIANT).name), true,
                                            Words(TEXT_GIANT_WAKES)});
    }
}
