#include "core/io/http_client.h"

#include <curl/curl.h>

#include <algorithm>
#include <fstream>
#include <utility>

struct HttpClient::Waiting : Listening {
    Done done;
};

struct HttpClient::Transfer {
    HttpRequest request;
    HttpReply reply;
    std::weak_ptr<Waiting> waiting;
    bool awaited = false;
    std::uint64_t received = 0;
    std::uint64_t reported = 0;
    std::ofstream file;
    void* multi = nullptr;
    CURL* curl = curl_easy_init();

    Transfer() = default;
    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;
    ~Transfer() {
        if (multi) curl_multi_remove_handle(multi, curl);
        curl_easy_cleanup(curl);
    }
    bool abandoned() const {
        const auto held = waiting.lock();
        return awaited && !(held && held->on);
    }
    bool take(const char* bytes, std::size_t size) {
        received += size;
        if (received > request.mostBytes) return false;
        if (!request.saveTo.empty()) return file.write(bytes, static_cast<std::streamsize>(size)).good();
        reply.body.append(bytes, size);
        return true;
    }
    void finish(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        curl_multi_remove_handle(std::exchange(multi, nullptr), curl);
        file.close();
        reply.status = static_cast<int>(status);
        if (result != CURLE_OK)
            reply.error = curl_easy_strerror(result);
        else if (!request.saveTo.empty() && !file)
            reply.error = "can't write " + request.saveTo.string();
    }
};

namespace {
template <class Transfer>
std::size_t receive(char* bytes, std::size_t size, std::size_t count, void* transfer) {
    return static_cast<Transfer*>(transfer)->take(bytes, size * count) ? size * count : 0;
}

long milliseconds(double seconds) { return std::max(1L, static_cast<long>(seconds * 1000)); }

void describe(CURL* curl, const HttpRequest& request) {
    curl_easy_setopt(curl, CURLOPT_URL, request.url.c_str());
    curl_easy_setopt(curl, CURLOPT_DEFAULT_PROTOCOL, "http");
    curl_easy_setopt(curl, CURLOPT_PROTOCOLS_STR, "http,https");  // an address may come from outside
    curl_easy_setopt(curl, CURLOPT_CUSTOMREQUEST, request.method.c_str());
    curl_easy_setopt(curl, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT_MS, milliseconds(request.connectTimeout));
    curl_easy_setopt(curl, CURLOPT_TIMEOUT_MS, milliseconds(request.timeout));
    if (request.method == "GET") return;
    curl_easy_setopt(curl, CURLOPT_POSTFIELDS, request.body.c_str());
    curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
}
}  // namespace

HttpClient::HttpClient()
    : multi_(curl_multi_init(), [](void* multi) { curl_multi_cleanup(static_cast<CURLM*>(multi)); }) {}

HttpClient::~HttpClient() = default;

Connection HttpClient::fetch(HttpRequest request, Done done) {
    auto waiting = std::make_shared<Waiting>();
    waiting->done = std::move(done);
    start(std::move(request), waiting, true);
    return Connection(std::move(waiting));
}

void HttpClient::send(HttpRequest request) { start(std::move(request), nullptr, false); }

void HttpClient::start(HttpRequest request, std::shared_ptr<Waiting> waiting, bool awaited) {
    auto transfer = std::make_unique<Transfer>();
    transfer->request = std::move(request);
    transfer->waiting = waiting;
    transfer->awaited = awaited;
    transfer->multi = multi_.get();
    if (const auto& path = transfer->request.saveTo; !path.empty()) transfer->file.open(path, std::ios::binary);
    describe(transfer->curl, transfer->request);
    curl_easy_setopt(transfer->curl, CURLOPT_WRITEDATA, transfer.get());
    curl_easy_setopt(transfer->curl, CURLOPT_WRITEFUNCTION, &receive<Transfer>);
    curl_easy_setopt(transfer->curl, CURLOPT_PRIVATE, transfer.get());
    curl_multi_add_handle(multi_.get(), transfer->curl);
    transfers_.push_back(std::move(transfer));
}

void HttpClient::dropAbandoned() {
    std::erase_if(transfers_, [](const auto& transfer) { return transfer->abandoned(); });
}

std::vector<std::unique_ptr<HttpClient::Transfer>> HttpClient::takeFinished() {
    std::vector<std::unique_ptr<Transfer>> finished;
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(multi_.get(), &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        const CURLcode result = message->data.result;  // the message ends with the handle that finish() closes
        const auto found = std::ranges::find(transfers_, message->easy_handle, [](const auto& t) { return t->curl; });
        (*found)->finish(result);
        finished.push_back(std::move(*found));
        transfers_.erase(found);
    }
    return finished;
}

// Progress is told here and not in the library's own callback, where a listener could not start or end transfers.
void HttpClient::reportProgress() {
    const auto life = life_.alive();
    for (std::size_t i = 0; !life.expired() && i < transfers_.size(); ++i) {
        Transfer& transfer = *transfers_[i];
        if (transfer.request.progress && std::exchange(transfer.reported, transfer.received) != transfer.received)
            transfer.request.progress(transfer.received);
    }
}

void HttpClient::poll() {
    if (transfers_.empty()) return;
    const auto life = life_.alive();
    dropAbandoned();
    int running = 0;
    curl_multi_perform(multi_.get(), &running);
    reportProgress();
    if (life.expired()) return;
    for (const auto& transfer : takeFinished()) {
        const auto waiting = transfer->waiting.lock();
        if (waiting && waiting->on) waiting->done(transfer->reply);
        if (life.expired()) return;
    }
}

std::string urlEscape(std::string_view value) {
    const std::unique_ptr<char, void (*)(void*)> escaped(
        curl_easy_escape(nullptr, value.data(), static_cast<int>(value.size())), curl_free);
    return escaped ? escaped.get() : "";
}
