#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstMission.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionCliBoards.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Feat/FeatParts.h"
#include "Vq/Ui/Msg/UiMsgMission.h"

namespace {

class CMember final : public CFrameClass {
public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTLTEXT_STYLE_SINGLE_LINE;
        return CtlTextProc();
    }
    void OnFrameCreate(const std::u16string& name) { CtlTextSetText(m_frame, name); }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {2, 4, 2, 4}; }
};
constinit const TFrameProc<std::u16string> MemberProc = FrameProcOf<CMember>("FeatMember");

class CFeatDetail final : public CUiPanel {
    // Each name except the first has a bullet in front.
    enum : uint32_t { MEDAL, MISSION, SCORE, NAME_FIRST, BULLET_FIRST = 100 };
    static constexpr Coord2f MEDAL_SIZE = {64, 96};
    static constexpr float GAP = 4, LEAST_WIDTH = 224;

public:
    static FrameRecipe Base() { return UiCtlTipProc(); }

    void OnFrameCreate(const FeatPlace& place) {
        m_place = place;
        Build();
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_FEAT);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_FEAT, [&](const UiFeatList& list) {
            if (list.board == m_place.board && list.category == m_place.category) Build();
        });
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        float width = LEAST_WIDTH;
        for (const uint32_t line : {MISSION, SCORE})
            if (Child(line)) width = std::max(width, FrameMeasureUnbounded(Child(line)).x);
        desired = {width + MEDAL_SIZE.x + GAP, std::max(Arrange(width, nullptr), MEDAL_SIZE.y)};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        if (!Child(MEDAL)) return;
        FrameSetPosSize(Child(MEDAL), {0, layout.size.y - MEDAL_SIZE.y}, MEDAL_SIZE);
        const float left = MEDAL_SIZE.x + GAP;
        Arrange(layout.size.x - left, [&](FrameId frame, Coord2f at, Coord2f size) {
            FrameSetPosSize(frame, {left + at.x, layout.size.y - at.y - size.y}, size);
        });
    }

private:
    void Build() {
        FrameDestroyChildren(m_frame);
        const MissionFeat* feat = MissionCliGetFeat(m_place.board, m_place.category, m_place.rank);
        if (!feat) return;
        constexpr uint32_t lastMedal = 3;
        Create(MEDAL,
               CtlImageListProc({UiArtGetImages<PICTURE_FEAT_MEDALS>(), std::min(m_place.rank, lastMedal)}));
        AddText(MISSION, ConstMissionGetClientData(MissionCliGetMissionId()).name,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        AddText(SCORE,
                TextEncodeId(TEXT_FEAT_SUMMARY, feat->score,
                             TextEncodeId(FEAT_CATEGORY_TEXTS[m_place.category].name),
                             TextEncodeId(TEXT_FEAT_RANK, m_place.rank + 1)),
                {.textStyle = TEXT_STYLE_HEADER1, .styles = CTLTEXT_STYLE_SINGLE_LINE});
        for (uint32_t i = 0; i < feat->members.Count(); ++i) {
            Create(NAME_FIRST + i, MemberProc(std::u16string(feat->members[i])));
            if (i) Create(BULLET_FIRST + i, UiCtlBulletProc());
        }
    }

    // Calls `place` with points from the top left corner. Returns the height.
    using Placer = std::function<void(FrameId frame, Coord2f at, Coord2f size)>;
    float Arrange(float width, const Placer& place) const {
        constexpr float bulletSide = 7, gap = 2;
        Coord2f at = {};
        const auto put = [&](FrameId frame, Coord2f size) {
            if (place) place(frame, at, size);
        };
        for (const uint32_t line : {MISSION, SCORE}) {
            if (!Child(line)) continue;
            const Coord2f size = FrameMeasureUnbounded(Child(line));
            put(Child(line), size);
            at.y += size.y + (line == MISSION ? gap : FrameGetFontHeight(m_frame));
        }
        float lineHeight = 0;
        for (uint32_t i = 0; const FrameId name = Child(NAME_FIRST + i); ++i) {
            const Coord2f size = FrameMeasureUnbounded(name);
            if (i) {
                const bool fits = at.x + gap + bulletSide + gap + size.x <= width;
                if (place) FrameShow(Child(BULLET_FIRST + i), fits);
                if (fits) {
                    at.x += gap;
                    const float up = (size.y - bulletSide) / 2;
                    at.y += up;
                    put(Child(BULLET_FIRST + i), {bulletSide, bulletSide});
                    at.y -= up;
                    at.x += bulletSide + gap;
                } else {
                    at = {0, at.y + lineHeight};
                }
            }
            put(name, size);
            at.x += size.x;
            lineHeight = size.y;
        }
        return at.y + lineHeight;
    }

    FeatPlace m_place = {};
};

}  // namespace

constinit const TFrameProc<FeatPlace> FeatDetailProc = FrameProcOf<CFeatDetail>("FeatDetail");
