#pragma once

namespace Engine {

// Fields in the order in which they were added. It goes out URL-encoded, and as multipart data once it has a file.
class WebForm {
public:
    struct Field {
        std::string name, value;
        bool isFile = false;
    };

    void AddField(std::string name, std::string text) { fields.push_back({std::move(name), std::move(text)}); }
    void AddField(std::string name, int64_t number) { AddField(std::move(name), std::to_string(number)); }
    // The file is named as the field, with ".dat".
    void AddFile(std::string name, std::string bytes) { fields.push_back({std::move(name), std::move(bytes), true}); }

    const std::vector<Field>& Fields() const { return fields; }
    bool HasFile() const { return std::ranges::any_of(fields, &Field::isFile); }

    // Percent-encoded, so that it stays one value of a form or a query, or one step of a path.
    static std::string Escape(const std::string& text);

private:
    std::vector<Field> fields;
};

}
