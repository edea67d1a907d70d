#pragma once

#include "Engine/Network/Http.h"

#include <curl/curl.h>

#include <memory>

// What all connections share: which addresses are allowed, whom to trust, and how a failure is named.

struct FreeCurl {
    void operator()(CURL* easy) const { curl_easy_cleanup(easy); }
    void operator()(curl_slist* list) const { curl_slist_free_all(list); }
    void operator()(CURLU* url) const { curl_url_cleanup(url); }
};
using CurlHandle = std::unique_ptr<CURL, FreeCurl>;
using CurlList = std::unique_ptr<curl_slist, FreeCurl>;

void StartCurl();  // once, before anything else of it

// Throw std::invalid_argument with the reason when the address or a header is refused.
void SetAddress(CURL* easy, const std::string& url);
std::string PartOf(CURLU* url, CURLUPart part);  // empty when there is none
CurlList MakeHeaderList(const std::vector<HttpHeader>& headers);
void AddLogin(std::vector<HttpHeader>& headers, std::string_view url);  // where Http::LogInAt has been

TransportStatus StatusOf(CURLcode code);
