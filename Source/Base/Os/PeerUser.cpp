#include "Base/Os/PeerUser.h"

#include <arpa/inet.h>
#include <linux/inet_diag.h>
#include <linux/netlink.h>
#include <linux/sock_diag.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <fstream>
#include <optional>
#include <sstream>

#include "Base/Rtl/Format.h"

namespace {

constexpr uint8_t ESTABLISHED = 1;  // as the system numbers a connection's states

// Once it has answered, no answer means that there is no such connection.
std::atomic<bool> s_hasService = false;

// The user of the connection's end at `port`.
std::optional<uint32_t> AskService(uint16_t port, uint16_t peerPort) {
    struct {
        nlmsghdr header = {sizeof(*this), SOCK_DIAG_BY_FAMILY, NLM_F_REQUEST, 0, 0};
        inet_diag_req_v2 request = {};
    } question;
    question.request.sdiag_family = AF_INET;
    question.request.sdiag_protocol = IPPROTO_TCP;
    question.request.idiag_states = 1 << ESTABLISHED;
    question.request.id = {.idiag_sport = htons(port),
                           .idiag_dport = htons(peerPort),
                           .idiag_src = {htonl(INADDR_LOOPBACK)},
                           .idiag_dst = {htonl(INADDR_LOOPBACK)},
                           .idiag_if = 0,
                           .idiag_cookie = {INET_DIAG_NOCOOKIE, INET_DIAG_NOCOOKIE}};
    struct {
        nlmsghdr header;
        inet_diag_msg connection;
        char more[1024];
    } answer = {};
    const int service = socket(AF_NETLINK, SOCK_DGRAM | SOCK_CLOEXEC, NETLINK_SOCK_DIAG);
    if (service < 0) return {};
    const bool isAnswered = send(service, &question, sizeof(question), 0) == sizeof(question) &&
                            recv(service, &answer, sizeof(answer), 0) > 0;
    close(service);
    if (!isAnswered || answer.header.nlmsg_type != SOCK_DIAG_BY_FAMILY) return {};
    s_hasService = true;
    return answer.connection.idiag_state == ESTABLISHED ? std::optional(answer.connection.idiag_uid)
                                                        : std::nullopt;
}

// The same from a list, which takes the system a hundred times as long.
std::optional<uint32_t> SearchList(uint16_t port, uint16_t peerPort) {
    const std::string local = StrPrintf("0100007F:%04X", port), remote = StrPrintf("0100007F:%04X", peerPort);
    std::ifstream list("/proc/self/net/tcp");
    for (std::string line; std::getline(list, line);) {
        std::istringstream row(line);
        std::string fields[7];
        uint32_t user;
        for (std::string& field : fields) row >> field;
        if (fields[1] == local && fields[2] == remote && fields[3] == "01" && row >> user) return user;
    }
    return {};
}

}  // namespace

EOsPeer OsGetPeerUser(uint16_t port, uint16_t peerPort) {
    std::optional<uint32_t> user = AskService(peerPort, port);
    if (!user && !s_hasService) user = SearchList(peerPort, port);
    if (!user) return OS_PEER_GONE;
    return *user == geteuid() ? OS_PEER_OWN_USER : OS_PEER_OTHER_USER;
}
