// Tells the player in the chat when friends and guild members come online or leave. For somebody who is both
// there is one notice: it waits two seconds for news from the other list. On the interactive thread.
//
//     panels.whileLoggedIn.Add(GmPersonCreate);
//     panels.queuePersonNotice = GmPersonQueue;
#pragma once

#include "Vq/Ui/Game/Panels/GmNoticeMsg.h"

// Only one may exist. Without it there are no notices.
[[nodiscard]] std::shared_ptr<void> GmPersonCreate();
void GmPersonQueue(const GmPersonNotice& notice);
