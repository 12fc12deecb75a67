// Logging in, whichever way: by the form, by the browser's own question, or in the address of an action.
#pragma once
#include <string>
#include "webhost.h"

constexpr const char* kPasswordFile = "/config/data/htpasswd";

enum LoginResult { LOGIN_DONE, LOGIN_REFUSED, LOGIN_LOCKED };

// Three wrong passwords lock the address for three minutes. The session knows the user from now on.
LoginResult LogIn(HttpRequest* request, const std::string& user, const std::string& password);
bool IsAddressLocked(HttpRequest* request);
void PrintLocked(HttpResponse* response);
