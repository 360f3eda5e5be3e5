/*
 * Compares the game's card database with bare SQLite on 10,000 cards. BigCatalogue builds pages of
 * card records as JSON text and stores them through the game's updater; BareCopy then copies that
 * database to a file and reads its rows back for BareTable. Pairs of benchmarks do like work on
 * either side, a full replacement and a filtered query, while the others time sorted lists and
 * single lookups. The catalogue has to exist before the copy, which is taken from the database it
 * fills.
 */
#include <benchmark/benchmark.h>
#include <sqlite3.h>
#include <stdlib.h>

#include <variant>

#include "cards/db/DatabaseUpdater.h"
#include "cards/ownership/CardManager.h"
#include "operator/Operator.h"
#include "services/Services.h"

namespace {

constexpr int cardCount = 10'000, cardsOnPage = 100;

struct Folder {
  std::string path = "/tmp/cards-bench-XXXXXX";
  // mkdtemp writes the unique name over the X's in place, so it needs a buffer it may change.
  Folder() { path = mkdtemp(path.data()); }
  ~Folder() { std::filesystem::remove_all(path); }
};

// The game with a catalogue 28 times its size.
struct BigCatalogue {
  // Declared first so that it is destroyed last, after the members that work with files in it.
  Folder folder;
  Operator host{{.now = [] { return int64_t{1'700'000'000'000}; }}};
  World world;
  std::vector<std::string> pages;
  CardSummaries owned;

  BigCatalogue() {
    Services::Open(world, {.data = folder.path, .host = &host});
    DatabaseManager::CreateDBManager();
    const auto& cards = host.catalogue->Cards();
    // Makes 100 pages of 100 cards, with ids 1 to 10,000. The real records are used over and over,
    // so each copy gets a code of its own.
    for (int first = 0; first < cardCount; first += cardsOnPage) {
      Json list = Json::object();
      for (int id = first + 1; id <= first + cardsOnPage; ++id) {
        Json card = host.catalogue->Record(*cards[id % cards.size()], "en_GB");
        card[8]["code"] = "CARD" + std::to_string(id);
        list[std::to_string(id)] = std::move(card);
        // Counts run from 0 to 6, so every seventh card is not owned. 7919 shares no factor with
        // 10,000, so no two cards get the same received value and their order is unlike that of
        // the ids: card 1 gets 7919, card 2 gets 5838.
        owned.cardSummary[id] = {.cmid = id, .count = id % 7, .received = id * 7919 % cardCount};
      }
      pages.push_back(JsonText({{"maxTimestamp", first + 1}, {"cardModels", std::move(list)}}));
    }
    FullSync();
  }
  // Parses the page texts anew on each call, so the time of a sync includes reading the JSON. The
  // request is marked complete once the last page is in.
  void FullSync() const {
    CardModelDataRequest request;
    for (const std::string& page : pages) request.ReadPage(ParseJson(page));
    request.complete = true;
    DatabaseUpdater::Store(request, true);
  }
};

// The card table through SQLite's own functions: what no code round it can do faster.
class BareTable {
 public:
  explicit BareTable(const std::string& file) {
    if (sqlite3_open(file.c_str(), &database) != SQLITE_OK)
      throw std::runtime_error(sqlite3_errmsg(database));
    Run("PRAGMA journal_mode = WAL");  // as the game has it
    Run("PRAGMA synchronous = NORMAL");
  }
  ~BareTable() {
    // Statements must be finalized first, as SQLite refuses to close a connection that still has
    // one. Finalizing null does nothing, which covers a table that was never written.
    sqlite3_finalize(insert);
    sqlite3_close(database);
  }
  // A copy would finalize and close the same handles a second time.
  BareTable(const BareTable&) = delete;
  BareTable& operator=(const BareTable&) = delete;

  using Row = std::vector<std::variant<std::nullptr_t, int64_t, double, std::string>>;
  std::vector<Row> Read(const std::string& sql) {
    std::vector<Row> rows;
    sqlite3_stmt* statement = Prepare(sql);
    while (sqlite3_step(statement) == SQLITE_ROW) {
      Row& row = rows.emplace_back(sqlite3_column_count(statement));
      // A fresh value holds null, so a NULL column needs no case of its own.
      for (int i = 0; i < static_cast<int>(row.size()); ++i) {
        const int type = sqlite3_column_type(statement, i);
        if (type == SQLITE_INTEGER) row[i] = sqlite3_column_int64(statement, i);
        if (type == SQLITE_FLOAT) row[i] = sqlite3_column_double(statement, i);
        // SQLite's text pointer lasts only until the next step, so the characters are copied into
        // a string.
        if (type == SQLITE_TEXT) row[i] = reinterpret_cast<const char*>(sqlite3_column_text(statement, i));
      }
    }
    sqlite3_finalize(statement);
    return rows;
  }
  void Replace(const std::vector<Row>& rows) {
    // One transaction round all the rows means one commit, not one for each insert.
    Run("BEGIN");
    Run("DELETE FROM RWCardModel");
    // Prepared on the first call and kept for later ones. The first row sets the number of marks,
    // so three columns give "?,?,?", and later rows must be as wide.
    if (!insert) {
      std::string marks = "?";
      for (size_t i = 1; i < rows.at(0).size(); ++i) marks += ",?";
      insert = Prepare("INSERT INTO RWCardModel VALUES (" + marks + ")");
    }
    for (const Row& row : rows) {
      // SQLite numbers its parameters from 1, the row from 0.
      for (int i = 0; i < static_cast<int>(row.size()); ++i) Bind(i + 1, row[i]);
      sqlite3_step(insert);
      // A statement that has been stepped must be reset before new values can be bound.
      sqlite3_reset(insert);
    }
    Run("COMMIT");
  }

