// Characters as a server drives them: one runs, one casts, two fight, and one lies beside what he has
// dropped.
#include "Sandbox/Content/Places/Places.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Rules/Townsfolk.h"
#include "Tests/Gallery/MapView.h"
#include "Tests/Vq/AgentView/Fixture/ViewWorld.h"
#include "Vq/Const/ConstEffect.h"

namespace {

class CSkirmish {
public:
    CSkirmish() {
        ModelEffectsLoad(MODEL_FILE_EFFECTS);
        ModelImpostorsInit();
        CViewWorld& world = m_world.emplace(PLACES[PLACE_COUNTRY].fileId, MISSION_MAP_GAME);
        MapSetTerrainBudget(MAP_TERRAIN_BUDGET_ALL);
        world.camera = {MapOver(At(10, -330), 130), MapOver(At(10, 0), 40)};

        const auto enlist = [&](Coord2f at, uint32_t profession, ECharSex sex, EItemType type,
                                FileId weapon) {
            const AgentId agent = world.AddPlayer(at, profession, sex);
            world.Dress(agent, profession, OUTFIT_GRAND);
            world.Equip(agent, ITEM_EQUIP_PRIMARY_HAND, type, weapon);
            return agent;
        };
        const AgentId runner =
            enlist(At(-520, -60), CHAR_PROFESSION_DROVER, CHAR_SEX_FEMALE, ITEM_TYPE_SWORD, THINGS_SWORD);
        const AgentId fighter =
            enlist(At(10, -30), CHAR_PROFESSION_MASON, CHAR_SEX_MALE, ITEM_TYPE_SWORD, THINGS_SWORD);
        const AgentId caster =
            enlist(At(-90, 90), CHAR_PROFESSION_GLAZIER, CHAR_SEX_FEMALE, ITEM_TYPE_STAFF, THINGS_STAFF);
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

}  // namespace

GALLERY_SCENE_OF_SIZE(AgentSkirmish, 960, 540) {
    const auto skirmish = std::make_shared<CSkirmish>();
    return {MAP_VIEW_FRAMES, [=] { skirmish->Draw(); }};
}
