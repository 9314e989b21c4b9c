#include "Vq/Ui/Game/Score/ScoreBox.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/Cli/MissionScores.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/HudBase/CompassQuestEffect.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Game/Score/Assets.h"

namespace {

constexpr float WIDTH = 150, HEIGHT = 100, GAP = 8, ICON_SIZE = 52;
constexpr uint32_t BOXES = 6;
constexpr uint32_t ICONS = 0x347FF;  // the icons that the sheet has: 0 to 10, 14, 16 and 17

class CScoreBox final : public CUiPanel {
    enum { PULSE, ICON, CLOCK, VALUE, LABEL };
    struct Look {
        uint32_t icon = SCORE_ICON_NONE, colorId = 0;

        bool operator==(const Look&) const = default;
    };

public:
    void OnFrameCreate(uint32_t box) {
        m_box = box;
        FrameIgnoreMouse(m_frame);
        Refresh(false);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_SCORE, [&](const UiScoreBox& news) {
            if (news.box == m_box) Refresh(true);
        });
    }
    void OnFrameTimer(const FrameMsgTimer&) override { Tick(); }

    // With a tip's frame, text and icon are centred together. Without one only the text is centred, as far as
    // the icon leaves room.
    void Arrange(CFrameMargins& margins) override {
        constexpr float LABEL_GAP = 4;
        if (Child(LABEL)) {
            margins.PlaceRow(Child(LABEL));
            margins.Shrink(LABEL_GAP, FRAME_MARGINS_TOP);
        }
        const FrameId text = Child(VALUE) ? Child(VALUE) : Child(CLOCK);
        const float icon = Child(ICON) ? ICON_SIZE : 0, width = text ? FrameMeasureUnbounded(text).x : 0;
        const float room = std::max(0.0f, margins.GetRect().Width() - width - icon);
        const bool isTogether = !text || m_tipClass;
        margins.Shrink(isTogether ? room / 2 : std::min((room + icon) / 2, room), FRAME_MARGINS_LEFT);
        const RectF rect =
            margins.Place(text, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(ICON), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP,
                      {FrameExactly(ICON_SIZE), FrameExactly(ICON_SIZE)});
        if (Child(PULSE) && !margins.IsMeasuring())
            FrameSetPosSize(Child(PULSE), {rect.x0, rect.y0}, rect.Size());
    }

private:
    void Refresh(bool isChange) {
        const MsnScore* score = MissionCliFindScore(m_box);
        if (!score) return;
        const bool wantsTip = score->flags & SCORE_FLAG_TIP;
        if (wantsTip && !m_tipClass) m_tipClass = FrameAddClass(m_frame, UiCtlTipProc());
        if (!wantsTip && m_tipClass) FrameRemoveClass(m_frame, *std::exchange(m_tipClass, {}));

        ShowText(LABEL, score->label, score->labelColor,
                 {.textStyle = TEXT_STYLE_HEADER2, .styles = CTLTEXT_STYLE_CENTER});
        const bool isNewValue = !Child(VALUE) || CtlTextGetCodedText(Child(VALUE)) != score->value;
        ShowText(VALUE, score->value, score->valueColor, {.styles = CTLTEXT_STYLE_VCENTER});
        if (Child(VALUE)) {
            FrameSetTextStyle(Child(VALUE),
                              score->flags & SCORE_FLAG_LARGE ? TEXT_STYLE_BANNER : TEXT_STYLE_BODY);
            if (isChange && isNewValue) Pulse();
        }
        ShowIcon({score->icon, score->iconColorId});

        FrameKillTimer(m_frame, 0);
        if (!(score->flags & SCORE_FLAG_TIMER)) {
            m_seconds.reset();
            return FrameDestroy(Child(CLOCK));
        }
        if (!Child(CLOCK))
            AddText(CLOCK, TEXT_ID_EMPTY,
                    {.textStyle = TEXT_STYLE_HEADER2,
                     .fontFlags = GR_FONT_FLAG_OUTLINE,
                     .styles = CTLTEXT_STYLE_SINGLE_LINE | CTLTEXT_STYLE_VCENTER});
        FrameShow(Child(CLOCK), !Child(VALUE));
        Tick();
    }

    void ShowText(uint32_t code, const CodedString& text, uint32_t color, UiPanelText look) const {
        if (text.IsEmpty()) return FrameDestroy(Child(code));
        look.fontFlags = GR_FONT_FLAG_OUTLINE;
        if (!Child(code)) AddText(code, text, look);
        CtlTextSetCodedText(Child(code), text);
        CtlTextSetColor(Child(code), color);
    }

