// What the commanders of heroes and pets share: somebody's doll and health, a button for each way to fight,
// and below the window what he keeps up and what lies on him.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Protocol/CharHeroMsg.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmPictureCells.h"

enum ECommanderMode : uint32_t { COMMANDER_FIGHT, COMMANDER_GUARD, COMMANDER_AVOID };
static_assert(COMMANDER_AVOID + 1 == CHAR_AI_MODES);

class CGmCommander : public CUiPanel {
protected:
    // The first children are the modes' buttons.
    enum : uint32_t { DOLL = CHAR_AI_MODES, HEALTH, UPKEEP, EFFECTS, OWN_CHILDREN };
    static constexpr float EFFECT_SIZE_MAX = 26;

    // A mode's cell at rest is followed by its lit one.
    void Build(const GmPictureCells& modes, std::span<const TextId, CHAR_AI_MODES> tips) const;
    void Follow(AgentId agent) const;
    void ShowMode(uint32_t mode) const;

    // In the left end of the rectangle, which loses that room and a little at its upper and lower edges.
    void PlaceDoll(RectF& band) const;
    void HangEffects(float width, float iconSize);

private:
    float m_effectSize = 0;
};

// The player's target, if a companion can be sent at it.
AgentId GmCommanderGetSelection();
// Whom he is after, or could be sent at.
CodedString GmCommanderGetTargetText(CodedView name, AgentId target);
// A tip that is worded anew while the target, or what somebody carries, changes.
FrameRecipe GmCommanderTargetTip(std::function<CodedString()> getText);
