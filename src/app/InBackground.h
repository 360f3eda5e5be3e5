#pragma once
#include "app/BackendRequest.h"

// Asks for what others have changed. The player doesn't wait for it, and isn't to miss it either:
//
//   Send<InBackground<CurrencyRequest>>();
template <class Request>
struct InBackground : Request {
  template <class... Arguments>
  explicit InBackground(Arguments&&... arguments) : Request(std::forward<Arguments>(arguments)...) {
    this->isQuiet = this->goesOn = true;
  }
};
