#include "Vq/Ui/Widgets/UiNameCreator.h"

#include "Engine/Controls/Basic/CtlImage.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Name/GmName.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/Assets.h"
#include "Vq/Ui/Controls/UiCtlEdit.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Widgets/Assets.h"

namespace {

constexpr uint32_t ROW = FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_Y;

// What differs between the kinds of name.
struct NameRules {
    std::span<const ENameMode> (*getModes)(uint32_t territory);
    uint32_t (*getMask)(ENameMode mode);
    NameLimits (*getLimits)(ENameMode mode);
    NameCheck (*check)(std::u16string_view name, ENameMode mode);
};
constexpr NameRules s_rules[NAME_CREATOR_TYPES] = {
    {GmNameGetModes, GmNameGetRuleMask, GmNameGetLengthLimits, GmNameCheckKind0},
    {GmNameGetModes, GmNameGetRuleMask, GmNameGetLengthLimitsAlt, GmNameCheckKind1},
    {GmNameGetModesType2, GmNameGetRuleMaskType2, GmNameGetLengthLimitsType2, GmNameCheckKind2},
};

// The rules of each line, from the top.
constexpr uint32_t LETTER_RULES = NAME_RULE_FLAG_NO_FOREIGN_CHARS | NAME_RULE_FLAG_NO_DIGITS;
constexpr uint32_t s_nameRuleChecks[] = {NAME_RULE_FLAG_MAXIMUM_CHARS, NAME_RULE_FLAG_MINIMUM_CHARS,
                                         NAME_RULE_FLAG_OWN_SCRIPT,    NAME_RULE_FLAG_TWO_WORDS,
                                         NAME_RULE_FLAG_NO_SPACES,     LETTER_RULES};

// The text for a kept rule has the id after that for a broken one.
CodedView GetRuleText(uint32_t rule, ENameCreatorType type, ENameMode mode, bool isKept) {
    constexpr TextId ownScript[NAME_MODES] = {TEXT_NAME_NEEDS_SIMPLIFIED, TEXT_NAME_NEEDS_TRADITIONAL,
                                              TEXT_ID_NONE, TEXT_NAME_NEEDS_JAPANESE, TEXT_NAME_NEEDS_KOREAN};
    constexpr TextId letters[NAME_MODES] = {TEXT_NAME_ONLY_SIMPLIFIED, TEXT_NAME_ONLY_TRADITIONAL,
                                            TEXT_NAME_ONLY_LATIN, TEXT_NAME_ONLY_JAPANESE,
                                            TEXT_NAME_ONLY_KOREAN};
    const NameLimits limits = s_rules[type].getLimits(mode);
    switch (rule) {
        case NAME_RULE_FLAG_MAXIMUM_CHARS: return TextEncodeId(TEXT_NAME_MAXIMUM.id + isKept, limits.cchMax);
        case NAME_RULE_FLAG_MINIMUM_CHARS: return TextEncodeId(TEXT_NAME_MINIMUM.id + isKept, limits.cchMin);
        case NAME_RULE_FLAG_OWN_SCRIPT: return TextEncodeId(ownScript[mode] + isKept);
        case NAME_RULE_FLAG_TWO_WORDS: return TextEncodeId(TEXT_NAME_TWO_WORDS.id + isKept);
        case NAME_RULE_FLAG_NO_SPACES: return TextEncodeId(TEXT_NAME_NO_SPACES.id + isKept);
    }
    const bool isKoreanTag = type == NAME_CREATOR_GUILD_TAG && mode == NAME_MODE_KOREAN;
    return TextEncodeId((isKoreanTag ? TEXT_NAME_ONLY_KOREAN_TAG.id : letters[mode]) + isKept);
}

class CRuleLine final : public CUiPanel {
    enum { MARK, TEXT };
    enum : uint32_t { IMAGE_TICK = 1, IMAGE_CROSS = 3 };
    static constexpr float MARK_LENGTH = 32, GAP = 6;

public:
    struct Shared {
        HFrameImageList marks = UiArtCreateImageList(PICTURE_LARGE_MARKS);
    };

