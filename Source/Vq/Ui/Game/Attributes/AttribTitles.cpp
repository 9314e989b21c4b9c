// The page of the player's titles, the best first. He can show one of them to others.
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Char/CharData.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Const/ConstChar.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlProgress.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Attributes/Assets.h"
#include "Vq/Ui/Game/Attributes/AttribPages.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Status/GmCtlBadgeList.h"

namespace {

bool IsFinished(const CharTitleProgress& title) { return title.nextThreshold == UINT32_MAX; }

struct Way {
    uint32_t done, length;

    float GetFraction() const { return static_cast<float>(done) / static_cast<float>(length); }
};
// The progress to the next tier or, for titles counted in tenths of a per cent, to the whole.
Way GetWay(const CharTitleProgress& title) {
    constexpr uint32_t whole = 1000;
    if (title.flags & CHAR_TITLE_FLAG_TENTHS) return {std::min(title.value, whole), whole};
    if (IsFinished(title) || title.nextThreshold <= title.threshold) return {1, 1};
    const uint32_t length = title.nextThreshold - title.threshold;
    return {std::min(title.value - std::min(title.value, title.threshold), length), length};
}

// Sorts finished titles first, then those with the highest tier; titles without a tier come last.
bool ComesBefore(uint32_t a, uint32_t b) {
    const auto getPlace = [](uint32_t id) {
        const CharTitleProgress& title = CharCliTitleGet(id).progress;
        const uint32_t tier = CharCliTitleGetTier(title.tier).value;
        const uint32_t kind = tier ? title.flags & CHAR_TITLE_FLAG_TENTHS : 2;
        return std::tuple(!IsFinished(title), kind, ~tier, -GetWay(title).GetFraction());
    };
    return getPlace(a) < getPlace(b);
}

CodedView GetPlainName(uint32_t title) { return TextEncodeId(ConstTitleGetClientData(title).name); }

class CTitleTip final : public UiTip {
public:
    explicit CTitleTip(uint32_t title) : m_title(title) {}

    CodedString GetText() override {
        const CharTitle& title = CharCliTitleGet(m_title);
        const CharTitleProgress& progress = title.progress;
        // The names of the tiers may arrive later.
        const auto getName = [](uint32_t tier) {
            const CodedView name = CharCliTitleGetTier(tier).name;
            return name.IsEmpty() ? TextEncodeId(TEXT_ID_EMPTY) : name;
        };
        if (IsFinished(progress))
            return CodedString(
                TextEncodeId(TEXT_TITLE_FINISHED, getName(progress.tier), GetPlainName(m_title)));
        CodedString text(TextEncodeFromCoded(title.tipFormat, getName(progress.nextTier),
                                             CharFormatTitleValue(progress.flags, progress.nextThreshold)));
        if (progress.threshold && progress.tier < progress.displayTier) {
            TextAppendId(text, TEXT_PARAGRAPH);
            TextAppendId(text, TEXT_TITLE_SHOWN_FROM, getName(progress.displayTier));
        }
        return text;
    }
    bool OnMessage(FrameMsg& msg) override {
        bool isOther = false;
        msg.On(UI_MSG_TITLE_CHANGED, [&](uint32_t title) { isOther = title == m_title; });
        return isOther;
    }
    TArray<FrameMsgId> GetMessages() override { return {&UI_MSG_TITLE_CHANGED}; }

private:
    const uint32_t m_title;
};

class CTitleRow final : public CAttribPageRow {
    enum { CHECK, BAR, NAME, BADGES };

public:
    void OnFrameMouseDown(const FrameMsgMouse& mouse) override {
        if (mouse.button == MOUSE_LEFT && FrameIsShown(Child(CHECK))) CtlBtnClick(Child(CHECK));
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CHECK, CTL_BTN_NOTIFY_CLICKED,
                  [&] { CtlBtnIsChecked(Child(CHECK)) ? CharCliTitleDisplay(GetId()) : CharCliTitleHide(); });
    }

private:
    void BuildRow() override {
        Create(CHECK, UiCtlBtnProc(),
               FRAME_STYLE_MEASURED | CTL_BTN_STYLE_CHECK | CTL_BTN_STYLE_CLICK_ON_PRESS);
        UiCtlProgressStatSetSkin(Create(BAR, UiCtlProgressStatProc(), FRAME_STYLE_MEASURED),
                                 UI_STAT_SKIN_STANDING);
        AddText(NAME, TEXT_ID_EMPTY);
        const FrameId badges = Create(BADGES, GmCtlBadgeListProc(0u));
        FrameSendMsg(badges, GM_BADGE_LIST_MSG_SET_TIP, {0, TextEncodeId(TEXT_TITLE_BADGE_FIRST)});
        FrameSendMsg(badges, GM_BADGE_LIST_MSG_SET_TIP, {1, TextEncodeId(TEXT_TITLE_BADGE_SECOND)});
        FrameSetTip(m_frame, 0,
                    UiTipFactoryProc([title = GetId()] { return std::make_unique<CTitleTip>(title); }));
        FrameSetTipPlacement(m_frame, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT,
                             {32, 0});
        FrameRegisterMsg(m_frame, UI_MSG_CHAR_DISPLAYED_TITLE);
    }

