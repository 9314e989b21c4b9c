#include "Vq/Ui/Game/Party/PtSearchLists.h"

#include "Base/Rtl/Find.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Party/Cli/PartyCli.h"
#include "Vq/Ui/Game/Party/Assets.h"
#include "Vq/Ui/Game/Party/PtSearchPage.h"
#include "Vq/Ui/Game/Status/GmAgentLabel.h"

namespace {

// The row of a hero or henchman who could join.
class CCandidateRow : public CGmListRow {
    enum { NAME, IN_PARTY };

public:
    void OnFrameGetInsets(FrameInsets& insets) override { insets = {0, 2, 0, 2}; }
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override { desired = {available.x, 20}; }
    void Arrange(CFrameMargins& margins) override {
        margins.Shrink(4, FRAME_MARGINS_LEFT | FRAME_MARGINS_RIGHT);
        if (FrameIsShown(Child(IN_PARTY)))
            margins.Place(Child(IN_PARTY),
                          FRAME_MARGINS_RIGHT | FRAME_MARGINS_CENTER | FRAME_MARGINS_CONSUME_X);
        margins.Place(Child(NAME), FRAME_MARGINS_FILL_X | FRAME_MARGINS_CENTER);
    }

protected:
    void Show(CodedView professions, CodedView name, bool isInParty) const {
        CtlTextSetCodedText(Child(NAME), TextEncodeId(TEXT_PT_MEMBER, professions, name));
        FrameShow(Child(IN_PARTY), isInParty);
        FrameInvalidateLayout(m_frame);
        GmCtlRowSetGrey(m_frame, isInParty);
    }

private:
    void Build() override {
        constexpr uint32_t styles = CTLTEXT_STYLE_SINGLE_LINE | FRAME_STYLE_PARENT_LAYOUT;
        GmCtlRowSetTitle(m_frame, AddText(NAME, TEXT_ID_EMPTY, {.styles = styles}));
        GmCtlRowSetTitle(m_frame, AddText(IN_PARTY, TEXT_PT_IN_PARTY, {.styles = styles}));
    }
};

class CHeroCandidateRow final : public CCandidateRow {
    void Refresh() override {
        const CharHeroData* hero = CharCliHeroFindByHero(GetId());
        if (!hero) return;
        Show(GmPosseProfessionText({hero->primary, hero->secondary, hero->level}),
             hero->name.IsEmpty() ? TextEncodeId(ConstHeroGetClientData(hero->hero).name)
                                  : TextEncodeId(TEXT_ID_LITERAL, hero->name.View()),
             FindBy(CharCliGetHeroes(), &CharHero::hero, hero->hero));
    }
};
constinit const TFrameProc<uint32_t> HeroCandidateRowProc = FrameProcOf<CHeroCandidateRow>("PtSearchHero");

class CHenchmanCandidateRow final : public CCandidateRow {
    void Refresh() override {
        Show(GmPosseAgentProfessionText(GetId(), true), CharCliAgentGetName(GetId()),
             PartyCliFindHenchman(PARTY_OWN, GetId()));
    }
};
constinit const TFrameProc<uint32_t> HenchmanCandidateRowProc =
    FrameProcOf<CHenchmanCandidateRow>("PtSearchHenchman");

// New candidates are added at the end, so that the others keep their places.
class CCandidateList : public CPtSearchPage {
protected:
    static constexpr uint32_t STYLES =
        CTL_FRAMELIST_STYLE_SELECT_FIRST | CTL_FRAMELIST_STYLE_SELECT_NEIGHBOUR;

    virtual TArray<uint32_t> GetCandidates() const = 0;

private:
    void Fill(TArray<GmCtlGroup>& groups) override {
        const TArray<uint32_t> candidates = GetCandidates();
        m_ids.RemoveIf([&](uint32_t id) { return !std::ranges::count(candidates, id); });
        for (const uint32_t id : candidates)
            if (!std::ranges::count(m_ids, id)) m_ids.Add(id);
        groups.Add({.ids = m_ids});
    }

    TArray<uint32_t> m_ids;
};

class CHeroList final : public CCandidateList {
public:
    void OnFrameCreate() {
        BuildList(STYLES, HeroCandidateRowProc, UI_MSG_CHAR_HERO_ACTIVATED, UI_MSG_CHAR_HERO_DATA_ADDED,
                  UI_MSG_HERO_REMOVED, UI_MSG_HERO_LOOK_CHANGED, UI_MSG_PARTY_ASSIGNED);
    }

private:
    // The heroes by their primary profession. The player can't choose one who has none.
    TArray<uint32_t> GetCandidates() const override {
        TArray<uint32_t> heroes;
        for (uint32_t profession = CHAR_PROFESSION_NONE + 1; profession < CHAR_PROFESSIONS; ++profession)
            for (const CharHeroData& hero : CharCliGetHeroPool())
                if (hero.primary == profession) heroes.Add(hero.hero);
        return heroes;
    }
};

class CHenchmanList final : public CCandidateList {
public:
    void OnFrameCreate() {
        BuildList(STYLES, HenchmanCandidateRowProc, UI_MSG_CHAR_HENCHMAN_AVAILABLE,
                  UI_MSG_CHAR_HENCHMAN_UNAVAILABLE, UI_MSG_PARTY_ASSIGNED, UI_MSG_PARTY_HENCHMAN_ADDED,
                  UI_MSG_PARTY_HENCHMAN_REMOVED, UI_MSG_PARTY_HENCHMEN_CLEARED, UI_MSG_CHAR_NAME);
    }

private:
    TArray<uint32_t> GetCandidates() const override { return TArray<uint32_t>(CharCliGetHenchmenForHire()); }
};

}  // namespace

constinit const TFrameProc<> PtSearchHeroListProc = FrameProcOf<CHeroList>("PtSearchHeroList");
constinit const TFrameProc<> PtSearchHenchmanListProc = FrameProcOf<CHenchmanList>("PtSearchHenchmanList");
