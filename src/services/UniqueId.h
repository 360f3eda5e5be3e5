#pragma once
#include <string>

// 32 digits that no other call makes, here or on another device.
std::string UniqueId();
