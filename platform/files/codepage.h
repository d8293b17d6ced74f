// Texts are UTF-8 inside the program and code page 1251 in the files that users keep; widths count characters.
#pragma once
#include <string>
#include <string_view>

std::string to1251(std::string_view utf8); // a character that the code page lacks becomes '?'
std::string from1251(std::string_view bytes);
/// The text of a file that users write: in code page 1251, or in UTF-8 with or without its mark.
std::string fromFile(std::string_view bytes);

std::size_t characters(std::string_view utf8);
std::string part(std::string_view utf8, std::size_t first, std::size_t count); // characters, counted from 0
std::string fit(std::string_view utf8, std::size_t width); // cut or padded with blanks to exactly this width
std::string trimmed(std::string_view utf8);                // without its trailing blanks
std::string lowerCase(std::string_view utf8);              // Latin and Cyrillic letters
