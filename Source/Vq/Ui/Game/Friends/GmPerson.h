// Tells the player in the chat when friends and guild members come online or leave. For somebody who is both
// there is one notice: it waits two seconds for news from the other list. On the interactive thread.
//
//     panels.whileLoggedIn.Add(GmPersonCreate);
//     panels.whileInView.Add(GmPersonJoin);
#pragma once

#include <memory>
#include <string_view>

class IGmView;

// Somebody has come online, or gone.
struct GmPersonNotice {
    bool isGuildMember, isOnline;
    std::u16string_view name, character;
};

// Only one may exist. Without it there are no notices.
[[nodiscard]] std::shared_ptr<void> GmPersonCreate();
void GmPersonJoin(IGmView& view);
void GmPersonQueue(const GmPersonNotice& notice);
