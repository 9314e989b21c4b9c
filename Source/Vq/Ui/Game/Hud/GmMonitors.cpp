#include "Vq/Ui/Game/Hud/GmMonitors.h"

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameNonclient.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Device/GrPerf.h"
#include "Engine/Sound/Snd.h"
#include "Net/Conn/MsgPerf.h"
#include "Vq/Ui/Controls/UiCtlDisplay.h"
#include "Vq/Ui/Controls/UiCtlDlg.h"
#include "Vq/Ui/Controls/UiCtlList.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Hud/Assets.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Msg/UiMsgGame.h"
#include "Vq/Ui/Msg/UiMsgHud.h"

namespace {

// The columns, as shares of the row's width.
constexpr struct {
    float start, width;
} COLUMNS[] = {{0, 0.085f}, {0.1f, 0.335f}, {0.45f, 0.16f}, {0.625f, 0.39f}};
using RowTexts = std::array<CodedView, std::size(COLUMNS)>;
constexpr TFrameMsg<RowTexts> ROW_MSG_SET;

CodedView Literal(std::u16string_view text) { return TextEncodeId(TEXT_ID_LITERAL, text); }

class CRow final : public CUiPanel {
public:
    void OnFrameCreate(uint32_t color) {
        for (uint32_t column = 0; column < std::size(COLUMNS); ++column)
            FrameIgnoreMouse(AddMarkup(column, CodedView(), {.color = color}));
    }

    // The row never gets lower, or all rows would jump with their texts.
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        for (uint32_t code = 0; const auto& column : COLUMNS)
            m_height = std::max(m_height, FrameMeasure(Child(code++), {column.width * available.x, 0}).y);
        desired = {available.x, m_height};
    }
    void OnFrameLayout(const FrameMsgLayout& layout) override {
        for (uint32_t code = 0; const auto& [start, width] : COLUMNS)
            FrameSetPosSize(Child(code++), {start * layout.size.x, 0},
                            {width * layout.size.x, layout.size.y});
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(ROW_MSG_SET, [&](const RowTexts& texts) {
            for (uint32_t code = 0; const CodedView text : texts) CtlTextMlSetCodedText(Child(code++), text);
        });
    }

private:
    float m_height = 0;
};
constinit const TFrameProc<uint32_t> RowProc = FrameProcOf<CRow>("GmAnimRow");

class CAnimMonitor final : public CUiPanel {
    enum { HEADER, LINE, LIST };

public:
    static FrameRecipe Base(uint32_t& styles) {
        styles |= FRAME_STYLE_POPUP | FRAME_STYLE_HIDDEN;
        return UiCtlDlgProc().WithFlags(UI_CTL_DLG_CLOSE | UI_CTL_DLG_SIZE_X | UI_CTL_DLG_SIZE_Y);
    }

    void OnFrameCreate() {
        FrameSetTitle(m_frame, Literal(u"Animation Monitor"));
        FrameSendMsg(Create(HEADER, RowProc(0xFF80FFFF), FRAME_STYLE_PARENT_LAYOUT), ROW_MSG_SET,
                     {Literal(u"Agent"), Literal(u"Name"), Literal(u"Sequence"), Literal(u"Animation")});
        Create(LINE, UiCtlSeparatorProc());
        AddList(LIST);
        FrameRegisterMsg(m_frame, UI_MSG_ANIM_REPORT, UI_MSG_ANIM_AGENT_GONE);
    }

    void Arrange(CFrameMargins& margins) override {
        for (const uint32_t code : {HEADER, LINE}) margins.PlaceRow(Child(code));
        margins.Place(Child(LIST), FRAME_MARGINS_FILL);
    }
    void OnFrameClose(bool& refuse) override {
        refuse = true;
        FrameShow(m_frame, false);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_MSG_ANIM_REPORT, [&](const UiAnimReport& report) {
            FrameId row = CtlFrameListGetItemFrameId(Child(LIST), report.agent);
            if (!row) {
                row = CtlFrameListAddItem(Child(LIST), 0, report.agent, RowProc(UI_COLOR_WHITE));
                FrameShow(m_frame, true);
            }
            FrameSendMsg(
                row, ROW_MSG_SET,
                {TextEncodeId(TEXT_ID_NUMBER, report.agent), report.name, report.sequence, report.animation});
        });
        msg.On(UI_MSG_ANIM_AGENT_GONE, [&](AgentId agent) {
            if (CtlFrameListGetItemFrameId(Child(LIST), agent)) CtlFrameListDeleteItem(Child(LIST), agent);
            if (CtlFrameListIsEmpty(Child(LIST))) FrameShow(m_frame, false);
        });
    }
};
constinit const TFrameProc<> GmAnimProc = FrameProcOf<CAnimMonitor>("GmAnim");

class CPerf final : public CFrameClass {
public:
    static FrameRecipe Base() { return CtlTextProc(); }

    void OnFrameCreate() {
        const GrPerfSeries series[] = {{u"Sounds", 0xFF00FF00},
                                       {u"Streams", 0xFFFFFF40},
                                       {u"Scripts", 0xFF8080FF},
                                       {u"Memory", 0xFFFF0000},
                                       {u"Cache Misses", 0xFFFF00FF}};
        m_graph = GrPerfGraphCreate(u"Sounds", series, 0, 100);
        CtlTextSetFontFlags(m_frame, GR_FONT_FLAG_SHADOW);
        OnFrameTimer({});
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    }

    void OnFrameTimer(const FrameMsgTimer&) override {
        CtlTextSetCodedText(
            m_frame, TextEncodeId(TEXT_PERF, GrPerfCounterGet(GR_COUNTER_TRIANGLES, GR_PERIOD_LAST_FRAME),
                                  GrPerfCounterGet(GR_COUNTER_FRAMES, GR_PERIOD_LAST_SECOND),
                                  std::max(MsgPerfGetRate(MSG_PERF_IN), MsgPerfGetRate(MSG_PERF_OUT))));
        FrameSetTimer(m_frame, 0, 1);
    }

    void OnFramePrepare(float) override {
        constexpr float megabyte = 1 << 20;
        std::array<float, SND_PERF_DECODES + 1> values;
        for (int kind = 0; float& value : values) value = static_cast<float>(SndGetPerfValue(kind++));
        values[SND_PERF_CACHE_BYTES] /= megabyte;
        GrPerfGraphSetValues(m_graph, values);
    }

private:
    HGrPerfGraph m_graph;
};

}  // namespace

// Later reports reach it by its own subscription.
void GmAnimJoin(IGmView& view) {
    view.On(UI_MSG_ANIM_REPORT, [&](const UiAnimReport& report) {
        if (FrameFindChild(view.frame, u"AnimMonitor")) return;
        const FrameId monitor =
            view.children.Create(CONTROL_ANIM_MONITOR, GmAnimProc(), {.name = u"AnimMonitor"});
        FrameSetForm(view.frame, u"GmView");
        FrameSendMsg(monitor, UI_MSG_ANIM_REPORT, report);
    });
}

constinit const TFrameProc<> GmPerfProc = FrameProcOf<CPerf>("GmPerf");
