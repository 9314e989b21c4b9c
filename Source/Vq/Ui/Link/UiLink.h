// Opens web pages in the player's browser. The root frame asks first, unless the player has switched that
// off. Addresses are UTF-8, of any length; an empty one does nothing. On the interactive thread.
//
//     notify.On(HELP, CTL_BTN_NOTIFY_CLICKED, [] { UiOpenUrlById(URL_ID_WIKI); });
#pragma once

#include <functional>

#include "Base/Services/Url.h"

void UiOpenUrl(std::string_view address);
void UiOpenUrlWide(std::u16string_view address);
void UiOpenUrlById(uint32_t urlId);

// Compares only the address's host.
bool UiUrlIsWiki(std::string_view address);

// For the root frame: starts the browser, like UrlOpenText.
bool UiBrowserOpen(std::string_view address, std::function<void()> onFailed);
// Replaces the browser, as in tests. An empty function restores it.
void UiBrowserSet(std::function<bool(std::string_view address)> open);
