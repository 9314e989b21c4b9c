// The frame engine with 40 windows of rows, each with a text and a bar, beside Dear ImGui with the same.
// Neither side has a GPU: both stop when the draws are ready for a driver.
#include <imgui/imgui.h>

#include "Benchmarks/Bench.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameText.h"
#include "Engine/Frame/IFrame.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Tests/Allocations.h"
#include "Tests/Engine/Frame/FrameStage.h"
#include "Tests/NoDriver.h"

namespace {

constexpr uint32_t WINDOWS = 40;
constexpr Coord2u SCREEN = {3840, 4320};  // room for the longest windows, so that every row is drawn
constexpr float WIDTH = 240, ROW_HEIGHT = 16;
constexpr std::u16string_view TEXTS[] = {u"Tempered blade", u"Draught of dawn"};
constexpr TFrameMsg<uint32_t> SET_TEXT;
constexpr TFrameMsg<int, int> COUNT;

class CLabel final : public CFrameClass {
    uint32_t m_text = 0;

public:
    void OnMessage(FrameMsg& msg) override {
        msg.On(SET_TEXT, [&](uint32_t text) {
            m_text = text;
            FrameClearContentLayers(m_frame, FrameContentMask(FRAME_CONTENT_TEXT));
        });
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        FrameAddText(m_frame, TEXTS[m_text], update.clientRect, {FRAME_TEXT_SINGLE_LINE});
    }
};
constinit const TFrameProc<> LabelProc = FrameProcOf<CLabel>("Label");

class CRow final : public CFrameClass {
public:
    enum { LABEL, BAR };
    void OnFrameCreate() {
        Create(LABEL, LabelProc());
        Create(BAR, FrameElementProc());
    }
    void Arrange(CFrameMargins& margins) override {
        margins.Place(Child(BAR), FRAME_MARGINS_RIGHT | FRAME_MARGINS_FILL_Y | FRAME_MARGINS_CONSUME_X,
                      {.width = FrameExactly(80)});
        margins.Place(Child(LABEL), FRAME_MARGINS_FILL);
    }
};
constinit const TFrameProc<> RowProc = FrameProcOf<CRow>("Row");

class CWindow final : public CFrameClass {
    uint32_t m_rowCount = 0;

public:
    static FrameRecipe Base() { return FrameElementProc(); }
    void OnFrameCreate(uint32_t rowCount) {
        for (; m_rowCount < rowCount; ++m_rowCount) Create(m_rowCount, RowProc());
    }
    void Arrange(CFrameMargins& margins) override {
        for (uint32_t row = 0; row < m_rowCount; ++row)
            margins.PlaceRow(Child(row), {.height = FrameExactly(ROW_HEIGHT)});
    }
};
constinit const TFrameProc<uint32_t> WindowProc = FrameProcOf<CWindow>("Window");

template <int LEVEL>
class CCounter final : public CFrameClass {
public:
    static const TFrameProc<> proc;
    static FrameRecipe Base() {
        if constexpr (LEVEL > 1) return CCounter<LEVEL - 1>::proc();
        return {};
    }
    void OnMessage(FrameMsg& msg) override {
        msg.On(COUNT, [](int step, int& count) { count += step; });
    }
};
template <int LEVEL>
constinit const TFrameProc<> CCounter<LEVEL>::proc = FrameProcOf<CCounter>("Counter");

Coord2f GetWindowPosition(uint32_t window) {
    return {static_cast<float>(window) * 88, static_cast<float>(window) * 4};
}

// Returns a label in the middle.
FrameId OpenWindows(CFrameStage& stage, uint32_t rowCount) {
    FrameDestroyChildren(FrameGetRoot());
    for (uint32_t i = 0; i < WINDOWS; ++i)
        FrameSetPosSize(FrameCreate({}, FRAME_STYLE_POPUP, i, WindowProc(rowCount)), GetWindowPosition(i),
                        {WIDTH, ROW_HEIGHT * static_cast<float>(rowCount)});
    for (int i = 0; i < 3; ++i) stage.Step();
    return FrameGetChild(FrameGetChild(FrameGetChild({}, WINDOWS / 2), rowCount / 2), CRow::LABEL);
}

double MeasureImGui(uint32_t rowCount) {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.DisplaySize = {SCREEN.x, SCREEN.y};
    io.Fonts->Build();
    const double seconds = BenchSeconds([&] {
        ImGui::NewFrame();
        for (uint32_t i = 0; i < WINDOWS; ++i) {
            const char name[] = {'w', static_cast<char>('0' + i), 0};
            ImGui::SetNextWindowPos({GetWindowPosition(i).x, GetWindowPosition(i).y});
            ImGui::SetNextWindowSize({WIDTH, (ROW_HEIGHT + 2) * static_cast<float>(rowCount)});
            ImGui::Begin(name, nullptr, ImGuiWindowFlags_NoDecoration);
            for (uint32_t row = 0; row < rowCount; ++row) {
                ImGui::TextUnformatted("Tempered blade");
                ImGui::SameLine();
                ImGui::ProgressBar(0.5f, {80, 12}, "");
            }
            ImGui::End();
        }
        ImGui::Render();
    });
    ImGui::DestroyContext();
    return seconds;
}

// Without a target the render calls return at once, and what is left of a step is the engine's own.
double MeasureWithoutDraws(CFrameStage& stage) {
    GrDeviceSetRenderTarget(GrTextureCreateRenderTarget({4, 4}));
    GrDeviceEndFrame();
    const double seconds = BenchSeconds([&] { stage.Step(); });
    GrDeviceSetRenderTarget({});
    return seconds;
}

void MeasureChangedText(CFrameStage& stage, uint32_t rowCount) {
    const FrameId label = OpenWindows(stage, rowCount);
    uint32_t text = 0;
    const auto [changed, line] = BenchSecondsOfTwo(
        [&] {
            FrameSendMsg(label, SET_TEXT, text ^= 1);
            IFrameContentPass(0);
        },
        [&] {
            TArray<HGrModel> models;
            FrameLayoutText(label, TEXTS[text ^= 1], {0, 0, WIDTH, ROW_HEIGHT}, {FRAME_TEXT_SINGLE_LINE}, {},
                            &models);
        },
        200);
    BenchReport(StrPrintf("One changed text among %u rows, beyond its line", WINDOWS * rowCount),
                (changed - line) * 1e6, "µs", changed / line, "times the line alone");
}

}  // namespace

