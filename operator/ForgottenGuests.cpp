#include "operator/ForgottenGuests.h"

#include <fmt/format.h>

#include "operator/Customers.h"
#include "operator/Store.h"
#include "operator/database/AccessRules.h"

void ForgottenGuests::Remove(int64_t now) {
  constexpr int64_t atOnce = 20, day = 24 * 3600'000, year = 366 * day;
  if (looked > store.Value<int64_t>("SELECT max(rowid) FROM account").value_or(0)) looked = 0;
  std::vector<Visitor> forgotten;
  store.Each(
      [&](SQLite::Statement& row) {
        forgotten.push_back({row.getColumn(0), row.getColumn(1)});
      },
      R"(SELECT a.uid, ifnull(c.id, '') FROM account a LEFT JOIN customer c ON c.uid = a.uid
                WHERE a.rowid BETWEEN ? AND ? AND a.created < ? AND a.password IS NULL
                  AND NOT EXISTS (SELECT 1 FROM provider WHERE uid = a.uid)
                  AND (c.id IS NULL OR (
                    c.seen < ? AND c.seen < c.created + ? AND c.xp = 0 AND c.nickname IS NULL
                    AND NOT EXISTS (SELECT 1 FROM battleSide WHERE customer = CAST(c.id AS TEXT))
                    AND NOT EXISTS (SELECT 1 FROM purchase WHERE customer = c.id)
                    AND NOT EXISTS (SELECT 1 FROM follow WHERE follower = c.id OR followed = c.id)
                    AND NOT EXISTS (SELECT 1 FROM referral WHERE referrer = c.id)
                    AND NOT EXISTS (SELECT 1 FROM deck_share WHERE customer = CAST(c.id AS TEXT)))))",
      looked + 1, looked + atOnce, now - year, now - year, day);
  looked += atOnce;
  for (const Visitor& guest : forgotten) {
    customers.RemoveBelongings(guest, now);
    for (const char* table : {"token", "customer", "account"})
      store.Run(fmt::format("DELETE FROM {} WHERE uid = ?", table).c_str(), guest.uid);
  }
}
