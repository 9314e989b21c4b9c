// The commands that walk the controlled character, or send it to act on an agent.
#include "Engine/Map/Map.h"
#include "Vq/Char/Cli/CharContext.h"

namespace {

void Send(const auto& message) { MsgConnSend(CharContextGet().GetConn(), message); }

CCharWalker* FindWalker() {
    CCharacter* character = CharContextGet().GetControlled();
    return character ? &character->walker : nullptr;
}

CCharWalker* FindLivingWalker() {
    CCharacter* character = CharContextGet().GetControlledAlive();
    return character ? &character->walker : nullptr;
}

bool IsInMap(const AgentPoint& point) {
    return MapIsCreated() && MathRectContains(MapGetRect(), {point.x, point.y});
}

EAgentFacing GetWalkKind(int forward, int strafe) {
    constexpr EAgentFacing KINDS[3][3] = {
        {AGENT_FACING_BACK_LEFT, AGENT_FACING_BACK, AGENT_FACING_BACK_RIGHT},
        {AGENT_FACING_LEFT, AGENT_FACING_FORWARD, AGENT_FACING_RIGHT},
        {AGENT_FACING_FORWARD_LEFT, AGENT_FACING_FORWARD, AGENT_FACING_FORWARD_RIGHT}};
    return KINDS[std::clamp(forward, -1, 1) + 1][std::clamp(strafe, -1, 1) + 1];
}

// Called when no path leads on. If the prediction has left the paths, the server's position replaces it.
void GiveUpWalk() {
    AgentPoint here = AgentGetPoint(CharContextGet().GetControlled()->GetAgent());
    CharCliResetMovement();
    if (MapIsCreated() && !MapPathLocatePoint(here)) AgentResync();
}

// Sends a command for which the server itself walks the character.
void Act(const auto& message) {
    if (!FindLivingWalker()) return;
    CharCliResetMovement();
    Send(message);
}

}  // namespace

// Walking

void CharCliMoveDirection(Coord2f direction, float distance, int forward, int strafe, bool send) {
    CCharacter* character = CharContextGet().GetControlledAlive();
    if (!character || !MapIsCreated()) return;
    const CharMsgWalkDirection walk = {CharMsgFromPoint(AgentGetPoint(character->GetAgent())),
                                       direction * distance, GetWalkKind(forward, strafe)};
    if (!character->walker.WalkDirection(direction, walk.motion, walk.kind)) GiveUpWalk();
    if (send) Send(walk);
}

void CharCliMoveToMapPoint(const AgentPoint& point) {
    CCharWalker* walker = FindLivingWalker();
    if (!walker || !IsInMap(point)) return;
    if (!walker->WalkToPoint(point)) GiveUpWalk();
    Send(CharMsgWalkToPoint{CharMsgFromPoint(point)});
}

void CharCliReportPosition() {
    if (CCharWalker* walker = FindLivingWalker()) walker->ReportPosition();
}

void CharCliResetMovement() {
    if (CCharWalker* walker = FindWalker()) walker->StopMoving();
}

void CharCliRotate(float rotation) {
    ASSERT(rotation >= -1 && rotation <= 1);
    if (CCharWalker* walker = FindLivingWalker()) walker->Turn(rotation);
}

Coord2f CharCliGetHeading() {
    const CCharWalker* walker = FindWalker();
    return walker ? walker->GetFacing() : Coord2f{};
}

void CharCliSetHeading(Coord2f direction) {
    if (CCharWalker* walker = FindLivingWalker()) walker->SetFacing(direction);
}

void CharCliSetCameraInside(bool isInside) {
    if (CCharWalker* walker = FindWalker()) walker->EnableFacingSync(isInside);
}

bool CharCliIsHeld() {
    const CCharWalker* walker = FindWalker();
    return walker && walker->IsHeld();
}

bool CharCliTurnedRecently() {
    const CCharWalker* walker = FindWalker();
    return walker && walker->HasJustWalked();
}

void CharCliTeleport(const AgentPoint& point) {
    if (IsInMap(point) && FindLivingWalker()) Send(CharMsgTeleport{CharMsgFromPoint(point)});
}

// Acting on agents

void CharCliAttack(AgentId target, bool isCalled) {
    if (!CharContextGet().IsInGameMap() || !FindWalker()) return;
    CharCliResetMovement();
    Send(CharMsgAttack{{target, isCalled}});
}

void CharCliFollow(AgentId target) { Act(CharMsgFollow{target}); }
void CharCliTalk(AgentId target, bool isCalled) { Act(CharMsgTalk{{target, isCalled}}); }
void CharCliPickUp(AgentId target, bool isCalled) { Act(CharMsgPickUp{{target, isCalled}}); }
void CharCliUseGadget(AgentId target, bool isCalled) { Act(CharMsgUseGadget{{target, isCalled}}); }
void CharCliUseOnGadget(AgentId gadget, uint32_t item) { Act(CharMsgUseOnGadget{gadget, item}); }
void CharCliRequestTrade(AgentId target) { Act(CharMsgRequestTrade{target}); }

bool CharCliSkillUseOnTarget(AgentId agent, uint32_t hotKey, AgentId target, bool isCalled) {
    CharContext& chars = CharContextGet();
    const CharSkillSlot slot = chars.stores.bars.GetSlot(agent, hotKey);
    if (!chars.IsInGameMap() || !FindLivingWalker()) return false;
    if (slot.skill.skill == SKILL_EMPTY || slot.GetRechargeMs()) return false;
    const SkillData& skill = ConstSkillGetData(slot.skill.skill);
    if (skill.type == SKILL_TYPE_NONE || skill.type == SKILL_TYPE_PASSIVE) return false;

    if (!ConstSkillTypeIsSpecial(skill.type) && !(skill.flags & SKILLFLAG_WHILE_MOVING))
        CharCliResetMovement();
    chars.stores.bars.AddPending(agent, slot.skill);
    const CharMsgSkillAction action = {{slot.skill.skill, slot.skill.copy}, target, isCalled};
    if (skill.type == SKILL_TYPE_ATTACK)
        Send(CharMsgUseAttackSkill{action});
    else
        Send(CharMsgUseSkill{action});
    return true;
}
