/*
 * Escapes through libcurl, whose buffer is copied into a string before curl_free takes it back.
 */
#include "engine/web/WebForm.h"

#include <curl/curl.h>

namespace Engine {

std::string WebForm::Escape(const std::string& text) {
    char* escaped = curl_easy_escape(nullptr, text.c_str(), int(text.size()));
    if (!escaped) throw std::bad_alloc();
    std::string copy = escaped;
    curl_free(escaped);
    return copy;
}

}
