// The page on which the guild's cape is designed, shown on the back of the player's own character.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Game/Controls/GmCtlPictureBtn.h"
#include "Vq/Ui/Game/Doll/GmAgentDoll.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Merchant/VnTabardPickers.h"

namespace {

// The guild's cape as it is drawn: a number beyond its table stands for the table's first entry.
std::optional<GuildTabard> GetOwnTabard() {
    const GuildTabard* own = GuildCliGetTabard(GUILD_OWN);
    if (!own) return {};
    GuildTabard tabard = *own;
    if (tabard.shape >= ConstGuildGetTabardShapeCount()) tabard.shape = 0;
    if (tabard.pattern >= ConstGuildGetTabardPatternCount()) tabard.pattern = 0;
    if (tabard.emblem >= ConstGuildGetEmblemCount()) tabard.emblem = 0;
    return tabard;
}

class CGuildTabard final : public CVnPage {
    enum : uint32_t { DOLL = FIRST_OWN, ZOOM, COLOR, EMBLEM, PATTERN, FEE, RANDOM };

    void Build(const VnServiceParam& offer) override {
        m_fee = offer.fee;
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED, UI_MSG_GUILD_RANK,
                         UI_MSG_GUILD_CHANGED);
        Fill();
    }

    void Fill() {
        m_isEditor = GuildCliGetPlayerGuildId();
        if (!m_isEditor) {
            AddHelp(TEXT_VN_TABARD_NO_GUILD);
            AddExit();
            return FrameSetForm(m_frame, u"VnGuildTabard-Empty");
        }
        constexpr uint32_t zoomCell = 8;
        AddHelp(TEXT_VN_TABARD_HELP);
        FrameSetTextStyle(Child(HELP), TEXT_STYLE_HEADER2);
        const FrameId doll = Create(DOLL, GmAgentDollProc(), 0, u"Doll");
        FrameSetLayer(doll, -1);
        FrameSendMsg(doll, AGENT_DOLL_MSG_SET_AGENT, CharCliAgentGetControlled());
        Zoom(true);
        Create(ZOOM, GmCtlPictureBtnProc({{.sheet = PICTURE_VN_ARROWS, .pushed = 1, .first = zoomCell}}), 0,
               u"BtnZoom");
        Create(COLOR, VnTabardColorProc(), 0, u"ColorPicker");
        Create(PATTERN, VnTabardPatternProc(), 0, u"PatternPicker");
        Create(EMBLEM, VnTabardEmblemProc(), 0, u"EmblemPicker");
        FrameSendMsg(Create(FEE, GmGoldProc(), GOLD_STYLE_AFFORD, u"Gold"), GOLD_MSG_SET_AMOUNT, m_fee);
        AddButton(RANDOM, TEXT_VN_TABARD_RANDOM, {.name = u"BtnRandom"});
        AddButtons({TEXT_ACCEPT, u"BtnAccept", SOUND_BOUGHT});
        FrameSetForm(m_frame, u"VnGuildTabard-Full");

        const std::optional<GuildTabard> own = GetOwnTabard();
        if (!own) return Randomize();
        m_tabard = *own;
        for (const uint32_t picker : {COLOR, EMBLEM, PATTERN})
            FrameSendMsg(Child(picker), TABARD_PICKER_MSG_SHOW, m_tabard);
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_TABARD, m_tabard);
    }

    void Zoom(bool isClose) {
        m_isClose = isClose;
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_FRAMING,
                     {isClose ? DOLL_PRESET_BACK : DOLL_PRESET_BODY});
    }
    void Randomize() {
        for (const uint32_t picker : {COLOR, EMBLEM, PATTERN}) {
            FrameSendMsg(Child(picker), TABARD_PICKER_MSG_RANDOMIZE);
            Apply(picker);
        }
    }
    void Apply(uint32_t picker) {
        m_tabard = FrameSendMsg(Child(picker), TABARD_PICKER_MSG_APPLY, m_tabard);
        FrameSendMsg(Child(DOLL), AGENT_DOLL_MSG_SET_TABARD, m_tabard);
        Refresh();
    }

    bool CanAct() const override {
        return m_isEditor && GuildCliGetPlayerRank() >= GUILD_RANK_LEADER && m_fee <= ItemCliGetGold() &&
               GetOwnTabard() != m_tabard;
    }
    bool Act() override {
        CharCliGuildSetTabard(m_fee, m_tabard);
        return true;
    }
    void OnDone() override { FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE); }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t picker : {COLOR, EMBLEM, PATTERN})
            notify.On(picker, TABARD_PICKER_NOTIFY_CHANGED, [&] { Apply(picker); });
        notify.On(ZOOM, CTL_BTN_NOTIFY_CLICKED, [&] { Zoom(!m_isClose); });
        notify.On(RANDOM, CTL_BTN_NOTIFY_CLICKED, [&] { Randomize(); });
    }
    void OnPageMessage(FrameMsg& msg) override {
        if (!msg.Is(UI_MSG_GUILD_JOINED) && !msg.Is(UI_MSG_GUILD_CLEARED)) return;
        if (m_isEditor == bool(GuildCliGetPlayerGuildId())) return;
        FrameDestroyChildren(m_frame);
        Fill();
    }

    uint32_t m_fee = 0;
    bool m_isEditor = false, m_isClose = false;
    GuildTabard m_tabard;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnGuildTabardProc = FrameProcOf<CGuildTabard>("VnGuildTabard");
