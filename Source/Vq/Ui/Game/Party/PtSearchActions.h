// What the party search offers to do with what is selected on its page. It keeps no state, and knows only
// what it is told.
//
//     const PtSearchOffer offer = PtSearchGetOffer({.page = PT_SEARCH_HEROES, .isSelected = true});
//     FrameShow(Child(PT_SEARCH_DISMISS), offer.Shows(PT_SEARCH_DISMISS));
#pragma once

#include <cstdint>
#include <span>

enum EPtSearchPage : uint32_t { PT_SEARCH_PARTIES, PT_SEARCH_HEROES, PT_SEARCH_HENCHMEN, PT_SEARCH_PAGES };

// In the order in which their buttons stand, from the right.
enum EPtSearchAction : uint32_t {
    PT_SEARCH_DISMISS,
    PT_SEARCH_ADD_HENCHMAN,
    PT_SEARCH_ADD_HERO,
    PT_SEARCH_ASK,       // to join that party
    PT_SEARCH_WITHDRAW,  // the same
    PT_SEARCH_DECLINE,   // what that party has asked
    PT_SEARCH_ACCEPT,
    PT_SEARCH_WHISPER,  // to its leader
    PT_SEARCH_REPORT,
    PT_SEARCH_ACTIONS,
};

struct PtSearchSubject {
    EPtSearchPage page;
    bool isSelected = false;  // somebody is, and still there
    bool isLeader = false;    // the player
    bool isOwn = false;       // his party's advert, or one of its members
    // Of another party's advert:
    bool isHere = false;  // in the same district
    bool hasAsked = false, wasAsked = false;
    bool fits = false;  // both parties together aren't too many
};
struct PtSearchOffer {
    uint32_t shown = 0, enabled = 0;  // a bit for each action

    bool Shows(uint32_t action) const { return shown >> action & 1; }
    bool Enables(uint32_t action) const { return enabled >> action & 1; }
};
PtSearchOffer PtSearchGetOffer(const PtSearchSubject& subject);

// Of these, a double press does the first that is enabled.
std::span<const EPtSearchAction> PtSearchGetUsualActions(EPtSearchPage page);
