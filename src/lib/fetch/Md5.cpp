#include "Md5.h"
#include <openssl/evp.h>

CMd5::CMd5() : m_digest(EVP_MD_CTX_new())
{
    EVP_DigestInit_ex(m_digest, EVP_md5(), nullptr);
}

CMd5::~CMd5()
{
    EVP_MD_CTX_free(m_digest);
}

void CMd5::Add(std::string_view data)
{
    EVP_DigestUpdate(m_digest, data.data(), data.size());
}

std::string CMd5::Digits()
{
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    EVP_DigestFinal_ex(m_digest, sum, &length);
    std::string digits;
    for (unsigned i = 0; i < length; i++) {
        digits += "0123456789abcdef"[sum[i] >> 4];
        digits += "0123456789abcdef"[sum[i] & 15];
    }
    return digits;
}

std::string CMd5::Of(std::string_view text)
{
    CMd5 sum;
    sum.Add(text);
    return sum.Digits();
}