    void OnFrameCreate() {
        Create(MARK, CtlImageListProc({FrameGetShared<Shared>().marks, IMAGE_CROSS}), FRAME_STYLE_MEASURED);
        AddText(TEXT, CodedView(), {.styles = CTLTEXT_STYLE_VCENTER});
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(MARK), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(MARK_LENGTH), FrameExactly(MARK_LENGTH)});
        margins.Shrink(GAP, FRAME_MARGINS_LEFT);
        margins.Place(Child(TEXT), FRAME_MARGINS_LEFT | FRAME_MARGINS_TOP,
                      {.height = FrameAtLeast(MARK_LENGTH)});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_NAME_RULE_MSG_SET, [&](const UiNameRule& state) {
            CtlImageListSetIndex(Child(MARK), state.isKept ? IMAGE_TICK : IMAGE_CROSS);
            CtlTextSetCodedText(Child(TEXT), state.text);
        });
    }
};

class CNameCreator final : public CUiPanel {
    enum : uint32_t { MODES, EDIT, EXPLANATION, MODES_LABEL, STATUS, FIRST_RULE };
    static constexpr float EDIT_WIDTH = 250;
    static constexpr size_t LONGEST_TYPED =
        32;  // longer than any name, so that the player can see the limit being exceeded

public:
    void OnFrameCreate(ENameCreatorType type) {
        ASSERT(type < NAME_CREATOR_TYPES);
        m_type = type;
        const auto modes = s_rules[type].getModes(static_cast<uint32_t>(NetGameClientGetTerritory()));
        const uint32_t hidden = modes.size() == 1 ? FRAME_STYLE_HIDDEN : 0;
        AddText(MODES_LABEL, TEXT_NAME_MODE_LABEL, {.styles = hidden});
        Create(MODES, UiCtlDropListProc(), FRAME_STYLE_MEASURED | hidden);
        for (const ENameMode mode : modes)
            CtlDropListAddItem(Child(MODES), TextEncodeId(TEXT_NAME_MODE_FIRST.id + mode), mode);
        CtlDropListSelect(Child(MODES), 0);

        Create(EDIT, UiCtlEditProc(),
               FRAME_STYLE_MEASURED | CTL_STYLE_FOCUSABLE | CTL_EDIT_STYLE_ALPHA | CTL_EDIT_STYLE_NUMERIC |
                   CTL_EDIT_STYLE_MULTIWORD | CTL_EDIT_STYLE_ENABLE_IME |
                   (type == NAME_CREATOR_GUILD_TAG ? 0 : CTL_EDIT_STYLE_CAPITALIZE));
        CtlEditSetMaxLength(Child(EDIT), LONGEST_TYPED + 1);
        AddMarkup(STATUS, CodedView());
        AddText(EXPLANATION, CodedView());
        for (uint32_t line = 0; line < std::size(s_nameRuleChecks); ++line)
            Create(FIRST_RULE + line, UiNameRuleLineProc(), FRAME_STYLE_MEASURED);
        Check();
    }

    void OnFrameEnable(bool enable) override {
        for (const FrameId child : CtlGetChildren(m_frame)) FrameEnable(child, enable);
    }
    void OnFrameFocus(bool hasFocus) override {
        if (hasFocus) FrameSetFocus(Child(EDIT));
    }

