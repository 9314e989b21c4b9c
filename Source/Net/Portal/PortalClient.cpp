#include "Net/Portal/PortalClient.h"

#include <curl/curl.h>

#include <atomic>
#include <cstring>

#include "Base/Crypt/Crypt.h"
#include "Base/Os/Seal.h"
#include "Base/Rtl/Log.h"

namespace {

constexpr long CONNECT_TIMEOUT_MS = 10'000;
constexpr long TIMEOUT_MS = 30'000;
constexpr int POLL_MS = 1'000;
constexpr long HTTP_OK = 200;
constexpr long HTTP_UNAVAILABLE = 503;

// libcurl copies a request, including the password, into its own memory. So that memory is wiped when it is
// freed.
struct alignas(std::max_align_t) BlockHeader {
    size_t bytes;
};

void* Allocate(size_t bytes) {
    if (bytes > PTRDIFF_MAX) return nullptr;
    auto* header = static_cast<BlockHeader*>(std::malloc(sizeof(BlockHeader) + bytes));
    if (!header) return nullptr;
    header->bytes = bytes;
    return header + 1;
}

BlockHeader* GetHeader(void* block) { return static_cast<BlockHeader*>(block) - 1; }

void Free(void* block) {
    if (!block) return;
    MemWipe({static_cast<std::byte*>(block), GetHeader(block)->bytes});
    std::free(GetHeader(block));
}

void* Reallocate(void* block, size_t bytes) {
    void* moved = Allocate(bytes);
    if (!moved || !block) return moved;
    std::memcpy(moved, block, std::min(bytes, GetHeader(block)->bytes));
    Free(block);
    return moved;
}

void* AllocateZeroed(size_t count, size_t size) {
    void* block = size && count > PTRDIFF_MAX / size ? nullptr : Allocate(count * size);
    return block ? std::memset(block, 0, count * size) : nullptr;
}

char* Duplicate(const char* text) {
    auto* copy = static_cast<char*>(Allocate(std::strlen(text) + 1));
    return copy ? std::strcpy(copy, text) : nullptr;
}

ENetError ToError(CURLcode code) {
    switch (code) {
        case CURLE_URL_MALFORMAT:
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_SSL_CONNECT_ERROR: return NET_ERR_CONNECT_FAILED;
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_CACERT_BADFILE: return NET_ERR_SERVER_NOT_TRUSTED;
        case CURLE_OPERATION_TIMEDOUT: return NET_ERR_TIMEOUT;
        case CURLE_WRITE_ERROR: return NET_ERR_PROTOCOL;
        default: return NET_ERR_CONNECTION_LOST;
    }
}

bool IsLoopback(std::string_view address) {
    return address.starts_with("https://127.0.0.1:") || address.starts_with("https://localhost:");
}

}  // namespace

