#include "Platform/Keyring/Keyring.h"

#include <libsecret/secret.h>

#include <functional>

#include "Base/Os/Seal.h"

namespace {

constexpr char LABEL[] = "Tessarine";
constexpr char REALM[] = "server";
// Separates the account's name from the password: both are stored as one secret, so that one write replaces
// both.
constexpr char SEPARATOR = '\n';

const SecretSchema* GetSchema() {
    static const SecretSchema* const schema = secret_schema_new(
        "example.tessarine.Login", SECRET_SCHEMA_NONE, REALM, SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr);
    return schema;
}

// The cancellation and error objects for a call of libsecret.
class Call {
public:
    explicit Call(std::stop_token stop) {
        m_onStop.emplace(std::move(stop), [this] { g_cancellable_cancel(cancellable); });
        if (OsIsSealed()) g_cancellable_cancel(cancellable);
    }
    ~Call() {
        m_onStop.reset();
        g_object_unref(cancellable);
        g_clear_error(&error);
    }

    Result<void> GetResult() const {
        if (error) return Fail("The desktop's keyring can't be used: %s", error->message);
        return {};
    }

    GCancellable* const cancellable = g_cancellable_new();
    GError* error = nullptr;

private:
    std::optional<std::stop_callback<std::function<void()>>> m_onStop;
};

}  // namespace

Result<std::optional<KeyringCredential>> KeyringRead(const std::string& realm, std::stop_token stop) {
    Call call(std::move(stop));
    // secret_password_free wipes the text.
    const std::unique_ptr<gchar, decltype(&secret_password_free)> found(
        secret_password_lookup_sync(GetSchema(), call.cancellable, &call.error, REALM, realm.c_str(),
                                    nullptr),
        secret_password_free);
    TRY(call.GetResult());

    const std::string_view secret = found ? found.get() : "";
    const size_t separator = secret.find(SEPARATOR);
    if (separator == secret.npos) return std::optional<KeyringCredential>();
    return KeyringCredential{StrFromUtf8(secret.substr(0, separator)),
                             CSecret::FromUtf8(secret.substr(separator + 1))};
}

Result<void> KeyringWrite(const std::string& realm, const KeyringCredential& credential,
                          std::stop_token stop) {
    std::string secret = StrToUtf8(credential.accountName);
    if (secret.find(SEPARATOR) != secret.npos) return Fail("An account's name is one line");
    secret += SEPARATOR;
    secret += credential.password.Utf8();

    Call call(std::move(stop));
    const bool isStored =
        secret_password_store_sync(GetSchema(), SECRET_COLLECTION_DEFAULT, LABEL, secret.c_str(),
                                   call.cancellable, &call.error, REALM, realm.c_str(), nullptr);
    MemWipe(secret);
    TRY(call.GetResult());
    if (!isStored) return Fail("The desktop's keyring didn't take the password");
    return {};
}

Result<void> KeyringDelete(const std::string& realm, std::stop_token stop) {
    Call call(std::move(stop));
    secret_password_clear_sync(GetSchema(), call.cancellable, &call.error, REALM, realm.c_str(), nullptr);
    return call.GetResult();
}
