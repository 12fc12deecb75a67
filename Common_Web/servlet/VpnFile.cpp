/*
 * Decides line by line whether a configuration may reach OpenVPN. Each line is checked for length
 * and control characters and trimmed; then it is text of an inline file, the opening tag of one,
 * or a directive that DirectiveOf splits and IsAllowed looks up. The lists name what is permitted,
 * so an unknown directive is refused. The one thing remembered from line to line is the closing
 * tag that is still awaited.
 */
#include "VpnFile.h"
#include <algorithm>
#include <fstream>
#include <iterator>
#include <sstream>

// These pass with any arguments, so a directive that starts a program or writes a file does not
// belong here. One that sends the content of a file to a server has to be in kFileDirectives too.
// Names must match exactly, including case.
static constexpr const char* kDirectives[] = {
    // The way to the server
    "client", "remote", "remote-random", "remote-random-hostname", "resolv-retry", "proto", "proto-force", "port",
    "lport", "rport", "local", "bind", "nobind", "float", "http-proxy", "http-proxy-option", "http-proxy-retry",
    "socks-proxy", "socks-proxy-retry", "connect-retry", "connect-retry-max", "connect-timeout", "server-poll-timeout",
    "keepalive", "ping", "ping-exit", "ping-restart", "ping-timer-rem", "inactive", "explicit-exit-notify", "sndbuf",
    "rcvbuf", "passtos", "fast-io",
    // The tunnel
    "dev", "dev-type", "topology", "ifconfig", "ifconfig-ipv6", "tun-ipv6", "tun-mtu", "tun-mtu-extra", "link-mtu",
    "mssfix", "fragment", "mtu-disc", "txqueuelen", "pull", "pull-filter", "route", "route-ipv6", "route-delay",
    "route-gateway", "route-metric", "route-nopull", "redirect-gateway", "redirect-private", "dhcp-option",
    "register-dns", "block-outside-dns", "block-ipv6", "comp-lzo", "comp-noadapt", "compress", "allow-compression",
    // Authentication and encryption
    "ca", "capath", "cert", "key", "pkcs12", "extra-certs", "crl-verify", "dh", "secret", "askpass", "auth-user-pass",
    "auth-nocache", "auth-retry", "tls-client", "tls-auth", "tls-crypt", "tls-crypt-v2", "key-direction", "tls-cipher",
    "tls-ciphersuites", "tls-groups", "tls-cert-profile", "tls-version-min", "tls-version-max", "tls-timeout",
    "tls-exit", "tls-remote", "ns-cert-type", "remote-cert-tls", "remote-cert-ku", "remote-cert-eku",
    "verify-x509-name", "verify-hash", "peer-fingerprint", "cipher", "data-ciphers", "data-ciphers-fallback",
    "ncp-ciphers", "ncp-disable", "keysize", "auth", "key-method", "ecdh-curve", "reneg-sec", "reneg-bytes",
    "reneg-pkts", "hand-window", "tran-window", "replay-window", "mute-replay-warnings", "push-peer-info",
    "disable-occ", "compat-mode",
    // The program
    "cd", "daemon", "user", "group", "nice", "persist-key", "persist-tun", "persist-local-ip", "persist-remote-ip",
    "verb", "mute", "ignore-unknown-option",
};
// Allowed with this first argument alone: "script-security 1" passes, while "script-security 2",
// which lets OpenVPN run scripts of the user, does not.
static constexpr struct { const char *directive, *word; } kAllowedArguments[] = {   // others start programs
    {"setenv", "FORWARD_COMPATIBLE"}, {"script-security", "0"}, {"script-security", "1"}};
static constexpr const char* kInlineFiles[] = { // "<ca>", the text of the file, "</ca>"
    "ca", "cert", "key", "pkcs12", "extra-certs", "crl-verify", "dh", "secret", "tls-auth", "tls-crypt",
    "tls-crypt-v2", "auth-user-pass"};

// These can send files to a server, so they may only name files in the folder of the VPN.
static constexpr const char* kFileDirectives[] = {"auth-user-pass", "askpass", "http-proxy", "socks-proxy", "cd"};

// The array is taken by reference, which keeps its length, so the lists can grow without a count
// to maintain.
template <size_t Count> static bool IsOneOf(const char* const (&names)[Count], const std::string& name)
{
    return std::find(std::begin(names), std::end(names), name) != std::end(names);
}

struct Directive {
    std::string name, word;                     // word: the first argument
};

