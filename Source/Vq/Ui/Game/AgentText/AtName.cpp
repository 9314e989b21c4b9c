// Name plates, party labels and button glyphs.

#include "Base/Rtl/Math.h"
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/AgentText/Assets.h"
#include "Vq/Ui/Game/AgentText/AtBase.h"
#include "Vq/Ui/Game/Camera/GmCam.h"
#include "Vq/Ui/Game/Panels/GmAgentTextMsg.h"
#include "Vq/Ui/Game/Panels/GmApi.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"
#include "Vq/Ui/Game/Status/GmCtlBadgeList.h"
#include "Vq/Ui/Msg/UiMsgCharWorld.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

namespace {

class CName final : public CAtText {
    enum { NAME, DESCRIPTION, BADGES = 7 };
    static constexpr float WIDTH_MAX = 400, DESCRIPTION_GAP = 5, BADGE_GAP = 4, CLICK_SLACK = 10;
    static constexpr uint32_t BACKDROP_COLOR = 0x40000000;

public:
    void OnFrameCreate(const UiAgentName& name) {
        for (const uint32_t code : {NAME, DESCRIPTION}) FrameIgnoreMouse(AddMarkup(code, CodedView()));
        Attach(name.agent, AT_ANCHOR_FEET, AT_GROUP_AVOID);
        m_isOfficial = AvCharGetFlags(m_agent) & CHAR_STATUS_OFFICIAL;
        Set(name);
        SetBadges(CharCliPlayerGetBadges(AvCharGetPlayerId(m_agent)));
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        const Coord2f line = MeasureLine();
        const Coord2f below = m_hasDescription ? FrameMeasure(Child(DESCRIPTION), {WIDTH_MAX, 0}) : Coord2f{};
        desired = {std::max(line.x, below.x) + 2,
                   line.y + (m_hasDescription ? below.y + DESCRIPTION_GAP : 0) + 1};
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Coord2f name = FrameMeasure(Child(NAME), {WIDTH_MAX, 0}), size = layout.size;
        const float y = size.y - name.y - 1;
        FrameSetPosSize(Child(NAME), {m_nameX, y}, name);
        if (Child(BADGES))
            FrameSetPosSize(Child(BADGES), {m_nameX + name.x + BADGE_GAP - 2, y},
                            FrameMeasure(Child(BADGES), {0, name.y}));
        // A new description has no room in the frame until the next step.
        const bool isOpen = m_hasDescription && y > DESCRIPTION_GAP;
        if (std::exchange(m_isOpen, isOpen) != isOpen) FrameClearContent(m_frame);
        if (m_isOpen) FrameSetPosSize(Child(DESCRIPTION), {1, 1}, {size.x - 2, y - DESCRIPTION_GAP});
        FrameShow(Child(DESCRIPTION), m_isOpen);
    }

    // Clicks only count near the name, not on the description.
    void OnFrameHitTest(const FrameMsgHitTest& hit, uint32_t& element) override {
        if (!element || !m_hasDescription) return;
        const Coord2f name = FrameMeasure(Child(NAME), {WIDTH_MAX, 0});
        if (hit.point.y <= hit.size.y - name.y - CLICK_SLACK || hit.point.x <= m_nameX - CLICK_SLACK ||
            hit.point.x >= m_nameX + name.x + CLICK_SLACK)
            element = FRAME_HIT_NONE;
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const RectF& rect = update.frameRect;
        if (m_isOfficial && update.HasLayer(FRAME_CONTENT_IMAGE))
            FrameAddArt(m_frame, {rect.x1 - 2, rect.y0 - 3, rect.x1 + rect.Height() + 8, rect.y1 + 7},
                        PICTURE_OFFICIAL, FRAME_CONTENT_IMAGE);
        if (!m_hasBackdrop || !update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        if (m_isOpen)
            FrameAddArtFrameThirds(m_frame, UiRectGrow(rect, {7, 9, 7, 9}), PICTURE_TIP,
                                   FRAME_CONTENT_BACKGROUND);
        else
            FrameAddColor(m_frame, rect, BACKDROP_COLOR, FRAME_CONTENT_BACKGROUND);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_AGENT_NAME_REFRESH, [&](const UiAgentName& name) { Set(name); });
        msg.On(UI_MSG_CHAR_BADGES, [&](const UiPlayerBadges& badges) { SetBadges(badges.bits); });
        msg.On(UI_MSG_CHAR_STATUS_CHANGED, [&](const UiCharStatusChange& change) {
            m_isOfficial = change.status & CHAR_STATUS_OFFICIAL;
            FrameClearContent(m_frame);
        });
    }

    void Place(const RectF& line) override {
        constexpr float nearSq = 1000 * 1000, farSq = 3000 * 3000, farOpacity = 0.55f;
        CAtText::Place(MakeRoom(line));
        const float distanceSq = MathLengthSq(AvGetPosition(m_agent) - GmCamGetView().eye);
        const float far = std::clamp((distanceSq - nearSq) / (farSq - nearSq), 0.0f, 1.0f);
        FrameSetOpacity(m_frame, PrefGetFlag(PREF_FLAG_NAMES_OPAQUE) ? 1 : std::lerp(1.0f, farOpacity, far));
    }

private:
    Coord2f MeasureLine() const {
        Coord2f line = FrameMeasure(Child(NAME), {WIDTH_MAX, 0});
        if (Child(BADGES)) line.x += BADGE_GAP + FrameMeasure(Child(BADGES), {0, line.y}).x;
        return line;
    }

