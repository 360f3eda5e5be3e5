/*
 * Keeps the entries in a linked list, which gives the order, and an index from each key to its
 * place in that list, which makes lookups quick. Every change has to reach both. For text keys the
 * index only views the strings in the list, so an entry enters the list before the index and
 * leaves the index before the list.
 */
#pragma once
#include <list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

// A map that iterates in the order of insertion. Finding and erasing take constant time, and entries stay
// where they are, so a reference to a value lasts until that entry is erased.
template <class K, class V>
class OrderedMap {
  using Entries = std::list<std::pair<const K, V>>;
  // The index looks into the entries' own texts instead of copying them.
  using Key = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, K>;

 public:
  using key_type = K;
  using mapped_type = V;
  using value_type = std::pair<const K, V>;
  using iterator = typename Entries::iterator;
  using const_iterator = typename Entries::const_iterator;

  OrderedMap() = default;
  // Of a repeated key, the first value stays.
  OrderedMap(std::initializer_list<value_type> values) {
    for (const auto& [key, value] : values) emplace(key, value);
  }
  // A copied index would still point into the other map's list, so the entries are added anew.
  OrderedMap(const OrderedMap& other) {
    for (const auto& [key, value] : other) emplace(key, value);
  }
  OrderedMap(OrderedMap&& other) noexcept { swap(other); }
  // Taking the other map by value serves copying and moving alike; the old entries go with the
  // parameter.
  OrderedMap& operator=(OrderedMap other) noexcept {
    swap(other);
    return *this;
  }
  // Swapping lists leaves their entries where they are in memory, so the places and views in each
  // index stay valid.
  void swap(OrderedMap& other) noexcept {
    entries.swap(other.entries);
    index.swap(other.index);
  }

  iterator begin() { return entries.begin(); }
  iterator end() { return entries.end(); }
  const_iterator begin() const { return entries.begin(); }
  const_iterator end() const { return entries.end(); }
  size_t size() const { return entries.size(); }
  bool empty() const { return entries.empty(); }

  iterator find(const Key& key) {
    const auto found = index.find(key);
    return found == index.end() ? entries.end() : found->second;
  }
  const_iterator find(const Key& key) const { return const_cast<OrderedMap*>(this)->find(key); }
  bool contains(const Key& key) const { return index.contains(key); }
  // The value, or null.
  V* Find(const Key& key) {
    const auto found = find(key);
    return found == end() ? nullptr : &found->second;
  }
  const V* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
  const V& at(const Key& key) const {
    if (const V* value = Find(key)) return *value;
    throw std::out_of_range("OrderedMap: no such key");
  }
  V& at(const Key& key) { return const_cast<V&>(std::as_const(*this).at(key)); }

  // A missing key is added at the end with a value made from no arguments, such as 0 for a number.
  V& operator[](const Key& key) { return emplace(key).first->second; }
  // Adds the entry unless the key is there already.
  template <class... Arguments>
  std::pair<iterator, bool> emplace(const Key& key, Arguments&&... arguments) {
    if (const auto found = find(key); found != end()) return {found, false};
    // Builds key and value in place, so the value needn't be copyable or movable. Here a text view
    // becomes a string of the entry's own.
    entries.emplace_back(std::piecewise_construct, std::forward_as_tuple(key),
                         std::forward_as_tuple(std::forward<Arguments>(arguments)...));
    const auto last = std::prev(entries.end());
    // The index must take the key from the entry, as the caller's text may be gone soon.
    index.emplace(last->first, last);
    return {last, true};
  }
  // A key that is there keeps its place in the order. The value type needs a default constructor.
  void insert_or_assign(const Key& key, V value) { (*this)[key] = std::move(value); }

  iterator erase(const_iterator position) {
    // Comes first, because the key is read from the entry that the next line destroys.
    index.erase(position->first);
    return entries.erase(position);
  }
  size_t erase(const Key& key) {
    const auto found = find(key);
    if (found == end()) return 0;
    erase(const_iterator(found));
    return 1;
  }
  void clear() {
    index.clear();
    entries.clear();
  }

  // Order counts: the same entries inserted in another order make an unequal map.
  bool operator==(const OrderedMap& other) const { return entries == other.entries; }

 private:
  Entries entries;
  std::unordered_map<Key, iterator> index;
};