static Directive DirectiveOf(const std::string& line)
{
    std::istringstream words(line);
    Directive directive;
    words >> directive.name >> directive.word;
    // "setenv opt --verb 3" ends up as name "verb" and word "3". A bare "setenv opt" stays as it
    // is, because a read at the end of the line leaves the strings untouched, and then it matches
    // no list.
    if (directive.name == "setenv" && directive.word == "opt")          // "setenv opt DIRECTIVE"
        words >> directive.name >> directive.word;
    // Blank lines get here as well, since the caller splits a line before testing it. Position 0
    // is valid even in an empty name.
    if (directive.name.compare(0, 2, "--") == 0)
        directive.name.erase(0, 2);
    return directive;
}

static bool IsAllowed(const Directive& directive)
{
    return IsOneOf(kDirectives, directive.name) ||
           std::any_of(std::begin(kAllowedArguments), std::end(kAllowedArguments), [&](const auto& row) {
               return directive.name == row.directive && directive.word == row.word;
           });
}

// True if the directive needs a password but names no file with it.
static bool AsksForPassword(const std::string& line, const std::string& directive)
{
    // Finds the first character after the directive and its blanks. "auth-user-pass login.txt"
    // names a file; "auth-user-pass" alone and "auth-user-pass # ask" do not, so for these the
    // result is true.
    const size_t file = line.find_first_not_of(" \t", line.find(directive) + directive.size());
    return (directive == "auth-user-pass" || directive == "askpass") &&
           (file == std::string::npos || line[file] == '#' || line[file] == ';');
}

// Works on a copy without quotes and backslashes, because a word such as "/etc/keys" in quotes
// would otherwise begin with the quote and pass for a relative path. Absolute paths must begin
// with kFolder, and ".." is refused anywhere in a word. Words without either, such as a host name,
// are no reason to refuse.
static bool LeavesFolder(std::string line)
{
    static const std::string kFolder = "/config/openvpn";
    const auto isQuote = [](char c) { return c == '"' || c == '\'' || c == '\\'; };
    line.erase(std::remove_if(line.begin(), line.end(), isQuote), line.end());
    std::istringstream words(line);
    return std::any_of(std::istream_iterator<std::string>(words), {}, [](const std::string& word) {
        const bool isElsewhere = word[0] == '/' && word.compare(0, kFolder.size(), kFolder) != 0;
        return isElsewhere || word.find("..") != std::string::npos;
    });
}

// Reads lines as OpenVPN does. Refuses long lines and control characters, since OpenVPN could split such lines.
std::string ForbiddenInVpn(const std::string& folder, bool isUpload)
{
    constexpr size_t kLongest = 250;
    std::ifstream file(folder + "/vpn.cnf", std::ios::binary);
    // end is the closing tag of the inline file being read, and empty outside of one.
    std::string line, end;
    for (bool isFirst = true; std::getline(file, line); isFirst = false) {
        // Some editors put this UTF-8 mark before the text. Left in place, it would become part of
        // the first directive's name and have it refused.
        if (isFirst && line.compare(0, 3, "\xEF\xBB\xBF") == 0)
            line.erase(0, 3);
        // Takes unsigned char because bytes of UTF-8 text are negative where char is signed, and
        // would then count as control characters. A carriage return is let through, as files from
        // Windows have one at each line's end.
        const auto isControl = [](unsigned char c) { return c < ' ' && c != '\t' && c != '\r'; };
        if (line.size() > kLongest || std::any_of(line.begin(), line.end(), isControl))
            return line.substr(0, 20);
        line.erase(0, line.find_first_not_of(" \t\r"));
        // In a line of blanks the search above finds nothing, and erasing up to npos empties the
        // line. Here npos + 1 is 0, which is a valid position even then.
        line.erase(line.find_last_not_of(" \t\r") + 1);
        // The text of an inline file is data, not directives, so just its closing tag is looked
        // for.
        if (!end.empty()) {
            if (line.compare(0, end.size(), end) == 0)
                end.clear();
        } else if (!line.empty() && line[0] == '<') {
            // "<ca>" has 4 characters, and the 2 after the first give "ca". For a lone "<" the
            // length wraps round to a huge number and the name is empty; the line is refused as it
            // does not end in ">".
            const std::string name = line.substr(1, line.size() - 2);
            if (line.back() != '>' || !IsOneOf(kInlineFiles, name))
                return line;
            end = "</" + name + ">";
        } else if (const Directive directive = DirectiveOf(line);
                   !line.empty() && line[0] != '#' && line[0] != ';' &&
                   (!IsAllowed(directive) || (IsOneOf(kFileDirectives, directive.name) && LeavesFolder(line)) ||
                    (isUpload && AsksForPassword(line, directive.name)))) {
            // Gives the bare name without dashes or arguments: "--up /tmp/run.sh" is reported as
            // "up".
            return directive.name;
        }
    }
    return "";
}
