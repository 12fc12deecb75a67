// Logging in, whichever way: by the form, by the browser's own question, or in the address of an action.
#pragma once
#include <string>
#include "PageText.h"
#include "webhost.h"

enum LoginResult { LOGIN_DONE, LOGIN_REFUSED, LOGIN_LOCKED };

// What any page can make a browser send; its failures do not keep anybody from the form.
enum LoginWay { LOGIN_BY_FORM, LOGIN_BY_ADDRESS };

// Three wrong passwords lock the address for three minutes. The session knows the user from now on.
LoginResult LogIn(HttpRequest* request, LoginWay way, const std::string& user, const std::string& password);
bool IsAddressLocked(HttpRequest* request, LoginWay way);
void PrintLocked(HttpResponse* response);

// A session lasts until the user's password is another one, whoever has changed it.
void KeepSession(HttpRequest* request, const std::string& identity);
void EndOutdatedSession(HttpRequest* request);

std::string LoginAddress(const std::initializer_list<UrlParameter>& parameters);       // of the form
