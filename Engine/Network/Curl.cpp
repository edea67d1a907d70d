#include "Engine/Network/Curl.h"

#include "Utility/Hash.h"
#include "Utility/Log.h"

#include <arpa/inet.h>

#include <mutex>
#include <stdexcept>

namespace {
std::mutex mutex;  // protects the following variables
std::string authorities;
std::string loginAddress, login;

bool IsThisMachine(std::string_view host) {
    if (host == "localhost" || host == "[::1]")
        return true;

    in_addr address;
    bool isIpAddress = inet_pton(AF_INET, std::string(host).c_str(), &address) == 1;
    return isIpAddress && ntohl(address.s_addr) >> 24 == 127;  // 127.x.x.x
}

bool HasControlCharacters(std::string_view text) {
    for (unsigned char letter : text)
        if (letter < 32 && letter != '\t')
            return true;
    return false;
}

// Returns the host of an address. Throws if the address isn't allowed: everything that leaves this device must be encrypted. Parses the
// address with curl, like the connection itself. With another parser, a manipulated address could pass the check and then lead somewhere
// else.
std::string CheckAddressAndFindHost(const std::string& url) {
    std::unique_ptr<CURLU, FreeCurl> parsed(curl_url());
    if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK)
        throw std::invalid_argument(Compose("no address that begins with https:// or http://: ", url));

    auto scheme = PartOf(parsed.get(), CURLUPART_SCHEME);
    auto host = PartOf(parsed.get(), CURLUPART_HOST);
    bool isAllowed = scheme == "https" || (scheme == "http" && IsThisMachine(host));
    if (!isAllowed)
        throw std::invalid_argument(Compose("only secure connections leave this device: ", url));
    return host;
}

std::string Unescape(std::string_view text) {
    int length = 0;
    char* plain = curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length);
    std::string copy(plain ? plain : "", static_cast<size_t>(length));
    curl_free(plain);
    return copy;
}
}  // namespace

std::string PartOf(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    if (curl_url_get(url, part, &text, 0) != CURLUE_OK)
        return {};
    std::string copy = text;
    curl_free(text);
    return copy;
}

void StartCurl() {
    static const bool isStarted = curl_global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    if (!isStarted)
        throw std::runtime_error("the network can't be started");
}

void Http::SetCertificateAuthorities(std::string file) {
    std::lock_guard lock(mutex);
    authorities = std::move(file);
}

// Separates the name and password from the address of the game's server. AddLogin() then sends them with every request to this server.
std::string Http::SetServerLogin(std::string address) {
    address.resize(address.find_last_not_of('/') + 1);  // removes slashes at the end

    // The login is between the scheme and the host: "https://name:password@host/path".
    auto scheme = address.find("://");
    size_t start = scheme == std::string::npos ? 0 : scheme + 3;
    size_t end = std::min(address.find_first_of("/?#", start), address.size());
    std::string nameAndPassword;
    auto at = address.rfind('@', end);
    bool hasLogin = at != std::string::npos && at >= start;
    if (hasLogin) {
        nameAndPassword = Unescape(std::string_view(address).substr(start, at - start));
        address.erase(start, at + 1 - start);
    }

    // The name or password contains characters that end this part of an address. Leave
    // the address out of the message, because it may contain the password.
    if (address.find('@') != std::string::npos)
        throw std::invalid_argument("in a name or password, write %2F for /, %3F for ? and %23 for #");
    CheckAddressAndFindHost(address);  // only checks it

    std::lock_guard lock(mutex);
    loginAddress = address;
    login = nameAndPassword.empty() ? ""
                                    : "Basic " + ToBase64(reinterpret_cast<const uint8_t*>(nameAndPassword.data()), nameAndPassword.size());
    return address;
}

void AddLogin(std::vector<HttpHeader>& headers, std::string_view url) {
    std::lock_guard lock(mutex);
    // The slash must follow: the address "https://host" is also the start of "https://host.other.com/".
    bool isForServer = url.starts_with(loginAddress) && url.substr(loginAddress.size()).starts_with('/');
    if (!login.empty() && isForServer)
        headers.push_back({"Authorization", login});
}

