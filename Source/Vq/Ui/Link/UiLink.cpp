#include "Vq/Ui/Link/UiLink.h"

#include "Base/Rtl/Str.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

namespace {

std::function<bool(std::string_view)> s_browser;

// Includes a user and port. An address that has them never equals one of our hosts.
std::string_view GetHost(std::string_view address) {
    const size_t scheme = address.find("://");
    if (scheme != address.npos && scheme < address.find_first_of("/?#")) address.remove_prefix(scheme + 3);
    return address.substr(0, address.find_first_of("/?#"));
}

}  // namespace

void UiOpenUrl(std::string_view address) {
    if (!address.empty()) FrameBroadcastMsg(UI_MSG_OPEN_URL, address);
}

void UiOpenUrlWide(std::u16string_view address) { UiOpenUrl(StrToUtf8(address)); }

void UiOpenUrlById(uint32_t urlId) {
    ASSERT(urlId != URL_ID_NONE);
    UiOpenUrl(UrlGet(urlId));
}

bool UiUrlIsWiki(std::string_view address) {
    return !StrCmpI(GetHost(address), GetHost(UrlGet(URL_ID_WIKI)));
}

bool UiBrowserOpen(std::string_view address, std::function<void()> onFailed) {
    return s_browser ? s_browser(address) : UrlOpenText(address, std::move(onFailed));
}

void UiBrowserSet(std::function<bool(std::string_view)> open) { s_browser = std::move(open); }
