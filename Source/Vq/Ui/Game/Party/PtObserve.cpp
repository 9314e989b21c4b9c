#include "Vq/Ui/Game/Party/PtObserve.h"

#include "Engine/Controls/Value/CtlProgress.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Vq/Const/ConstColor.h"
#include "Vq/Const/ConstTabard.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Mission/MsnTeam.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtRoster.h"

namespace {

// The chosen team's button is larger by the margin on each side.
constexpr float BUTTON_SIZE = 24, BUTTON_MARGIN = 4;
constexpr FrameInsets AROUND = {BUTTON_MARGIN, BUTTON_MARGIN, BUTTON_MARGIN, BUTTON_MARGIN};

// A button in a team's colour, with the emblem of its guild.
class CTeamButton final : public CFrameClass {
    static constexpr uint32_t GROUND_LAYER = FRAME_CONTENT_DECORATION + 1, EMBLEM_LAYER = GROUND_LAYER + 1;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_BTN_STYLE_RADIO | CTL_BTN_STYLE_CLICK_ON_PRESS;
        return GmCtlPictureBtnProc({{.sheet = PICTURE_PT_TEAMS, .hovered = 3, .checked = 1}, {}, AROUND});
    }

    void OnFrameCreate(uint32_t party) {
        const GrColorAdjust tint = ConstColorGetAgentColorRecord(MissionCliGetTeamColor(party));
        m_ground =
            Dye(GrBuildColorTexture(0xFF00'0000 | CONST_COLOR_DYE_BASE, GR_TEXTURE_ENABLE_MODIFICATION), tint,
                -0.3f);
        const MsnTeamGuild* guild = MissionCliGetTeamGuildInfo(party);
        if (const FileId file = guild ? ConstGuildGetEmblem(guild->tabard.emblem) : 0) {
            const HGrTexture emblem = GrTextureCreateFromFile(file, GR_TEXTURE_ENABLE_MODIFICATION);
            // Emblems are painted for capes, so the two largest mipmap levels go.
            for (int times = 0; times < 2; ++times) GrTextureRemoveLevel(emblem);
            GrTextureUnpack(emblem);
            m_emblem = Dye(emblem, tint, 0.6f);
        }
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr float RIM = 2;
        const bool isChecked = CtlBtnIsChecked(m_frame);
        const float sunk = isChecked || CtlBtnIsPushed(m_frame) ? 1 : 0,
                    grown = (isChecked ? BUTTON_MARGIN : 0) - RIM;
        const RectF rect = UiRectGrow(update.frameRect, {grown, grown + sunk, grown, grown - sunk});
        if (update.HasLayer(FRAME_CONTENT_SELECTION) && FrameHasMouseFocus(m_frame))
            GmPictureGlowDraw(m_frame, rect, FRAME_CONTENT_SELECTION);
        if (update.HasLayer(GROUND_LAYER))
            FrameAddMaterial(m_frame, rect, m_ground, {1, 1}, {}, GROUND_LAYER);
        if (!m_emblem || !update.HasLayer(EMBLEM_LAYER)) return;
        // Emblems are stored on their side, as capes need them.
        const HGrModel model =
            FrameAddMaterial(m_frame, CtlProgressRotateRect(rect), m_emblem, {1, 1}, {}, EMBLEM_LAYER);
        CtlProgressRotateModels({&model, 1});
    }

private:
    static HGrMaterial Dye(const HGrTexture& texture, GrColorAdjust tint, float brightness) {
        tint.brightness += brightness;
        GrTextureAdjust(texture, tint);
        return UiArtCreateMaterial(texture, GR_TEXFLAG_FADED);
    }

    HGrMaterial m_ground, m_emblem;
};
constinit const TFrameProc<uint32_t> TeamButtonProc = FrameProcOf<CTeamButton>("PtObserveButton");

class CObserve final : public CUiPanel {
    enum : uint32_t { ROSTER, ANOTHER, TEAMS };  // TEAMS plus a party is that team's button

public:
    void OnFrameCreate() {
        Create(ANOTHER,
               GmCtlPictureBtnProc({{.sheet = PICTURE_PT_TEAMS, .atRest = 4, .pushed = 5}, {}, AROUND}),
               FRAME_STYLE_MEASURED);
        AddTip(ANOTHER, TextEncodeId(TEXT_PT_ANOTHER_TEAM));
        FrameRegisterMsg(m_frame, UI_MSG_PARTY_LIST_COMPLETE);
        AddTeams();
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(PARTY_MSG_SET_TEAM, [&](uint32_t party) { Show(party); });
        // The parties may still be on their way.
        msg.On(PT_ROSTER_MSG_GET_HEIGHT, [&](const FrameNothing&, float& height) {
            height = Child(ROSTER) ? FrameMeasureUnbounded(Child(ROSTER)).y : 0;
        });
        // More teams may have arrived since.
        msg.On(UI_MSG_PARTY_LIST_COMPLETE, [&] { AddTeams(); });
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(ANOTHER, CTL_BTN_NOTIFY_CLICKED, [&] {
            FrameNotify(m_frame, PARTY_NOTIFY_SPAWN, {FrameGetScreenRect(Child(ANOTHER)), m_shown});
        });
        if (notify.childCode >= TEAMS)
            notify.On(notify.childCode, CTL_BTN_NOTIFY_CHECKED, [&] { Show(notify.childCode - TEAMS); });
    }

