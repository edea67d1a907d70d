#pragma once

#include "Utility/Record.h"

// Base of the requests that know their path. The members that RECORD names, and only these, make the body.
//
//     struct UpdateTokenRequest : BaseServerRequest<UpdateTokenRequest, UpdateTokenResponse> {
//         static constexpr std::string_view Url = "/user/update_token";
//         std::string token;
//         RECORD(UpdateTokenRequest, token)
//     };
//
//     auto response = co_await UpdateTokenRequest{.token = token}.Send();
//
// Whoever sends includes Communication/RestService.h; the server reads the same records without it.
template <class Request, class T>
struct BaseServerRequest {
    using Response = T;
    auto Send() const { return SendToServer(static_cast<const Request&>(*this)); }
};
