#include "engine/system/Json.h"
#include "engine/system/Log.h"

namespace Engine {

class JsonWriter {
public:
    void Write(const JsonValue& value) {
        std::visit([this](const auto& held) { WriteHeld(held); }, value.held);
    }
    std::string text;

private:
    void WriteHeld(std::monostate) { text += "null"; }
    void WriteHeld(bool truth) { text += truth ? "true" : "false"; }

    template <class Number>
    requires std::is_arithmetic_v<Number>
    void WriteHeld(Number number) {
        if (!std::isfinite(double(number))) {
            // No reader takes it, and that would lose all the rest.
            Log::Error(Format("JSON member \"{0}\" is not a finite number; null is written", lastKey));
            return WriteHeld(std::monostate());
        }
        char digits[32];
        std::string_view written(digits, std::to_chars(digits, std::end(digits), number).ptr);
        text += written;
        if (std::is_floating_point_v<Number> && written.find_first_of(".e") == written.npos) text += ".0";
    }

    void WriteHeld(const std::string& held) {
        text += '"';
        for (size_t i = 0; i < held.size();) {
            auto c = uint8_t(held[i]);
            if (c >= 0x80) AppendCharacter(text, NextCharacter(held, i));
            else if (c >= ' ' && c != '"' && c != '\\') text += held[i++];
            else WriteEscape(held[i++]);
        }
        text += '"';
    }

    void WriteEscape(char c) {
        constexpr char hex[] = "0123456789abcdef";
        size_t known = std::string_view("\"\\\b\f\n\r\t").find(c);
        if (known != std::string_view::npos) text += {'\\', "\"\\bfnrt"[known]};
        else text += {'\\', 'u', '0', '0', hex[c >> 4], hex[c & 15]};
    }

    void WriteHeld(const JsonObject& object) {
        text += '{';
        for (const auto& [key, value] : object) {
            WriteHeld(key);
            text += ':';
            lastKey = key;
            Write(value);
            text += ',';
        }
        Close('}');
    }

    void WriteHeld(const JsonArray& array) {
        text += '[';
        for (const JsonValue& value : array) {
            Write(value);
            text += ',';
        }
        Close(']');
    }

    void Close(char bracket) {
        if (text.back() == ',') text.back() = bracket;
        else text += bracket;
    }

    std::string_view lastKey;
};

std::string JsonValue::ToJson() const {
    JsonWriter writer;
    writer.Write(*this);
    return std::move(writer.text);
}

}
