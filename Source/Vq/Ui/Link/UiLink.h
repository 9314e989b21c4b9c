// Opens web pages in the player's browser. The root asks him first, unless he has switched that off.
// Addresses are UTF-8, of any length; an empty one does nothing. On the interactive thread.
//
//     notify.On(HELP, CTL_BTN_NOTIFY_CLICKED, [] { UiOpenUrlById(URL_ID_WIKI); });
#pragma once

#include <functional>

#include "Base/Services/Url.h"

void UiOpenUrl(std::string_view address);
void UiOpenUrlWide(std::u16string_view address);
void UiOpenUrlById(uint32_t urlId);

// By its host alone.
bool UiUrlIsWiki(std::string_view address);

// For the root: starts the browser, and tells whether that worked.
bool UiBrowserOpen(std::string_view address);
// Takes the browser's place, as in tests. An empty function gives it back.
void UiBrowserSet(std::function<bool(std::string_view address)> open);
