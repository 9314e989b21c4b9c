#include "Vq/Ui/Game/Party/PtSearchActions.h"

namespace {

class COffer {
public:
    COffer& Add(EPtSearchAction action, bool isEnabled = true) {
        m_offer.shown |= 1u << action;
        if (isEnabled) m_offer.enabled |= 1u << action;
        return *this;
    }
    operator PtSearchOffer() const { return m_offer; }

private:
    PtSearchOffer m_offer;
};

PtSearchOffer OfferForAdvert(const PtSearchSubject& advert) {
    if (advert.isOwn) return COffer().Add(PT_SEARCH_WHISPER, !advert.isLeader);
    COffer offer = COffer().Add(PT_SEARCH_WHISPER).Add(PT_SEARCH_REPORT, advert.isHere);
    // When both parties have asked, the server brings them together.
    if (!advert.isLeader || (advert.hasAsked && advert.wasAsked)) return offer;
    if (advert.wasAsked) return offer.Add(PT_SEARCH_WITHDRAW);
    if (advert.hasAsked) return offer.Add(PT_SEARCH_ACCEPT, advert.fits).Add(PT_SEARCH_DECLINE);
    return offer.Add(PT_SEARCH_ASK, advert.fits);
}

}  // namespace

PtSearchOffer PtSearchGetOffer(const PtSearchSubject& subject) {
    if (!subject.isSelected) return {};
    if (subject.page == PT_SEARCH_PARTIES) return OfferForAdvert(subject);
    if (subject.page == PT_SEARCH_HENCHMEN && !subject.isLeader) return {};
    return COffer()
        .Add(subject.page == PT_SEARCH_HEROES ? PT_SEARCH_ADD_HERO : PT_SEARCH_ADD_HENCHMAN, !subject.isOwn)
        .Add(PT_SEARCH_DISMISS, subject.isOwn);
}

std::span<const EPtSearchAction> PtSearchGetUsualActions(EPtSearchPage page) {
    static constexpr EPtSearchAction ACTIONS[PT_SEARCH_PAGES][2] = {
        {PT_SEARCH_ASK, PT_SEARCH_ACCEPT},
        {PT_SEARCH_ADD_HERO, PT_SEARCH_DISMISS},
        {PT_SEARCH_ADD_HENCHMAN, PT_SEARCH_DISMISS}};
    return ACTIONS[page];
}
