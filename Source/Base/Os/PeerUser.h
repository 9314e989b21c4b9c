// Other users of this computer reach ports on loopback too. A server can ask whose a connection is.
#pragma once

#include <cstdint>

enum EOsPeer { OS_PEER_OWN_USER, OS_PEER_OTHER_USER, OS_PEER_GONE };

// Whether the other end of a connection over 127.0.0.1 belongs to this process's user, too, or is closed
// already. Any thread may call.
EOsPeer OsGetPeerUser(uint16_t port, uint16_t peerPort);
