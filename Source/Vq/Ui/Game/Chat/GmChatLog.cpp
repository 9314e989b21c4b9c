#include "Vq/Ui/Game/Chat/GmChatLog.h"

#include "Base/Os/Locale.h"
#include "Base/Rtl/Format.h"
#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Controls/Scroll/CtlFrameList.h"
#include "Engine/Frame/Input/FrameKey.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/AgentView/Link/AvLink.h"
#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Chat/ChatEdit.h"
#include "Vq/Chat/ChatLog.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Pref/Pref.h"
#include "Vq/Ui/ChatLine/UiChatLine.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Game/Chat/Assets.h"
#include "Vq/Ui/Game/Chat/GmChatText.h"
#include "Vq/Ui/Game/HudBase/GmHudBase.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"
#include "Vq/Ui/Pref/UiPref.h"

namespace {

// The text of one line. The log sets its content, and gets all its notifications.
class CLineFrame final : public CFrameClass {
    static constexpr uint32_t HOVERED_LINK_COLOR = 0xFFFF0000;

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= CTL_TEXTML_STYLE_LINK_ON_PRESS;
        return CtlTextMlProc();
    }

    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        CtlTextMlSetFilter(m_frame, true);
        CtlTextMlSetFontFlags(m_frame, GR_FONT_FLAG_OUTLINE | GR_FONT_FLAG_SHADOW);
        CtlTextMlSetLinkFontFlags(m_frame, GR_FONT_FLAG_OUTLINE | GR_FONT_FLAG_SHADOW);
        CtlTextMlSetLinkHoverColor(m_frame, HOVERED_LINK_COLOR);
    }

    // The height is a whole number, as scroll positions are: the log scrolls by it to keep what the player
    // reads in place.
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        PassOn();
        desired.y = std::ceil(desired.y);
    }

    void OnFrameGetInsets(FrameInsets& insets) override {
        const ETextLanguage language = TextGetLanguage();
        const bool isTall = language == TEXT_LANGUAGE_KOREAN || language == TEXT_LANGUAGE_JAPANESE ||
                            language == TEXT_LANGUAGE_CHINESE_TRADITIONAL ||
                            language == TEXT_LANGUAGE_CHINESE_SIMPLIFIED;
        insets = {12, 0, 0, isTall ? 6.0f : 2.0f};
        Stop();
    }
};
constinit const TFrameProc<> LineProc = FrameProcOf<CLineFrame>("GmChatLogLine");

CodedView GetShownText(const ChatLine& line) {
    constexpr uint32_t timeColor = 0xC8FFFFFF;
    CodedView prefix;
    if (PrefGetFlag(PREF_FLAG_CHAT_TIMESTAMPS))
        prefix = TextEncodeId(TEXT_CHAT_TIME, StrPrintf(u"%u", timeColor),
                              ConstTimeFormatClock(line.time, OsTimeGetFormatFlags()));
    if (line.type == COMM_TYPE_WARNING) prefix = TextConcatId(prefix, TEXT_CHAT_WARNING_PREFIX);
    return TextConcatCoded(prefix, line.text);
}

int32_t GetEnd(const CtlViewScrollData& scroll) {
    return std::max(0, scroll.range.max - static_cast<int32_t>(scroll.page) + 1);
}

class CChatLog final : public CFrameClass {
    enum { VIEW };
    static constexpr float SHOWN_SECONDS = 18.5f, FADE_SECONDS = 2.5f;

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        m_view = Create(VIEW, UiCtlViewProc({0, CtlFrameListProc()}),
                        FRAME_STYLE_FILL_PARENT | CTL_VIEW_STYLE_PAGE_BOTTOM | CTL_VIEW_STYLE_SCROLL_ON_LEFT |
                            CTL_VIEW_STYLE_SCROLL_ALWAYS);
        m_skillCaption.SetCoded(TextEncodeId(TEXT_CHAT_SKILL_TEMPLATE));
        m_equipCaption.SetCoded(TextEncodeId(TEXT_CHAT_EQUIP_TEMPLATE));
        for (uint32_t cursor = 0; const ChatLine* line = ChatLogGetNext(cursor);) Add(*line, true);
        UiChatLineRegister(m_frame);
        FrameRegisterMsg(m_frame, UI_MSG_MARKUP_REFRESH, UI_MSG_PREF_CHANGED);
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        Line& line = m_lines[timer.code];
        line.isOld = true;
        if (!m_isActive) FrameFadeOpacity(line.frame, 1, 0, FADE_SECONDS);
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CTL_FRAMELIST_NOTIFY_ITEM, [&](const FrameNotifyMsg& item) {
            item.On(CTL_TEXTML_NOTIFY_FILTER, [&](std::u16string& text) { MarkUp(item.childCode, text); });
            item.On(CTL_TEXTML_NOTIFY_LINK,
                    [&](const CtlTextMlClick& click) { OnLink(m_lines[item.childCode], click); });
        });
        notify.On(CTL_VIEW_NOTIFY_PAGE_SIZE, [&](const CtlViewPageSize& page) {
            const int32_t end = GetEnd(page.vertical);
            const int32_t oldEnd = std::exchange(m_scrollEnd, end);
            if (!m_isActive || page.vertical.position >= std::min(oldEnd, end))
                CtlViewSetScrollPosV(m_view, end);
        });
    }

    void OnMessage(FrameMsg& msg) override {
        if (const auto line = UiChatLineRead(msg); line && ChatLogIsLogged(line->commType))
            Add({line->commType, TimeGetFileTime(), CodedString(line->text)}, false);
        msg.On(CHAT_LOG_MSG_SET_ACTIVE, [&](bool isActive) { SetActive(isActive); });
        msg.On(UI_MSG_MARKUP_REFRESH, [&] { Refilter(); });
        msg.On(UI_MSG_PREF_CHANGED, [&](const UiPrefFlag& flag) {
            if (flag.pref >= PREF_FLAG_CHAT_HIDE_0 && flag.pref <= PREF_FLAG_CHAT_HIDE_12) ShowLines();
            if (flag.pref != PREF_FLAG_CHAT_TIMESTAMPS) return;
            for (const Line& line : m_lines) CtlTextMlSetCodedText(line.frame, GetShownText(line.said));
        });
    }

