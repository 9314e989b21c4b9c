// The file with the message of the day and the chat filter's words, on its way from the authentication
// server.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Net/Auth/AuthRequests.h"

// The message borrows `packed`. Fails for a file that is too large.
Result<AuthMsgAnnouncements> AuthPackAnnouncements(std::span<const std::byte> file, ByteArray& packed);
Result<ByteArray> AuthUnpackAnnouncements(const AuthMsgAnnouncements& message);
