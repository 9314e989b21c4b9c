// What the servers have written down of a player, and his computer of his templates: an amount or a few words
// for each entry, such as "gold" or "Kiln Bun".
//
//     const Books before = BooksRead(session);
//     ...
//     BooksCompare(before, BooksRead(session));             "Kiln Bun +2, gold -20"
#pragma once

#include <map>

#include "Tests/Vq/Main/Player/Session.h"

using Books = std::map<std::string, std::string>;

Books BooksRead(CSession& session);
// With all that she carries and wears in one place.
Books BooksForgetPlaces(const Books& books);
// What has changed, in the order of the entries' names; or only what has become less, or different.
std::string BooksCompare(const Books& before, const Books& now, bool withGains = true);
