#include "Base/Os/Window/MessageBox.h"

#include <SDL2/SDL_messagebox.h>
#include <SDL2/SDL_video.h>
#include <pthread.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <atomic>

#include "Base/Os/Window/Desktop.h"
#include "Base/Rtl/Assert.h"

// SDL shows the box from a process of its own, which leaves its id here, in memory that it shares with us.
constexpr pid_t AWAITED = 0, CLOSED = -1;
static std::atomic<pid_t>* s_process;
static thread_local bool t_isShowing = false;

// That process has all the files that this one has locked. When this one is killed, it must go too, or the
// program couldn't be started again. A box that has been closed doesn't come back when SDL tries another way.
static void TieToProgram() {
    if (!t_isShowing) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    pid_t before = *s_process;
    if (before == CLOSED || !s_process->compare_exchange_strong(before, getpid())) raise(SIGKILL);
}

static std::atomic<pid_t>* Prepare() {
    void* memory =
        mmap(nullptr, sizeof(*s_process), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    ASSERT(memory != MAP_FAILED);
    pthread_atfork(nullptr, nullptr, TieToProgram);
    return new (memory) std::atomic<pid_t>;
}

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

    // In full screen the window keeps the mouse, and the box would never get a click.
    SDL_Window* window = CDesktop::Get() ? CDesktop::Get()->GetSdlWindow() : nullptr;
    const SDL_bool keepsMouse = window ? SDL_GetWindowMouseGrab(window) : SDL_FALSE;
    if (keepsMouse) SDL_SetWindowMouseGrab(window, SDL_FALSE);

    constexpr Uint32 ICONS[] = {SDL_MESSAGEBOX_ERROR, SDL_MESSAGEBOX_WARNING, SDL_MESSAGEBOX_INFORMATION};
    const SDL_MessageBoxData box = {.flags = ICONS[icon] | SDL_MESSAGEBOX_BUTTONS_LEFT_TO_RIGHT,
                                    .window = window,
                                    .title = caption.c_str(),
                                    .message = text.c_str(),
                                    .numbuttons = static_cast<int>(described.Count()),
                                    .buttons = described.data(),
                                    .colorScheme = nullptr};
    if (!s_process) s_process = Prepare();
    *s_process = AWAITED;
    int pressed = -1;
    t_isShowing = true;
    const bool isShown = SDL_ShowMessageBox(&box, &pressed) == 0;
    t_isShowing = false;
    if (keepsMouse) SDL_SetWindowMouseGrab(window, SDL_TRUE);
    *s_process = CLOSED;
    if (!isShown) return {};
    return pressed < 0 ? buttons.size() - 1 : static_cast<size_t>(pressed);
}

void WindowCloseMessageBox() {
    const pid_t process = s_process ? s_process->exchange(CLOSED) : CLOSED;
    if (process > 0) kill(process, SIGKILL);
}