    // The name stays over its agent. Badges follow beside it.
    Sizes Measure() override {
        const Coord2f frame = FrameMeasureUnbounded(m_frame);
        m_width = frame.x;
        const Coord2f name = FrameMeasure(Child(NAME), {WIDTH_MAX, 0});
        return {frame, Pad(name), frame.y - name.y};
    }

    // Makes room for a description that stays on the screen. The name doesn't move for this: the description
    // opens under the pointer, and a click must still hit the name.
    RectF MakeRoom(const RectF& line) {
        const Coord2f size = {std::max(line.Width(), Pad({m_width - 2, 0}).x), line.Height()};
        const float left = std::max(std::min(line.x0, GmViewGetSize().x - 1 - size.x), 1.0f);
        const float nameX = 1 + line.x0 - left;
        if (std::exchange(m_nameX, nameX) != nameX) FrameInvalidateLayout(m_frame);
        return RectF::At({left, line.y0}, size);
    }

    static void SetText(FrameId frame, CodedView text, uint32_t color, uint32_t style) {
        FrameSetTextStyle(frame, static_cast<int32_t>(style));
        if (color >> 24) CtlTextMlSetColor(frame, color);
        CtlTextMlSetCodedText(frame, text);
    }

    void Set(const UiAgentName& name) {
        m_hasBackdrop = name.hasBackdrop;
        m_hasDescription = !name.description.IsEmpty();
        CtlTextMlSetFontFlags(Child(NAME), name.layoutFlags | GR_FONT_FLAG_SHADOW);
        SetText(Child(NAME), name.name, name.color, name.textStyle);
        if (m_hasDescription)
            SetText(Child(DESCRIPTION), name.description, name.descriptionColor, name.descriptionStyle);
        m_isOpen &= m_hasDescription;
        FrameShow(Child(DESCRIPTION), m_isOpen);
        GmTakeMouse(m_frame, name.isClickable);
        FrameClearContent(m_frame);
        InvalidateSize();
    }

    void SetBadges(uint32_t badges) {
        FrameDestroy(Child(BADGES));
        if (badges) FrameIgnoreMouse(Create(BADGES, GmCtlBadgeListProc(badges), FRAME_STYLE_MEASURED));
    }

    bool m_hasBackdrop = false, m_isOfficial = false;
    bool m_hasDescription = false, m_isOpen = false;  // whether to show the description
    float m_width = 0, m_nameX = 1;
};

// The size of a party or, for a player who is alone, his party status.
class CPartyLabel final : public CAtText {
    enum { TEXT, ICON };

public:
    struct Shared {
        HFrameImageList icon = UiArtCreateImageList(PICTURE_PARTY_LABEL);
    };

    void OnFrameCreate(const GmPartyLabel& label) {
        FrameSetTextStyle(m_frame, TEXT_STYLE_BODY);
        if (label.partySize < 2) {
            const FrameId text =
                Create(TEXT, GmAgentDollLabelProc(), FRAME_STYLE_MEASURED | AGENT_LABEL_STYLE_CHARACTER);
            FrameSendMsg(text, AGENT_LABEL_MSG_SET_PLAYER, label.player);
            FrameSendMsg(text, AGENT_LABEL_MSG_SET_COLOR, label.color);
        } else {
            AddText(TEXT, TextEncodeId(TEXT_ID_NUMBER, label.partySize),
                    {.color = label.color,
                     .fontFlags = GR_FONT_FLAG_SHADOW,
                     .styles = CTLTEXT_STYLE_SINGLE_LINE});
            Create(ICON, CtlImageListProc({FrameGetShared<Shared>().icon, 0}), FRAME_STYLE_MEASURED);
        }
        Attach(CharCliPlayerGetAgent(label.player), AT_ANCHOR_HEAD, AT_GROUP_AVOID);
    }

    void Arrange(CFrameMargins& margins) override {
        constexpr uint32_t fromLeft = FRAME_MARGINS_LEFT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        margins.Shrink(2, FRAME_MARGINS_EDGES);
        margins.Place(Child(TEXT), fromLeft);
        margins.Shrink(1, FRAME_MARGINS_LEFT);
        margins.Place(Child(ICON), fromLeft, {FrameExactly(16), FrameExactly(16)});
    }
};

class CGlyph final : public CAtText {
public:
    void OnFrameCreate(const GmAgentGlyph& glyph) {
        m_glyph = glyph;
        FrameIgnoreMouse(m_frame);
        Attach(glyph.agent, AT_ANCHOR_ABOVE_NAME, AT_GROUP_EDGE);
    }

    void OnFrameMeasure(Coord2f, Coord2f& desired) override { desired = m_glyph.offset + m_glyph.size; }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddImage(m_frame, {m_glyph.offset.x, m_glyph.offset.y, update.size.x, update.size.y},
                          m_glyph.list, m_glyph.image, FRAME_CONTENT_BACKGROUND);
    }

private:
    GmAgentGlyph m_glyph;
};

}  // namespace

constinit const TFrameProc<UiAgentName> AtNameProc = FrameProcOf<CName>("AtName");
constinit const TFrameProc<GmPartyLabel> AtPartyProc = FrameProcOf<CPartyLabel>("AtParty");
constinit const TFrameProc<GmAgentGlyph> AtImageProc = FrameProcOf<CGlyph>("AtImage");
