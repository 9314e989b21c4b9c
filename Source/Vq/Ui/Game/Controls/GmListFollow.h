// Makes the items of a frame list match a list of ids, in their order. Items whose id has gone are dropped
// and new ones are made. The others stay as they are, with scroll position, tip and menu, and get
// GM_CTL_ROW_MSG_REFRESH (GmCtlRow.h). So a window says at one place what it lists, and asks the list which
// row is the first, the last or selected. GmCtlGroupList.h does this by itself, also without groups. On the
// interactive thread.
//
//     void OnFrameCreate() {
//         AddSelectList(INVITES);
//         List();
//         FrameRegisterMsg(m_frame, UI_MSG_GUILD_INVITE_ADD, UI_MSG_GUILD_INVITE_REMOVE);
//     }
//     void List() { GmListFollow(Child(INVITES), GuildCliGetInvites(), InviteRowProc); }
#pragma once

#include <span>

#include "Engine/Frame/FrameRecipe.h"

struct GmListItem {
    GmListItem(FrameRecipe itsRecipe, uint32_t itsStyles = 0)
        : recipe(std::move(itsRecipe)), styles(itsStyles) {}

    FrameRecipe recipe;
    uint32_t styles;
};

// Makes the item for an id, from the procedure of a class that takes an id or from any function.
class CGmListMaker {
public:
    CGmListMaker() = default;
    CGmListMaker(const TFrameProc<uint32_t>& proc) : m_make([&proc](uint32_t id) { return proc(id); }) {}
    template <class Function>
    requires(std::is_invocable_r_v<GmListItem, Function&, uint32_t> &&
             !std::is_base_of_v<FrameProc, Function>) CGmListMaker(Function function)
        : m_make(std::move(function)) {}

    GmListItem operator()(uint32_t id) const { return m_make(id); }

private:
    std::function<GmListItem(uint32_t)> m_make;
};

// The list may be a view's page. It must have no sort handler and no other items. An id that comes twice is
// shown once.
void GmListFollow(FrameId list, std::span<const uint32_t> ids, const CGmListMaker& make);
