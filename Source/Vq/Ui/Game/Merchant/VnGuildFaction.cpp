// The page of a faction's envoy, who takes points of the player's for his guild when both stand with that
// faction. To confirm, the player types his character's name.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Panels/GmCtlEdit.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

struct EnvoyTexts {
    TextId ready, rival, unknown, guildRival, nearly, noGuild;
    TTextId<2, 0> title;
    TextId warning;
    TTextId<0, 2> prompt;
};
constexpr EnvoyTexts s_envoys[] = {
    {TEXT_VN_SETTER_READY.id, TEXT_VN_SETTER_RIVAL, TEXT_VN_SETTER_UNKNOWN.id, TEXT_VN_SETTER_GUILD,
     TEXT_VN_SETTER_NEARLY.id, TEXT_VN_SETTER_NO_GUILD, TEXT_VN_SETTER_TITLE, TEXT_VN_SETTER_CONFIRM,
     TEXT_VN_SETTER_SIGN},
    {TEXT_VN_PRISER_READY.id, TEXT_VN_PRISER_RIVAL, TEXT_VN_PRISER_UNKNOWN.id, TEXT_VN_PRISER_GUILD,
     TEXT_VN_PRISER_NEARLY.id, TEXT_VN_PRISER_NO_GUILD, TEXT_VN_PRISER_TITLE, TEXT_VN_PRISER_CONFIRM,
     TEXT_VN_PRISER_SIGN},
};

constexpr size_t NAME_MAX_LENGTH = 20;

// The warning, and the box for the player's name. Forwards the box's notifications.
class CConfirmation final : public CUiPanel {
public:
    enum : uint32_t { WARNING, PROMPT, NAME };

    static FrameRecipe Base(TextId) { return UiCtlPanelProc().WithFlags(UI_CTL_PANEL_DARK); }

    void OnFrameCreate(TextId warning) {
        AddMarkup(WARNING, warning, {.textStyle = TEXT_STYLE_HEADER2});
        AddMarkup(PROMPT, TEXT_ID_EMPTY);
        const FrameId name =
            Create(NAME, GmCtlEditProc().WithFlags(GM_CTL_EDIT_KEEP_ON_ENTER),
                   FRAME_STYLE_MEASURED | CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC |
                       CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_CAPITALIZE | CTL_EDIT_STYLE_ENABLE_IME);
        CtlEditSetMaxLength(name, NAME_MAX_LENGTH + 1);
        CtlEditSetHint(name, TextEncodeId(TEXT_VN_ENVOY_NAME));
    }
    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        for (const uint32_t child : {WARNING, PROMPT, NAME}) {
            margins.PlaceRow(Child(child));
            margins.Shrink(child == NAME ? line / 2 : line, FRAME_MARGINS_TOP);
        }
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const auto* event : {&CTL_EDIT_NOTIFY_CHANGED, &CTL_EDIT_NOTIFY_ENTER})
            notify.On(NAME, *event, [&] { FrameNotify(m_frame, *event); });
    }
    void OnFrameEnable(bool enable) override { FrameEnable(Child(NAME), enable); }
};
constinit const TFrameProc<TextId> VnGuildFactionConfirmProc =
    FrameProcOf<CConfirmation>("VnGuildAdjustFactionConfirm");

class CGuildFaction final : public CVnPage {
    enum : uint32_t { TITLE = FIRST_OWN, STATUS, CONFIRMATION };
    static constexpr uint32_t GIFT = GUILD_FACTION_GIFT, KNOWN = 2500;

public:
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float width = 272;
        CVnPage::OnFrameMeasure({width, available.y}, desired);
        desired.x = width;
    }
    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        for (const uint32_t child : {STATUS, TITLE, CONFIRMATION}) {
            if (!FrameIsShown(Child(child))) continue;
            margins.PlaceRow(Child(child));
            margins.Shrink(line, FRAME_MARGINS_TOP);
        }
        UiCtlBtnPlaceRow(margins, {Child(EXIT), Child(ACT)}, line / 2, FrameAtLeast(120));
    }

