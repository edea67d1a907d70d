#pragma once

#include "Utility/Record.h"

// Base class of requests that define their path. The server gets only the members that are listed in RECORD.
//
//     struct UpdateTokenRequest : BaseServerRequest<UpdateTokenRequest, UpdateTokenResponse> {
//         static constexpr std::string_view Url = "/user/update_token";
//         std::string token;
//         RECORD(UpdateTokenRequest, token)
//     };
//
//     auto response = co_await UpdateTokenRequest{.token = token}.Send();
//
// Include Communication/RestService.h to send requests. The server reads the same records without it.
template <class Request, class T>
struct BaseServerRequest {
    using Response = T;
    auto Send() const { return SendToServer(static_cast<const Request&>(*this)); }
};
