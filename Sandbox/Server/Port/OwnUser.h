// Other users of this computer reach ports on loopback too. So the servers ask the system whose a connection
// is, and take those of their own user alone.
#pragma once

#include <cstdint>

// Whether the connection that a server on `port` has accepted from `peerPort` comes from the user who
// listens. Any thread may call.
bool IsOfOwnUser(uint16_t port, uint16_t peerPort);
