// Logging in by the form, by a "Basic" header, or in the address of an action.
#pragma once
#include <string>
#include "PageText.h"
#include "webhost.h"

enum LoginResult { LOGIN_DONE, LOGIN_REFUSED, LOGIN_LOCKED, LOGIN_DEFAULT_PASSWORD };

// Any website can make a browser open a link with a login. So wrong logins in links lock neither the form nor programs,
// and the default passwords of a new phone are refused there.
enum LoginWay { LOGIN_BY_FORM, LOGIN_BY_PROGRAM, LOGIN_BY_LINK };

// Three wrong passwords lock the address for three minutes. A right one clears the failures of this user and of unknown
// names, and starts the user's session.
LoginResult LogIn(HttpRequest* request, LoginWay way, const std::string& user, const std::string& password);
bool IsAddressLocked(HttpRequest* request, LoginWay way);
void PrintLocked(HttpResponse* response);

// A session lasts until the user's password changes, whoever changes it.
void KeepSession(HttpRequest* request, const std::string& identity);
void EndOutdatedSession(HttpRequest* request);

std::string LoginAddress(const std::initializer_list<UrlParameter>& parameters);       // of the login form
