#pragma once

#include "Utility/Record.h"

// Base class of requests that define their path. The server gets only the members that are listed in RECORD.
//
//     struct UpdateUserTokenRequest : BaseServerRequest<UpdateUserTokenRequest, UpdateUserTokenResponse> {
//         static constexpr std::string_view Url = "/user/update_token";
//         std::string token;
//         RECORD(UpdateUserTokenRequest, token)
//     };
//
//     auto response = co_await UpdateUserTokenRequest{.token = token}.Send();
//
// Include Communication/RestService.h only to send requests. The server reads the same records and doesn't need that header.
template <class Request, class T>
struct BaseServerRequest {
    using Response = T;
    auto Send() const { return SendToServer(static_cast<const Request&>(*this)); }
};
