#include "Sandbox/Server/Fight/Companions.h"

#include "Base/Rtl/Angle.h"
#include "Sandbox/Server/Char/Talk.h"
#include "Sandbox/Server/Fight/Assets.h"
#include "Sandbox/Server/Fight/Combat.h"
#include "Sandbox/Server/Fight/Fights.h"
#include "Sandbox/Server/Fight/Harm.h"
#include "Sandbox/Server/Fight/Mercenaries.h"
#include "Sandbox/Server/Fight/Skills.h"
#include "Sandbox/Server/Fight/Tactics.h"
#include "Sandbox/Server/Items/Items.h"
#include "Sandbox/Server/World/Words.h"
#include "Vq/Char/CharData.h"
#include "Vq/Const/ConstOutfit.h"
#include "Vq/Protocol/CharSceneMsg.h"

namespace {

constexpr float HEEL = 60, ELBOW = 35, SLACK = 240, GUARD = 700, STRAY = 1500, LOST = 4000;
constexpr float ARRIVED = 15;  // at a flag
// Where companions stand, by their number: to the leader's left, and ahead of him. His own view goes past
// them, and none stands in another.
constexpr Coord2f PLACES_BESIDE[] = {{110, -20}, {-110, -20}, {170, -90}, {-170, -90},
                                     {190, 40},  {-190, 40},  {120, 110}, {-120, 110}};

// This hero wears what a player gave him.
constexpr uint32_t CLOTHED_HERO = 2;
constexpr std::u16string_view HIS_NAME = u"Bram";
// Out of town, this one has a hound of her own.
constexpr uint32_t KENNEL_HERO = 7;

// Whoever has a guise looks like a player.
Guise MakeClothedGuise() {
    CharHeroLook look = {.appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, CLOTHED_HERO) |
                                       CharDataAppearanceSet(CHAR_APPEARANCE_HAIR, 3) |
                                       CharDataAppearanceSet(CHAR_APPEARANCE_HAIR_COLOR, 2),
                         .models = {},
                         .colors = {}};
    static_assert(std::tuple_size_v<decltype(look.models)> == OUTFIT_PIECES);
    for (uint32_t piece = 0; piece < OUTFIT_PIECES; ++piece)
        look.models[piece] = ConstOutfitGetPiece(CLOTHED_HERO, OUTFIT_GRAND, EOutfitPiece{piece});
    return {look, std::u16string(HIS_NAME)};
}
std::optional<Guise> FindGuise(const CPlayer& leader, uint32_t hero) {
    return hero == CLOTHED_HERO ? MakeClothedGuise() : MercenaryFind(leader, hero);
}

void TellLook(CPlayer& viewer, AgentId agent, const CharHeroLook& look) {
    MsgConnSend(viewer, CharMsgEvent{CHAR_EVENT_APPEARANCE, agent, look.appearance});
    for (uint32_t part = 0; part < CHAR_LOOK_PARTS; ++part) {
        MsgConnSend(viewer, CharMsgEventWith{CHAR_EVENT_LOOK_MODEL, agent, part, look.models[part]});
        MsgConnSend(viewer, CharMsgEventWith{CHAR_EVENT_LOOK_COLOR, agent, part, look.colors[part]});
    }
}

struct Companion {
    uint32_t leaderId;
    ECharAiMode mode = CHAR_AI_GUARD;
    AgentId lockedTarget = 0;
    ECharAiMode modeBefore = CHAR_AI_GUARD;  // to which a pet returns when its locked target has fallen
    uint32_t disabledSlots = 0;
    std::optional<AgentPoint> flag = {};
    AgentId master = 0;  // of a hero's pet
    bool isTried = false;
    bool isMakingRoom = false;
};

CodedWords GetPetName(const Companion& pet) {
    const CodedWords name = Words(FolkGetData(FOLK_HOUND).name);
    return pet.isTried ? Words(TEXT_TRIED_PET, name) : name;
}

struct PartyFlag {
    std::optional<AgentPoint> point;
};

// Kept for a player.
struct LockedHero {
    bool isUnlocked = false;
};

// Where the companion with that number stands, if the post is in the middle of all.
AgentPoint FindPlaceBeside(CPlayer& leader, const AgentPoint& post, size_t number) {
    const Coord2f ahead = leader.game.GetMoves().Get(leader.GetActor()->agent).GetDirection();
    const Coord2f place = PLACES_BESIDE[number % std::size(PLACES_BESIDE)];
    const Coord2f way = ahead * place.y + Coord2f{-ahead.y, ahead.x} * place.x;
    const float radians = MathHeading(way);
    return leader.game.FindRoomAt(leader.game.Walk(post, radians, MathLength(way)).value_or(post), radians);
}

