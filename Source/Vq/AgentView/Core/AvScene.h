// What the views of a map share. Lives from AvInit to AvShutdown.
#pragma once

#include "Vq/AgentView/Anim/AvCharAnim.h"
#include "Vq/AgentView/Char/AvCharData.h"
#include "Vq/AgentView/Char/AvFightPrimers.h"
#include "Vq/AgentView/Char/AvHealthBar.h"
#include "Vq/AgentView/Char/AvPendingGhosts.h"
#include "Vq/AgentView/Core/AvManager.h"
#include "Vq/AgentView/Select/AvAutoTarget.h"
#include "Vq/AgentView/Select/AvMarks.h"
#include "Vq/AgentView/Select/AvPicker.h"
#include "Vq/AgentView/Select/AvSelection.h"
#include "Vq/AgentView/Select/AvTargetCycle.h"
#include "Vq/AgentView/Things/AvDrops.h"
#include "Vq/AgentView/Things/AvMannequins.h"

// The interface's settings. They outlast a map.
struct AvSettings {
    Coord3f eye{};
    Coord3f viewDirection = {0, 1, 0};
    Coord2f cameraDirection = {0, 1};  // the view's direction on the ground
    bool showsSkillNames = false;
    EAvAutoTargetMode autoTargetMode = AV_AUTO_TARGET_FACING;
    uint32_t autoTargetMask = ~0u;
    bool ignoresManualTarget = false;
};

struct AvScene {
    explicit AvScene(const AvSettings& settings) : settings(settings) {}
    ~AvScene() {
        manager.RemoveAll();
        sequencer.FreeAll(groundEffects);
    }

    const AvSettings& settings;
    CPool<AvTrigger> triggerPool;
    CAvSequencer sequencer;
    AvEffectQueue groundEffects;  // effects that belong to no character
    CAvCharDataTable charData;
    CAvCharAnimCache animSets;
    AvHealthBarArt barArt;
    uint32_t lastQualityChangeMs = 0;

    CAvManager manager{*this};
    CAvPendingGhosts ghosts{manager};
    CAvFightPrimers fightPrimers{manager};
    CAvDrops drops{manager};
    CAvMannequins mannequins;

    CAvMarks marks;
    CAvSelection selection{manager, settings};
    CAvAutoTarget autoTarget{manager, selection, settings};
    CAvTargetCycle cycle{manager, settings};
    CAvPicker picker{manager};
};
