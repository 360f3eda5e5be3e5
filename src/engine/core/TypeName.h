#pragma once
#include <string>
#include <typeinfo>

// The name of a type as written in the source, without its scope.
std::string TypeName(const std::type_info& type);

template <class T>
std::string TypeName() {
  return TypeName(typeid(T));
}

// Of what it really is, not of the reference.
template <class T>
std::string TypeNameOf(const T& thing) {
  return TypeName(typeid(thing));
}