    // The buttons in as many rows as they need.
    void Arrange(CFrameMargins& margins) override {
        constexpr float GAP = 1, WIDE_GAP = 8;
        const FrameMarginsParams size = {FrameExactly(BUTTON_SIZE), FrameExactly(BUTTON_SIZE)};
        CFrameMargins row = margins;
        for (const FrameId button : CtlGetChildren(m_frame)) {
            const uint32_t code = FrameGetChildCode(button);
            if (code == ROSTER) continue;
            if (code == ANOTHER) row.Shrink(WIDE_GAP - GAP, FRAME_MARGINS_LEFT);
            if (row.GetRect().Width() < BUTTON_SIZE) {
                margins.Shrink(BUTTON_SIZE + GAP, FRAME_MARGINS_TOP);
                row = margins;
            }
            row.Place(button, FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X, size);
            row.Shrink(GAP, FRAME_MARGINS_LEFT);
        }
        margins.Shrink(BUTTON_SIZE + WIDE_GAP, FRAME_MARGINS_TOP);
        margins.Place(Child(ROSTER), FRAME_MARGINS_FILL);
    }

private:
    void AddTip(uint32_t button, CodedView text) const {
        FrameSetTip(Child(button), 0, UiTipTextProc(text));
        FrameSetTipPlacement(Child(button), FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
    }

    // Adds the buttons by party and not by team key, which all parties of one side share.
    void AddTeams() {
        for (const MsnTeam& team : MissionCliGetTeamTable().GetAll()) {
            const uint32_t button = TEAMS + team.party;
            if (!team.party || Child(button)) continue;
            Create(button, TeamButtonProc(team.party), FRAME_STYLE_MEASURED);
            AddTip(button, PtTeamGetDisplayName(team.party));
            if (!m_shown) Show(team.party);
        }
        FrameSetOrder(Child(ANOTHER), FRAME_ORDER_BEFORE);
    }

    void Show(uint32_t party) {
        if (party == m_shown || !Child(TEAMS + party)) return;
        for (const uint32_t each : {m_shown, party}) {
            const FrameId button = Child(TEAMS + each);
            if (!button) continue;
            CtlBtnSetChecked(button, each == party);
            FrameSetLayer(button, each == party);
        }
        m_shown = party;
        FrameDestroy(Child(ROSTER));
        Create(ROSTER, UiCtlViewProc({0, PtRosterProc({party})}),
               CTL_VIEW_STYLE_SCROLL_ON_RIGHT | FRAME_STYLE_MEASURED);
        FrameNotify(m_frame, PT_OBSERVE_NOTIFY_SHOWN, party);
    }

    uint32_t m_shown = 0;
};

}  // namespace

constinit const TFrameProc<> PtObserveProc = FrameProcOf<CObserve>("PtObserve");
