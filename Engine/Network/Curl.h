#pragma once

#include "Engine/Network/Http.h"

#include <curl/curl.h>

#include <memory>

// Functions that HTTP requests and WebSockets share. They check addresses and headers, set the trusted certificates and translate errors.

struct FreeCurl {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
    void operator()(CURLU* url) const { curl_url_cleanup(url); }
};
using CurlHandle = std::unique_ptr<CURL, FreeCurl>;
using CurlList = std::unique_ptr<curl_slist, FreeCurl>;

void StartCurl();  // call this before the functions below; further calls do nothing

// SetAddress() and MakeHeaderList() throw std::invalid_argument with the reason if the address or a header isn't allowed.
void SetAddress(CURL* easy, const std::string& url);
std::string PartOf(CURLU* url, CURLUPart part);  // empty if the address lacks this part
CurlList MakeHeaderList(const std::vector<HttpHeader>& headers);
// Adds the login of Http::SetServerLogin() if the URL belongs to that server.
void AddLogin(std::vector<HttpHeader>& headers, std::string_view url);

TransportStatus StatusOf(CURLcode code);
