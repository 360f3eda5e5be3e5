#include "operator/Favourites.h"

#include "operator/Message.h"
#include "operator/Store.h"

Favourites::Favourites(Store& store) : store(store) {
  store.Define(R"(
    CREATE TABLE IF NOT EXISTS favourite (
      customer INTEGER, kind TEXT, code TEXT, place INTEGER NOT NULL, PRIMARY KEY (customer, kind, code))
      WITHOUT ROWID)");
}

std::vector<std::string> Favourites::Of(const std::string& customer, const char* kind) const {
  std::vector<std::string> codes;
  store.Each([&](SQLite::Statement& row) { codes.push_back(row.getColumn(0)); },
             "SELECT code FROM favourite WHERE customer = ? AND kind = ? ORDER BY place", customer, kind);
  return codes;
}

void Favourites::CloseGaps(const std::string& customer, const char* kind) {
  int64_t place = 0;
  for (const std::string& code : Of(customer, kind))
    store.Run("UPDATE favourite SET place = ? WHERE customer = ? AND kind = ? AND code = ?", place++,
              customer, kind, code);
}

void Favourites::Set(const std::string& customer, const char* kind, const std::string& code, bool favourite,
                     int64_t most) {
  if (!favourite) {
    store.Run("DELETE FROM favourite WHERE customer = ? AND kind = ? AND code = ?", customer, kind, code);
    return;
  }
  int64_t place = 0;
  store.Each([&](SQLite::Statement& row) { place += row.getColumn(0).getInt64() == place; },
             "SELECT place FROM favourite WHERE customer = ? AND kind = ? ORDER BY place", customer, kind);
  if (place >= most && !std::ranges::count(Of(customer, kind), code))
    throw Refusal(409, "All places are taken");
  // One that stands further back comes forward.
  store.Run(R"(INSERT INTO favourite VALUES (?, ?, ?, ?)
               ON CONFLICT DO UPDATE SET place = min(place, excluded.place))",
            customer, kind, code, place);
}
