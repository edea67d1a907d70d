#include "Engine/Network/Http.h"

#include "Engine/Network/Curl.h"
#include "Engine/Scene/World.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>

// One request and its answer. The network thread writes the answer and then sets isOver. From then on, only the main thread may access the
// exchange.
struct HttpExchange {
    HttpRequest request;
    HttpAnswer answer;
    std::atomic<bool> isOver = false;
    Callback<HttpAnswer&> then;
    bool isAwaited = true;

    CurlHandle easy;
    CurlList headers;
    char error[CURL_ERROR_SIZE] = {};
};

namespace {
using Exchange = std::shared_ptr<HttpExchange>;

std::atomic<int> dnsCacheSeconds = Http::DefaultDnsCacheSeconds;

// Receives a part of the body from curl. Returns how many bytes were accepted: with less than `count`, curl cancels the request.
size_t ReceiveBody(char* bytes, size_t, size_t count, void* userData) {
    auto& exchange = *static_cast<HttpExchange*>(userData);
    if (exchange.answer.body.size() + count > exchange.request.maxBytes)
        return 0;
    exchange.answer.body.append(bytes, count);
    return count;
}

// Receives one line of the answer's head from curl.
size_t ReceiveHeader(char* bytes, size_t, size_t count, void* userData) {
    auto& headers = static_cast<HttpExchange*>(userData)->answer.headers;
    std::string_view line(bytes, count);
    if (line.starts_with("HTTP/"))
        headers.clear();  // forget the headers of an earlier answer, such as a redirect
    auto colon = line.find(':');
    if (colon == std::string_view::npos)
        return count;

    auto value = line.substr(colon + 1);
    constexpr auto Blank = " \t\r\n";
    value.remove_prefix(std::min(value.find_first_not_of(Blank), value.size()));
    value = value.substr(0, value.find_last_not_of(Blank) + 1);
    headers.push_back({std::string(line.substr(0, colon)), std::string(value)});
    return count;
}

// Describes the request to curl. Throws if it isn't allowed.
void Prepare(HttpExchange& exchange) {
    auto& request = exchange.request;
    exchange.easy.reset(curl_easy_init());
    auto* easy = exchange.easy.get();
    if (!easy)
        throw std::bad_alloc();

    SetAddress(easy, request.url);
    if (request.followRedirects && !request.headers.empty())
        throw std::invalid_argument("headers are never sent on to the address of a redirect");
    AddLogin(request.headers, request.url);  // allowed with redirects, because curl never sends this header on to another host
    exchange.headers = MakeHeaderList(request.headers);

    if (request.isPost) {
        // Send large bodies immediately, without asking the server first (Expect: 100-continue).
        exchange.headers.reset(curl_slist_append(exchange.headers.release(), "Expect:"));
        curl_easy_setopt(easy, CURLOPT_POST, 1L);
        curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
    }
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, exchange.headers.get());
    curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, request.followRedirects ? 1L : 0L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, 5L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.seconds * 1000)));
    curl_easy_setopt(easy, CURLOPT_DNS_CACHE_TIMEOUT, static_cast<long>(dnsCacheSeconds));

    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, exchange.error);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &ReceiveBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &exchange);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &ReceiveHeader);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, &exchange);
}

// Gives the answer to the main thread, which either waits for isOver or gets a callback.
void DeliverAnswer(Exchange exchange) {
    exchange->easy.reset();
    exchange->headers.reset();

    bool isAwaited = exchange->isAwaited;  // read this first: after isOver is set, this thread may not access the exchange
    exchange->isOver.store(true, std::memory_order_release);
    if (!isAwaited)
        PostToMainThread({PermanentOwner(), [exchange = std::move(exchange)] { exchange->then(exchange->answer); }});
}

// Runs all requests on its thread.
class Network {
public:
    static Network& Get() {
        static Network network;
        return network;
    }

    Network() {
        StartCurl();
        _multi = curl_multi_init();
        // With fewer connections, requests to a slow server would have to wait for each other.
        curl_multi_setopt(_multi, CURLMOPT_MAX_HOST_CONNECTIONS, 12L);
        curl_multi_setopt(_multi, CURLMOPT_MAXCONNECTS, 16L);
        _thread = std::thread([this] { Run(); });
    }

    ~Network() {
        _isStopping = true;
        curl_multi_wakeup(_multi);
        _thread.join();
        curl_multi_cleanup(_multi);
    }

