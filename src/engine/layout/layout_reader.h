#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

#include "engine/layout/layout_element.h"

class Files;
class Theme;

// Reads layout files; every error is a std::runtime_error that names the element.
class LayoutReader {
public:
    LayoutReader(const Files& files, const Theme& theme);
    ~LayoutReader();

    Element readFile(std::string_view name);
    Element readText(std::string_view json);  // one element, as it would stand in a file

private:
    Element element(const nlohmann::json& source);
    void readChildren(Element& element, const class ElementKeys& keys);
    void addRepeated(Element& element, const class ElementKeys& keys, int count);
    nlohmann::json withPart(const nlohmann::json& user);
    const nlohmann::json& part(const std::string& name);

    const Files& files_;
    const Theme& theme_;
    std::map<std::string, std::unique_ptr<nlohmann::json>> parts_;
};
