// Characters as a server drives them.
#include "Sandbox/Content/Places/Places.h"
#include "Sandbox/Content/Spells/Spells.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Rules/Townsfolk.h"
#include "Tests/Gallery/MapView.h"
#include "Tests/Vq/AgentView/Fixture/ViewWorld.h"
#include "Vq/Const/ConstEffect.h"

namespace {

class CSkirmish {
public:
    enum EKind { BLADES, SPELLS, SLOPE };

    explicit CSkirmish(EKind kind) {
        ModelEffectsLoad(MODEL_FILE_EFFECTS);
        ModelImpostorsInit();
        CViewWorld& world = m_world.emplace(PLACES[PLACE_COUNTRY].fileId, MISSION_MAP_GAME);
        MapSetTerrainBudget(MAP_TERRAIN_BUDGET_ALL);
        world.camera = {MapOver(At(10, -330), 130), MapOver(At(10, 0), 40)};
        switch (kind) {
            case BLADES: PlayBlades(world); break;
            case SPELLS: PlaySpells(world); break;
            case SLOPE: PlayOnSlope(world); break;
        }
    }
    ~CSkirmish() {
        m_world.reset();
        ModelImpostorsRelease();
        ModelShutdown();
    }

    void Draw() {
        m_world->Frame(MAP_VIEW_SECONDS);
        TArray<HGrModel>& models = m_world->models;
        MapSetLightZone(ENV_LIGHT_ZONE_AGENTS);
        GrModelListUseDefaultLightZone(
            std::span(models).subspan(m_world->agentModels.first, m_world->agentModels.count));
        MapSetLightZone(ENV_LIGHT_ZONE_WORLD);
        MapRenderPrepare(MAP_VIEW_SECONDS, models);
        TArray<HGrModel> overlays;
        const std::optional<uint32_t> clearColor = MapRender(MAP_VIEW_SECONDS, models, &overlays);
        PostProcRender(models, overlays, clearColor);
    }

private:
    static Coord2f At(float x, float y) {
        return PLACES[PLACE_COUNTRY].GetSpot("crossroads").at + Coord2f{x, y};
    }

    AgentId Enlist(ViewPlace at, uint32_t profession, ECharSex sex, EItemType type, FileId weapon) {
        const AgentId agent = m_world->AddPlayer(at, profession, sex);
        m_world->Dress(agent, profession, OUTFIT_GRAND);
        m_world->Equip(agent, ITEM_EQUIP_PRIMARY_HAND, type, weapon);
        return agent;
    }

    // One runs, one casts, two fight, and one lies beside what he has dropped.
    void PlayBlades(CViewWorld& world) {
        const AgentId runner =
            Enlist(At(-520, -60), CHAR_PROFESSION_DROVER, CHAR_SEX_FEMALE, ITEM_TYPE_SWORD, THINGS_SWORD);
        const AgentId fighter =
            Enlist(At(10, -30), CHAR_PROFESSION_MASON, CHAR_SEX_MALE, ITEM_TYPE_SWORD, THINGS_SWORD);
        const AgentId caster =
            Enlist(At(-90, 90), CHAR_PROFESSION_GLAZIER, CHAR_SEX_FEMALE, ITEM_TYPE_STAFF, THINGS_STAFF);
        world.Equip(fighter, ITEM_EQUIP_SECONDARY_HAND, ITEM_TYPE_SHIELD, THINGS_SHIELD);
        const AgentId wolf = world.AddMonster({At(90, -30), MATH_PI});
        const AgentId bandit =
            world.AddMonster({At(170, 70), MATH_PI}, TownsfolkGetModelFile(TOWNSFOLK_BANDIT));
        world.AddLoot(At(150, -90), bandit);
        Pass(1);

        world.Send(CharMsgStatus{bandit, CHAR_STATUS_DEAD},
                   CharMsgChange{CHAR_CHANGE_HEALTH_FRACTION, fighter, 0.7f},
                   CharMsgChange{CHAR_CHANGE_HEALTH_FRACTION, wolf, 0.45f});
        AvSetTarget(wolf);
        Pass(2);
        world.WalkTo(runner, At(200, -150));
        world.Send(CharMsgChange{CHAR_CHANGE_ACTIVATION_TIME, caster, 3},
                   CharMsgEventWith{CHAR_EVENT_SKILL, caster, wolf, SKILL_REVIVE});
        Pass(0.7f);
        world.Send(CharMsgEventWith{CHAR_EVENT_ATTACK, fighter, wolf, 0},
                   CharMsgEventWith{CHAR_EVENT_ATTACK, wolf, fighter, 0});
        Pass(0.64f);
    }

