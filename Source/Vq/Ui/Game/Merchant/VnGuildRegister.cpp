// The page on which the player founds a guild.
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Widgets/UiNameCreator.h"

namespace {

struct GuildNames {
    std::u16string name, tag;
    bool areValid = false;
};
inline constexpr TFrameMsg<FrameNothing, GuildNames> NAMES_MSG_GET;
inline constexpr TFrameMsg<> NAMES_MSG_FOCUS;
inline constexpr TFrameNotify<> NAMES_NOTIFY_CHANGED;

class CGuildNameEntry final : public CUiPanel {
    enum { NAME, TAG, NAME_LABEL, TAG_LABEL };

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate() {
        const auto add = [&](uint32_t label, TextId text, uint32_t entry, ENameCreatorType type) {
            AddText(label, text, {.textStyle = TEXT_STYLE_HEADER1, .color = UI_COLOR_GOLD});
            Create(entry, UiNameCreatorProc(type), FRAME_STYLE_MEASURED);
        };
        add(NAME_LABEL, TEXT_VN_GUILD_NAME, NAME, NAME_CREATOR_GUILD);
        add(TAG_LABEL, TEXT_VN_GUILD_TAG, TAG, NAME_CREATOR_GUILD_TAG);
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        for (const auto& [child, gap] :
             {std::pair{NAME_LABEL, line / 2}, {NAME, 2 * line}, {TAG_LABEL, line / 2}, {TAG, 0.0f}}) {
            margins.Place(Child(child), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y);
            margins.Shrink(gap, FRAME_MARGINS_TOP);
        }
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        for (const uint32_t entry : {NAME, TAG})
            notify.On(entry, UI_NAME_CREATOR_NOTIFY_CHANGED,
                      [&] { FrameNotify(m_frame, NAMES_NOTIFY_CHANGED); });
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(NAMES_MSG_FOCUS, [&] { FrameSetFocus(Child(NAME)); });
        msg.On(NAMES_MSG_GET, [&](GuildNames& names) {
            names = {UiNameCreatorGetName(Child(NAME)), UiNameCreatorGetName(Child(TAG)),
                     UiNameCreatorIsValid(Child(NAME)) && UiNameCreatorIsValid(Child(TAG))};
        });
    }
};
constinit const TFrameProc<> VnGuildNameEntryProc = FrameProcOf<CGuildNameEntry>("VnGuildNameEntry");

class CGuildRegister final : public CVnPage {
    enum : uint32_t { NAMES = FIRST_OWN, FEE };

    void Build(const VnServiceParam& offer) override {
        m_fee = offer.fee;
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_JOINED, UI_MSG_GUILD_CLEARED);
        Fill();
    }
    void Fill() {
        const uint32_t guild = GuildCliGetPlayerGuildId();
        m_isForm = !guild;
        if (guild) {
            AddMarkup(HELP, TextEncodeId(TEXT_VN_GUILD_HAS_ONE, GuildCliGetName(guild)),
                      {.name = u"TxtHelp"});
            AddExit();
            return FrameSetForm(m_frame, u"VnGuildRegister-HasGuild");
        }
        Create(NAMES, UiCtlViewProc({0, VnGuildNameEntryProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"Names");
        FrameSendMsg(Create(FEE, GmGoldProc(), GOLD_STYLE_AFFORD, u"Gold"), GOLD_MSG_SET_AMOUNT, m_fee);
        AddButtons({TEXT_ACCEPT, u"BtnFound", SOUND_BOUGHT});
        FrameSetForm(m_frame, u"VnGuildRegister");
    }

    // The page is still hidden while it is created, so the names get the focus only here.
    void OnFrameShow(bool show) override {
        if (show && m_isForm) FrameSendMsg(Child(NAMES), NAMES_MSG_FOCUS);
    }

    GuildNames GetNames() const { return FrameSendMsg(Child(NAMES), NAMES_MSG_GET); }
    bool CanAct() const override {
        return m_isForm && !GuildCliGetPlayerGuildId() && m_fee <= ItemCliGetGold() && GetNames().areValid;
    }
    bool Act() override {
        const GuildNames names = GetNames();
        m_asked = names.name;
        CharCliGuildRegister(m_fee, names.name, names.tag);
        return true;
    }
    // Names the guild that was asked for: the player may have typed another name since.
    CodedView GetRefusal(uint32_t error) const override {
        return error == CHAR_TRANSACT_ERROR_GUILD_NAME ? TextEncodeId(TEXT_VN_ERROR_GUILD_NAME, m_asked)
                                                       : CVnPage::GetRefusal(error);
    }
    void OnDone() override { FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE); }

    void OnPageNotify(FrameNotifyMsg& notify) override {
        notify.On(NAMES, NAMES_NOTIFY_CHANGED, [&] { Refresh(); });
    }
    void OnPageMessage(FrameMsg& msg) override {
        if (msg.Is(UI_MSG_GUILD_JOINED) && m_isForm) FrameNotify(m_frame, VN_PAGE_NOTIFY_CLOSE);
        if (msg.Is(UI_MSG_GUILD_CLEARED) && !m_isForm) {
            FrameDestroyChildren(m_frame);
            Fill();
            OnFrameShow(FrameIsShown(m_frame));
        }
    }

    uint32_t m_fee = 0;
    bool m_isForm = false;
    std::u16string m_asked;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnGuildRegisterProc =
    FrameProcOf<CGuildRegister>("VnGuildRegister");
