// Packing the file with the message of the day and the chat filter's words for the authentication server's
// message.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Result.h"
#include "Net/Auth/AuthRequests.h"

// The returned message borrows `packed`. Fails if the file is too large.
Result<AuthMsgAnnouncements> AuthPackAnnouncements(std::span<const std::byte> file, ByteArray& packed);
Result<ByteArray> AuthUnpackAnnouncements(const AuthMsgAnnouncements& message);
