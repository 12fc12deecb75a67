// The list of remote phonebooks, which the web page writes and the phone reads: "kRemoteBookList" of StoredList.h.
#pragma once

constexpr int kRemoteBooks = 5;
constexpr char kRemoteBookName[] = "name", kRemoteBookUrl[] = "url";    // attributes of each