    void Finish(double seconds) {
        std::unique_lock lock(_mutex);
        _becameIdle.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return _openCount == 0; });
    }

    void Add(Exchange exchange) {
        {
            std::lock_guard lock(_mutex);
            ++_openCount;
            _added.push_back(std::move(exchange));
        }
        curl_multi_wakeup(_multi);
    }

private:
    void Run() {
        while (!_isStopping) {
            StartAdded();
            int running = 0;
            curl_multi_perform(_multi, &running);
            FinishAnswered();
            curl_multi_poll(_multi, nullptr, 0, 1000, nullptr);
        }

        for (auto& exchange : _running)
            curl_multi_remove_handle(_multi, exchange->easy.get());
        _running.clear();
    }

    // Starts the requests that the main thread has added. A request that isn't allowed is answered with the reason.
    void StartAdded() {
        std::vector<Exchange> added;
        {
            std::lock_guard lock(_mutex);
            added.swap(_added);
        }
        for (auto& exchange : added) {
            try {
                Prepare(*exchange);
                curl_multi_add_handle(_multi, exchange->easy.get());
                _running.push_back(exchange);
            } catch (const std::exception& error) {
                exchange->answer.transport = TransportStatus::SendFailure;
                exchange->answer.message = error.what();
                Complete(std::move(exchange));
            }
        }
    }

    // Delivers the answers of the requests that have ended, successfully or not.
    void FinishAnswered() {
        int remainingMessages = 0;
        while (auto* message = curl_multi_info_read(_multi, &remainingMessages)) {
            if (message->msg != CURLMSG_DONE)
                continue;

            auto* easy = message->easy_handle;
            auto code = message->data.result;
            curl_multi_remove_handle(_multi, easy);
            auto found = std::find_if(_running.begin(), _running.end(), [&](auto& running) { return running->easy.get() == easy; });
            auto exchange = std::move(*found);
            _running.erase(found);

            WriteResult(*exchange, code);
            Complete(std::move(exchange));
        }
    }

    static void WriteResult(HttpExchange& exchange, CURLcode code) {
        auto& answer = exchange.answer;
        answer.transport = StatusOf(code);
        answer.errorCode = code;
        long status = 0;
        curl_easy_getinfo(exchange.easy.get(), CURLINFO_RESPONSE_CODE, &status);
        answer.status = static_cast<int>(status);
        if (code != CURLE_OK) {
            answer.message = exchange.error[0] ? exchange.error : curl_easy_strerror(code);
            answer.body.clear();  // an incomplete body is useless
        }
    }

    void Complete(Exchange exchange) {
        DeliverAnswer(std::move(exchange));
        std::lock_guard lock(_mutex);
        --_openCount;
        _becameIdle.notify_all();
    }

    CURLM* _multi = nullptr;
    std::mutex _mutex;  // protects the next two members
    std::vector<Exchange> _added;
    int _openCount = 0;  // requests without an answer
    std::condition_variable _becameIdle;
    std::vector<Exchange> _running;
    std::atomic<bool> _isStopping = false;
    std::thread _thread;
};

// Sends a request, or gives it to the simulated network of tests and scripts.
void Start(Exchange exchange) {
    if (!Http::Fake) {
        Network::Get().Add(std::move(exchange));
        return;
    }

    auto& request = exchange->request;
    Http::Fake->HandleRequest(request, {PermanentOwner(), [exchange = std::move(exchange)](HttpAnswer& answer) {
                                            exchange->answer = std::move(answer);
                                            DeliverAnswer(exchange);
                                        }});
}
}  // namespace

const std::string* HttpAnswer::FindHeader(std::string_view name) const {
    for (auto& header : headers)
        if (EqualsAnyCase(header.name, name))
            return &header.value;
    return nullptr;
}

bool HttpCall::IsOver() { return _exchange->isOver.load(std::memory_order_acquire); }

HttpAnswer HttpCall::await_resume() {
    Wait::await_resume();
    return std::move(_exchange->answer);
}

HttpCall Http::Send(HttpRequest request) {
    auto exchange = std::make_shared<HttpExchange>();
    exchange->request = std::move(request);
    Start(exchange);
    return HttpCall(std::move(exchange));
}

void Http::Send(HttpRequest request, Callback<HttpAnswer&> then) {
    auto exchange = std::make_shared<HttpExchange>();
    exchange->request = std::move(request);
    exchange->then = std::move(then);
    exchange->isAwaited = false;
    Start(std::move(exchange));
}

void Http::Finish(double seconds) {
    if (Fake)
        Fake->Finish(seconds);
    else
        Network::Get().Finish(seconds);
}

void Http::SetDnsCacheSeconds(int seconds) { dnsCacheSeconds = seconds; }