private:
    void Build(const VnServiceParam& offer) override {
        m_faction = offer.faction;
        AddMarkup(STATUS, TEXT_ID_EMPTY);
        AddText(TITLE, TextEncodeId(GetTexts().title, GIFT, GIFT),
                {.textStyle = TEXT_STYLE_LABEL, .styles = CTLTEXT_STYLE_RIGHT});
        Create(CONFIRMATION, VnGuildFactionConfirmProc(GetTexts().warning), FRAME_STYLE_MEASURED);
        AddButtons({TEXT_VN_ENVOY_GIVE, u"BtnDonate", SOUND_SOLD});
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STAT_CHANGED, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED,
                         UI_MSG_GUILD_FACTION);
        m_decoding.Decode(CharCliPlayerGetName(MissionCliGetPlayerId()), [this](std::u16string_view text) {
            m_playerName = text.substr(0, NAME_MAX_LENGTH);
            Refresh();
        });
    }

    FrameId GetPart(uint32_t code) const { return FrameGetChild(Child(CONFIRMATION), code); }
    const EnvoyTexts& GetTexts() const { return s_envoys[m_faction]; }
    static std::u16string_view GetGuildName() { return GuildCliGetName(GuildCliGetAllianceLeaderId()); }
    uint32_t GetPoints() const {
        return CharCliGetStat(m_faction ? CHAR_STAT_FACTION_1 : CHAR_STAT_FACTION_0);
    }
    bool LeansElsewhere() const {
        const uint32_t allegiance = CharCliGetAllegiance();
        return allegiance != MISSION_FACTION_NONE && allegiance != m_faction;
    }
    bool IsGuildWithUs() const {
        return GuildCliGetPlayerGuildId() && GuildCliGetAllianceFaction().faction == m_faction;
    }
    bool CanGive() const { return !LeansElsewhere() && IsGuildWithUs() && GetPoints() >= GIFT; }

    bool CanAct() const override {
        return CanGive() && !m_playerName.empty() &&
               CtlEditGetText(GetPart(CConfirmation::NAME)) == m_playerName;
    }
    // The dead can't ask for anything.
    bool Act() override {
        if (AvCharIsDead(CharCliAgentGetControlled())) return false;
        CharCliGuildDonateFaction(m_faction, GIFT);
        return true;
    }

    TextId ChooseStatus() const {
        const EnvoyTexts& texts = GetTexts();
        if (LeansElsewhere()) return texts.rival;
        if (!GuildCliGetPlayerGuildId()) return texts.noGuild;
        if (!IsGuildWithUs()) return texts.guildRival;
        return GetPoints() < KNOWN ? texts.unknown : GetPoints() < GIFT ? texts.nearly : texts.ready;
    }

    void ShowState() override {
        CtlTextMlSetCodedText(Child(STATUS), TextEncodeId(ChooseStatus(), GuildCliGetAllianceFaction().points,
                                                          GetPoints(), GIFT, m_playerName, GetGuildName()));
        CtlTextMlSetCodedText(GetPart(CConfirmation::PROMPT),
                              TextEncodeId(GetTexts().prompt, m_playerName, GetGuildName()));
        FrameShow(Child(TITLE), !LeansElsewhere() && IsGuildWithUs());
        for (const uint32_t child : std::array<uint32_t, 2>{CONFIRMATION, ACT})
            FrameShow(Child(child), CanGive());
        FrameEnable(Child(CONFIRMATION), !IsWaiting());
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(CONFIRMATION, CTL_EDIT_NOTIFY_CHANGED, [&] { Refresh(); });
        notify.On(CONFIRMATION, CTL_EDIT_NOTIFY_ENTER, [&] {
            if (CanAct()) CtlBtnClick(Child(ACT));
        });
    }

    uint32_t m_faction = 0;
    std::u16string m_playerName;
    CTextDecoding m_decoding;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnGuildFactionProc =
    FrameProcOf<CGuildFaction>("VnGuildAdjustFaction");
