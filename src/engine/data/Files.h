#pragma once
#include <filesystem>
#include <string>
#include <string_view>

// The folder that the game was built in, with its assets: the nearest one round the program that has them.
const std::filesystem::path& ProjectRoot();

// For the user alone. One that is there already stays as it is: it may be everybody's.
void MakeFolder(const std::filesystem::path& folder);
// Whether the disk that it lies on takes more. What failed on a full one failed because of that.
bool HasRoom(const std::filesystem::path& folder);

// These throw DataError with the file's name and the reason.
std::string ReadFile(const std::filesystem::path& file);
// Makes the folder if need be. The file, for the user alone, holds its old content or all of the new.
void WriteFile(const std::filesystem::path& file, std::string_view content);
// Renames a damaged file to the first free "name.damaged-N", and returns that.
std::filesystem::path SetAside(const std::filesystem::path& file);

// A file name for any text from outside: the same for the same text, different for different ones, and never
// a path, a hidden file or too long.
std::string EncodeFileName(std::string_view text);
