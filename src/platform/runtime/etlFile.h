// Files, paths, text conversion, words.
#pragma once
#include <cstdio>
#include "etlArray.h"
#include "etlList.h"
#include "etlString.h"

namespace ETL_FileHelper {
class chFileStdio {
public:
    chFileStdio() = default;
    chFileStdio(const chFileStdio&) = delete;
    chFileStdio& operator=(const chFileStdio&) = delete;
    ~chFileStdio();
    bool Open(const char* file, const char* mode);
    bool ReadString(ETL_StringHelper::chReferenceStringT<char>& line);
    bool WriteString(const char* text);
    void Close();

private:
    FILE* m_file = nullptr;
};
bool etlWriteBinFile(const char* path, const void* data, int size);
bool etlDumpTextFileA(const char* path, ETL_StringHelper::chReferenceStringT<char>& text);
using chPathNameA = ETL_StringHelper::chReferenceStringT<char>;

template <class Node> class simpTreeNode {
public:
    Node* get_pNext() const { return m_pNext; }
    void set_pNext(Node* node) { m_pNext = node; }
private:
    Node* m_pNext = nullptr;
};
struct xmlBaseNode : simpTreeNode<xmlBaseNode> {
    int kind = 0;                                // 4: element
};
}
namespace ETL_MiscHelper {
bool pathFileExist(const char* path);
bool pathCreateDirectory(const char* path);
const char* pathGetFileNamePos(const char* path);
ETL_StringHelper::chReferenceStringT<char> pathJoin(const char* folder, const char* name);
}
namespace ETL_SubClass {
bool etlFindFile(const char* folder, const char* pattern,
                 ETL_ListHelper::chObjList_dynamic<ETL_StringHelper::chReferenceStringT<char>, 16>& names, int flags);
}
namespace ETL_StringHelper {
chReferenceStringT<unsigned short> chUTF82W(const char* text);
chReferenceStringT<char> chW2UTF8(const unsigned short* text);
unsigned chUTF8Word(const char*& text);
}
using ETL_FileHelper::etlWriteBinFile, ETL_FileHelper::etlDumpTextFileA, ETL_MiscHelper::pathFileExist,
    ETL_MiscHelper::pathCreateDirectory, ETL_MiscHelper::pathGetFileNamePos, ETL_MiscHelper::pathJoin,
    ETL_SubClass::etlFindFile, ETL_StringHelper::chUTF82W, ETL_StringHelper::chW2UTF8, ETL_StringHelper::chUTF8Word;

int etlPeekPhraseByStringTokens(const char* text, ETL_StringHelper::chReferenceStringT<char>* phrase, const char* token,
                                ...);
int etlGetWords(const char* text,
                ETL_ArrayHelper::chMeth_ObjArray<ETL_StringHelper::chReferenceStringT<char>, true, 4>& words);
