#include "Vq/Main/Panels.h"

#include "Vq/Ui/Game/Actions/GmActionCluster.h"
#include "Vq/Ui/Game/Actions/GmAgentSelection.h"
#include "Vq/Ui/Game/Actions/GmProximityList.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Doll/GmPortrait.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"
#include "Vq/Ui/Game/Skills/GmSkHelpers.h"
#include "Vq/Ui/Game/Skills/GmTipSkill.h"
#include "Vq/Ui/Game/Skills/Image/GmCtlSkImage.h"
#include "Vq/Ui/Game/Skills/Monitor/GmSkMonitor.h"
#include "Vq/Ui/Game/Talk/GmAgentDialogue.h"
#include "Vq/Ui/Game/Talk/GmNpc.h"

// Vq/Ui/Game/Panels/GmPanels.h says what each row takes.
GmPanels ModulesGetPanels() {
    GmPanels panels;

    // Targets, conversations and touch
    panels.target = [] {
        return GmChild(GmAgentSelectionProc(), GmViewIsTouchLayout() ? AGENT_SELECTION_STYLE_COMPACT : 0);
    };
    panels.proximity = &GmProximityListProc;
    panels.actionCluster = &GmMobileActionClusterProc;
    panels.spokenLine = &GmAgentDialogueProc;
    panels.dialogs[DLG_NPC_INTERACT] = &GmNpcProc;

    // Skills and templates
    panels.skillBar = [] { return GmChild(GmSkBarProc(), GmSkBarGetHudStyles()); };
    panels.touchSkillSlot = {&GmSkSlotProc, SKILL_SLOT_STYLE_PLAYED | SKILL_SLOT_STYLE_NO_KEY};
    panels.skillMonitor = &GmSkMonitorProc;
    panels.skillWarmup = &GmSkWarmupProc;
    panels.skillImage = &GmCtlSkImageProc;
    panels.skillTip = [](uint32_t skill) { return GmTipSkillProc({skill}); };
    panels.useSkill = [](AgentId agent, uint32_t hotKey) { GmSkUseByHotkey(agent, hotKey); };

    // The HUD, the chat and texts over agents

    // Maps

    // Items and merchants
    panels.itemImage = [](ItemId item) {
        return GmCtlItemImageProc({GM_CTL_ITEM_STYLE_NO_BACKGROUND, {item}});
    };
    panels.portrait = &GmPortraitProc;

    // Parties, battles and observing

    // The character, friends and guilds

    return panels;
}
