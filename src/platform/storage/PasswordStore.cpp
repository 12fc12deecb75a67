/*
 * Encrypts short texts with AES-256-GCM under a key kept in a file, and turns them into Base64 of
 * nonce, encrypted text and tag, in that order. Encrypting makes the key if there is none;
 * decrypting fails without one. Both directions share Crypt, and both empty the output first, so a
 * failure leaves "".
 */
#include "PasswordStore.h"
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <algorithm>
#include <array>
#include <cstring>
#include <fstream>
#include <memory>
#include <optional>
#include <vector>
#include "ProcessLock.h"
#include "WholeFile.h"

namespace {

using Bytes = std::vector<unsigned char>;
using Key = std::array<unsigned char, 32>;

// Outside /config, so that an exported configuration does not carry it.
constexpr const char* kKeyFile = "/data/pw_data.key";
// The longest text gives 12 + 160 + 16 = 188 bytes, which Base64 turns into 63 groups of 4, or 252
// characters. With the final zero this fits the caller's 256 bytes.
constexpr size_t kNonceSize = 12, kTagSize = 16, kLongestText = 160, kLongestStored = 252;

std::optional<Key> ReadKey()
{
    Key key;
    std::ifstream file(kKeyFile, std::ios::binary);
    if (!file.read(reinterpret_cast<char*>(key.data()), key.size()))
        return std::nullopt;
    return key;
}

// Also replaces a truncated key file.
std::optional<Key> MakeKey()
{
    const ProcessLock lock("PasswordKey");      // if several need the first key at once, one makes it
    // Another process may have made the key since the caller looked. Replacing it would make
    // everything encrypted with it unreadable.
    if (const std::optional<Key> made = ReadKey())
        return made;
    Key key;
    // A key that could not be written is not used, since its texts could never be decrypted later.
    if (RAND_bytes(key.data(), key.size()) != 1 || !ReplaceFile(kKeyFile, {key.begin(), key.end()}))
        return std::nullopt;
    return key;
}

// Encrypts or decrypts the text. Nothing if the tag does not match.
std::optional<Bytes> Crypt(const Key& key, const unsigned char* nonce, const Bytes& text, unsigned char* tag,
                           bool encrypt)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(),
                                                                                 EVP_CIPHER_CTX_free);
    Bytes result(text.size() + kTagSize);
    int length = 0, last = 0;
    // The order matters: when decrypting, the tag must be set before the final step, which checks
    // it; when encrypting, it exists only after that step. GCM does not pad, so the result is as
    // long as the text.
    const bool done =
        EVP_CipherInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), nonce, encrypt) &&
        (encrypt || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, kTagSize, tag)) &&
        EVP_CipherUpdate(cipher.get(), result.data(), &length, text.data(), static_cast<int>(text.size())) &&
        EVP_CipherFinal_ex(cipher.get(), result.data() + length, &last) &&
        (!encrypt || EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, kTagSize, tag));
    if (!done)
        return std::nullopt;
    result.resize(length + last);
    return result;
}

Bytes DecodeBase64(const char* text, size_t length)
{
    Bytes bytes(length);
    const int size =
        length % 4 ? -1 : EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text), length);
    const int padding = static_cast<int>(std::count(text, text + length, '='));
    // EVP_DecodeBlock counts padding as zero bytes: 252 characters with one "=" give 189, of which
    // 188 are real. Its -1 for malformed text ends as an empty result.
    bytes.resize(std::max(size - padding, 0));
    return bytes;
}
}

int pw_data_encrypt(const char* text, char* out)
{
    *out = 0;
    // Null gets a length above the limit, so the next check turns it away too.
    const size_t length = text ? strlen(text) : kLongestText + 1;
    if (length > kLongestText)
        return 0;
    auto key = ReadKey();
    if (!key)
        key = MakeKey();
    Bytes stored(kNonceSize);
    unsigned char tag[kTagSize];
    // Each call draws a new nonce, because GCM must not use one twice with the same key. The same
    // password thus looks different each time.
    if (!key || RAND_bytes(stored.data(), kNonceSize) != 1)
        return 0;
    const auto secret = Crypt(*key, stored.data(), Bytes(text, text + length), tag, true);
    if (!secret)
        return 0;
    stored.insert(stored.end(), secret->begin(), secret->end());
    stored.insert(stored.end(), tag, tag + kTagSize);
    EVP_EncodeBlock(reinterpret_cast<unsigned char*>(out), stored.data(), static_cast<int>(stored.size()));
    return 1;
}

int pw_data_decrypt(const char* stored, char* out)
{
    *out = 0;
    const size_t length = stored ? strlen(stored) : 0;
    const auto key = ReadKey();
    // At most 252 characters decode to 189 bytes, leaving 161 of text after nonce and tag, so the
    // output cannot overflow.
    if (!key || length > kLongestStored)
        return 0;
    Bytes bytes = DecodeBase64(stored, length);
    // With fewer than 28 bytes the tag would begin inside the nonce or before the buffer. Exactly
    // 28 stand for an empty text.
    if (bytes.size() < kNonceSize + kTagSize)
        return 0;
    unsigned char* tag = bytes.data() + bytes.size() - kTagSize;
    const auto text = Crypt(*key, bytes.data(), Bytes(bytes.data() + kNonceSize, tag), tag, false);
    if (!text)
        return 0;
    std::copy(text->begin(), text->end(), out);
    out[text->size()] = 0;
    return 1;
}
