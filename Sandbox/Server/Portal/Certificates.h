// A certificate for 127.0.0.1 and localhost, signed by an authority that is made for it. The authority's key
// is forgotten at once, so who trusts it trusts this one server and nothing else.
#pragma once

#include <openssl/types.h>

#include <memory>
#include <string>

struct PortalCertificate {
    std::shared_ptr<X509> certificate;
    std::shared_ptr<EVP_PKEY> key;
    std::string authorityPem;
};
PortalCertificate PortalMakeCertificate();
