// The first three steps, in which the player picks a card: chapter, profession and sex.
#include "Vq/Const/ConstMission.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Figure/UiChModel.h"
#include "Vq/Ui/Figure/UiChPortrait.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Create/CrPanels.h"

namespace {

class CCardStep : public CFrameClass {
public:
    void OnFrameShow(bool show) override {
        if (show) FrameSendMsg(Child(CARDS), UI_CARD_MSG_RESTART_INTRO);
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CARDS, UI_CARD_NOTIFY_SELECTED, [&](const UiCardChoice& choice) {
            Choose(choice.index);
            if (choice.isActivated) FrameNotify(m_frame, CR_NOTIFY_STEP_DONE);
        });
    }

protected:
    enum : uint32_t { CARDS, OWN_CHILDREN };

    virtual void Choose(uint32_t card) = 0;

    FrameId CreateCards(const UiCardSelectParams& params) const {
        FrameDestroy(Child(CARDS));
        const FrameId cards = Create(CARDS, UiCardSelectProc(params), 0, u"Cards");
        FrameSetLayer(cards, -1);
        FrameSetTextStyle(cards, TEXT_STYLE_BANNER_SUB);
        FrameSetForm(m_frame, m_form);
        return cards;
    }

    CrContext* m_context = nullptr;
    std::u16string_view m_form = u"CharCreate-Cards";
};

class CrChapter final : public CCardStep {
public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        const FrameId cards = CreateCards({.cardSize = {0.5f, 0.5f}, .bulge = 0.5f, .visibleCards = 5});
        uint32_t card = 0;
        for (const PictureAsset& picture : {PICTURE_CHAPTER_1, PICTURE_CHAPTER_2, PICTURE_CHAPTER_3}) {
            UiCardSelectAdd(cards, {UiCardCreateMaterial(picture)});
            UiCardSelectSetText(cards, card, TextEncodeId(ConstChapterGetNameText(card + 1)));
            ++card;
        }
        UiCardSelectSetSelection(cards, card - 1);
        m_context->SetChapter(card);
    }

private:
    void Choose(uint32_t card) override {
        // Another click on the selected card must not reset the profession.
        if (card + 1 != m_context->GetChapter()) m_context->SetChapter(card + 1);
    }
};

constexpr struct {
    const PictureAsset& picture;
    TextId description;
} s_professions[CHAR_PROFESSIONS - 1] = {
    {PICTURE_CARD_MASON, TEXT_ABOUT_MASON.id},
    {PICTURE_CARD_DROVER, TEXT_ABOUT_DROVER.id},
    {PICTURE_CARD_GLAZIER, TEXT_ABOUT_GLAZIER.id},
    {PICTURE_CARD_LAMPLIGHTER, TEXT_ABOUT_LAMPLIGHTER.id},
    {PICTURE_CARD_KILNWRIGHT, TEXT_ABOUT_KILNWRIGHT.id},
    {PICTURE_CARD_WEAVER, TEXT_ABOUT_WEAVER.id},
    {PICTURE_CARD_FOWLER, TEXT_ABOUT_FOWLER.id},
    {PICTURE_CARD_TIDEWARDEN, TEXT_ABOUT_TIDEWARDEN.id},
    {PICTURE_CARD_CUTLER, TEXT_ABOUT_CUTLER.id},
    {PICTURE_CARD_BELLRINGER, TEXT_ABOUT_BELLRINGER.id},
};

class CrProfession final : public CCardStep {
    enum : uint32_t { DESCRIPTION = OWN_CHILDREN, NAME };

public:
    void OnFrameCreate(CrContext* context) {
        m_context = context;
        m_form = u"CharCreate-Profession";
        constexpr uint32_t styles = CTLTEXT_STYLE_CENTER | CTLTEXT_STYLE_VCENTER;
        FrameAddClass(Create(DESCRIPTION, CtlTextProc(), styles | FRAME_STYLE_PARENT_LAYOUT), UiCtlTipProc());
        FrameAddClass(Create(NAME, CtlTextProc(), styles, u"Name"), UiCtlTipProc());
        FrameSetTextStyle(Child(NAME), TEXT_STYLE_HEADER2);
        BuildCards();
        UpdateTexts();
        OnFrameLanguage({TextGetLanguage(), false});
        FrameRegisterMsg(m_frame, CR_MSG_SEX_CHANGED, CR_MSG_CHAPTER_CHANGED, CR_MSG_PROFESSION_CHANGED,
                         FRAME_MSG_LANGUAGE);
    }

    // The description is as large as it needs, which a form can't express.
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        constexpr float bottom = 68;
        const Coord2f size = FrameMeasure(Child(DESCRIPTION), {layout.size.x / 2, layout.size.y});
        FrameSetPosSize(Child(DESCRIPTION), {(layout.size.x - size.x) / 2, bottom}, size);
    }

    // East Asian texts are hard to read along a card's side, so the name is shown apart.
    void OnFrameLanguage(const FrameMsgLanguage& change) override {
        constexpr uint32_t EASTERN[] = {TEXT_LANGUAGE_KOREAN, TEXT_LANGUAGE_CHINESE_TRADITIONAL,
                                        TEXT_LANGUAGE_CHINESE_SIMPLIFIED, TEXT_LANGUAGE_JAPANESE};
        FrameShow(Child(NAME), std::ranges::count(EASTERN, change.language));
    }

    void OnMessage(FrameMsg& msg) override {
        // In some languages a profession's name depends on the sex.
        msg.On(CR_MSG_SEX_CHANGED, [&] {
            BuildCards();
            UpdateTexts();
        });
        msg.On(CR_MSG_CHAPTER_CHANGED, [&] { BuildCards(); });
        msg.On(CR_MSG_PROFESSION_CHANGED, [&] {
            SelectCard();
            UpdateTexts();
        });
    }