// Tells curl where to connect, and with which protocols and certificates.
void SetAddress(CURL* easy, const std::string& url) {
    auto host = CheckAddressAndFindHost(url);
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(easy, CURLOPT_SSLVERSION, static_cast<long>(CURL_SSLVERSION_TLSv1_2));
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    if (IsThisMachine(host))
        curl_easy_setopt(easy, CURLOPT_PROXY, "");  // a proxy would look for the address on its own machine

    std::lock_guard lock(mutex);
    if (!authorities.empty()) {
        curl_easy_setopt(easy, CURLOPT_CAINFO, authorities.c_str());
        curl_easy_setopt(easy, CURLOPT_CAPATH, nullptr);
    }
}

// Converts headers to the form that curl needs. Throws if one isn't allowed: with a line break, a value could add further headers.
CurlList MakeHeaderList(const std::vector<HttpHeader>& headers) {
    CurlList list;
    for (auto& [name, value] : headers) {
        if (name.empty() || name.find_first_of(": ;") != std::string::npos || HasControlCharacters(name) || HasControlCharacters(value))
            throw std::invalid_argument(Compose("a header that can't be sent: ", HasControlCharacters(name) ? "" : name));

        auto line = value.empty() ? name + ";" : Compose(name, ": ", value);  // with a colon, curl would leave out an empty header
        auto* newList = curl_slist_append(list.get(), line.c_str());
        if (!newList)
            throw std::bad_alloc();
        (void)list.release();  // now belongs to newList
        list.reset(newList);
    }
    return list;
}

TransportStatus StatusOf(CURLcode code) {
    using enum TransportStatus;
    switch (code) {
    case CURLE_OK: return Success;
    case CURLE_COULDNT_RESOLVE_HOST: return NameResolutionFailure;
    case CURLE_COULDNT_RESOLVE_PROXY: return ProxyNameResolutionFailure;
    case CURLE_COULDNT_CONNECT: return ConnectFailure;
    case CURLE_RECV_ERROR: return ReceiveFailure;
    case CURLE_SEND_ERROR: return SendFailure;
    case CURLE_GOT_NOTHING:
    case CURLE_PARTIAL_FILE: return ConnectionClosed;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_ISSUER_ERROR: return TrustFailure;
    case CURLE_SSL_CONNECT_ERROR: return SecureChannelFailure;
    case CURLE_WEIRD_SERVER_REPLY:
    case CURLE_BAD_CONTENT_ENCODING:
    case CURLE_HTTP2:
    case CURLE_HTTP2_STREAM: return ServerProtocolViolation;
    case CURLE_OPERATION_TIMEDOUT: return Timeout;
    case CURLE_ABORTED_BY_CALLBACK: return RequestCanceled;
    case CURLE_WRITE_ERROR:
    case CURLE_FILESIZE_EXCEEDED: return MessageLengthLimitExceeded;
    default: return UnknownError;
    }
}

std::string_view NameOf(TransportStatus status) {
    static constexpr std::string_view names[] = {"Success",
                                                 "NameResolutionFailure",
                                                 "ConnectFailure",
                                                 "ReceiveFailure",
                                                 "SendFailure",
                                                 "PipelineFailure",
                                                 "RequestCanceled",
                                                 "ProtocolError",
                                                 "ConnectionClosed",
                                                 "TrustFailure",
                                                 "SecureChannelFailure",
                                                 "ServerProtocolViolation",
                                                 "KeepAliveFailure",
                                                 "Pending",
                                                 "Timeout",
                                                 "ProxyNameResolutionFailure",
                                                 "UnknownError",
                                                 "MessageLengthLimitExceeded",
                                                 "CacheEntryNotFound",
                                                 "RequestProhibitedByCachePolicy",
                                                 "RequestProhibitedByProxy"};
    return names[static_cast<size_t>(status)];
}
