#include "Tests/Vq/AgentView/Fixture/ViewWorld.h"

#include "Engine/Agent/Agent.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/Content/Things/Things.h"
#include "Sandbox/Server/Move/MoveWorld.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Clients/All/Clients.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Protocol/ItemMsg.h"
#include "Vq/Protocol/MissionEntryMsg.h"

namespace {

std::u16string GetName() { return std::u16string(TextEncodeId(TEXT_ID_UNKNOWN).GetWords()); }

}  // namespace

CViewWorld::CViewWorld(FileId map, EMissionMap kind) {
    CharCliSetConnection(&sent);
    CpsInitialize();
    Send(MissionMsgEnter{{.player = 1, .mission = MISSION_COUNTRY, .map = kind}});
    MapCreate(map);
    AgentSetWorldRect(MapGetRect());
    AvInit();
    Send(AgentMsgTimeSet{1}, CharMsgTeamToken{OWN_TEAM});
}

CViewWorld::~CViewWorld() {
    models.Clear();
    AvShutdown();
    CpsShutdown();
    MapDestroy();
    CharCliSetConnection(nullptr);
    ClientsResetGame();
}

AgentId CViewWorld::Spawn(ViewPlace place, AgentDef def, uint32_t defData, uint32_t team) {
    AgentMsgCreate create = MoveDescribePerson({place.at.x, place.at.y}, defData);
    create.agent = ++m_lastAgent;
    create.def = static_cast<uint8_t>(def);
    create.flags = 0;
    create.teamToken = team;
    create.timeBase = AgentGetTime();
    create.direction = Coord2f{std::cos(place.facingRadians), std::sin(place.facingRadians)};
    Send(create);
    AgentUpdate(0);
    if (def == VQ_AGENTDEF_CHAR)
        Send(CharMsgEvent{CHAR_EVENT_HEALTH_MAX, create.agent, HEALTH},
             CharMsgAttackSpeed{create.agent, 1.5f, 1.0f});
    return create.agent;
}

AgentId CViewWorld::AddPlayer(ViewPlace place, uint32_t profession, ECharSex sex) {
    const uint32_t player = ++m_lastPlayer;
    const uint32_t appearance = CharDataAppearanceSet(CHAR_APPEARANCE_PROFESSION, profession) |
                                CharDataAppearanceSet(CHAR_APPEARANCE_SEX, sex) |
                                CharDataAppearanceSet(CHAR_APPEARANCE_HAIR_COLOR, player % 5);
    Send(CharMsgPlayerSet{player, m_lastAgent + 1, appearance, CHAR_PROFESSION_NONE, 0, 0, u"Ada Quill"});
    const AgentId agent = Spawn(place, VQ_AGENTDEF_CHAR, CHAR_CLASS_PLAYER_BASE + player, OWN_TEAM);
    if (player > 1) return agent;
    Send(AgentMsgValue{agent, CHAR_CONTROL_TAKE | CHAR_CONTROL_NEW_PLAYER});
    AgentUpdate(0);
    AvSetControlledAgent(agent);
    return agent;
}

AgentId CViewWorld::AddMonster(ViewPlace place, FileId model, uint32_t classFlags, uint32_t team) {
    Send(CharMsgClassSet{
        ++m_lastClass, model, 0, CharModelValue(), 0, classFlags, CHAR_PROFESSION_NONE, 3, {GetName()}});
    return Spawn(place, VQ_AGENTDEF_CHAR, CHAR_CLASS_MONSTER_BASE + m_lastClass, team);
}

AgentId CViewWorld::AddGadget(ViewPlace place, FileId model) {
    Send(GadgetMsgSet{++m_lastClass, model, GADGET_FLAG_USABLE, 100, {GetName()}});
    return Spawn(place, VQ_AGENTDEF_GADGET, m_lastClass, 0);
}

AgentId CViewWorld::AddLoot(ViewPlace place, AgentId source) {
    const uint32_t item = MakeItem(ITEM_TYPE_SHIELD, THINGS_SHIELD);
    if (source) AvItemDropFrom(m_lastAgent + 1, source);
    return Spawn(place, VQ_AGENTDEF_ITEM, item, 0);
}

void CViewWorld::Remove(AgentId agent) {
    Send(AgentMsgRemove{agent});
    AgentUpdate(0);
}

uint32_t CViewWorld::MakeItem(EItemType type, FileId file, uint32_t flags) {
    Send(ItemMsgCreate{
        ++m_lastItem, {file, type, 0, 0, 0, 0, flags | ITEM_FLAG_DYED, 0}, {0, 1, {GetName()}, {}}});
    return m_lastItem;
}

void CViewWorld::Equip(AgentId agent, EItemEquipSlot slot, EItemType type, FileId model) {
    AvCharQueueEquip(agent, slot, MakeItem(type, model));
}

void CViewWorld::Dress(AgentId agent, uint32_t profession, EOutfitGrade grade) {
    constexpr struct {
        EOutfitPiece piece;
        EItemEquipSlot slot;
        EItemType type;
    } pieces[] = {{OUTFIT_FEET, ITEM_EQUIP_BOOTS, ITEM_TYPE_BOOTS},
                  {OUTFIT_LEGS, ITEM_EQUIP_LEGS, ITEM_TYPE_LEGS},
                  {OUTFIT_HANDS, ITEM_EQUIP_GLOVES, ITEM_TYPE_GLOVES},
                  {OUTFIT_CHEST, ITEM_EQUIP_CHEST, ITEM_TYPE_CHEST}};
    for (const auto& [piece, slot, type] : pieces)
        AvCharQueueEquip(agent, slot,
                         MakeItem(type, ConstOutfitGetPiece(profession, grade, piece), ITEM_FLAG_COMPOSITE));
}

void CViewWorld::WalkTo(AgentId agent, Coord2f goal) {
    Send(AgentMsgMoveTo{agent, AgentMsgFromPoint({goal.x, goal.y}), AGENT_PLANE_GROUND});
}

void CViewWorld::StepWorld(float seconds) {
    now += seconds;
    const auto total = static_cast<uint32_t>(now * 1000);
    const uint32_t ms = total - std::exchange(m_ms, total);
    Send(AgentMsgTimeAdvance{ms});
    AgentUpdate(ms);
    TextBuffersTrim();

    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 0.8f, 48000, 16.0f / 9, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, camera.position, camera.target, camera.up);
    ModelUpdate(seconds);
    ModelViewSet(camera.position, MapUpdate(seconds, camera));
}

void CViewWorld::StepViews(float seconds) {
    models.Clear();
    AvSetCamera(camera.position, camera.target);
    AvUpdate(seconds);
    agentModels = AvRender(seconds, models);
}

void CViewWorld::Frame(float seconds) {
    StepWorld(seconds);
    StepViews(seconds);
}

void CViewWorld::Pass(float seconds, float frameSeconds) {
    for (int32_t frames = MathRoundToInt(seconds / frameSeconds); frames > 0; --frames) Frame(frameSeconds);
}
