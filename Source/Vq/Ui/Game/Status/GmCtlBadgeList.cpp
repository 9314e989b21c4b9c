#include "Vq/Ui/Game/Status/GmCtlBadgeList.h"

#include "Engine/Controls/Ctl.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"

namespace {

class CBadgeList final : public CFrameClass {
    static constexpr EUiModeIcon ICONS[] = {UI_MODE_ICON_FIRST_RULE, UI_MODE_ICON_SECOND_RULE};

public:
    void OnFrameCreate(uint32_t badges) {
        m_badges = badges;
        Rebuild();
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float UNBOUNDED = std::numeric_limits<float>::infinity();
        const float edge =
            GetEdge({available.x ? available.x : UNBOUNDED, available.y ? available.y : UNBOUNDED});
        desired = {edge * m_count, edge};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const float edge = GetEdge(layout.size);
        for (float x = 0; const FrameId icon : CtlGetChildren(m_frame))
            FrameSetPosSize(icon, {std::exchange(x, x + edge), (layout.size.y - edge) / 2}, {edge, edge});
    }

    void OnMessage(FrameMsg& msg) override {
        if (msg.On(GM_BADGE_LIST_MSG_SET_BADGES, [&](uint32_t badges) { m_badges = badges; }) ||
            msg.On(GM_BADGE_LIST_MSG_ENABLE_TIPS, [&](bool enable) { m_hasOwnTips = enable; }) ||
            msg.On(GM_BADGE_LIST_MSG_SET_TIP,
                   [&](const GmBadgeTip& tip) { m_tips.at(tip.badge) = tip.text; }))
            Rebuild();
    }

private:
    float GetEdge(Coord2f room) const { return std::min({64.0f, room.y, room.x / std::max(m_count, 1.0f)}); }

    void Rebuild() {
        FrameDestroyChildren(m_frame);
        m_count = 0;
        for (uint32_t badge = 0; badge < m_tips.size(); ++badge) {
            if (!(m_badges >> badge & 1)) continue;
            ++m_count;
            const FrameId icon = Create(badge, UiCtlModeIconProc(ICONS[badge]), FRAME_STYLE_MEASURED);
            FrameSendMsg(icon, UI_CTL_MODE_ICON_MSG_ENABLE_TIP, m_hasOwnTips);
            if (!m_tips[badge].IsEmpty()) FrameSetTip(icon, 0, UiTipTextProc(m_tips[badge]));
        }
    }

    uint32_t m_badges = 0;
    float m_count = 0;
    bool m_hasOwnTips = false;
    std::array<CodedString, std::size(ICONS)> m_tips;
};

}  // namespace

constinit const TFrameProc<uint32_t> GmCtlBadgeListProc = FrameProcOf<CBadgeList>("GmCtlBadgeList");