// Runs on its own thread. Any other thread can wake it.
class CPortalClient::Transfer {
public:
    Transfer(const std::string& url, const std::string& authority, const CPortalDocument& request)
        : m_request(request.Write(PORTAL_REQUEST)) {
        m_reply.reserve(PORTAL_DOCUMENT_MAX_BYTES);
        curl_easy_setopt(m_easy, CURLOPT_URL, url.c_str());
        curl_easy_setopt(m_easy, CURLOPT_PROTOCOLS_STR, "https");
        curl_easy_setopt(m_easy, CURLOPT_SSL_VERIFYPEER, 1L);
        curl_easy_setopt(m_easy, CURLOPT_SSL_VERIFYHOST, 2L);
        if (!authority.empty()) {
            curl_easy_setopt(m_easy, CURLOPT_CAINFO, authority.c_str());
            curl_easy_setopt(m_easy, CURLOPT_CAPATH, nullptr);
        }
        if (IsLoopback(url)) curl_easy_setopt(m_easy, CURLOPT_PROXY, "");
        curl_easy_setopt(m_easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(m_easy, CURLOPT_CONNECTTIMEOUT_MS, CONNECT_TIMEOUT_MS);
        curl_easy_setopt(m_easy, CURLOPT_TIMEOUT_MS, TIMEOUT_MS);
        curl_easy_setopt(m_easy, CURLOPT_HTTPHEADER, m_headers);
        curl_easy_setopt(m_easy, CURLOPT_POSTFIELDS, m_request.c_str());
        curl_easy_setopt(m_easy, CURLOPT_POSTFIELDSIZE, static_cast<long>(m_request.size()));
        curl_easy_setopt(m_easy, CURLOPT_WRITEFUNCTION, Take);
        curl_easy_setopt(m_easy, CURLOPT_WRITEDATA, this);
        curl_multi_add_handle(m_multi, m_easy);
    }
    ~Transfer() {
        curl_multi_cleanup(m_multi);
        curl_easy_cleanup(m_easy);
        curl_slist_free_all(m_headers);
        MemWipe(m_request);
        MemWipe(m_reply);
    }

    void Run() {
        for (int running = 1; !m_isCanceled && !OsIsSealed();) {
            if (curl_multi_perform(m_multi, &running) != CURLM_OK || !running) break;
            curl_multi_poll(m_multi, nullptr, 0, POLL_MS, nullptr);
        }
        int left = 0;
        if (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) m_code = message->data.result;
        curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &m_status);
        // Done on this thread, as it may wait for a name lookup.
        curl_multi_remove_handle(m_multi, m_easy);
    }
    void Cancel() {
        m_isCanceled = true;
        curl_multi_wakeup(m_multi);
    }
    bool IsCanceled() const { return m_isCanceled; }

    Result<CPortalDocument> GetReply() const {
        if (m_code != CURLE_OK) return FailCode(ToError(m_code), "%s", curl_easy_strerror(m_code));
        if (m_status != HTTP_OK)
            return FailCode(m_status == HTTP_UNAVAILABLE ? NET_ERR_SERVER_BUSY : NET_ERR_PORTAL_REFUSED,
                            "HTTP status %d", m_status);
        const auto reply = CPortalDocument::Parse(m_reply, PORTAL_REPLY);
        return reply ? reply : FailCode(NET_ERR_PROTOCOL, "%s", reply.Error());
    }

private:
    static size_t Take(char* bytes, size_t, size_t count, void* transfer) {
        std::string& reply = static_cast<Transfer*>(transfer)->m_reply;
        if (count > PORTAL_DOCUMENT_MAX_BYTES - reply.size()) return 0;
        reply.append(bytes, count);
        return count;
    }

    CURL* const m_easy = curl_easy_init();
    CURLM* const m_multi = curl_multi_init();
    curl_slist* const m_headers =
        curl_slist_append(curl_slist_append(nullptr, "Content-Type: application/xml"), "Expect:");
    std::string m_request;
    std::string m_reply;
    CURLcode m_code = CURLE_ABORTED_BY_CALLBACK;
    long m_status = 0;
    std::atomic<bool> m_isCanceled = false;
};

CPortalClient::CPortalClient(CNetLoop& loop, std::string address, std::string authority)
    : m_loop(loop), m_address(std::move(address)), m_authority(std::move(authority)) {
    static const CURLcode started =
        curl_global_init_mem(CURL_GLOBAL_DEFAULT, Allocate, Free, Reallocate, Duplicate, AllocateZeroed);
    ASSERT(started == CURLE_OK);
}

void CPortalClient::Post(const char* path, const CPortalDocument& request,
                         std::function<void(const CPortalDocument&)> onReply) {
    Cancel();
    const auto transfer = m_transfer = std::make_shared<Transfer>(m_address + path, m_authority, request);
    const auto finish = [this, transfer, path, onReply = std::move(onReply)] {
        if (transfer->IsCanceled()) return;
        m_transfer.reset();
        const Result<CPortalDocument> reply = transfer->GetReply();
        if (reply) return onReply(*reply);
        LogPrintf(LOG_ERROR, "%s%s: %s", m_address, path, reply.Error());
        onReply(CPortalDocument::FromError(static_cast<ENetError>(reply.ErrorCode())));
    };
    m_loop.RunAside([transfer] { transfer->Run(); }, finish);
}

void CPortalClient::Cancel() {
    if (const auto transfer = std::exchange(m_transfer, nullptr)) transfer->Cancel();
}
