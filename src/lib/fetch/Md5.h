// MD5, as HTTP logins need it.
#pragma once
#include <openssl/types.h>
#include <string>
#include <string_view>

class CMd5 {
public:
    CMd5();
    ~CMd5();
    CMd5(const CMd5&) = delete;
    CMd5& operator=(const CMd5&) = delete;

    void Add(std::string_view data);
    std::string Digits(); // 32 lower-case hexadecimal digits; ends the sum

    static std::string Of(std::string_view text);

private:
    EVP_MD_CTX* m_digest;
};
