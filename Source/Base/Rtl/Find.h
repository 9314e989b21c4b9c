// Finding a record in a short list by one of its members.
//
//     if (Team* team = FindBy(teams, &Team::party, party)) team->rating = rating;
#pragma once

#include <algorithm>

// The first one, or null.
template <class Records, class Member, class Key>
auto* FindBy(Records&& records, Member member, const Key& key) {
    const auto found = std::ranges::find(records, key, member);
    return found != std::ranges::end(records) ? &*found : nullptr;
}
