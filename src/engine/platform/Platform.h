#pragma once
#include <string>

// Makes FontLibrary::Get and PictureCodec::Get work. Call once at the start; again does nothing.
void InstallPlatform();

// The language that the system speaks, such as "de_DE"; empty when it doesn't say.
std::string SystemLocale();
