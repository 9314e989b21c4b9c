// The guild's history, the latest events first. There may be thousands, so they are listed in parts, and only
// as many as the player has scrolled to.
#include "Base/Os/Calendar.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Guild/Cli/GuildCli.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlRow.h"
#include "Vq/Ui/Game/Controls/GmListFollow.h"
#include "Vq/Ui/Game/Guild/Assets.h"
#include "Vq/Ui/Game/Guild/GuildPages.h"

namespace {

constexpr uint32_t EVENTS_PER_PART = 50;

class CPart final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlTextMlProc(); }

    void OnFrameCreate(uint32_t part) {
        m_first = part * EVENTS_PER_PART;
        Show();
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_CTL_ROW_MSG_REFRESH, [&] { Show(); });
    }

private:
    // Shows events that have been added to this part. Events are never removed.
    void Show() {
        const uint32_t before = m_end;
        m_end = std::max(m_end, m_first);
        while (m_end < m_first + EVENTS_PER_PART && GuildCliGetEvent(m_end)) ++m_end;
        if (m_end == before) return;
        CodedString text(TextEncodeId(TEXT_ID_EMPTY));
        for (uint32_t index = m_end; index-- > m_first;) {
            const GuildEvent& event = *GuildCliGetEvent(index);
            TextAppendId(text, TEXT_GUILD_EVENT,
                         ConstTimeFormatDateShort(OsTimeFromPackedDate(event.date), false), event.text);
            if (index > m_first) TextAppendId(text, TEXT_ID_LINE_BREAK);
        }
        CtlTextMlSetCodedText(m_frame, text);
    }

    uint32_t m_first = 0, m_end = 0;
};
constinit const TFrameProc<uint32_t> PartProc = FrameProcOf<CPart>("GuildHistoryPart");

class CHistory final : public CUiPanel {
    enum { TITLE, EVENTS };

public:
    void OnFrameCreate() {
        AddText(TITLE, TEXT_GUILD_HISTORY, {.textStyle = TEXT_STYLE_HEADER2});
        AddList(EVENTS, FRAME_STYLE_PARENT_LAYOUT);
        FrameRegisterMsg(m_frame, UI_MSG_GUILD_HISTORY_ADD, FRAME_MSG_RENDER);
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_GUILD_HISTORY_ADD, [&](const GuildEvent*) { m_isStale = true; });
    }
    // Lists once for each picture, since many events may arrive at once.
    void OnFrameRender(const FrameMsgRender&) override {
        if (!FrameIsVisible(m_frame)) return;
        if (std::exchange(m_isStale, false)) return List();
        m_isStale = m_partCount < GetPartCount() && IsNearEnd();
        if (m_isStale) ++m_partCount;
    }
    void Arrange(CFrameMargins& margins) override {
        margins.PlaceRow(Child(TITLE));
        margins.Place(Child(EVENTS), FRAME_MARGINS_FILL);
    }

private:
    uint32_t GetPartCount() {
        while (GuildCliGetEvent(m_eventCount)) ++m_eventCount;
        return (m_eventCount + EVENTS_PER_PART - 1) / EVENTS_PER_PART;
    }
    bool IsNearEnd() const {
        const CtlViewScrollData scroll = CtlViewGetScrollDataV(Child(EVENTS));
        return scroll.position + 2 * static_cast<int32_t>(scroll.page) >= scroll.range.max;
    }
    void List() {
        TArray<uint32_t> parts;
        for (uint32_t part = GetPartCount(); part-- > 0 && parts.Count() < m_partCount;) parts.Add(part);
        GmListFollow(Child(EVENTS), parts, PartProc);
    }

    bool m_isStale = true;
    uint32_t m_eventCount = 0, m_partCount = 1;
};

}  // namespace

constinit const TFrameProc<> GuildHistoryProc = FrameProcOf<CHistory>("GuildHistory");
