// The base of the commander windows for heroes and pets: a doll and the health bar, a button for each mode of
// fighting and, below the window, the agent's effects and those that he keeps up on others.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmPictureCells.h"

class CGmCommander : public CUiPanel {
protected:
    // The codes below DOLL are the modes' buttons.
    enum : uint32_t { DOLL = CHAR_AI_MODES, HEALTH, UPKEEP, EFFECTS, OWN_CHILDREN };
    static constexpr float EFFECT_SIZE_MAX = 26;

    // `modes` has two cells for each mode: at rest, and lit.
    void Build(const GmPictureCells& modes, std::span<const TextId, CHAR_AI_MODES> tips) const;
    void Follow(AgentId agent) const;
    void ShowMode(uint32_t mode) const;

    // Places the doll at the left end of `band`, and takes that room and a small margin above and below off
    // it.
    void PlaceDoll(RectF& band) const;
    void HangEffects(float width, float iconSize);

private:
    float m_effectSize = 0;
};

// The player's target, if a companion can be sent at it.
AgentId GmCommanderGetSelection();
// The tip for the agent's target, or for the one that he could be sent at.
CodedString GmCommanderGetTargetText(CodedView name, AgentId target);
// A tip whose text is asked for again while the target changes, or what somebody carries.
FrameRecipe GmCommanderTargetTip(std::function<CodedString()> getText);
