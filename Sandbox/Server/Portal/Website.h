// What the sandbox has in place of an operator's website: the players' guide, at all addresses that the game
// links to. HTTP on loopback (cpp-httplib), answered by a thread of its own.
//
//     const auto website = TRY(CWebsite::Start());
//     ... clients get `-website` with website->GetAddress()
#pragma once

#include <memory>
#include <string>

#include "Base/Rtl/Result.h"

class CWebsite {
public:
    // Without a port, or when that is taken, the system chooses.
    static Result<std::unique_ptr<CWebsite>> Start(uint16_t port = 0);
    ~CWebsite();

    const std::string& GetAddress() const { return m_address; }

private:
    struct Web;

    CWebsite();

    std::string m_address;
    std::unique_ptr<Web> m_web;
};
