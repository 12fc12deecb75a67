/*
 * Wraps stdio and POSIX calls for files and folders, and converts and splits text. Opened files
 * are closed on exec, and the whole-file functions open and close their file within one call. The
 * UTF-8 functions share one decoder, which takes an invalid byte as a character of its own, so
 * each step moves forward. Both word functions at the end cut their text with NextWord.
 */
#include "etlFile.h"
#include <algorithm>
#include <cstdarg>
#include <cstring>
#include <fnmatch.h>
#include <dirent.h>
#include <string>
#include <sys/stat.h>
#include <vector>

using Text = ETL_StringHelper::chReferenceStringT<char>;

namespace ETL_FileHelper {

chFileStdio::~chFileStdio() { Close(); }

bool chFileStdio::Open(const char* file, const char* mode)
{
    // The previous file is closed even if the new one cannot be opened.
    Close();
    m_file = file && mode ? fopen(file, (std::string(mode) + "e").c_str()) : nullptr;
    return m_file != nullptr;
}

bool chFileStdio::ReadString(Text& line)
{
    char* text = nullptr;
    size_t size = 0;
    ssize_t length = m_file ? getline(&text, &size, m_file) : -1;
    const bool read = length >= 0;
    if (read) {
        // Both parts of a line end are removed in turn: "ab\r\n" shrinks from 4 bytes to 3, then
        // to 2. A last line without a line end stays whole.
        if (length > 0 && text[length - 1] == '\n')
            text[--length] = 0;
        if (length > 0 && text[length - 1] == '\r')
            text[--length] = 0;
        line = Text(std::string(text, length));
    }
    // getline may allocate the buffer even when it fails, so it is freed on both paths.
    free(text);
    return read;
}

// Flushes, so that a full disk does not go unnoticed.
bool chFileStdio::WriteString(const char* text)
{
    return m_file && fputs(text ? text : "", m_file) >= 0 && fflush(m_file) == 0;
}

void chFileStdio::Close()
{
    if (m_file)
        fclose(m_file);
    // Lets Close run again, as the destructor does after an explicit call.
    m_file = nullptr;
}

bool etlWriteBinFile(const char* path, const void* data, int size)
{
    FILE* file = path ? fopen(path, "wbe") : nullptr;
    if (!file)
        return false;
    // The data is written as one item, so 1 means complete. Size 0 is handled apart because fwrite
    // would then return 0.
    const bool written = size <= 0 || (data && fwrite(data, size, 1, file) == 1);
    // fclose comes first in the condition, so the file is closed even after a failed write. It can
    // also report an error in flushing the buffer.
    return fclose(file) == 0 && written;
}

bool etlDumpTextFileA(const char* path, Text& text)
{
    FILE* file = path ? fopen(path, "rbe") : nullptr;
    if (!file)
        return false;
    std::string content;
    char part[16384];
    while (const size_t size = fread(part, 1, sizeof part, file))
        content.append(part, size);
    // fread returns 0 both at the end and on an error, so this must be asked before the file is
    // closed.
    const bool read = !ferror(file);
    fclose(file);
    if (read)
        text = content;
    return read;
}

}

namespace ETL_MiscHelper {

bool pathFileExist(const char* path)
{
    struct stat info {};
    return path && *path && stat(path, &info) == 0;
}

bool pathCreateDirectory(const char* path)
{
    if (!path || !*path)
        return false;
    const std::string whole(path);
    // Starts behind a leading slash: "/a/b/c" makes "/a" and "/a/b" here and the last folder
    // below. Failures are ignored since a folder may exist; the final stat decides.
    for (size_t end = whole.find('/', 1); end != std::string::npos; end = whole.find('/', end + 1))
        mkdir(whole.substr(0, end).c_str(), 0755);
    mkdir(path, 0755);
    struct stat info {};
    return stat(path, &info) == 0 && S_ISDIR(info.st_mode);
}

const char* pathGetFileNamePos(const char* path)
{
    if (!path)
        return "";
    const char* slash = strrchr(path, '/');
    // The result points into the argument: "/a/b.txt" gives "b.txt", and "a/" gives an empty
    // string.
    return slash ? slash + 1 : path;
}

Text pathJoin(const char* folder, const char* name)
{
    std::string path(folder ? folder : "");
    // "a" and "a/" give the same result. An empty folder gives a path from the root.
    if (path.empty() || path.back() != '/')
        path += '/';
    return path + (name ? name : "");
}

}

namespace ETL_SubClass {

bool etlFindFile(const char* folder, const char* pattern, ETL_ListHelper::chObjList_dynamic<Text, 16>& names, int)
{
    DIR* open = folder && pattern ? opendir(folder) : nullptr;
    std::vector<std::string> found;
    while (const dirent* entry = open ? readdir(open) : nullptr) {
        struct stat info {};
        // fstatat follows symbolic links, so a link to a regular file is listed too.
        if (fnmatch(pattern, entry->d_name, 0) == 0 && fstatat(dirfd(open), entry->d_name, &info, 0) == 0 &&
            S_ISREG(info.st_mode))
            found.emplace_back(entry->d_name);
    }
    if (open)
        closedir(open);
    // readdir promises no order.
    std::sort(found.begin(), found.end());
    for (const std::string& name : found)
        names.push_back(name);
    return !found.empty();
}

}

