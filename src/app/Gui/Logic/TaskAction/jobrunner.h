// Runs slow work on worker threads: make an action, run it, and release it; its result comes back as a message. For
// other kinds of work, derive a class from NS_TA::CTaskAction and make its objects with NS_TA::CreateObject.
#pragma once
#include "FileAction.h"
#include "LdapAction.h"

// The address, with `base` in front if it names no protocol.
std::string TaskAction_WholeUrl(const std::string& address, const std::string& base = "http://");

// The caller must release each action with the matching Destroy function. Null if a path or URL is missing.
NS_TA::CNetworkFileAction* TaskAction_CreateNetworkFileAction(const char* path, const char* url);
NS_TA::CRingFileAction* TaskAction_CreateRingFileAction(const char* url);
NS_TA::CLdapAction* TaskAction_CreateLdapAction();
int TaskAction_DestroyNetworkFileAction(NS_TA::CNetworkFileAction* action);
int TaskAction_DestroyLdapAction(NS_TA::CLdapAction* action);

// Returns the result of a synchronous action; for others, whether a worker has accepted the action.
bool TaskAction_ExecAction(NS_TA::CTaskAction* action);

// ---- Not called in this phone

NS_TA::CLocalFileAction* TaskAction_CreateLocalFileAction(const char* path);
int TaskAction_DestroyLocalFileAction(NS_TA::CLocalFileAction* action);
int TaskAction_DestroyRingFileAction(NS_TA::CRingFileAction* action);