    void ShowRecord() const override {
        const CharTitle& title = CharCliTitleGet(GetId());
        const CharTitleProgress& progress = title.progress;
        const uint32_t player = MissionCliGetPlayerId();
        // Tier 0 means that no title is shown.
        const bool canShow = progress.tier && progress.tier >= progress.displayTier;
        CtlBtnSetChecked(Child(CHECK), canShow && CharCliPlayerGetTitle(player) == progress.tier);
        FrameShow(Child(CHECK), canShow);

        const Way way = GetWay(progress);
        CtlProgressSetMax(Child(BAR), way.length);
        CtlProgressSetCurr(Child(BAR), way.done);
        const bool hasGoal = (progress.flags & TITLE_KINDS) == CHAR_TITLE_FLAG_GOAL;
        const uint32_t goal = IsFinished(progress) ? progress.threshold : progress.nextThreshold;
        CtlProgressSetCodedText(
            Child(BAR), TextEncodeFromCoded(title.progressFormat,
                                            hasGoal ? TextEncodeId(TEXT_TITLE_GOAL, progress.value, goal)
                                                    : CharFormatTitleValue(progress.flags, progress.value)));

        const auto sex = static_cast<ECharSex>(
            CharDataAppearanceGet(CHAR_APPEARANCE_SEX, CharCliPlayerGetData(player).appearance));
        CtlTextSetCodedText(Child(NAME), CharCliTitleGetTier(progress.tier).value
                                             ? CharCliTitleGetText(progress.tier, sex, true)
                                             : TextEncodeId(TEXT_TITLE_NO_TIER, GetPlainName(GetId())));
        FrameSendMsg(Child(BADGES), GM_BADGE_LIST_MSG_SET_BADGES, progress.badgeBits & KNOWN_BADGES);
    }

    void OnRowMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_CHAR_DISPLAYED_TITLE, [&](const UiPlayerTitle& title) {
            if (title.player == MissionCliGetPlayerId()) ShowRecord();
        });
    }

    void ArrangeRow(CFrameMargins& margins) override {
        margins.Place(Child(CHECK), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X);
        constexpr float badgeSide = 18, gap = 2;
        const float badges = FrameMeasure(Child(BADGES), {0, badgeSide}).x;
        const float room = std::max(margins.GetRect().Width() - badges - gap, 0.0f);
        const RectF name =
            margins.Place(Child(NAME), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_Y,
                          {.width = FrameAtMost(room)});
        if (!margins.IsMeasuring())
            FrameSetPosSize(Child(BADGES), {name.x1 + gap, name.y1 - badgeSide}, {badges, badgeSide});
        margins.PlaceRow(Child(BAR));
    }

    static constexpr uint32_t TITLE_KINDS = CHAR_TITLE_FLAG_TENTHS | CHAR_TITLE_FLAG_GOAL,
                              KNOWN_BADGES = CHAR_BADGE_FIRST_RULE | CHAR_BADGE_SECOND_RULE;
};
constinit const TFrameProc<uint32_t> TitleRowProc = FrameProcOf<CTitleRow>("AttribTitleRow");

class CTitlesPage final : public CAttribRowPage {
public:
    void OnFrameCreate() {
        CAttribRowPage::OnFrameCreate();
        FrameRegisterMsg(m_frame, UI_MSG_TITLE_CHANGED);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_TITLE_CHANGED, [&] { List(); });
    }

private:
    void List() const override {
        TArray<uint32_t> titles;
        for (uint32_t title = 0; title < CHAR_TITLES; ++title)
            if (CharCliTitleGet(title).progress.value) titles.Add(title);
        std::ranges::stable_sort(titles, ComesBefore);
        Follow(titles, TitleRowProc);
    }
};

}  // namespace

constinit const TFrameProc<> AttribPageTitlesProc = FrameProcOf<CTitlesPage>("AttribPageTitles");
