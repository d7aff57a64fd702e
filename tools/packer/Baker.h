#pragma once

#include "Surface.h"

#include <filesystem>
#include <nlohmann/json.hpp>

// Turns one file of art/ into pixels, and into what the game must know of them. What is wrong with it is thrown.
class Baker {
public:
    struct Picture {
        nlohmann::json facts;
        Surface pixels;
    };

    explicit Baker(std::filesystem::path icons) : icons(std::move(icons)) {}

    Picture FromIcon(const std::string& json) const;
    Picture FromDrawing(const std::string& svg) const;

private:
    Surface Icon(const std::string& codePoints) const;
    std::string WithIconsInside(std::string svg) const;

    std::filesystem::path icons;
};
