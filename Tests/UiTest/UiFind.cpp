// Looking at the frames: finding one, and describing all.
#include "Base/Rtl/Str.h"
#include "Tests/UiTest/UiTest.h"
#include "Tests/UiTest/UiTexts.h"

namespace {

bool IsCalled(const Frame& frame, std::string_view name) {
    return !StrCmpI(StrToUtf8(frame.name), name) ||
           std::ranges::any_of(frame.chain.GetProcs(),
                               [&](const FrameProc* proc) { return proc->name == name; });
}

TArray<const Frame*> FollowStep(std::span<const Frame* const> from, std::string_view step) {
    std::string_view rest = step;
    const std::optional<uint32_t> code = StrToUnsigned(rest);
    TArray<const Frame*> found;
    for (const Frame* ancestor : from)
        ForEachDescendant(*ancestor, [&](const Frame& frame) {
            const bool matches = code && rest.empty() ? frame.parent == ancestor && frame.childCode == code
                                                      : IsCalled(frame, step);
            if (matches && !std::ranges::count(found, &frame)) found.Add(&frame);
        });
    return found;
}

std::string DescribeState(const Frame& frame) {
    constexpr std::pair<uint32_t, const char*> words[] = {{FRAME_STATE_HIDDEN, " hidden"},
                                                          {FRAME_STATE_CLIPPED, " clipped"},
                                                          {FRAME_STATE_TRANSPARENT, " transparent"},
                                                          {FRAME_STATE_DISABLED, " disabled"},
                                                          {FRAME_STATE_FOCUS, " focus"},
                                                          {FRAME_STATE_MOUSE_FOCUS, " hovered"}};
    std::string state;
    for (const auto& [bit, word] : words)
        if (frame.HasState(bit)) state += word;
    return state;
}

}  // namespace

TArray<UiTarget> UiTest::FindAll(FrameId under, std::string_view path) {
    Settle();
    TArray<const Frame*> frames;
    if (const Frame* start = IFrameFind(under)) frames.Add(start);
    while (!path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        frames = FollowStep(frames, path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    TArray<UiTarget> found;
    for (const Frame* frame : frames) found.Emplace(*this, frame->id);
    return found;
}

TArray<UiTarget> UiTest::FindAllTexts(std::u16string_view text) {
    Settle();
    TArray<UiTarget> found;
    ForEachDescendant(IFrameGetRoot(), [&](const Frame& frame) {
        if (!IFrameIsVisible(frame)) return;
        const bool isAll = m_texts->GetText(frame) == text;
        for (const CUiTexts::Run* run : m_texts->GetRuns(frame)) {
            if (!isAll && run->text != text) continue;
            const RectF bounds =
                IFrameRectMove(run->bounds, -IFrameRectGetCorner(IFrameRectGetLocal(frame.rects)));
            found.Emplace(*this, frame.id, bounds.Center());
            return;
        }
    });
    return found;
}

UiTarget UiTest::Choose(TArray<UiTarget> found, std::string_view what) {
    const size_t count = found.Count();
    if (count > 1) found.RemoveIf([](FrameId frame) { return !FrameIsVisible(frame); });
    if (found.Count() == 1) return found[0];
    ADD_FAILURE() << count << " frames match \"" << what << "\":\n" << Dump();
    return {*this, IFrameGetInertId()};
}

UiTarget UiTest::Find(std::string_view path) { return Choose(FindAll(FrameGetRoot(), path), path); }
UiTarget UiTest::FindText(std::u16string_view text) { return Choose(FindAllTexts(text), StrToUtf8(text)); }
bool UiTest::Shows(std::string_view path) {
    return std::ranges::any_of(FindAll(FrameGetRoot(), path), FrameIsVisible);
}
bool UiTest::ShowsText(std::u16string_view text) { return !FindAllTexts(text).IsEmpty(); }

UiTarget UiTarget::Find(std::string_view path) const {
    return m_ui->Choose(m_ui->FindAll(m_frame, path), path);
}

std::u16string UiTarget::GetText() const {
    m_ui->Settle();
    const Frame* frame = IFrameFind(m_frame);
    if (!frame) return {};
    std::u16string text = m_ui->m_texts->GetText(*frame);
    if (!text.empty()) return text;
    ForEachDescendant(*frame, [&](const Frame& descendant) {
        const std::u16string line = m_ui->m_texts->GetText(descendant);
        if (!line.empty()) text += text.empty() ? line : u'\n' + line;
    });
    return text;
}

std::string UiTest::Dump() {
    std::string dump;
    ForEachDescendant(IFrameGetRoot(), [&](const Frame& frame) {
        std::string classes;
        for (const FrameProc* proc : frame.chain.GetProcs())
            StrAppendf(classes, "%s%s", classes.empty() ? "" : " ", proc->name);
        const auto [x0, y0, x1, y1] = frame.rects.frame;
        StrAppendf(dump, "%s [%s] %.0f,%.0f %.0fx%.0f%s", FrameGetPath(frame.id), classes, x0, y0, x1 - x0,
                   y1 - y0, DescribeState(frame));
        if (const std::u16string text = m_texts->GetText(frame); !text.empty())
            StrAppendf(dump, " \"%s\"", text);
        dump += '\n';
    });
    return dump;
}
