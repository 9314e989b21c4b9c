#include "Sandbox/Server/Portal/Certificates.h"

#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include <initializer_list>

#include "Base/Crypt/Keys.h"
#include "Base/Rtl/Assert.h"

namespace {

constexpr long DAY_SECONDS = 24 * 60 * 60;
constexpr long VALID_DAYS = 365;

struct Party {
    std::shared_ptr<X509> certificate{X509_new(), X509_free};
    std::shared_ptr<EVP_PKEY> key{EVP_PKEY_Q_keygen(nullptr, nullptr, "EC", "P-256"), EVP_PKEY_free};
};

void Sign(const Party& subject, const Party& issuer, const char* name,
          std::initializer_list<std::pair<int, const char*>> extensions) {
    X509* const certificate = subject.certificate.get();
    X509_set_version(certificate, X509_VERSION_3);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), &subject == &issuer ? 1 : 2);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -DAY_SECONDS);
    X509_gmtime_adj(X509_getm_notAfter(certificate), VALID_DAYS * DAY_SECONDS);
    X509_set_pubkey(certificate, subject.key.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_ASC,
                               reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    X509_set_issuer_name(certificate, X509_get_subject_name(issuer.certificate.get()));

    X509V3_CTX context = {};
    X509V3_set_ctx(&context, issuer.certificate.get(), certificate, nullptr, nullptr, 0);
    for (const auto& [id, value] : extensions) {
        X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, &context, id, value);
        ASSERT(extension && X509_add_ext(certificate, extension, -1));
        X509_EXTENSION_free(extension);
    }
    ASSERT(X509_sign(certificate, issuer.key.get(), EVP_sha256()));
}

std::string ToPem(X509* certificate) {
    const std::unique_ptr<BIO, decltype(&BIO_free)> memory(BIO_new(BIO_s_mem()), BIO_free);
    ASSERT(PEM_write_bio_X509(memory.get(), certificate));
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    return {text, static_cast<size_t>(size)};
}

}  // namespace

PortalCertificate PortalMakeCertificate() {
    const Party authority, portal;
    // With a name of its own, since certificates find their authority by that.
    const std::string name = "Tessarine sandbox authority " + CptToHex(CptRandom<8>());
    Sign(authority, authority, name.c_str(),
         {{NID_basic_constraints, "critical,CA:TRUE,pathlen:0"}, {NID_key_usage, "critical,keyCertSign"}});
    Sign(portal, authority, "Tessarine sandbox portal",
         {{NID_subject_alt_name, "IP:127.0.0.1,DNS:localhost"}, {NID_ext_key_usage, "serverAuth"}});
    return {portal.certificate, portal.key, ToPem(authority.certificate.get())};
}
