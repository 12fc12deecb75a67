// Logging in, whichever way: by the form, by the browser's own question, or in the address of an action.
#pragma once
#include <string>
#include "PageText.h"
#include "webhost.h"

enum LoginResult { LOGIN_DONE, LOGIN_REFUSED, LOGIN_LOCKED, LOGIN_DEFAULT_PASSWORD };

// Any page can make a browser open a link with a login. A wrong one keeps nobody from the form, and no program out; one
// that everybody knows, since a new phone has it, is refused.
enum LoginWay { LOGIN_BY_FORM, LOGIN_BY_PROGRAM, LOGIN_BY_LINK };

// Three wrong passwords lock the address for three minutes. A right one makes up for those of the same user, and of
// nobody. The session knows the user from now on.
LoginResult LogIn(HttpRequest* request, LoginWay way, const std::string& user, const std::string& password);
bool IsAddressLocked(HttpRequest* request, LoginWay way);
void PrintLocked(HttpResponse* response);

// A session lasts until the user's password is another one, whoever has changed it.
void KeepSession(HttpRequest* request, const std::string& identity);
void EndOutdatedSession(HttpRequest* request);

std::string LoginAddress(const std::initializer_list<UrlParameter>& parameters);       // of the form