private:
    void Choose(uint32_t card) override { m_context->RequestProfession(m_professions[card]); }

    void BuildCards() {
        m_professions.Clear();
        for (uint32_t profession = 1; profession < CHAR_PROFESSIONS; ++profession)
            if (m_context->IsProfessionAllowed(profession)) m_professions.Add(ECharProfession(profession));

        const auto count = static_cast<uint32_t>(m_professions.Count());
        const FrameId cards =
            CreateCards({.cardSize = {0.33296216f, 1.3f}, .bulge = 0.988989f, .visibleCards = count + 2});
        for (uint32_t card = 0; card < count; ++card) {
            const ECharProfession profession = m_professions[card];
            UiCardSelectAdd(cards, {UiCardCreateMaterial(s_professions[profession - 1].picture)});
            UiCardSelectSetText(cards, card, TextEncodeId(ConstCharGetProfessionDescription(profession)),
                                true);
        }
        SelectCard();
    }

    void SelectCard() const {
        for (uint32_t card = 0; card < m_professions.Count(); ++card)
            if (m_professions[card] == m_context->GetWantedProfession())
                UiCardSelectSetSelection(Child(CARDS), card);
    }

    void UpdateTexts() const {
        const ECharProfession profession = m_context->GetProfession();
        const CodedString name(TextEncodeId(ConstCharGetProfessionName(profession)));
        CtlTextSetCodedText(Child(NAME), name);
        CtlTextSetCodedText(Child(DESCRIPTION),
                            TextEncodeId(s_professions[profession - 1].description, name));
    }

    TArray<ECharProfession> m_professions;  // by card
};

// The cards show the character's animated model in either sex.
class CrSex final : public CCardStep {
public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(CrContext* context) {
        m_context = context;
        const FrameId cards = CreateCards({.cardSize = {0.4f, 0.8f}, .endDepth = -0.2f, .visibleCards = 4});
        for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
            const CUiChPortrait& portrait = m_cards[sex].portrait;
            const PictureAsset& fixed = sex ? PICTURE_CARD_WOMAN : PICTURE_CARD_MAN;
            UiCardSelectAdd(cards,
                            {portrait.IsUsable() ? portrait.GetMaterial() : UiCardCreateMaterial(fixed)});
            UiCardSelectSetText(cards, sex, TextEncodeId(sex ? TEXT_CREATE_WOMAN : TEXT_CREATE_MAN));
        }
        UiCardSelectSetSelection(cards, m_context->GetSex());
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE, CR_MSG_PROFESSION_CHANGED, CR_MSG_APPEARANCE_CHANGED,
                         CR_MSG_ITEM_CHANGED);
    }

    void OnMessage(FrameMsg& msg) override {
        const auto markStale = [&] { m_isStale = true; };
        msg.On(CR_MSG_PROFESSION_CHANGED, markStale);
        msg.On(CR_MSG_APPEARANCE_CHANGED, markStale);
        msg.On(CR_MSG_ITEM_CHANGED, markStale);
    }

    void OnFramePrepare(float seconds) override {
        if (!FrameIsVisible(m_frame) || !m_context->GetAppearanceWord()) return;
        if (std::exchange(m_isStale, false)) UpdateModels();
        for (Card& card : m_cards)
            if (card.portrait.IsUsable()) Render(card, seconds);
    }

private:
    struct Card {
        UiChModel figure;
        CUiChPortrait portrait{{256, 512}};
    };

    void Choose(uint32_t card) override { m_context->SetSex(ECharSex(card)); }

    void UpdateModels() {
        for (const ECharSex sex : {CHAR_SEX_MALE, CHAR_SEX_FEMALE}) {
            m_cards[sex].figure.SetComposite(m_context->GetAppearanceWordForSex(sex));
            m_cards[sex].figure.DressStarter(m_context->GetChapter(),
                                             m_context->GetSlotColor(ITEM_EQUIP_HELM));
        }
        CpsUpdatePending();
    }

    void Render(Card& card, float seconds) const {
        constexpr Coord3f EYE = {0, 67.06707f, 1.401402f}, TARGET = {0, 0, 0.700701f};  // from the chest
        constexpr float HALF_WIDTH = 0.1576f;
        card.figure.Update(seconds);
        const std::optional<Coord3f> chest = card.figure.FindLinkPoint(UI_CH_POINT_CHEST);
        if (!chest) return;
        m_lights.Apply(card.figure.GetModels());
        card.portrait.Render(card.figure.GetModels(),
                             {*chest + EYE, *chest + TARGET, HALF_WIDTH, m_backdrop});
    }

    const CUiCharLights m_lights;
    const HGrModel m_backdrop = UiChPortraitCreateBackdrop(PICTURE_CARD_NICHE);
    Card m_cards[CHAR_APPEARANCE_SEXES];
    bool m_isStale = true;
};

}  // namespace

constinit const CrPanelProc CrChapterProc = FrameProcOf<CrChapter>("CrChapter");
constinit const CrPanelProc CrProfessionProc = FrameProcOf<CrProfession>("CrProfession");
constinit const CrPanelProc CrSexProc = FrameProcOf<CrSex>("CrSex");
