#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>

#include "net/codec.h"
#include "net/message_table.h"

// What is done with each message from the server. Every subject registers its own, beside its code.
class Handlers {
public:
    // One for each key: a second one, or one for a key that the server never sends, is an error of the program.
    template <class M>
    void on(std::function<void(const M&)> handle) {
        add(keyOf<M>(), [handle = std::move(handle)](std::string_view data) {
            M message;
            const bool fits = decode(data, message);
            if (fits) handle(message);
            return fits;
        });
    }

    // A message without a handler isn't even decoded. False only when the handler's message doesn't decode.
    bool handle(std::string_view key, std::string_view data) const;

private:
    using Handler = std::function<bool(std::string_view data)>;
    void add(std::string_view key, Handler handler);

    std::unordered_map<std::string, Handler> byKey_;
};
