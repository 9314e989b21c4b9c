#include "Base/Os/Window/MessageBox.h"

#include <SDL2/SDL_messagebox.h>
#include <pthread.h>
#include <signal.h>
#include <sys/prctl.h>

#include "Base/Os/Window/Desktop.h"

// SDL shows the box from a process of its own, which has all the files that this one has locked. When this
// one is killed, it must go too, or the program couldn't be started again.
static thread_local bool t_isShowing = false;
static void TieToParent() {
    if (t_isShowing) prctl(PR_SET_PDEATHSIG, SIGKILL);
}

// While the box is open nobody looks for what asks the program to end, so that takes its usual effect.
class CUsualEndings {
public:
    CUsualEndings() {
        for (size_t i = 0; i < std::size(SIGNALS); ++i) m_handlers[i] = signal(SIGNALS[i], SIG_DFL);
    }
    ~CUsualEndings() {
        for (size_t i = 0; i < std::size(SIGNALS); ++i) signal(SIGNALS[i], m_handlers[i]);
    }
    CUsualEndings(const CUsualEndings&) = delete;
    CUsualEndings& operator=(const CUsualEndings&) = delete;

private:
    static constexpr int SIGNALS[] = {SIGINT, SIGTERM, SIGHUP};
    void (*m_handlers[std::size(SIGNALS)])(int);
};

// The desktop breaks no lines.
static void BreakLines(std::string& text) {
    constexpr size_t LINE_BYTES = 80;
    size_t lineStart = 0, lastSpace = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n') lineStart = i + 1;
        if (text[i] == ' ') lastSpace = i;
        if (i >= lineStart + LINE_BYTES && lastSpace > lineStart) {
            text[lastSpace] = '\n';
            lineStart = lastSpace + 1;
        }
    }
}

std::optional<size_t> WindowShowMessageBox(const std::string& caption, std::string text, EMessageBoxIcon icon,
                                           std::span<const char* const> buttons) {
    BreakLines(text);
    TArray<SDL_MessageBoxButtonData> described;
    for (const char* button : buttons) described.Add({0, static_cast<int>(described.Count()), button});
    described[0].flags |= SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT;
    described.Top().flags |= SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT;

    constexpr Uint32 ICONS[] = {SDL_MESSAGEBOX_ERROR, SDL_MESSAGEBOX_WARNING, SDL_MESSAGEBOX_INFORMATION};
    const SDL_MessageBoxData box = {.flags = ICONS[icon] | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                    .window = CDesktop::Get() ? CDesktop::Get()->GetSdlWindow() : nullptr,
                                    .title = caption.c_str(),
                                    .message = text.c_str(),
                                    .numbuttons = static_cast<int>(described.Count()),
                                    .buttons = described.data(),
                                    .colorScheme = nullptr};
    static const int s_isTied = pthread_atfork(nullptr, nullptr, TieToParent);
    static_cast<void>(s_isTied);
    const CUsualEndings endings;
    int pressed = -1;
    t_isShowing = true;
    const bool isShown = SDL_ShowMessageBox(&box, &pressed) == 0;
    t_isShowing = false;
    if (!isShown) return {};
    return pressed < 0 ? buttons.size() - 1 : static_cast<size_t>(pressed);
}