std::optional<AgentPoint> GetFlag(CPlayer& leader, CActor& actor) {
    const std::optional<AgentPoint>& own = actor.GetState<Companion>().flag;
    return own ? own : leader.GetState<PartyFlag>().point;
}

// Whether any of the others for whom `counts` is true stands there.
bool IsTaken(const CActor& actor, const AgentPoint& place, const auto& counts) {
    CGame& game = actor.game;
    return std::ranges::any_of(game.GetActors(), [&](const CActor* other) {
        return other != &actor && other->IsCharacter() && !other->isDead &&
               !game.GetMoves().IsWalking(other->agent) &&
               MathLength(other->GetPoint().Xy() - place.Xy()) < ELBOW && counts(*other);
    });
}

// The first stands right at his flag, and whoever else is sent there close around it. Where somebody stands
// already, he has room beside him.
AgentPoint FindPlaceAtFlag(CPlayer& leader, const CActor& actor, const AgentPoint& flag) {
    constexpr float BESIDE = 70;
    constexpr uint32_t PLACES_IN_RING = 6;
    uint32_t before = 0;
    for (CActor* other : CompanionsOf(leader)) {
        if (other == &actor) break;
        const std::optional<AgentPoint> his = GetFlag(leader, *other);
        before += his && MathLength(his->Xy() - flag.Xy()) < BESIDE;
    }
    AgentPoint place = flag;
    if (before) {
        const float radians = 2 * MATH_PI * float(before) / PLACES_IN_RING;
        const uint32_t ring = 1 + (before - 1) / PLACES_IN_RING;
        place = leader.game.Walk(flag, radians, BESIDE * float(ring)).value_or(flag);
    }
    const auto isTaken = [&](const AgentPoint& at) {
        return IsTaken(actor, at, [&](const CActor& other) {
            return !CompanionIsTaken(other) || other.agent < actor.agent;
        });
    };
    if (!isTaken(place)) return place;
    const AgentPoint here = actor.GetPoint(), room = leader.game.FindRoomAt(place);
    const auto getDistance = [&](const AgentPoint& at) { return MathLength(at.Xy() - place.Xy()); };
    // A hero takes up room himself, and would else change places for ever.
    return getDistance(here) < getDistance(room) + ARRIVED && !isTaken(here) ? here : room;
}

size_t GetNumber(const CPlayer& leader, const CActor& actor) {
    const TArray<CActor*> all = CompanionsOf(leader);
    return static_cast<size_t>(std::ranges::find(all, &actor) - all.begin());
}

CActor& Add(CPlayer& leader, EFolk folk, uint32_t hero, AgentId master = 0) {
    const PlaceSpot spot =
        FolkGetSpot(FindPlaceBeside(leader, leader.GetActor()->GetPoint(), CompanionsOf(leader).Count()));
    return FolkAdd(leader.game, folk, spot, leader.teamToken, [&](CActor& actor) {
        auto& companion = actor.GetState<Companion>();
        companion.leaderId = leader.id;
        companion.master = master;
        BuildOf(actor).hero = hero;
        if (hero == HERO_UNUSED) return;
        BodyOf(actor).level = BodyGetHeroLevel(leader);
        BuildOf(actor).ownerId = leader.id;
        if (const std::optional<Guise> guise = FindGuise(leader, hero)) {
            actor.GetState<Guise>() = *guise;
            BuildOf(actor).primary = guise->GetProfession();
        }
    });
}

// Null for anybody who isn't his.
Companion* FindCompanion(const CPlayer& leader, AgentId agent) {
    const CActor* actor = leader.game.FindActor(agent);
    Companion* companion = actor ? actor->FindState<Companion>() : nullptr;
    return companion && companion->leaderId == leader.id ? companion : nullptr;
}

// None for a place where nobody can stand.
std::optional<AgentPoint> ReadFlag(CGame& game, const CharMsgFlagPlace& place) {
    AgentPoint point = {place.x, place.y, place.plane};
    return PathLocatePoint(game.GetMoves().GetPaths(), point) ? std::optional(point) : std::nullopt;
}

GameMsgPlace WriteFlag(const std::optional<AgentPoint>& point) {
    return point ? GameMsgPlace{point->x, point->y, uint16_t(point->plane)} : GAME_MSG_NOWHERE;
}