 private:
  sqlite3_stmt* Prepare(const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(database, sql.c_str(), -1, &statement, nullptr) != SQLITE_OK)
      throw std::runtime_error(sqlite3_errmsg(database));
    return statement;
  }
  void Run(const char* sql) {
    if (sqlite3_exec(database, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
      throw std::runtime_error(sqlite3_errmsg(database));
  }
  void Bind(int place, const Row::value_type& value) {
    if (const auto* number = std::get_if<int64_t>(&value)) sqlite3_bind_int64(insert, place, *number);
    if (const auto* number = std::get_if<double>(&value)) sqlite3_bind_double(insert, place, *number);
    if (const auto* text = std::get_if<std::string>(&value)) {
      // SQLITE_STATIC makes SQLite read the string where it is, so the row must stay unchanged
      // until the step is done. Replace holds the rows by reference throughout.
      sqlite3_bind_text(insert, place, text->data(), static_cast<int>(text->size()), SQLITE_STATIC);
    }
    if (std::holds_alternative<std::nullptr_t>(value)) sqlite3_bind_null(insert, place);
  }

  sqlite3* database = nullptr;
  sqlite3_stmt* insert = nullptr;
};

// The same rows in a file of their own.
struct BareCopy {
  // The order of these members is the order of the work: make the folder, name the file, copy the
  // database into it, open the copy, read its rows. On the way out the table closes before the
  // folder is deleted.
  Folder folder;
  std::string file = folder.path + "/bare.db";
  int copied = DatabaseManager::dbManager().Execute("VACUUM INTO '" + file + "'");
  BareTable table{file};
  std::vector<BareTable::Row> rows = table.Read("SELECT * FROM RWCardModel");
};

void BareInsert(benchmark::State& state) {
  const BigCatalogue big;
  BareCopy bare;
  for (auto _ : state) bare.table.Replace(bare.rows);
}
BENCHMARK(BareInsert)->Unit(benchmark::kMillisecond);

void FullSync(benchmark::State& state) {
  const BigCatalogue big;
  for (auto _ : state) big.FullSync();
}
BENCHMARK(FullSync)->Unit(benchmark::kMillisecond);

// The values are bound as 5 and 9, the same limits that BareQuery writes out: power 6 with energy
// 8 passes, power 5 does not.
constexpr const char* condition = "power > ? AND energy < ?";

void BareQuery(benchmark::State& state) {
  const BigCatalogue big;
  BareCopy bare;
  for (auto _ : state) {
    benchmark::DoNotOptimize(bare.table.Read("SELECT * FROM RWCardModel WHERE power > 5 AND energy < 9"));
  }
}
BENCHMARK(BareQuery)->Unit(benchmark::kMillisecond);

void RecordQuery(benchmark::State& state) {
  const BigCatalogue big;
  for (auto _ : state) {
    benchmark::DoNotOptimize(DatabaseManager::dbManager().Query<RWCardModel>(
        std::string("SELECT * FROM RWCardModel WHERE ") + condition, 5, 9));
  }
}
BENCHMARK(RecordQuery)->Unit(benchmark::kMillisecond);

void SortedFilteredList(benchmark::State& state) {
  const auto sort = static_cast<CardManager::SortCondition>(state.range(0));
  const bool afterSync = state.range(1) != 0;
  const BigCatalogue big;
  for (auto _ : state) {
    // An empty transaction changes no card, yet the list is then asked for just after a
    // transaction, as it would be after a sync.
    if (afterSync) DatabaseManager::Transaction([] {});
    benchmark::DoNotOptimize(
        CardManager::SortBy(DatabaseManager::SelectCards(condition, 5, 9), sort, big.owned));
  }
}
BENCHMARK(SortedFilteredList)
    ->ArgNames({"sort", "afterSync"})
    ->ArgsProduct({{static_cast<int>(CardManager::SortCondition::NAME),
                    static_cast<int>(CardManager::SortCondition::RECEIVED)},
                   {0, 1}})
    ->Unit(benchmark::kMillisecond);

void CardLookup(benchmark::State& state) {
  const BigCatalogue big;
  int id = 0;
  // Walks through ids 1 to 10,000 and back to 1, so each lookup asks for another card than the
  // last.
  for (auto _ : state) benchmark::DoNotOptimize(DatabaseManager::GetCardModel(id = id % cardCount + 1));
}
BENCHMARK(CardLookup);

}  // namespace
