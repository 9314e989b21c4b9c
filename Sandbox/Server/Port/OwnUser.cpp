#include "Sandbox/Server/Port/OwnUser.h"

#include <fstream>
#include <sstream>

#include "Base/Rtl/Format.h"

namespace {

constexpr char LISTENING[] = "0A", ESTABLISHED[] = "01";
constexpr int LOOKS = 5;

}  // namespace

bool IsOfOwnUser(uint16_t port, uint16_t peerPort) {
    // The system's lists have a row for each end. IPv6 has IPv4's addresses at its own addresses' ends.
    const std::string server = StrPrintf("0100007F:%04X", port), peer = StrPrintf("0100007F:%04X", peerPort);
    std::string own, others;
    // While connections come and go, a look can miss one that stays.
    for (int look = 0; look < LOOKS && (own.empty() || others.empty()); ++look) {
        for (const char* const list : {"/proc/self/net/tcp", "/proc/self/net/tcp6"}) {
            std::ifstream file(list);
            for (std::string line; std::getline(file, line);) {
                std::istringstream row(line);
                std::string local, remote, state, skipped, user;
                row >> skipped >> local >> remote >> state >> skipped >> skipped >> skipped >> user;
                if (state == LISTENING && local == server) own = user;
                if (state == ESTABLISHED && local.ends_with(peer) && remote.ends_with(server)) others = user;
            }
        }
    }
    return !own.empty() && own == others;
}
