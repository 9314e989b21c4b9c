// What the web portal and the client say to each other: XML documents of one element with named texts in it.
// Any thread may call.
//
//     POST /users/login.xml
//     <Request><Provider>Password</Provider><LoginName>...</LoginName>...</Request>
//     <Reply><SecondFactor>Email</SecondFactor></Reply>     or     <Reply><Error>11</Error></Reply>
//
// A log-in makes a session, which each later request names; signs in; gives the second factor if one is asked
// for; lists the game accounts; and gets a token for one of them, which the authentication server accepts.
#pragma once

#include <list>
#include <vector>

#include "Base/Rtl/Result.h"
#include "Net/Auth/NetTypes.h"

constexpr char PORTAL_CREATE_SESSION[] = "/session/create.xml";           // gives Session
constexpr char PORTAL_LOGIN[] = "/users/login.xml";                       // gives SecondFactor
constexpr char PORTAL_UPGRADE_LOGIN[] = "/my_account/upgrade_login.xml";  // takes Code and Trust
constexpr char PORTAL_GAME_ACCOUNTS[] = "/my_account/game_accounts.xml";  // gives each GameAccount
constexpr char PORTAL_TOKEN[] = "/my_account/token.xml";                  // takes GameAccount, gives Token

namespace PortalField {
constexpr char SESSION[] = "Session";
constexpr char ERROR[] = "Error";
constexpr char PROVIDER[] = "Provider";
constexpr char LOGIN_NAME[] = "LoginName";
constexpr char PASSWORD[] = "Password";
constexpr char TICKET[] = "Ticket";
constexpr char CREATE_NEW[] = "CreateNew";
constexpr char DISPLAY_NAME[] = "DisplayName";
constexpr char SECOND_FACTOR[] = "SecondFactor";
constexpr char CODE[] = "Code";
constexpr char TRUST[] = "Trust";
constexpr char GAME_ACCOUNT[] = "GameAccount";
constexpr char TOKEN[] = "Token";
}  // namespace PortalField

constexpr char PORTAL_PROVIDER_PASSWORD[] = "Password";
constexpr char PORTAL_PROVIDER_STEAM[] = "Steam";
constexpr const char* PORTAL_SECOND_FACTORS[NET_SECOND_FACTORS] = {"None",  "SMS",   "Smartphone",
                                                                   "Vasco", "Email", "Totp"};

constexpr size_t PORTAL_DOCUMENT_MAX_BYTES = 0x10000;

// Its texts are UTF-8, and are wiped when it goes.
class CPortalDocument {
public:
    CPortalDocument() = default;
    CPortalDocument(const CPortalDocument&) = default;
    CPortalDocument& operator=(const CPortalDocument&) = delete;
    ~CPortalDocument();

    static Result<CPortalDocument> Parse(std::string_view xml, const char* root);
    // The caller wipes it.
    std::string Write(const char* root) const;

    CPortalDocument& Add(std::string_view name, std::string_view text);
    // The first of that name, or an empty text.
    std::string_view Get(std::string_view name) const;
    std::vector<std::string_view> GetAll(std::string_view name) const;

    static CPortalDocument FromError(ENetError error);
    ENetError GetError() const;

private:
    struct Field {
        std::string name;
        std::string text;
    };
    // Not a vector, whose growing would leave copies of short texts behind.
    std::list<Field> m_fields;
};

constexpr char PORTAL_REQUEST[] = "Request";
constexpr char PORTAL_REPLY[] = "Reply";
