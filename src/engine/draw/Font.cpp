/*
 * Keeps the program's font library: Install takes ownership of it, Get lends it out.
 */
#include "engine/draw/Font.h"

#include "engine/draw/Installed.h"

namespace {
Installed<FontLibrary> installed;
}

FontLibrary& FontLibrary::Get() { return installed.Get("FontLibrary"); }
void FontLibrary::Install(std::unique_ptr<FontLibrary> library) { installed.Set(std::move(library)); }