    void Pulse() const {
        FrameDestroy(Child(PULSE));
        const FrameId pulse = Create(PULSE, CompassQuestEffectProc(2 * FrameGetFontHeight(Child(VALUE))),
                                     FRAME_STYLE_PARENT_LAYOUT);
        FrameSetLayer(pulse, 1);
    }

    void ShowIcon(const Look& look) {
        if (look == m_look) return;
        m_look = look;
        const HFrameImageList& images = UiArtGetImages<PICTURE_SCORE_ICONS>();
        if (look.icon >= SCORE_ICON_NONE || !(ICONS >> look.icon & 1)) return FrameDestroy(Child(ICON));
        const FrameImageTexture image = FrameImageListCreateTexture(images, look.icon);
        GrTextureAdjust(image.texture, ConstColorGetAgentColorRecord(look.colorId));
        if (!Child(ICON)) Create(ICON, CtlImgProc({}), FRAME_STYLE_MEASURED);
        CtlImgSetTexture(Child(ICON), {UiArtCreateMaterial(image.texture, GR_TEXFLAG_FADED),
                                       {ICON_SIZE, ICON_SIZE},
                                       image.texSize,
                                       image.texPosition});
    }

    void Tick() {
        FrameSetTimer(m_frame, 0, 0.5f);
        const uint32_t seconds = MissionCliGetScore(m_box) / 1000;
        if (m_seconds == seconds) return;
        m_seconds = seconds;
        CtlTextSetCodedText(Child(CLOCK), ConstTimeFormatDuration(seconds));
    }

    uint32_t m_box = 0;
    std::optional<uint32_t> m_tipClass;
    Look m_look;
    std::optional<uint32_t> m_seconds;
};
constinit const TFrameProc<uint32_t> BoxProc = FrameProcOf<CScoreBox>("ScoreBox");

class CScoreBoxList final : public CFrameClass {
public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_MISSION_SCORE, UI_MSG_MISSION_SCORE_REMOVED);
        for (uint32_t box = 0; box < BOXES; ++box)
            if (MissionCliFindScore(box)) AddBox(box);
    }

    // Ignores boxes beyond the six.
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_MISSION_SCORE, [&](const UiScoreBox& news) {
            if (news.box >= BOXES) return;
            if (Child(news.box)) return FrameSendMsg(Child(news.box), UI_MSG_MISSION_SCORE, news);
            AddBox(news.box);
        });
        msg.On(UI_MSG_MISSION_SCORE_REMOVED, [&](uint32_t box) {
            if (box < BOXES) FrameDestroy(Child(box));
        });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = available.x < available.y ? Coord2f{2 * WIDTH + GAP, 3 * HEIGHT + 2 * GAP}
                                            : Coord2f{3 * WIDTH + 2 * GAP, 2 * HEIGHT + GAP};
    }
    void OnFrameRect(const FrameMsgRectChanged&) override {
        const GmCorner corner = GmCornerOf(FrameGetParent(m_frame));
        if (corner == m_corner) return;
        m_corner = corner;
        FrameInvalidateLayout(m_frame);
    }

    // Boxes stand along the screen's edge, the first in its middle. The fourth stands one row further in.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr struct {
            float along;
            bool isInner;
        } PLACES[BOXES] = {{0, false}, {-1, false}, {1, false}, {0, true}, {-0.5f, false}, {0.5f, false}};
        const bool isTall = m_corner.isTall;
        const float length = isTall ? layout.size.y : layout.size.x;
        const float slot = isTall ? HEIGHT : WIDTH, depth = isTall ? WIDTH : HEIGHT;
        const bool isAtEnd = isTall ? m_corner.isRight : !m_corner.isLow;
        for (uint32_t box = 0; box < BOXES; ++box) {
            if (!Child(box)) continue;
            const auto& [along, isInner] = PLACES[box];
            const float start = (length - slot) / 2 + along * (slot + GAP);
            const float inwards = isInner ? depth + GAP : 0;
            const float across =
                isAtEnd ? (isTall ? layout.size.x : layout.size.y) - depth - inwards : inwards;
            const Coord2f corner = isTall ? Coord2f{across, start} : Coord2f{start, across};
            // A long label makes the box higher than its slot.
            const float height = FrameMeasure(Child(box), {WIDTH, 0}).y;
            FrameSetPosSize(Child(box), {corner.x, std::max(corner.y + HEIGHT - height, 0.0f)},
                            {WIDTH, height});
        }
    }

private:
    void AddBox(uint32_t box) const { Create(box, BoxProc(box), FRAME_STYLE_PARENT_LAYOUT); }

    GmCorner m_corner;
};

}  // namespace

constinit const TFrameProc<> ScoreBoxListProc = FrameProcOf<CScoreBoxList>("ScoreBoxList");
