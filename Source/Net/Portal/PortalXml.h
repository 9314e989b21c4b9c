// Messages between the web portal and the client: XML documents with one element that contains named texts.
// Any thread may call.
//
//     POST /users/login.xml
//     <Request><Provider>Password</Provider><LoginName>...</LoginName>...</Request>
//     <Reply><SecondFactor>Email</SecondFactor></Reply>     or     <Reply><Error>11</Error></Reply>
//
// To log in, the client creates a session, which each later request contains; signs in; sends the second
// factor if one is required; lists the game accounts; and gets a token for one of them, which the
// authentication server accepts.
#pragma once

#include <list>
#include <vector>

#include "Base/Rtl/Result.h"
#include "Net/Auth/NetTypes.h"

constexpr char PORTAL_CREATE_SESSION[] = "/session/create.xml";           // returns Session
constexpr char PORTAL_LOGIN[] = "/users/login.xml";                       // returns SecondFactor
constexpr char PORTAL_UPGRADE_LOGIN[] = "/my_account/upgrade_login.xml";  // takes Code and Trust
constexpr char PORTAL_GAME_ACCOUNTS[] = "/my_account/game_accounts.xml";  // returns each GameAccount
constexpr char PORTAL_TOKEN[] = "/my_account/token.xml";                  // takes GameAccount, returns Token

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

// The texts are UTF-8, and are wiped on destruction.
class CPortalDocument {
public:
    CPortalDocument() = default;
    CPortalDocument(const CPortalDocument&) = default;
    CPortalDocument& operator=(const CPortalDocument&) = delete;
    ~CPortalDocument();

    static Result<CPortalDocument> Parse(std::string_view xml, const char* root);
    // The caller must wipe the result.
    std::string Write(const char* root) const;

    CPortalDocument& Add(std::string_view name, std::string_view text);
    // The first text with this name, or an empty one.
    std::string_view Get(std::string_view name) const;
    std::vector<std::string_view> GetAll(std::string_view name) const;

    static CPortalDocument FromError(ENetError error);
    ENetError GetError() const;

private:
    struct Field {
        std::string name;
        std::string text;
    };
    // Not a vector: growing would leave copies of short texts in memory.
    std::list<Field> m_fields;
};

constexpr char PORTAL_REQUEST[] = "Request";
constexpr char PORTAL_REPLY[] = "Reply";