namespace ETL_StringHelper {
namespace {

// Length of the valid character at text, 1 for a byte that belongs to none.
int CharacterLength(const unsigned char* text, unsigned& character)
{
    const unsigned char first = text[0];
    const int length = first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0;
    // The result for every invalid sequence: the byte itself, with length 1.
    character = first;
    if (length < 2)
        return 1;
    // Keeps the payload bits of the first byte. For E2 82 AC the mask is 0x0F, and the value grows
    // from 2 over 0x82 to 0x20AC.
    unsigned value = first & (0xFF >> (length + 1));
    for (int i = 1; i < length; ++i) {
        // A terminator is no continuation byte either, so a character cut off at the end is not
        // read beyond it.
        if ((text[i] & 0xC0) != 0x80)
            return 1;
        value = value << 6 | (text[i] & 0x3F);
    }
    const unsigned least[] = {0, 0, 0x80, 0x800, 0x10000};
    // Refuses characters encoded longer than necessary, values above the Unicode range and
    // surrogates. E0 80 80 has the value 0, below the 0x800 that three bytes require.
    if (value < least[length] || value > 0x10FFFF || (value >= 0xD800 && value < 0xE000))
        return 1;
    character = value;
    return length;
}

void AppendUtf8(std::string& text, unsigned c)
{
    if (c < 0x80) {
        text += static_cast<char>(c);
        return;
    }
    const int length = c < 0x800 ? 2 : c < 0x10000 ? 3 : 4;
    // The low byte of the shifted constant is the length mark: 0xC0 for 2 bytes, 0xE0 for 3, 0xF0
    // for 4.
    text += static_cast<char>((0xF00 >> length) | (c >> (6 * (length - 1))));
    for (int i = length - 2; i >= 0; --i)
        text += static_cast<char>(0x80 | ((c >> (6 * i)) & 0x3F));
}

}

unsigned chUTF8Word(const char*& text)
{
    if (!text || !*text)
        return 0;
    unsigned character;
    text += CharacterLength(reinterpret_cast<const unsigned char*>(text), character);
    return character;
}

chReferenceStringT<unsigned short> chUTF82W(const char* text)
{
    std::vector<unsigned short> wide;
    while (const unsigned c = chUTF8Word(text)) {
        if (c >= 0x10000) {
            // Splits the character into a surrogate pair. 0xD7C0 is 0xD800 less the 0x40 that
            // stands for 0x10000: 0x1F600 gives 0xD83D and 0xDE00.
            wide.push_back(static_cast<unsigned short>(0xD7C0 + (c >> 10)));
            wide.push_back(static_cast<unsigned short>(0xDC00 | (c & 0x3FF)));
        } else {
            wide.push_back(static_cast<unsigned short>(c));
        }
    }
    wide.push_back(0);
    return chReferenceStringT<unsigned short>(wide.data());
}

chReferenceStringT<char> chW2UTF8(const unsigned short* text)
{
    std::string narrow;
    while (text && *text) {
        unsigned c = *text++;
        // Joins a high surrogate only with a low one behind it. Looking ahead reaches the
        // terminator at most, and a lone surrogate is encoded as it stands.
        if (c >= 0xD800 && c < 0xDC00 && *text >= 0xDC00 && *text < 0xE000)
            c = 0x10000 + ((c & 0x3FF) << 10) + (*text++ & 0x3FF);
        AppendUtf8(narrow, c);
    }
    return narrow;
}

}

namespace {

// The next word between blanks, tabs and line ends; text moves behind it.
std::string NextWord(const char*& text)
{
    constexpr char kBlanks[] = " \t\r\n";
    // Leading blanks are skipped first, so an empty word means that the text has ended.
    text += strspn(text, kBlanks);
    const size_t length = strcspn(text, kBlanks);
    std::string word(text, length);
    text += length;
    return word;
}

}

int etlPeekPhraseByStringTokens(const char* text, Text* phrase, const char* token, ...)
{
    if (!text)
        text = "";
    const std::string word = NextWord(text);
    // Stored even if no token matches.
    if (phrase)
        *phrase = word;
    int found = -1;
    va_list args;
    va_start(args, token);
    // The next argument is read only after a mismatch, and the null pointer ends the loop. "stop
    // now" with the tokens "go" and "stop" gives 1.
    for (int index = 0; token && found < 0; ++index, token = va_arg(args, const char*))
        if (word == token)
            found = index;
    va_end(args);
    return found;
}

int etlGetWords(const char* text, ETL_ArrayHelper::chMeth_ObjArray<Text, true, 4>& words)
{
    words.RemoveAll();
    if (!text)
        text = "";
    for (std::string word = NextWord(text); !word.empty(); word = NextWord(text))
        words.Add(word);
    return words.GetSize();
}
