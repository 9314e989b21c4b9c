// A view's name tag and marker, and the texts that rise from it.
#include "Engine/Text/Text.h"
#include "Vq/AgentView/Core/AvAgent.h"
#include "Vq/AgentView/Core/AvScene.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Const/ConstTxtStyle.h"

namespace {

constexpr uint32_t THING_TARGETED = 0xFF00FF00, THING_SELECTED = 0x6000FF00;
constexpr uint32_t SELECTED_LAYOUT = 0x100;

enum ETagState { TAG_HIDDEN, TAG_FOR_NEARNESS, TAG_SHOWN };

ETagState GetTagState(uint32_t flags) {
    if (flags & AV_VIEW_SUPPRESSED) return TAG_HIDDEN;
    if (flags & (AV_VIEW_HOVERED | AV_VIEW_MARKED | AV_VIEW_NAMED)) return TAG_SHOWN;
    constexpr uint32_t near = AV_VIEW_NEAR | AV_VIEW_NAMED_IF_NEAR;
    return (flags & (near | AV_VIEW_VETOED)) == near ? TAG_FOR_NEARNESS : TAG_HIDDEN;
}

EUiNameRank GetRank(uint32_t flags) {
    if (flags & AV_VIEW_SELECTED) return UI_NAME_SELECTED;
    return flags & AV_VIEW_TARGETED ? UI_NAME_TARGETED : UI_NAME_PLAIN;
}

}  // namespace

void CAvAgent::SetFlag(uint32_t flags, bool isOn) {
    const uint32_t old = std::exchange(m_flags, isOn ? m_flags | flags : m_flags & ~flags);
    if (old == m_flags) return;
    const ETagState before = GetTagState(old), now = GetTagState(m_flags);
    if (now == TAG_HIDDEN) {
        if (before != TAG_HIDDEN) FrameBroadcastMsg(UI_MSG_AGENT_NAME_REMOVE, m_agent);
    } else if (now != before || GetRank(old) != GetRank(m_flags)) {
        AnnounceNameTag(before == TAG_HIDDEN);
    }
}

void CAvAgent::RefreshNameTag() {
    if (GetTagState(m_flags) != TAG_HIDDEN) AnnounceNameTag(false);
}

void CAvAgent::AnnounceNameTag(bool isNew) {
    const bool isSelected = HasFlag(AV_VIEW_SELECTED), isFaint = GetTagState(m_flags) == TAG_FOR_NEARNESS;
    const AvNameTag tag = GetNameTag(isSelected);
    if (tag.text.IsEmpty()) return;
    const bool isFull = tag.isAlwaysFull || !isFaint;
    FrameBroadcastMsg(isNew ? UI_MSG_AGENT_NAME_ADD : UI_MSG_AGENT_NAME_UPDATE,
                      {.agent = m_agent,
                       .hasBackdrop = isFull,
                       .isClickable = isFull,
                       .name = tag.text,
                       .rank = GetRank(m_flags),
                       .color = isFaint ? tag.nearColor : tag.color,
                       .textStyle = TEXT_STYLE_BODY,
                       .layoutFlags = isSelected ? SELECTED_LAYOUT : 0,
                       .description = tag.detail,
                       .descriptionColor = tag.detailColor,
                       .descriptionStyle = TEXT_STYLE_BODY});
}

void CAvAgent::SetSelected(bool isOn) {
    if (isOn == HasFlag(AV_VIEW_SELECTED)) return;
    if (!isOn)
        ModelRemoveEffect(m_model, AV_MODEL_EFFECT_SELECTED);
    else if (m_agent != m_scene.manager.GetControlledAgent())
        ModelAddEffect(m_model, AV_MODEL_EFFECT_SELECTED);
    SetFlag(AV_VIEW_SELECTED, isOn);
    if (!HasFlag(AV_VIEW_TARGETED)) ShowMarker();
}

void CAvAgent::SetTargeted(bool isOn) {
    if (isOn == HasFlag(AV_VIEW_TARGETED)) return;
    SetFlag(AV_VIEW_TARGETED, isOn);
    ShowMarker();
}

AvMarkerStyle CAvAgent::GetMarkerStyle(bool isTargeted) const {
    return {isTargeted ? THING_TARGETED : THING_SELECTED, SELECT_ART_PULSING};
}

void CAvAgent::ShowMarker() {
    m_marker = {};
    if (!HasFlag(AV_VIEW_SELECTED | AV_VIEW_TARGETED) || !m_scene.manager.IsShown()) return;
    m_marker = m_scene.marks.CreateMarker(GetMarkerStyle(HasFlag(AV_VIEW_TARGETED)), GetRadius());
    MapOverlaySetPosition(m_marker, GetPoint(), m_direction);
}

bool CAvAgent::ShowsFloatingTexts() const {
    return m_scene.manager.IsShown() && GetCameraDistance() <= AV_VIEW_DISTANCE && m_targetOpacity > 1;
}

void CAvAgent::ShowText(CodedView text, uint32_t color, uint32_t textStyle) const {
    if (ShowsFloatingTexts())
        FrameBroadcastMsg(UI_MSG_AGENT_FLOAT_ADD, {m_agent, UI_FLOAT_GAIN, text, color, textStyle});
}

void CAvAgent::ShowModelText(CodedView text, uint32_t color, uint32_t textStyle) const {
    if (ShowsFloatingTexts())
        FrameBroadcastMsg(UI_MSG_AGENT_MODEL_TEXT_ADD, {m_agent, UI_FLOAT_OUTCOME, text, color, textStyle});
}

void CAvAgent::ShowNumber(int32_t value, AgentId source, EUiFloatKind kind, uint32_t skill) const {
    if (!ShowsFloatingTexts()) return;
    UiAgentNumber number = {m_agent, kind, source, value};
    if (skill) {
        number.skill = skill;
        number.skillName = TextEncodeId(ConstSkillGetData(skill).name);
        number.textStyle = TEXT_STYLE_HEADER1;
        number.skillDisplay =
            m_scene.settings.showsSkillNames ? UI_SKILL_DISPLAY_NAME : UI_SKILL_DISPLAY_ICON;
    }
    FrameBroadcastMsg(UI_MSG_AGENT_NUMBER_ADD, number);
}
