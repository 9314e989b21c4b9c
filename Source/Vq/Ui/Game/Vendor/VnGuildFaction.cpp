// A faction's envoy takes points of the player's for his guild, when both stand with that faction. He writes
// his name to confirm it.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Protocol/CharStatMsg.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Game/Vendor/Assets.h"
#include "Vq/Ui/Game/Vendor/VnPage.h"
#include "Vq/Ui/Game/Vendor/VnPages.h"
#include "Vq/Ui/Msg/UiMsgGuild.h"

namespace {

class CGuildFaction final : public CVnPage {
    enum : uint32_t { TITLE = FIRST_OWN, STATUS, CONFIRMATION, NAME };
    static constexpr uint32_t GIFT = 5000, KNOWN = 2500;
    static constexpr size_t NAME_MAX_LENGTH = 20;

public:
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        constexpr float least = 272;
        const float width = std::max(available.x, least);
        CVnPage::OnFrameMeasure({width, available.y}, desired);
        desired.x = width;
    }
    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        for (const uint32_t child : {STATUS, TITLE, CONFIRMATION, NAME}) {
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
        AddText(TITLE,
                TextEncodeId(TEXT_VN_FACTION_TITLE, GIFT, TextEncodeId(ConstCharGetFactionText(m_faction))),
                {.textStyle = TEXT_STYLE_HEADER2});
        AddMarkup(CONFIRMATION, TEXT_ID_EMPTY);
        const FrameId name = Create(NAME, UiCtlEditProc(), FRAME_STYLE_MEASURED);
        CtlEditSetMaxLength(name, NAME_MAX_LENGTH + 1);
        CtlEditSetHint(name, TextEncodeId(TEXT_VN_FACTION_NAME));
        AddButtons({TEXT_VN_FACTION_GIVE, u"BtnDonate", SOUND_SOLD});
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_STAT_CHANGED, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED,
                         UI_MSG_GUILD_FACTION);
        m_decoding.Decode(CharCliPlayerGetName(MissionCliGetPlayerId()), [this](std::u16string_view text) {
            m_playerName = text.substr(0, NAME_MAX_LENGTH);
            Refresh();
        });
    }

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
        return CanGive() && !m_playerName.empty() && CtlEditGetText(Child(NAME)) == m_playerName;
    }
    // The dead can't ask for anything.
    bool Act() override {
        if (AvCharGetFlags(CharCliAgentGetControlled()) & CHAR_STATUS_DEAD) return false;
        CharCliGuildDonateFaction(m_faction, GIFT);
        return true;
    }

    CodedView GetStatus() const {
        if (LeansElsewhere()) return TextEncodeId(TEXT_VN_FACTION_RIVAL);
        if (!GuildCliGetPlayerGuildId()) return TextEncodeId(TEXT_VN_FACTION_NO_GUILD);
        if (!IsGuildWithUs()) return TextEncodeId(TEXT_VN_FACTION_GUILD_RIVAL);
        const uint32_t points = GetPoints();
        return TextEncodeId(points < KNOWN  ? TEXT_VN_FACTION_UNKNOWN
                            : points < GIFT ? TEXT_VN_FACTION_NEARLY
                                            : TEXT_VN_FACTION_READY,
                            points, GIFT);
    }

    void ShowState() override {
        CtlTextMlSetCodedText(Child(STATUS), GetStatus());
        CtlTextMlSetCodedText(Child(CONFIRMATION), TextEncodeId(TEXT_VN_FACTION_CONFIRM, m_playerName));
        FrameShow(Child(TITLE), !LeansElsewhere() && IsGuildWithUs());
        for (const uint32_t child : std::array<uint32_t, 3>{CONFIRMATION, NAME, ACT})
            FrameShow(Child(child), CanGive());
        FrameEnable(Child(NAME), !IsWaiting());
    }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(NAME, CTL_EDIT_NOTIFY_CHANGED, [&] { Refresh(); });
        notify.On(NAME, CTL_EDIT_NOTIFY_ENTER, [&] {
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
