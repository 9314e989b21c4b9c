// Other users of this computer reach ports on loopback too. A server can ask whose a connection is.
#pragma once

#include <cstdint>

// Whether the other end of a connection over 127.0.0.1 belongs to this process's user, too. False when it is
// closed already. Any thread may call.
bool OsIsPeerOwnUser(uint16_t port, uint16_t peerPort);
