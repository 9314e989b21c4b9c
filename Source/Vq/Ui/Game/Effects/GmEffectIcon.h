// The icons of an effects bar. Each follows its own cause, and destroys itself when that has gone.
#pragma once

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"

struct GmEffectOf {
    AgentId agent;
    uint32_t skill;
};
// All effects of one skill. The bar tells it of each.
extern const TFrameProc<GmEffectOf> GmEffectSkillIconProc;
inline constexpr TFrameMsg<CharBuffTarget> EFFECT_ICON_MSG_ADD{86};

extern const TFrameProc<TUiOfAgent<CharBuffSource>> GmEffectUpkeepIconProc;
extern const TFrameProc<AgentId> GmEffectMissionIconProc, GmEffectCounterIconProc, GmEffectMoraleIconProc;

constexpr uint32_t EFFECT_MORALE_NEUTRAL = 100;

inline constexpr TFrameMsg<> EFFECT_ICON_MSG_POP_IN{84};

// Their base. A child IMAGE is hidden while it pops in.
class CGmEffectIcon : public CUiPanel {
public:
    CGmEffectIcon();

    void OnFrameNotify(FrameNotifyMsg& notify) override;
    void OnFrameRect(const FrameMsgRectChanged&) override;
    void OnMessage(FrameMsg& msg) override;

protected:
    enum { POP_IN, IMAGE, BAR, TEXT };

    // From (0, 0) to (1, 1).
    virtual HGrModel BuildModel() = 0;
    virtual FrameRecipe GetTip() = 0;
    void RefreshTip();
    void PopIn();
    bool IsCompact() const { return FrameTestStyles(FrameGetParent(m_frame), GM_EFFECT_STYLE_COMPACT); }
};