    void Arrange(CFrameMargins& margins) override {
        const float line = FrameGetFontHeight(m_frame);
        const auto add = [&](uint32_t code, float gap, const FrameMarginsParams& params = {}) {
            if (!FrameIsShown(Child(code))) return;
            margins.Shrink(gap, FRAME_MARGINS_TOP);
            margins.Place(Child(code), ROW, params);
        };
        add(MODES_LABEL, 0);
        add(MODES, 0);
        add(EDIT, FrameIsShown(Child(MODES)) ? line / 4 : 0, {.width = FrameExactly(EDIT_WIDTH)});
        add(STATUS, line / 2);
        add(EXPLANATION, line);
        for (uint32_t rule = 0; rule < std::size(s_nameRuleChecks); ++rule) add(FIRST_RULE + rule, line / 2);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        const auto onChange = [&] {
            Check();
            FrameNotify(m_frame, UI_NAME_CREATOR_NOTIFY_CHANGED);
        };
        notify.On(MODES, CTL_DROPLIST_NOTIFY_SELECTED, onChange);
        notify.On(EDIT, CTL_EDIT_NOTIFY_CHANGED, onChange);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_NAME_CREATOR_MSG_GET_NAME,
               [&](std::u16string& name) { name = CtlEditGetText(Child(EDIT)); });
        msg.On(UI_NAME_CREATOR_MSG_IS_VALID, [&](bool& isValid) { isValid = m_isValid; });
        msg.On(UI_NAME_CREATOR_MSG_DROP_FOCUS, [&] {
            if (FrameHasFocus(Child(EDIT))) FrameSetFocus({});
        });
    }

private:
    void Check() {
        const auto mode =
            CtlDropListGetItemData<ENameMode>(Child(MODES), *CtlDropListGetSelection(Child(MODES)));
        const std::u16string name = CtlEditGetText(Child(EDIT));
        const NameCheck check = s_rules[m_type].check(name, mode);
        m_isValid = !check.failedRuleFlags;

        TArray<uint32_t> offends;
        for (size_t i = 0; i < name.size(); ++i)
            offends.Add(i >= check.marked.size() || check.marked[i] == u'#');
        CtlEditSetCharAttributes(Child(EDIT), offends);
        CtlTextMlSetCodedText(Child(STATUS), GetStatus(check));
        Explain(mode);
        ShowRules(mode, check.failedRuleFlags);
    }

    static CodedView GetStatus(const NameCheck& check) {
        if (check.failedRuleFlags & NAME_RULE_FLAG_MAXIMUM_CHARS) return TextEncodeId(TEXT_NAME_TOO_LONG);
        return check.vacantEnglishCount ? TextEncodeId(TEXT_NAME_ROOM_LEFT, check.vacantEnglishCount)
                                        : TextEncodeId(TEXT_NAME_NO_ROOM_LEFT);
    }

    void Explain(ENameMode mode) {
        const bool hasText = m_type != NAME_CREATOR_GUILD_TAG && mode != NAME_MODE_CHINESE_SIMPLIFIED;
        FrameShow(Child(EXPLANATION), hasText);
        if (hasText)
            CtlTextSetCodedText(Child(EXPLANATION), TextEncodeId(TEXT_NAME_EXPLAIN_TRADITIONAL.id + mode -
                                                                 NAME_MODE_CHINESE_TRADITIONAL));
    }

    void ShowRules(ENameMode mode, uint32_t failedRules) {
        for (uint32_t code = FIRST_RULE; const uint32_t rule : s_nameRuleChecks) {
            const FrameId line = Child(code++);
            const uint32_t applying = rule & s_rules[m_type].getMask(mode);
            const bool isKept = !(applying & failedRules);
            FrameShow(line, applying);
            if (applying)
                FrameSendMsg(line, UI_NAME_RULE_MSG_SET, {GetRuleText(rule, m_type, mode, isKept), isKept});
        }
        FrameInvalidateSize(m_frame);
        FrameInvalidateLayout(m_frame);
    }

    ENameCreatorType m_type = NAME_CREATOR_CHARACTER;
    bool m_isValid = false;
};

}  // namespace

constinit const TFrameProc<ENameCreatorType> UiNameCreatorProc = FrameProcOf<CNameCreator>("UiNameCreator");
constinit const TFrameProc<> UiNameRuleLineProc = FrameProcOf<CRuleLine>("UiNameRuleLine");