CActor* ChooseFoe(CActor& actor, const Companion& companion, CActor& leader, const AgentPoint& post) {
    if (companion.mode == CHAR_AI_AVOID) return nullptr;
    for (const AgentId agent : {companion.lockedTarget, CombatGetFoe(leader), CombatGetFoe(actor)})
        if (CActor* foe = actor.game.FindActor(agent); foe && !foe->isDead && HarmAreFoes(actor, *foe))
            return foe;
    // However far away he who attacks the leader stands.
    for (CActor* other : actor.game.GetActors())
        if (CombatGetFoe(*other) == leader.agent && !other->isDead && HarmAreFoes(actor, *other))
            return other;
    CActor* nearest = TacticsFindNearestFoe(actor, post, GUARD);
    return nearest && (companion.mode == CHAR_AI_FIGHT || CombatGetFoe(*nearest)) ? nearest : nullptr;
}

void ForgetFallenTarget(CActor& actor, Companion& companion, CPlayer& leader) {
    const CActor* target = actor.game.FindActor(companion.lockedTarget);
    if (!companion.lockedTarget || (target && !target->isDead)) return;
    companion.lockedTarget = 0;
    MsgConnSend(leader, CharMsgAiTarget{actor.agent, 0});
    if (FolkGetKind(actor) != FOLK_HOUND) return;
    companion.mode = companion.modeBefore;
    MsgConnSend(leader, CharMsgAiModeSet{actor.agent, companion.mode});
}

// Whether he stands in somebody who has the first right to the place.
bool IsCrowded(const CActor& actor, const CActor& master) {
    return IsTaken(actor, actor.GetPoint(),
                   [&](const CActor& other) { return &other == &master || other.agent < actor.agent; });
}

void Think(CActor& actor, Companion& companion, CPlayer& leader) {
    CGame& game = actor.game;
    CActor& master = *leader.GetActor();
    const std::optional<AgentPoint> flag = GetFlag(leader, actor);
    const AgentPoint post = flag.value_or(master.GetPoint());
    const auto findPlace = [&] {
        return flag ? FindPlaceAtFlag(leader, actor, *flag)
                    : FindPlaceBeside(leader, post, GetNumber(leader, actor));
    };
    const float distance = MathLength(actor.GetPoint().Xy() - post.Xy());
    if (actor.isDead) {
        const bool hasWaited =
            game.GetTime() - actor.GetState<HarmMemory>().deathMs >= 2 * FIGHT_RISE_AFTER_MS;
        if (!hasWaited || master.isDead || TacticsFindNearestFoe(master, post, STRAY)) return;
        game.GetMoves().Teleport(actor.agent, findPlace());
        return HarmRaise(actor, 1);
    }
    if (distance > LOST) game.GetMoves().Teleport(actor.agent, findPlace());

    const bool isStanding = !game.GetMoves().IsWalking(actor.agent);
    companion.isMakingRoom &= !isStanding;
    if (companion.isMakingRoom) return;
    CActor* foe = distance > STRAY ? nullptr : ChooseFoe(actor, companion, master, post);
    // Who shoots can do so from a place of his own. Others get into each other's way round their foe.
    const bool isArcher = BodyOf(actor).arms.missile != EFFECT_NONE;
    if (foe && isArcher && isStanding && !CombatIsUsingSkill(actor) && IsCrowded(actor, master)) {
        actor.Interrupt();
        companion.isMakingRoom = true;
        return game.GetMoves().WalkTo(actor.agent, findPlace(), MOVE_RUN);
    }
    if (foe) CombatAttack(actor, *foe);
    if ((distance <= STRAY && TacticsUseSkill(actor, foe, companion.disabledSlots)) || foe) return;
    actor.Interrupt();
    if (flag) {
        const AgentPoint place = findPlace();
        if (MathLength(actor.GetPoint().Xy() - place.Xy()) > ARRIVED)
            game.GetMoves().WalkTo(actor.agent, place, MOVE_RUN);
        return;
    }
    const bool isInTheWay = isStanding && (actor.GetDistance(master) < HEEL || IsCrowded(actor, master));
    if (distance > SLACK || isInTheWay) game.GetMoves().WalkTo(actor.agent, findPlace(), MOVE_RUN);
}

}  // namespace

