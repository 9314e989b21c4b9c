// Which actions the party search offers for the selected entry of a page. Keeps no state, and asks no other
// module.
//
//     const PtSearchOffer offer = PtSearchGetOffer({.page = PT_SEARCH_HEROES, .isSelected = true});
//     FrameShow(Child(PT_SEARCH_DISMISS), offer.Shows(PT_SEARCH_DISMISS));
#pragma once

#include <cstdint>
#include <span>

enum EPtSearchPage : uint32_t { PT_SEARCH_PARTIES, PT_SEARCH_HEROES, PT_SEARCH_HENCHMEN, PT_SEARCH_PAGES };

// In the order of the buttons, from the right.
enum EPtSearchAction : uint32_t {
    PT_SEARCH_DISMISS,
    PT_SEARCH_ADD_HENCHMAN,
    PT_SEARCH_ADD_HERO,
    PT_SEARCH_ASK,       // asks to join the selected party
    PT_SEARCH_WITHDRAW,  // takes that request back
    PT_SEARCH_DECLINE,   // refuses that party's request
    PT_SEARCH_ACCEPT,
    PT_SEARCH_WHISPER,  // to the party's leader
    PT_SEARCH_REPORT,
    PT_SEARCH_ACTIONS,
};

struct PtSearchSubject {
    EPtSearchPage page;
    bool isSelected = false;  // something is selected and still there
    bool isLeader = false;    // the player leads his party
    bool isOwn = false;       // the player's own advert, or somebody in his party
    // Only for another party's advert:
    bool isHere = false;  // the other party is in the same district
    bool hasAsked = false, wasAsked = false;
    bool fits = false;  // both parties together aren't too large
};
struct PtSearchOffer {
    uint32_t shown = 0, enabled = 0;  // a bit for each action

    bool Shows(uint32_t action) const { return shown >> action & 1; }
    bool Enables(uint32_t action) const { return enabled >> action & 1; }
};
PtSearchOffer PtSearchGetOffer(const PtSearchSubject& subject);

// A double press does the first of these actions that is enabled.
std::span<const EPtSearchAction> PtSearchGetUsualActions(EPtSearchPage page);
