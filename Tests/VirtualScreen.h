// A screen with a window manager for tests that open windows and drive them from outside. Each test program
// gets one of its own, so tests run side by side without taking each other's keyboard.
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <stdlib.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <initializer_list>
#include <string>

#include "Base/Rtl/Assert.h"

class VirtualScreen {
public:
    // DISPLAY names the screen from the first call on. It ends with the program.
    static void Open() { Get(); }
    // Has the window manager answer later.
    static void HoldManager(uint32_t ms) {
        const std::string id = std::to_string(Get().m_manager);
        Run("kill -STOP " + id + "; (sleep " + std::to_string(ms / 1000.0) + "; kill -CONT " + id + ") &");
    }

    // A shell command, such as "xdotool key a". Its end doesn't mean that the events have arrived.
    static void Run(const std::string& command) { ASSERT(!system(command.c_str())); }

private:
    static const VirtualScreen& Get() {
        static const VirtualScreen s_screen;
        return s_screen;
    }

    VirtualScreen() {
        int ready[2];
        ASSERT(!pipe(ready));
        m_server = Start({"Xvfb", "-displayfd", std::to_string(ready[1]), "-screen", "0", "1280x800x24",
                          "-noreset", "-nolisten", "tcp"});
        close(ready[1]);
        std::string display = ":";
        for (char c; read(ready[0], &c, 1) == 1 && c != '\n';) display += c;
        close(ready[0]);
        ASSERT(display.size() > 1);
        setenv("DISPLAY", display.c_str(), true);
        setenv("LC_ALL", "C.UTF-8", true);  // xdotool types what its locale knows
        // Without animations: as long as one runs, a window isn't where it will be.
        m_manager = Start({"bash", "-c",
                           "exec openbox --sm-disable --config-file "
                           "<(sed 's/animateIconify>yes/animateIconify>no/' /etc/xdg/openbox/rc.xml)"});
        // Only a running window manager can tell the number of desktops.
        for (int tries = 0; system("xdotool get_num_desktops >/dev/null 2>&1"); ++tries) {
            ASSERT(tries < 3000);
            usleep(20'000);
        }
    }
    ~VirtualScreen() {
        for (const pid_t process : {m_manager, m_server}) {
            kill(process, SIGKILL);
            waitpid(process, nullptr, 0);
        }
    }

    static pid_t Start(std::initializer_list<std::string> command) {
        const pid_t parent = getpid();
        const pid_t process = fork();
        if (process) return process;
        // Ends with the test, however that ends.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        if (getppid() != parent) _exit(1);
        const char* arguments[16] = {};
        size_t count = 0;
        for (const std::string& argument : command) arguments[count++] = argument.c_str();
        const int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDOUT_FILENO);
        dup2(nowhere, STDERR_FILENO);
        execvp(arguments[0], const_cast<char**>(arguments));
        _exit(127);
    }

    pid_t m_server, m_manager;
};