private:
    // The line's index is the code of its frame and of its timer.
    struct Line {
        FrameId frame;
        ChatLine said = {};
        bool isOld = false, isEmpty = false;
        TArray<GmChatLink> links = {};
    };

    void Add(const ChatLine& said, bool isOld) {
        const uint32_t code = m_added++ % CHAT_LOG_SIZE;
        if (code == m_lines.Count())
            m_lines.Add({CtlFrameListAddItem(m_view, 0, code, LineProc())});
        else
            MoveToEnd(code);
        Line& line = m_lines[code];
        line = {line.frame, said, isOld};
        CtlTextMlSetColor(line.frame, GmChatGetTextColor(said.type));
        CtlTextMlSetLinkColor(line.frame, GmChatGetNameColor(said.type));
        CtlTextMlSetCodedText(line.frame, GetShownText(said));
        GmSetOpacityAtOnce(line.frame, 1);
        Show(code);
        if (!isOld) FrameRestartTimer(m_frame, code, SHOWN_SECONDS);
    }

    // Keeps the lines in place to which the player has scrolled back.
    void MoveToEnd(uint32_t code) {
        const CtlViewScrollData scroll = CtlViewGetScrollDataV(m_view);
        const FrameId frame = m_lines[code].frame;
        if (m_isActive && FrameIsShown(frame) && scroll.position < GetEnd(scroll))
            CtlViewSetScrollPosV(
                m_view, std::max(0, scroll.position - MathRoundToInt(FrameGetPosSize(frame).size.y)));
        CtlFrameListMoveItem(m_view, code, CTL_FRAMELIST_LAST);
    }

    void Show(uint32_t code) {
        const Line& line = m_lines[code];
        CtlFrameListShowItem(
            m_view, code,
            (m_isActive || !line.isOld) && !line.isEmpty && !ChatLogGetChannelPref(line.said.type));
    }

    void ShowLines() {
        for (uint32_t code = 0; code < m_lines.Count(); ++code) {
            GmSetOpacityAtOnce(m_lines[code].frame, 1);
            Show(code);
        }
    }

    void SetActive(bool isActive) {
        m_isActive = isActive;
        for (const FrameId frame : {m_view, FrameGetChild(m_view, CTL_VIEW_HOLDER), CtlViewGetPage(m_view)})
            GmTakeMouse(frame, isActive);
        if (isActive) FrameSetMouseFlags(m_view, FRAME_MOUSE_FLAG_WHEEL, 0);
        CtlViewSetOption(m_view, isActive);
        ShowLines();
        if (!isActive) CtlViewSetScrollPosV(m_view, m_scrollEnd);
    }

    void MarkUp(uint32_t code, std::u16string& text) {
        if (code >= m_lines.Count()) return;
        Line& line = m_lines[code];
        GmChatMarkup markup = GmChatMarkUp(text, line.said.type, PrefGetChatFilterLevel(),
                                           {m_skillCaption.Get(), m_equipCaption.Get()});
        text = std::move(markup.text);
        line.links = std::move(markup.links);
        if (std::exchange(line.isEmpty, text.empty()) != text.empty()) Show(code);
    }

    void Refilter() {
        for (const Line& line : m_lines) CtlTextMlRefilter(line.frame);
    }

    void OnLink(const Line& line, const CtlTextMlClick& click) {
        if (const uint32_t index = click.linkId - GM_CHAT_LINK_FIRST_TEMPLATE; index < line.links.Count()) {
            const GmChatLink& link = line.links[index];
            return FrameBroadcastMsg(UI_MSG_TEMPLATES_OPEN_CODE, {0, link.type, link.code, link.name});
        }
        if (click.linkId != GM_CHAT_LINK_NAME) return;
        const std::u16string name = CtlTextMlGetLinkText(line.frame, click.linkId);
        const AgentId agent = CharCliPlayerGetAgent(CharCliPlayerFindByName(ChatCopyName(name)));
        if (!click.isDoubleClick || !AvValidate(agent))
            return FrameNotify(m_frame, CHAT_LOG_NOTIFY_WHISPER, name);
        FrameSetFocus({});
        AvSetTarget(agent);
    }

    FrameId m_view;
    TArray<Line> m_lines;
    uint32_t m_added = 0;
    int32_t m_scrollEnd = 0;
    bool m_isActive = false;
    CFrameText m_skillCaption{m_frame, [this] { Refilter(); }},
        m_equipCaption{m_frame, [this] { Refilter(); }};
};

}  // namespace

constinit const TFrameProc<> GmChatLogProc = FrameProcOf<CChatLog>("GmChatLog");
