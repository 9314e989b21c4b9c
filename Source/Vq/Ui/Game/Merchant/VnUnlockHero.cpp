// The page on which the account unlocks heroes for reward points.
#include "Base/Rtl/Find.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Protocol/CharMerchantCodes.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Doll/GmDoll.h"
#include "Vq/Ui/Game/Merchant/Assets.h"
#include "Vq/Ui/Game/Merchant/VnPages.h"
#include "Vq/Ui/Game/Merchant/VnUnlockPage.h"

namespace {

struct Hero {
    uint32_t id;
    ECharProfession profession;
    std::array<uint32_t, 2> composites;
    bool isUnlocked;
};
// What the page, its rows and its detail share.
using Heroes = std::shared_ptr<TArray<Hero>>;

uint32_t GetCost(uint32_t hero) { return ConstHeroGetClientData(hero).rewardPoints; }
CodedView GetName(uint32_t hero) { return TextEncodeId(ConstHeroGetClientData(hero).name); }
CodedView GetProfession(const Hero& hero) {
    return TextEncodeId(ConstCharGetProfessionName(hero.profession));
}
// In some languages the profession's name depends on the hero's sex.
CodedView TellSex(uint32_t hero, CodedView text) {
    const CharHeroData* data = CharCliHeroFindByHero(hero);
    return data ? TextConcatId(text, data->isFemale ? TEXT_ID_OF_WOMAN : TEXT_ID_OF_MAN) : text;
}

struct HeroRow {
    Heroes heroes;
    uint32_t id;
};

class CHeroRow final : public CGmListRow {
    enum { NAME, COST };

public:
    void OnFrameCreate(const HeroRow& row) {
        m_heroes = row.heroes;
        CGmListRow::OnFrameCreate(row.id);
    }
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 1, 0, 1}; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        desired = {available.x, 2 * FrameGetFontHeight(m_frame) + 4};
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        margins.Place(Child(COST), FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Shrink(4, FRAME_MARGINS_RIGHT);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL);
    }

private:
    void Build() override {
        const Hero* hero = FindBy(*m_heroes, &Hero::id, GetId());
        const CodedView name = TextEncodeId(TEXT_VN_HERO_NAME, GetName(GetId()), GetProfession(*hero));
        GmCtlRowSetTitle(m_frame, AddText(NAME, TellSex(GetId(), name),
                                          {.fontFlags = GR_FONT_FLAG_GLOW, .styles = CTLTEXT_STYLE_VCENTER}));
        AddText(COST, TEXT_ID_EMPTY, {.fontFlags = GR_FONT_FLAG_GLOW});
    }
    void Refresh() override {
        const bool isUnlocked = FindBy(*m_heroes, &Hero::id, GetId())->isUnlocked;
        const uint32_t cost = GetCost(GetId());
        CtlTextSetCodedText(Child(COST),
                            isUnlocked ? TextEncodeId(TEXT_VN_UNLOCKED) : TextEncodeId(TEXT_ID_NUMBER, cost));
        CtlTextSetColor(Child(COST), isUnlocked                   ? UI_COLOR_DISABLED
                                     : cost > VnRewardGetPoints() ? UI_COLOR_ERROR
                                                                  : UI_COLOR_TEXT);
    }

    Heroes m_heroes;
};
constinit const TFrameProc<HeroRow> VnHeroRowProc = FrameProcOf<CHeroRow>("VnUnlockHeroEntry");

class CHeroDetail final : public CUiPanel {
    enum { FIGURE, NAME, PROFESSION, DESCRIPTION };

public:
    void OnFrameCreate(const Heroes& heroes) {
        m_heroes = heroes;
        FrameSendMsg(Create(FIGURE, GmDollProc(), DOLL_STYLE_NORMALIZE_HEIGHT, u"Doll"),
                     DOLL_MSG_SET_INTERACTION, {true, true, DOLL_PRESET_FACE});
        constexpr uint32_t inTheMiddle = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER;
        AddText(NAME, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER2, .styles = inTheMiddle, .name = u"TxtName"});
        AddText(PROFESSION, TEXT_ID_EMPTY,
                {.textStyle = TEXT_STYLE_HEADER1, .styles = inTheMiddle, .name = u"TxtProfession"});
        Create(DESCRIPTION, UiCtlViewProc({0, CtlTextMlProc()}), CTL_VIEW_STYLE_SCROLL_ON_RIGHT, u"TxtDesc");
        FrameSetForm(m_frame, u"VnUnlockHero-Detail");
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(VN_DETAIL_MSG_SHOW, [&](uint32_t id) {
            const Hero* hero = FindBy(*m_heroes, &Hero::id, id);
            if (!hero) return;
            const auto [skeleton, geometry] = hero->composites;
            FrameSendMsg(Child(FIGURE), DOLL_MSG_SET_COMPOSITE,
                         skeleton ? CpsCreateMonster(skeleton, geometry, {}) : HComposite());
            CtlTextSetCodedText(Child(NAME), GetName(id));
            CtlTextSetCodedText(Child(PROFESSION), TellSex(id, GetProfession(*hero)));
            CtlTextMlSetCodedText(Child(DESCRIPTION), TextEncodeId(ConstHeroGetClientData(id).description));
        });
    }

