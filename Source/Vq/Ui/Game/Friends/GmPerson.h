// Tells the player in the chat who of his friends and his guild comes online and goes. Somebody who is both
// is told of once, so a notice waits two seconds for the other list. On the interactive thread.
//
//     panels.whileLoggedIn.Add(GmPersonCreate);
//     panels.queuePersonNotice = GmPersonQueue;
#pragma once

#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

// One at a time. Without it there are no notices.
[[nodiscard]] std::shared_ptr<void> GmPersonCreate();
void GmPersonQueue(const GmPersonNotice& notice);
