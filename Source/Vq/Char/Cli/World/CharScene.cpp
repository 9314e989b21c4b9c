#include "Vq/Char/Cli/World/CharScene.h"

#include "Engine/Map/Map.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharContext.h"
#include "Vq/Download/Download.h"
#include "Vq/Protocol/AgentDefs.h"
#include "Vq/Ui/Msg/UiMsgAgentView.h"
#include "Vq/Ui/Msg/UiMsgCinematic.h"

namespace {

constexpr uint32_t SOUND_FADE_MS = 500;
constexpr size_t SOUNDS_MAX = 256, PREFETCHED_MAX = 0x1'0000;

void Equip(AgentId agent, uint32_t firstSlot, std::span<const uint32_t> items) {
    // Looked up for each item, since a panel may leave the game when it hears of a bundle.
    for (uint32_t slot = firstSlot; const uint32_t item : items)
        if (CCharacter* character = CharFind(agent)) character->Equip(CHAR_MSG_EQUIP_SLOTS[slot++], item);
}

void OnWeapons(const CharMsgWeapons& message) { Equip(message.agent, 0, message.items); }
void OnEquipment(const CharMsgEquipment& message) { Equip(message.agent, 0, message.items); }
void OnEquipSlot(const CharMsgEquipSlot& message) { Equip(message.agent, message.slot, {&message.item, 1}); }

void OnShownProfessions(const CharMsgShownProfessions& message) {
    AvCharSetProfessions(message.agent, *message.primary, *message.secondary);
}

void OnEmblemShown(const CharMsgEmblemShown& message) {
    AvCharSetEmblemShown(message.agent, message.isShown);
}

void OnAttackSpeed(const CharMsgAttackSpeed& message) {
    AvCharSetAttackTiming(message.agent, message.seconds, message.factor);
}

bool IsGadget(AgentId agent) { return AgentGetDef(agent).def == VQ_AGENTDEF_GADGET; }

void OnProjectile(const CharMsgProjectile& message) {
    const auto queue = IsGadget(message.agent) ? AvGadgetQueueProjectile : AvCharQueueProjectile;
    queue(message.agent, {message.target.x, message.target.y, message.plane}, message.flightSeconds,
          message.effect, message.impactKey);
}

void OnImpact(const CharMsgImpact& message) {
    const auto queue = IsGadget(message.agent) ? AvGadgetQueueImpactWait : AvCharQueueImpactWait;
    queue(message.agent, message.impactKey, message.damageType);
}

void OnGroundEffect(const CharMsgGroundEffect& message) {
    AvPlayGroundEffect({message.position.x, message.position.y, message.plane}, message.effect,
                       message.seconds, message.colorId);
}

void OnVoice(const CharMsgVoice& message) { AvCharPlayVoice(message.agent, message.sound, SND_TYPE_DIALOG); }

void OnMannequinSet(const CharMsgMannequinSet& message) {
    Av::MannequinSet figure = {message.slot, message.appearance, message.itemCount, {}};
    for (uint32_t i = 0; i < figure.count; ++i)
        figure.items[i] = {message.composites[i], message.colors[i], message.materials[i]};
    AvMannequinSet(figure);
}

void OnMannequinClear(const CharMsgMannequinClear& message) { AvMannequinClear(message.slot); }

void OnMannequinPlace(const CharMsgMannequinPlace& message) {
    AvMannequinPlace(message.slot, message.position, message.facing);
}

void OnShake(const CharMsgShake& message) {
    FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE, {message.amplitude, message.seconds});
}

void OnShakeAtAgent(const CharMsgShakeAtAgent& message) {
    FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE_AT_AGENT, {message.amplitude, message.seconds, message.agent});
}

void OnShakeAtPoint(const CharMsgShakeAtPoint& message) {
    FrameBroadcastMsg(UI_MSG_CAMERA_SHAKE_AT_POINT, {message.amplitude, message.seconds, message.position});
}

void OnScreenEffect(const CharMsgScreenEffect& message) {
    FrameBroadcastMsg(UI_MSG_SCREEN_EFFECT, {message.kind, message.fifths / 5.0f});
}

void OnCompassStroke(const CharMsgCompassStroke& message) {
    TMsgList<Coord2i, CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT> knots;
    for (const CharKnot& knot : message.knots) knots.Add({knot.x, knot.y});
    FrameBroadcastMsg(UI_MSG_COMPASS_STROKE, {message.player, message.stroke, knots});
}

void OnCompassPing(const CharMsgCompassPing& message) {
    FrameBroadcastMsg(UI_MSG_COMPASS_PING, {{message.at.x, message.at.y}, message.color});
}

}  // namespace

void CCharScene::Listen(CMsgChannel& channel) {
    using Self = CCharScene;
    channel.Register(MsgHandlers<&Self::OnTransform, &Self::OnComboState, &Self::OnRebuild, &Self::OnSoundAt,
                                 &Self::OnPrefetch>(),
                     *this);
    channel.Register(MsgHandlers<OnWeapons, OnEquipment, OnEquipSlot, OnShownProfessions, OnEmblemShown,
                                 OnAttackSpeed, OnProjectile, OnImpact, OnGroundEffect, OnVoice,
                                 OnMannequinSet, OnMannequinClear, OnMannequinPlace, OnShake, OnShakeAtAgent,
                                 OnShakeAtPoint, OnScreenEffect, OnCompassStroke, OnCompassPing>());
}

void CCharScene::Reset() {
    for (const HSound& sound : std::exchange(m_sounds, {})) SndFadeOut(sound, SOUND_FADE_MS);
    m_prefetched.clear();
}

void CCharScene::OnTransform(const CharMsgTransform& message) {
    const uint32_t classId = message.index ? CHAR_CLASS_MONSTER_BASE + message.index : 0;
    CCharacter* character = CharFind(message.agent);
    if (!character || (classId && !m_chars.roster.FindClassData(classId)))
        return CharRefuse("Agent %u can't be shown as class %u", *message.agent, *message.index);
    character->Transform(classId);
}

void CCharScene::OnComboState(const CharMsgComboState& message) {
    if (message.attacker && message.attacker == m_chars.GetControlledAgent())
        AvCharSetMarker(message.target, static_cast<uint8_t>(message.state));
}

void CCharScene::OnRebuild(const CharMsgRebuild& message) {
    if (!message.agent) return;
    AvCharRebuildModel(message.agent);
    if (message.agent == m_chars.GetControlledAgent())
        FrameBroadcastMsg(UI_MSG_AGENT_VIEW_CREATED, *message.agent);
}

void CCharScene::OnSoundAt(const CharMsgSoundAt& message) {
    if (!MapIsCreated() || !message.sound) return;
    m_sounds.RemoveIf([](const HSound& sound) { return !SndIsActive(sound); });
    if (m_sounds.Count() == SOUNDS_MAX) return;
    const auto [x, y] = message.position;
    const Coord3f position = {x, y, MapGetAltitude({x, y, message.plane})};
    if (HSound sound = SndPlay3d(FilePath(message.sound), SND_TYPE_EFFECT, position))
        m_sounds.Add(std::move(sound));
}

void CCharScene::OnPrefetch(const CharMsgPrefetch& message) {
    if (message.file && m_prefetched.size() < PREFETCHED_MAX && m_prefetched.insert(message.file).second)
        DownloadRequest(message.file, DOWNLOAD_FLAG_HIGH_PRIORITY | DOWNLOAD_FLAG_FOR_ITEM);
}
