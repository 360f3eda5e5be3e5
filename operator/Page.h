#pragma once
#include <string>

#include "operator/Message.h"

struct Call;

// A page for people with a browser, in their language: what stands in [[...]] is a text by its key, without
// "LK_".
Response Page(const Call& call, std::string content);