CActor& CompanionAdd(CPlayer& leader, EFolk henchman) {
    for (CActor* actor : leader.game.GetActors()) {
        if (FolkGetKind(*actor) != henchman || CompanionIsTaken(*actor)) continue;
        actor->JoinTeam(leader.teamToken);
        actor->GetState<Companion>().leaderId = leader.id;
        TalkRefreshBang(*actor);
        return *actor;
    }
    return Add(leader, henchman, HERO_UNUSED);
}
CActor& CompanionAddHero(CPlayer& leader, uint32_t hero) {
    CActor& actor = Add(leader, FolkOfHero(hero), hero);
    if (hero == KENNEL_HERO && !leader.game.desc.isOutpost) Add(leader, FOLK_HOUND, HERO_UNUSED, actor.agent);
    return actor;
}
CActor& CompanionAddPet(CPlayer& leader) { return CompanionAddAlly(leader, FOLK_HOUND); }
CActor& CompanionAddAlly(CPlayer& leader, EFolk folk) { return Add(leader, folk, HERO_UNUSED); }

bool CompanionIsAlly(const CActor& actor) {
    constexpr uint32_t members = CHAR_CLASS_FLAG_HERO | CHAR_CLASS_FLAG_HENCHMAN;
    return CompanionIsTaken(actor) && !(FolkGetData(FolkGetKind(actor)).classFlags & members);
}

void CompanionUnlockHero(CPlayer& player, uint32_t hero) {
    if (hero != COMPANION_LOCKED_HERO) return;
    player.GetState<LockedHero>().isUnlocked = true;
    MsgConnSend(player, CharMsgHeroEnable{hero});
}

bool CompanionHasHero(const CPlayer& player, uint32_t hero) {
    if (hero > FOLK_HEROES) return MercenaryFind(player, hero).has_value();
    const LockedHero* locked = player.FindState<LockedHero>();
    return hero >= COMPANION_FIRST_HERO && (hero != COMPANION_LOCKED_HERO || (locked && locked->isUnlocked));
}

bool CompanionIsTaken(const CActor& actor) { return actor.FindState<Companion>(); }

CPlayer* CompanionGetLeader(const CActor& actor) {
    const Companion* companion = actor.FindState<Companion>();
    return companion ? actor.game.FindPlayer(companion->leaderId) : nullptr;
}

TArray<CActor*> CompanionsOf(const CPlayer& leader) {
    TArray<CActor*> actors = leader.game.GetActors();
    actors.RemoveIf([&](const CActor* actor) { return !FindCompanion(leader, actor->agent); });
    return actors;
}

CCompanions::CCompanions(CGameServer& server) : CWorldRules(server) {
    Listen(&CCompanions::OnChooseMode, &CCompanions::OnLockTarget, &CCompanions::OnToggleSkill,
           &CCompanions::OnUseSkill, &CCompanions::OnReleaseSkill, &CCompanions::OnPlaceFlag,
           &CCompanions::OnPlacePartyFlag);
}

void CCompanions::OnPlayerLoad(CPlayer& player) {
    for (uint32_t hero = COMPANION_FIRST_HERO; hero <= FOLK_HEROES; ++hero) {
        const FolkData& folk = FolkGetData(FolkOfHero(hero));
        // Every other hero is a woman, as the names tell.
        const CharMsgHeroData data = {hero,
                                      uint8_t(BodyGetHeroLevel(player)),
                                      folk.profession,
                                      CHAR_PROFESSION_NONE,
                                      {folk.model, 0},
                                      hero % 2 == 1,
                                      hero == COMPANION_LOCKED_HERO};
        if (hero == CLOTHED_HERO)
            MsgConnSend(player, CharMsgMercenaryAdd{data, MakeClothedGuise().look, HIS_NAME});
        else
            MsgConnSend(player, CharMsgHeroAdd{data});
    }
}

void CCompanions::OnPlayerLeave(CPlayer& player) {
    for (CActor* actor : CompanionsOf(player)) player.game.RemoveActor(*actor);
}

void CCompanions::OnActorAnnounce(CActor& actor, CPlayer& viewer) {
    const Companion* companion = actor.FindState<Companion>();
    if (!companion) return;
    const uint32_t hero = BuildOf(actor).hero;
    const Guise* guise = actor.FindState<Guise>();
    if (hero != HERO_UNUSED)
        MsgConnSend(viewer, CharMsgName{actor.agent, guise ? Words(TEXT_ID_LITERAL, guise->name)
                                                           : Words(ConstHeroGetClientData(hero).name)});
    if (guise) TellLook(viewer, actor.agent, guise->look);
    if (viewer.id != companion->leaderId) return;
    if (hero != HERO_UNUSED)
        MsgConnSend(viewer, CharMsgHeroActivate{hero, actor.agent, InventoryOfHero(hero), companion->mode});
    if (const FolkData& pet = FolkGetData(FOLK_HOUND); FolkGetKind(actor) == FOLK_HOUND) {
        const AgentId master = companion->master ? companion->master : viewer.GetActor()->agent;
        MsgConnSend(
            viewer,
            CharMsgPetAdd{actor.agent, master, GetPetName(*companion), {pet.model, 0}, companion->mode});
    }
}

