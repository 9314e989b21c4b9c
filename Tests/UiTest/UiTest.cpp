// The driver's life, its time, and what surrounds the window.
#include "Tests/UiTest/UiTest.h"

#include <dlfcn.h>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Random.h"
#include "Engine/Frame/Input/IFrameInput.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/TextDecoder.h"
#include "Tests/UiTest/UiStage.h"
#include "Tests/UiTest/UiTexts.h"

static constexpr uint32_t LATE_TEXT_STEPS = 4;
// Errors may come from workers too.
static std::mutex s_errorsMutex;

UiTest::UiTest(const UiTestDesc& desc) {
    Watch();
    m_stage = std::make_unique<CUiStage>(desc);
    m_step = [this](uint32_t ms) { m_stage->Step(ms); };
}

UiTest::UiTest(std::function<void(uint32_t ms)> step) : m_step(std::move(step)) { Watch(); }

void UiTest::Watch() {
    m_logSink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        const std::scoped_lock lock(s_errorsMutex);
        if (severity >= LOG_ERROR) m_errors.emplace_back(line);
    });
    m_texts = std::make_unique<CUiTexts>();
    IFrameSetNotifyObserver([this](const FrameNotifyMsg& notify) {
        for (const auto& spy : m_notifySpies) spy(notify);
    });
}

UiTest::~UiTest() {
    while (!m_opened.IsEmpty()) FrameDestroy(m_opened.Pop());
    if (m_stage)
        for (const Frame& frame : IFrameGetRoot().children)
            if (!m_stage->IsOwn(frame.id))
                ADD_FAILURE() << "The frame " << FrameGetPath(frame.id) << " is left over";
    if (m_hasLateTexts) TextHoldDecodes(false);
    TextSetStretch(0);
    IFrameSetNotifyObserver(nullptr);
    m_texts.reset();
    m_stage.reset();
    LogRemoveSink(m_logSink);
    for (const std::string& error : m_errors) ADD_FAILURE() << "In the log: " << error;
}

std::vector<std::string> UiTest::TakeErrors(std::string_view words) {
    const std::scoped_lock lock(s_errorsMutex);
    std::vector<std::string> taken, kept;
    for (std::string& error : m_errors)
        (error.find(words) == error.npos ? kept : taken).push_back(std::move(error));
    m_errors = std::move(kept);
    return taken;
}

void UiTest::ExpectError(std::string_view words) {
    if (TakeErrors(words).empty()) ADD_FAILURE() << "No error in the log says \"" << words << '"';
}

UiTarget UiTest::Open(const FrameRecipe& recipe, uint32_t styles) {
    const FrameId frame = FrameCreate({}, styles, 0, recipe);
    m_opened.Add(frame);
    if (FrameIsValid(frame) && FrameGetPlacement(frame) == FramePlacement())
        FrameSetPos(frame,
                    FrameSnapPointToPixel((FrameGetScreenSize() - FrameMeasureUnbounded(frame)) * 0.5f));
    Step();
    return {*this, frame};
}

UiTarget UiTest::Open(const FrameRecipe& recipe, const RectF& rect, uint32_t styles) {
    const FrameId frame = FrameCreate({}, styles, 0, recipe);
    m_opened.Add(frame);
    FrameSetPosSize(frame, IFrameRectGetCorner(rect), rect.Size());
    Step();
    return {*this, frame};
}

void UiTest::Step(uint32_t ms) {
    if (m_hasLateTexts && ++m_stepCount % LATE_TEXT_STEPS == 0) {
        TextHoldDecodes(false);
        TextHoldDecodes(true);
    }
    m_step(ms);
    m_texts->Purge();
}

// A step's update may make frames, such as a tip, which only the next lays out.
void UiTest::Settle() {
    for (uint32_t step = 0; step < (m_hasLateTexts ? 3 * LATE_TEXT_STEPS : 2); ++step) StepUntilRendered();
}

// After long steps the engine's smoothed time is ahead, and it skips short ones until they have caught up.
void UiTest::StepUntilRendered() {
    constexpr uint32_t patience = 1000;
    bool isRendered = false;
    const FrameSubscription onRender = FrameSubscribe(FRAME_MSG_RENDER, [&] { isRendered = true; });
    for (uint32_t step = 0; step < patience && !isRendered; ++step) Step(1);
}

void UiTest::Wait(float seconds) {
    for (uint32_t left = MathRoundToUnsigned(seconds * 1000); left;) {
        const uint32_t ms = std::min(left, STEP_MS);
        Step(ms);
        left -= ms;
    }
}

bool UiTest::WaitFor(const std::function<bool()>& condition, float seconds) {
    for (uint32_t ms = 0; !condition(); ms += STEP_MS) {
        if (static_cast<float>(ms) >= seconds * 1000) {
            ADD_FAILURE() << "It didn't come true in " << seconds << " s:\n" << Dump();
            return false;
        }
        Step();
    }
    return true;
}

std::u16string UiTest::Decode(CodedView coded) {
    const CodedString kept(coded);
    std::optional<std::u16string> result;
    CTextDecoding decoding;
    decoding.Decode(kept, [&](std::u16string_view text) { result = text; });
    WaitFor([&] { return result.has_value(); });
    return result.value_or(u"");
}

void UiTest::Resize(Coord2u pixels) {
    m_stage ? m_stage->Resize(pixels) : InputPost(INPUT_WINDOW_SIZE, pixels);
    Step();
}

void UiTest::SetDpi(uint32_t dpi) {
    InputPost(INPUT_WINDOW_DPI, {dpi, dpi});
    Step();
}

void UiTest::SetLanguage(ETextLanguage language) {
    TextSetLanguage(language);
    FrameSetLanguage(language);
    Step();
}

void UiTest::LateTexts() {
    m_hasLateTexts = true;
    TextHoldDecodes(true);
}

void UiTest::LongTexts() {
    m_hasLongTexts = true;
    TextSetStretch(40);
}

void UiTest::Monkey(uint32_t seed, uint32_t steps) {
    CContextRandom random(seed);
    for (uint32_t step = 0; step < steps; ++step)
        PlayAtRandom([&](uint32_t count) { return random.GetUnsigned() % count; });
    ReleaseAll();
}

CImage UiTest::Picture() {
    Settle();
    CImage image(GR_FORMAT_ARGB8888, EventGetLastWindowSize(), 1);
    const FrameSubscription onEnd = FrameSubscribe(FRAME_MSG_END_FRAME, [&] { GrDeviceReadBack(image); });
    StepUntilRendered();
    return image;
}

std::string UiNameOf(FrameMsgId message) {
    Dl_info symbol = {};
    if (!dladdr(message, &symbol) || !symbol.dli_sname) return "?";
    std::string_view name = symbol.dli_sname;
    name = name.substr(0, name.find("B5cxx11"));  // the compiler's mark, where a std::string is in its type
    for (const std::string_view kind : {"_NOTIFY_", "_MSG_"})
        if (const size_t at = name.find(kind); at != name.npos)
            return std::string(name.substr(at + kind.size()));
    return std::string(name);
}
