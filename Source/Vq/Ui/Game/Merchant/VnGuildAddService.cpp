// The page on which a guild's hall gets services. One member pays, and all gain.
#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Text/Assets.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Comm/CommCli.h"
#include "Vq/Const/ConstGuild.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/ItemParts/GmGold.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPage.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"

namespace {

constexpr float DETAIL_HEIGHT = 150;

// The services of a guild's hall. Their ids count from 1.
struct HallService {
    TextId name, description;
    uint32_t icon;
};
constexpr HallService s_services[GUILD_SERVICES] = {
    {},
    {TEXT_VN_HALL_KITCHEN, TEXT_VN_HALL_KITCHEN_IS, 0},
    {TEXT_VN_HALL_SMITHY, TEXT_VN_HALL_SMITHY_IS, 1},
    {TEXT_VN_HALL_DYEWORKS, TEXT_VN_HALL_DYEWORKS_IS, 2},
    {TEXT_VN_HALL_JETTY, TEXT_VN_HALL_JETTY_IS, 3},
    {TEXT_VN_HALL_STRONGROOM, TEXT_VN_HALL_STRONGROOM_IS, 4},
    {TEXT_VN_HALL_STALL, TEXT_VN_HALL_STALL_IS, 5},
    {TEXT_VN_HALL_SCHOOL, TEXT_VN_HALL_SCHOOL_IS, 6},
    {TEXT_VN_HALL_TOWER, TEXT_VN_HALL_TOWER_IS, 7},
    {TEXT_VN_HALL_BELL, TEXT_VN_HALL_BELL_IS, 8},
    {TEXT_VN_HALL_LIBRARY, TEXT_VN_HALL_LIBRARY_IS, 9},
    {TEXT_VN_HALL_GARDEN, TEXT_VN_HALL_GARDEN_IS, 10},
    {TEXT_VN_HALL_MUSICIANS, TEXT_VN_HALL_MUSICIANS_IS, 13},
    {TEXT_VN_HALL_FIREWORKS, TEXT_VN_HALL_FIREWORKS_IS, 11},
    {TEXT_VN_HALL_BANNERS, TEXT_VN_HALL_BANNERS_IS, 12},
};

struct GuildServiceRow {
    std::shared_ptr<const uint32_t> ownedBits;
    uint32_t service = 0;  // 0 for the detail, until VN_DETAIL_MSG_SHOW
};

class CGuildService final : public CUiPanel {
    enum { ICON, OWNED, NAME, DESCRIPTION, PRICE };
    static constexpr float ROW_ICON = 24;

public:
    static FrameRecipe Base(const GuildServiceRow&, uint32_t& styles) {
        return styles & VN_DETAIL_STYLE ? FrameRecipe() : GmCtlRowProc();
    }

    void OnFrameCreate(const GuildServiceRow& row) {
        m_ownedBits = row.ownedBits;
        FrameIgnoreMouse(Create(ICON, CtlImageListProc({UiArtGetImages<PICTURE_VN_HALL>(), {}})));
        const FrameId name =
            AddText(NAME, TEXT_ID_EMPTY,
                    {.textStyle = IsDetail() ? int32_t{TEXT_STYLE_HEADER1} : FRAME_TEXT_STYLE_DEFAULT,
                     .fontFlags = GR_FONT_FLAG_GLOW,
                     .styles = CTLTEXT_STYLE_VCENTER});
        AddText(
            OWNED, TEXT_VN_HALL_OWNED,
            {.textStyle = TEXT_STYLE_LABEL_DISABLED, .styles = CTLTEXT_STYLE_VCENTER | CTLTEXT_STYLE_RIGHT});
        FrameIgnoreMouse(Create(PRICE, GmGoldProc(), GOLD_STYLE_AFFORD));
        if (IsDetail())
            Create(DESCRIPTION, UiCtlViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT);
        else
            GmCtlRowSetTitle(m_frame, name);
        if (row.service) Show(row.service);
    }

    void Arrange(CFrameMargins& margins) override {
        const uint32_t right = FrameIsShown(Child(OWNED)) ? OWNED : PRICE;
        const FrameMarginsParams rightSize = {.width = FrameAtLeast(80), .height = FrameAtLeast(16)};
        constexpr uint32_t middle = FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X;
        constexpr float gap = 4, stripHeight = 64;
        const float icon = IsDetail() ? stripHeight : ROW_ICON;
        CFrameMargins strip = margins;
        if (IsDetail())
            strip.Shrink(margins.GetRect().Height() - stripHeight, FRAME_MARGINS_BOTTOM);
        else
            strip.Shrink(gap, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        strip.Place(Child(ICON), FRAME_MARGINS_LEFT | middle, {FrameExactly(icon), FrameExactly(icon)});
        strip.Shrink(gap, FRAME_MARGINS_LEFT);
        if (IsDetail()) strip.Shrink(10, FRAME_MARGINS_RIGHT);
        strip.Place(Child(right), FRAME_MARGINS_RIGHT | middle, rightSize);
        if (IsDetail()) strip.Shrink(gap, FRAME_MARGINS_RIGHT);
        strip.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
        margins.Shrink(stripHeight + FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        margins.Place(Child(DESCRIPTION), FRAME_MARGINS_FILL);
    }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const float row = std::max(2 * FrameGetFontHeight(m_frame), ROW_ICON) + 4;
        desired = {available.x, IsDetail() ? DETAIL_HEIGHT : std::round(row)};
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_DETAIL_MSG_SHOW, [&](uint32_t service) { Show(service); });
        if (msg.Is(GM_CTL_ROW_MSG_REFRESH)) ShowOwned();
    }

private:
    bool IsDetail() const { return HasStyle(VN_DETAIL_STYLE); }

