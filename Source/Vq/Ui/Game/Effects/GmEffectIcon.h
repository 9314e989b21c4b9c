// The icons of an effects bar. Each follows the cause of its effect, and destroys itself when that is gone.
#pragma once

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Effects/GmEffect.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"

struct GmEffectOf {
    AgentId agent;
    uint32_t skill;
};
// The icon for all effects of one skill. The bar sends each effect to it.
extern const TFrameProc<GmEffectOf> GmEffectSkillIconProc;
inline constexpr TFrameMsg<CharBuffTarget> EFFECT_ICON_MSG_ADD;

extern const TFrameProc<TUiOfAgent<CharBuffSource>> GmEffectUpkeepIconProc;
extern const TFrameProc<AgentId> GmEffectMissionIconProc, GmEffectCounterIconProc, GmEffectMoraleIconProc;

constexpr uint32_t EFFECT_MORALE_NEUTRAL = 100;

inline constexpr TFrameMsg<> EFFECT_ICON_MSG_POP_IN;

// The base of the icons. Its other children are hidden while the icon pops in.
class CGmEffectIcon : public CUiPanel {
public:
    CGmEffectIcon();

    void OnFrameNotify(FrameNotifyMsg& notify) override;
    void OnFrameRect(const FrameMsgRectChanged&) override;
    void OnMessage(FrameMsg& msg) override;

protected:
    enum { POP_IN, IMAGE, BAR, TEXT };

    // Returns a model of the unit square.
    virtual HGrModel BuildModel() = 0;
    virtual FrameRecipe GetTip() = 0;
    void RefreshTip();
    void PopIn();
    bool IsCompact() const { return FrameTestStyles(FrameGetParent(m_frame), GM_EFFECT_STYLE_COMPACT); }
};
