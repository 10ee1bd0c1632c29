/*
 * Turns an account into JSON text and back without naming any of its fields: both directions walk
 * the TypeLayout of Account. save and load are mirror images that call themselves for each field
 * or item, with a pointer to the raw value, so a new kind of layout needs a case in both. Faults
 * in the text surface as exceptions inside load or the parser, and only accountFromJson turns them
 * into an empty result.
 */
#include "server/store/account_json.h"

#include <nlohmann/json.hpp>

#include "core/type_layout.h"
#include "server/store/village_fields.h"

using Json = nlohmann::ordered_json;

namespace {
// An empty optional comes out as null, which load reads back as empty. Map keys become strings, as
// JSON demands: 12 is written as "12", and std::stoll turns it back.
Json save(const TypeLayout& type, const void* value) {
    Json json;
    const auto* bytes = static_cast<const std::byte*>(value);
    switch (type.kind) {
        case TypeLayout::Bool: return *static_cast<const bool*>(value);
        case TypeLayout::Double: return *static_cast<const double*>(value);
        case TypeLayout::Text: return *static_cast<const std::string*>(value);
        case TypeLayout::Record:
            for (const FieldLayout& field : type.fields) json[field.name] = save(*field.type, bytes + field.offset);
            return json;
        case TypeLayout::Optional:
            type.visit(value, [&](std::int64_t, const void* item) { json = save(*type.item, item); });
            return json;
        case TypeLayout::List:
            json = Json::array();
            type.visit(value, [&](std::int64_t, const void* item) { json.push_back(save(*type.item, item)); });
            return json;
        case TypeLayout::Map:
            json = Json::object();
            type.visit(value,
                       [&](std::int64_t key, const void* item) { json[std::to_string(key)] = save(*type.item, item); });
            return json;
        default: return integerAt(type, value);
    }
}

void load(const Json& json, const TypeLayout& type, void* value) {
    auto* bytes = static_cast<std::byte*>(value);
    // Emptied first where the layout can do so, because the list, map and optional cases below
    // only add to what is there.
    if (type.clear) type.clear(value);
    switch (type.kind) {
        case TypeLayout::Bool: *static_cast<bool*>(value) = json.get<bool>(); break;
        case TypeLayout::Double: *static_cast<double*>(value) = json.get<double>(); break;
        case TypeLayout::Text: *static_cast<std::string*>(value) = json.get<std::string>(); break;
        case TypeLayout::Record:
            // Goes by the fields of the layout, not by those of the text: a field that the text
            // lacks keeps its default, and an unknown one is ignored.
            for (const FieldLayout& field : type.fields)
                if (const auto found = json.find(field.name); found != json.end())
                    load(*found, *field.type, bytes + field.offset);
            break;
        case TypeLayout::Optional:
            if (!json.is_null()) load(json, *type.item, type.add(value, 0));
            break;
        case TypeLayout::List:
            for (const Json& item : json) load(item, *type.item, type.add(value, 0));
            break;
        case TypeLayout::Map:
            for (const auto& [key, item] : json.items()) load(item, *type.item, type.add(value, std::stoll(key)));
            break;
        default: setInteger(type, value, json.get<std::int64_t>());
    }
}
}  // namespace

std::string toJson(const Account& account) {
    // Text that isn't valid UTF-8 gets replacement characters here; by default dump would throw,
    // and the account couldn't be written at all.
    return save(layoutOf<Account>(), &account).dump(1, ' ', false, Json::error_handler_t::replace);
}

std::optional<Account> accountFromJson(std::string_view text) try {
    Account account;
    load(Json::parse(text), layoutOf<Account>(), &account);
    resetPlayerResourse(account.village);
    return account;
} catch (const std::exception&) {
    return std::nullopt;
}