    void Show(uint32_t service) {
        if (!service) return;
        m_service = service;
        CtlImageListSetIndex(Child(ICON), s_services[service].icon);
        CtlTextSetCodedText(Child(NAME), TextEncodeId(s_services[service].name));
        FrameSendMsg(Child(PRICE), GOLD_MSG_SET_AMOUNT, ConstGuildGetServicePrice(service));
        if (IsDetail())
            CtlTextMlSetCodedText(Child(DESCRIPTION), TextEncodeId(s_services[service].description));
        ShowOwned();
    }
    void ShowOwned() const {
        const bool isOwned = *m_ownedBits >> m_service & 1;
        FrameShow(Child(OWNED), isOwned);
        FrameShow(Child(PRICE), !isOwned);
        FrameInvalidateLayout(m_frame);  // the name has what the other leaves
    }

    std::shared_ptr<const uint32_t> m_ownedBits;
    uint32_t m_service = 0;
};
constinit const TFrameProc<GuildServiceRow> VnGuildServiceProc = FrameProcOf<CGuildService>("VnGuildService");

class CGuildAddService final : public CVnPage {
public:
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        CFrameMargins margins = CFrameMargins::ForPlacing(layout.size);
        margins.PlaceRow(Child(HELP));
        margins.Shrink(FrameGetFontHeight(m_frame), FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(EXIT), Child(ACT)}, 4, FrameAtLeast(120));
        // The detail has at most half of the room.
        PlaceList(margins, DETAIL_HEIGHT, DETAIL_HEIGHT - DETAIL_GAP);
    }

private:
    void Build(const VnServiceParam& offer) override {
        m_offeredBits = offer.offeredBits;
        *m_ownedBits = offer.ownedBits;
        AddHelp(TEXT_VN_HALL_HELP);
        AddList([owned = m_ownedBits](uint32_t service) { return VnGuildServiceProc({owned, service}); });
        AddDetail(VnGuildServiceProc({m_ownedBits}));
        AddButtons({TEXT_BUY, u"BtnBuy", SOUND_BOUGHT});
        FrameSetTipPlacement(Child(ACT), FRAME_TIP_TOP, FRAME_TIP_BOTTOM);
    }

    // Lists only services that have a name and a price here: a server may offer others.
    void List(TArray<GmCtlGroup>& groups) override {
        GmCtlGroup all;
        for (uint32_t service = 1; service < GUILD_SERVICES; ++service)
            if (m_offeredBits >> service & 1) all.ids.Add(service);
        groups.Add(std::move(all));
    }

    bool IsOwned(uint32_t service) const { return *m_ownedBits >> service & 1; }
    bool CanAct() const override {
        const uint32_t service = GetChosen();
        return service && !IsOwned(service) && ConstGuildGetServicePrice(service) <= ItemCliGetGold();
    }
    bool Act() override {
        m_bought = GetChosen();
        CharCliGuildAddService(m_bought, ConstGuildGetServicePrice(m_bought), {});
        return true;
    }

    // The main button's tip says why it is disabled.
    void ShowState() override {
        const uint32_t service = GetChosen();
        if (!service || IsWaiting() || CanAct()) return FrameClearTip(Child(ACT));
        const CodedView name = TextEncodeId(s_services[service].name);
        const auto explain = [&](CodedView why) { FrameSetTip(Child(ACT), 0, UiTipTextProc(why)); };
        if (IsOwned(service)) return explain(TextEncodeId(TEXT_VN_HALL_HAS, name));
        const uint32_t missing = ConstGuildGetServicePrice(service) - ItemCliGetGold();
        explain(TextEncodeId(TEXT_VN_HALL_LACKS, name, ItemFormatGold(missing, true)));
    }

    void OnDone() override {
        *m_ownedBits |= 1u << m_bought;
        GmCtlGroupListRefresh(Child(LIST));
        FrameSendMsg(Child(DETAIL), GM_CTL_ROW_MSG_REFRESH);
        CommCliPostCodedText(COMM_TYPE_NOTICE,
                             TextEncodeId(TEXT_VN_HALL_BOUGHT, TextEncodeId(s_services[m_bought].name)));
        Refresh();
    }

    uint32_t m_offeredBits = 0, m_bought = 0;
    const std::shared_ptr<uint32_t> m_ownedBits = std::make_shared<uint32_t>();
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnGuildAddServiceProc =
    FrameProcOf<CGuildAddService>("VnGuildAddService");