void CCompanions::OnActorRemove(CActor& actor) {
    CPlayer* leader = CompanionGetLeader(actor);
    if (leader && BuildOf(actor).hero != HERO_UNUSED && leader->HasEntered())
        MsgConnSend(*leader, CharMsgHeroDeactivate{actor.agent});
}

// The class of a hero with a guise may tell another profession.
void CCompanions::OnActorShow(CActor& actor, CPlayer& viewer) {
    if (!actor.FindState<Guise>()) return;
    const Build& build = BuildOf(actor);
    MsgConnSend(viewer, CharMsgShownProfessions{actor.agent, build.primary, build.secondary});
}

// A pet that has felled a foe is called by another name.
void CCompanions::OnActorDeath(CActor&, CActor* killer) {
    Companion* companion = killer ? killer->FindState<Companion>() : nullptr;
    if (!companion || FolkGetKind(*killer) != FOLK_HOUND || std::exchange(companion->isTried, true)) return;
    MsgConnSend(*killer->game.FindPlayer(companion->leaderId),
                CharMsgPetRename{killer->agent, GetPetName(*companion)});
}

void CCompanions::OnGameTick(CGame& game) {
    for (CActor* actor : game.GetActors())
        if (Companion* companion = actor->FindState<Companion>(); companion && !HarmIsKnockedDown(*actor)) {
            CPlayer& leader = *game.FindPlayer(companion->leaderId);
            ForgetFallenTarget(*actor, *companion, leader);
            Think(*actor, *companion, leader);
        }
}

void CCompanions::OnChooseMode(CPlayer& player, const CharMsgHeroChooseAiMode& msg) {
    Companion* companion = FindCompanion(player, msg.agent);
    if (!companion) return;
    companion->mode = ECharAiMode(*msg.aiMode);
    MsgConnSend(player, CharMsgAiModeSet{msg.agent, msg.aiMode});
}

void CCompanions::OnLockTarget(CPlayer& player, const CharMsgHeroLockTarget& msg) {
    Companion* companion = FindCompanion(player, msg.agent);
    if (!companion) return;
    if (!companion->lockedTarget) companion->modeBefore = companion->mode;
    companion->lockedTarget = player.game.FindActor(msg.target) ? msg.target : 0;
    MsgConnSend(player, CharMsgAiTarget{msg.agent, companion->lockedTarget});
}

void CCompanions::OnToggleSkill(CPlayer& player, const CharMsgHeroToggleSkill& msg) {
    if (Companion* companion = FindCompanion(player, msg.agent))
        MsgConnSend(player, CharMsgSkillSlotsDisable{msg.agent,
                                                     uint8_t(companion->disabledSlots ^= 1 << msg.hotKey)});
}

void CCompanions::OnUseSkill(CPlayer& player, const CharMsgHeroSkillUse& msg) {
    CActor* hero = FindCompanion(player, msg.agent) ? BuildFindOwned(player, msg.agent) : nullptr;
    if (!hero) return;
    const SkillData& skill = ConstSkillGetData(msg.used.skill);
    MsgConnSend(player, CharMsgSkillPending{SkillGetSlot(*hero, skill)});
    CombatUseSkill(*hero, skill, msg.target);
}

void CCompanions::OnReleaseSkill(CPlayer& player, const CharMsgHeroSkillRelease& msg) {
    if (FindCompanion(player, msg.agent)) player.game.FindActor(msg.agent)->Interrupt();
}

void CCompanions::OnPlaceFlag(CPlayer& player, const CharMsgHeroPlaceFlag& msg) {
    Companion* companion = FindCompanion(player, msg.agent);
    if (!companion || !BuildFindOwned(player, msg.agent)) return;
    companion->flag = ReadFlag(player.game, msg.place);
    MsgConnSend(player, CharMsgHeroFlag{msg.agent, WriteFlag(companion->flag)});
}

void CCompanions::OnPlacePartyFlag(CPlayer& player, const CharMsgPartyPlaceFlag& msg) {
    const auto& point = player.GetState<PartyFlag>().point = ReadFlag(player.game, msg.place);
    MsgConnSend(player, CharMsgPartyFlag{WriteFlag(point)});
}
