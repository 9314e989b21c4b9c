// Web addresses: those that the game links to, and opening one in the player's browser.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// The website keeps the pages behind these numbers, and can move them without a new client.
enum EUrl : uint32_t {
    URL_ID_NONE = 0,
    URL_ID_WIKI = 20,
    // Who else sells the game
    URL_ID_RETAILER_1 = 52,
    URL_ID_RETAILER_2 = 53,
    URL_ID_CHAPTER_RETAILER = 54,
    URL_IDS = 55,
};

// A game language, 0 to 10; others count as 0. Addresses lead to pages in that language.
void UrlSetLanguage(int language);

// Another operator's website, such as "https://www.example.com"; its wiki's host begins with "wiki." in place
// of "www.". False when that is no web address.
bool UrlSetWebsite(std::string_view address);

std::string UrlGet(uint32_t urlId);  // empty for URL_ID_NONE
std::string UrlGetPage(uint32_t urlId, std::string_view page);
std::string UrlGetSearch(std::u16string_view searchText);  // in the wiki; not for an empty text

// Letters, digits and '_' stay, a space becomes '+', every other byte %XX.
std::string UrlEncode(std::string_view text);

// Opens http and https addresses in the player's browser; false when that can't be tried or it's something
// else. When no browser opens after all, another thread tells.
bool UrlOpenText(std::string_view address, std::function<void()> onFailed = {});