private:
    Heroes m_heroes;
};
constinit const TFrameProc<Heroes> VnHeroDetailProc = FrameProcOf<CHeroDetail>("VnUnlockHeroDetail");

class CUnlockHero final : public CVnUnlockPage {
    void Build(const VnServiceParam&) override {
        constexpr float detailHeight = 150;
        AddHelp(TEXT_VN_HERO_HELP);
        AddList([heroes = m_heroes](uint32_t id) { return VnHeroRowProc({heroes, id}); });
        GmCtlGroupListRefreshOn(Child(LIST), UI_MSG_CHAR_STAT_CHANGED);
        AddDetail(VnHeroDetailProc(m_heroes));
        // The detail has at most half of the room.
        AddCosts({.detail = detailHeight, .leastList = detailHeight - DETAIL_GAP});
        AddButtons({TEXT_VN_UNLOCK_HERO, u"BtnUnlock", SOUND_BOUGHT});
        FrameRegisterMsg(m_frame, UI_MSG_VENDOR_HERO_LIST);
    }

    void List(TArray<GmCtlGroup>& groups) override {
        TArray<uint32_t> ids;
        for (const Hero& hero : *m_heroes) ids.Add(hero.id);
        groups.Add({.ids = std::move(ids)});
    }

    void OnPageMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_VENDOR_HERO_LIST, [&](const UiMerchantHeroes& list) {
            for (const CharHeroOffer& offer : list.heroes) {
                const Hero hero = {*offer.hero, *offer.profession, offer.composites, offer.isUnlocked};
                if (Hero* known = FindBy(*m_heroes, &Hero::id, hero.id))
                    known->isUnlocked |= hero.isUnlocked;
                else
                    m_heroes->Add(hero);
            }
            GmCtlGroupListRefresh(Child(LIST));
        });
    }

    bool IsUnlocked(uint32_t id) const {
        const Hero* hero = FindBy(*m_heroes, &Hero::id, id);
        return hero && hero->isUnlocked;
    }
    VnUnlockPrice GetPrice() const override {
        const uint32_t hero = GetChosen();
        return hero && !IsUnlocked(hero) ? VnUnlockPrice{VN_REWARD_HERO, GetCost(hero)} : VnUnlockPrice{};
    }
    bool Act() override {
        m_pendingHero = GetChosen();
        return CharCliDialogReply(m_pendingHero | CHAR_UNLOCK_HERO);
    }
    void OnDone() override {
        if (Hero* hero = FindBy(*m_heroes, &Hero::id, m_pendingHero)) hero->isUnlocked = true;
        GmCtlGroupListRefresh(Child(LIST));
        Refresh();
    }

    void ShowState() override {
        CVnUnlockPage::ShowState();
        const uint32_t hero = GetChosen();
        if (!hero) return;
        const bool isUnlocked = IsUnlocked(hero);
        FrameShow(Child(COST), true);
        if (isUnlocked) CtlTextSetCodedText(Child(COST), TextEncodeId(TEXT_VN_HERO_UNLOCKED, GetName(hero)));
        CtlTextSetColor(Child(COST), isUnlocked                            ? UI_COLOR_DISABLED
                                     : GetCost(hero) > VnRewardGetPoints() ? UI_COLOR_ERROR
                                                                           : UI_COLOR_TEXT);
    }

    const Heroes m_heroes = std::make_shared<TArray<Hero>>();
    uint32_t m_pendingHero = 0;
};

}  // namespace

constinit const TFrameProc<VnServiceParam> VnUnlockHeroProc = FrameProcOf<CUnlockHero>("VnUnlockHero");