int main() {
    CNoDriver driver;
    CFrameStage stage(&driver);
    InputPost(INPUT_WINDOW_SIZE, SCREEN);
    OpenWindows(stage, 25);

    const double other = MeasureImGui(25);
    const double idle = BenchSeconds([&] { stage.Step(); }), own = MeasureWithoutDraws(stage);
    BenchReport("Dear ImGui: a frame of 40 windows with 25 rows", other * 1e6, "µs");
    BenchReport("An idle frame, outside the render calls", own * 1e6, "µs", other / own,
                "times the speed of ImGui");
    BenchReport("An idle frame, with them", idle * 1e6, "µs", other / idle, "times the speed of ImGui");
    stage.Step();
    const size_t before = AllocationsGetCount();
    stage.Step();
    BenchReport("Allocations in an idle frame", static_cast<double>(AllocationsGetCount() - before), "");

    const double layout = BenchSeconds([] {
        IFrameRelayoutAll();
        IFrameLayoutPass();
    });
    BenchReport("3,040 frames laid out anew", layout * 1e6, "µs");
    const double rebuilt = BenchSeconds([&] {
        IFrameRelayoutAll();
        stage.Step();
    });
    BenchReport("The same with all models built anew and drawn", rebuilt * 1e6, "µs");

    float x = 0;
    const double move = BenchSeconds([&] {
        for (int i = 0; i < 100; ++i)
            IFrameMouseOnMove({BUTTONS, 0, x = std::fmod(x + 0.0137f, 0.9f), 0.05f, 0, 0});
    });
    BenchReport("A mouse move", move / 100 * 1e6, "µs");

    const FrameId counter = FrameCreate({}, 0, WINDOWS, CCounter<3>::proc());
    const double message = BenchSeconds([&] {
        for (int i = 0; i < 1000; ++i) BenchKeep(FrameSendMsg(counter, COUNT, i));
    });
    BenchReport("A message through three classes", message / 1000 * 1e9, "ns");

    for (const uint32_t rowCount : {25, 250}) MeasureChangedText(stage, rowCount);
}