    // An arrow, a bolt and a beam are on their way to monsters, who have auras, and a bystander has a quest.
    void PlaySpells(CViewWorld& world) {
        for (const FileId file : SpellsListModels())
            while (!ModelPreload(file)) Pass(MAP_VIEW_SECONDS);
        world.camera = {MapOver(At(10, -420), 170), MapOver(At(10, 0), 45)};
        const AgentId archer = Enlist(At(-170, -110), CHAR_PROFESSION_DROVER, CHAR_SEX_FEMALE, ITEM_TYPE_BOW,
                                      ConstItemGetModelFile(ITEM_MODEL_BOW));
        const AgentId caster =
            Enlist(At(-200, 0), CHAR_PROFESSION_KILNWRIGHT, CHAR_SEX_MALE, ITEM_TYPE_STAFF, THINGS_STAFF);
        const AgentId weaver = Enlist(At(-110, 110), CHAR_PROFESSION_WEAVER, CHAR_SEX_FEMALE, ITEM_TYPE_ROD,
                                      ConstItemGetModelFile(ITEM_MODEL_ROD));
        const AgentId bystander = world.AddMonster({At(-260, 130)}, TownsfolkGetModelFile(TOWNSFOLK_BANDIT),
                                                   0, CViewWorld::OWN_TEAM);
        const auto muster = [&](Coord2f at, EMonster monster) {
            return world.AddMonster({at, MATH_PI}, MonsterGetModelFile(monster));
        };
        const AgentId crab = muster(At(170, -110), MONSTER_KILN_CRAB),
                      leader = muster(At(200, 0), MONSTER_PACK_LEADER),
                      giant = muster(At(120, 130), MONSTER_CLAY_GIANT),
                      wisp = muster(At(40, -170), MONSTER_WISP);
        Pass(1);

        world.Send(CharMsgEvent{CHAR_EVENT_MARKER_ON, bystander, NPC_BANG_QUEST},
                   CharMsgEvent{CHAR_EVENT_AURA_ON, leader, AURA_LEADER},
                   CharMsgEvent{CHAR_EVENT_AURA_ON, caster, AURA_SHIELD});
        Pass(1);
        world.Send(
            CharMsgEventWith{CHAR_EVENT_ATTACK, archer, crab, 0},
            CharMsgEventWith{CHAR_EVENT_ATTACK, caster, leader, 0},
            CharMsgProjectile{archer, At(170, -110), 0, 0.5f, EFFECT_ARROW, 1, false},
            CharMsgProjectile{caster, At(200, 0), 0, 0.4f,
                              ConstEffectCompose(EFFECT_SHAPE_BOLT, CHAR_PROFESSION_KILNWRIGHT), 2, false});
        Pass(0.3f);
        world.Send(CharMsgEvent{CHAR_EVENT_EFFECT, bystander,
                                ConstEffectCompose(EFFECT_SHAPE_HEAL, CHAR_PROFESSION_LAMPLIGHTER)},
                   CharMsgEvent{CHAR_EVENT_EFFECT, weaver,
                                ConstEffectCompose(EFFECT_SHAPE_CAST, CHAR_PROFESSION_WEAVER)},
                   CharMsgEventWith{CHAR_EVENT_EFFECT_FROM, giant, weaver,
                                    ConstEffectCompose(EFFECT_SHAPE_BEAM, CHAR_PROFESSION_WEAVER)});
        Pass(0.4f);
        world.Send(CharMsgEvent{CHAR_EVENT_EFFECT, wisp,
                                ConstEffectCompose(EFFECT_SHAPE_HIT, CHAR_PROFESSION_DROVER)});
        Pass(0.12f);
    }

    // Uphill is to the left. The drover has run up to a wolf, and an arrow flies down past them.
    void PlayOnSlope(CViewWorld& world) {
        const auto onSlope = [](float x, float y) { return At(-600 + x, -3550 + y); };
        world.camera = {MapOver(onSlope(-50, 440), 110), MapOver(onSlope(-10, 40), 45)};
        const AgentId fighter =
            Enlist(onSlope(-260, 70), CHAR_PROFESSION_DROVER, CHAR_SEX_MALE, ITEM_TYPE_SWORD, THINGS_SWORD);
        const AgentId archer = Enlist({onSlope(150, -20), MATH_PI}, CHAR_PROFESSION_FOWLER, CHAR_SEX_FEMALE,
                                      ITEM_TYPE_BOW, ConstItemGetModelFile(ITEM_MODEL_BOW));
        const AgentId wolf = world.AddMonster({onSlope(70, 70), MATH_PI});
        const AgentId boar = world.AddMonster({onSlope(-190, 0), 0}, MonsterGetModelFile(MONSTER_BOAR));
        const AgentId bandit =
            world.AddMonster({onSlope(-70, 170), 1}, TownsfolkGetModelFile(TOWNSFOLK_BANDIT));
        Pass(1);
        world.Send(CharMsgStatus{bandit, CHAR_STATUS_DEAD},
                   CharMsgChange{CHAR_CHANGE_HEALTH_FRACTION, wolf, 0.6f});
        AvSetTarget(wolf);
        world.WalkTo(fighter, onSlope(0, 70));
        Pass(3);
        world.Send(CharMsgEventWith{CHAR_EVENT_ATTACK, archer, boar, 0},
                   CharMsgProjectile{archer, onSlope(-190, 0), 0, 0.6f, EFFECT_ARROW, 1, false});
        Pass(0.3f);
        world.Send(CharMsgEventWith{CHAR_EVENT_ATTACK, fighter, wolf, 0},
                   CharMsgEventWith{CHAR_EVENT_ATTACK, wolf, fighter, 0});
        Pass(0.64f);
    }

    // Files arrive at once, so that each run is the same.
    void Pass(float seconds) {
        for (; seconds > 0.001f; seconds -= MAP_VIEW_SECONDS) {
            m_world->Frame(MAP_VIEW_SECONDS);
            GrTextureFinishLoads();
            GrDeviceEndFrame();
        }
    }

    std::optional<CViewWorld> m_world;
};

GalleryScene ShowSkirmish(CSkirmish::EKind kind) {
    const auto skirmish = std::make_shared<CSkirmish>(kind);
    return {MAP_VIEW_FRAMES, [=] { skirmish->Draw(); }};
}

}  // namespace

GALLERY_SCENE_OF_SIZE(AgentSkirmish, 960, 540) { return ShowSkirmish(CSkirmish::BLADES); }
GALLERY_SCENE_OF_SIZE(AgentSlope, 960, 540) { return ShowSkirmish(CSkirmish::SLOPE); }
GALLERY_SCENE_OF_SIZE(AgentSpells, 960, 540) { return ShowSkirmish(CSkirmish::SPELLS); }
