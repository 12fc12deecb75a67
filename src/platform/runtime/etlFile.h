// Files, paths, conversion of text, words. When a function returns false, its arguments are unchanged. If others may
// read a file meanwhile, replace it by ReplaceFile (WholeFile.h) instead of writing in place.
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
    bool Open(const char* file, const char* mode);      // mode as for fopen

    // ---- Not called in this phone

    bool ReadString(ETL_StringHelper::chReferenceStringT<char>& line);      // without its line end; false at the end
    bool WriteString(const char* text);         // adds no line end; flushed on return
    void Close();

private:
    FILE* m_file = nullptr;
};
bool etlWriteBinFile(const char* path, const void* data, int size);         // overwrites the file
bool etlDumpTextFileA(const char* path, ETL_StringHelper::chReferenceStringT<char>& text);      // reads the whole file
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
bool pathFileExist(const char* path);           // a folder, too
bool pathCreateDirectory(const char* path);     // with its parent folders; true also if it exists
const char* pathGetFileNamePos(const char* path);           // behind the last slash
ETL_StringHelper::chReferenceStringT<char> pathJoin(const char* folder, const char* name);
}
namespace ETL_SubClass {
// Adds the names of the folder's files that fit a pattern like "*.wav", sorted. Not those of folders.
bool etlFindFile(const char* folder, const char* pattern,
                 ETL_ListHelper::chObjList_dynamic<ETL_StringHelper::chReferenceStringT<char>, 16>& names, int flags);
}
namespace ETL_StringHelper {
unsigned chUTF8Word(const char*& text);         // the next character, 0 at the end; moves behind it

// ---- Not called in this phone

chReferenceStringT<unsigned short> chUTF82W(const char* text);
chReferenceStringT<char> chW2UTF8(const unsigned short* text);

}
using ETL_FileHelper::etlWriteBinFile, ETL_FileHelper::etlDumpTextFileA, ETL_MiscHelper::pathFileExist,
    ETL_MiscHelper::pathCreateDirectory, ETL_MiscHelper::pathGetFileNamePos, ETL_MiscHelper::pathJoin,
    ETL_SubClass::etlFindFile, ETL_StringHelper::chUTF82W, ETL_StringHelper::chW2UTF8, ETL_StringHelper::chUTF8Word;

// Stores the text's first word in `phrase`. Returns its index in the tokens, which end with a null pointer; -1: none.
int etlPeekPhraseByStringTokens(const char* text, ETL_StringHelper::chReferenceStringT<char>* phrase, const char* token,
                                ...);
// Splits the text at blanks and line ends. Returns the number of words.
int etlGetWords(const char* text,
                ETL_ArrayHelper::chMeth_ObjArray<ETL_StringHelper::chReferenceStringT<char>, true, 4>& words);
