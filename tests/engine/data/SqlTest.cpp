/*
 * Checks the database layer on records that describe their columns through Members, the same
 * listing that serves JSON. Most tests use a fresh database in memory, created with the Card table
 * by the fixture, and write records, query them back and compare. Others cover bound lists, nested
 * transactions, a second thread and error texts. The last one works on real files, following a
 * shipped database through being copied, changed, damaged and outdated.
 */
#include "engine/data/Sql.h"

#include <gtest/gtest.h>

#include <thread>

#include "TemporaryFolder.h"
#include "engine/data/Files.h"
#include "engine/data/Log.h"

namespace {

struct Card {
  // Names the column by which Upsert, Update and Delete find a row; Fact has none and is only
  // inserted and read.
  static constexpr const char* primaryKey = "id";
  int id = 0;
  std::string name;
  // Also a word of SQL, so the column works only if its name is quoted in statements.
  int64_t order = 0;
  float strength = 0;
  bool centred = false;
  std::vector<std::string> tags;
  std::optional<int> rank;
  std::string assets;
  std::string abilities;
  int abilityCount = 0;
  int status = 0;

  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("order", order);
    v("strength", strength);
    v("centred", centred);
    v("tags", tags);
    v("rank", rank);
    v.Raw("assets", assets);
    v.Setter("abilities", abilities, [&](std::string text) {
      // The size is taken before the text is moved from.
      abilityCount = static_cast<int>(text.size());
      abilities = std::move(text);
    });
    // Gets no column, so a record read from the table keeps the default here.
    v("status", status, MemberUse::JsonOnly);
  }
};

struct Fact {
  // Replaces the table name that would otherwise be the type's, as with Card.
  static constexpr const char* table = "facts";
  std::string text;
  template <class V>
  void Members(V&& v) {
    v("text", text);
  }
};

struct SqlTest : testing::Test {
  // Lives only as long as this object, so each test starts with an empty table.
  Database database{":memory:"};
  SqlTest() { database.CreateTable<Card>(); }
  int Count() { return database.Scalar<int>("SELECT COUNT(*) FROM Card"); }
};

// Runs the work and returns the text of its DataError; other exceptions pass through and fail the
// test.
template <class F>
std::string ErrorOf(F&& work) {
  try {
    work();
  } catch (const DataError& error) {
    return error.what();
  }
  return "no error";
}

TEST_F(SqlTest, RecordsSurviveTheTable) {
  const Card card{.id = 5,
                  .name = "O'Neil \"; DROP TABLE Card",
                  .order = 1LL << 40,
                  .strength = 1.5f,
                  .centred = true,
                  .tags = {"a", "b"},
                  .assets = R"({"img":1})",
                  .abilities = "xyz",
                  .status = 2};
  database.Insert(card);
  const auto read = database.Single<Card>("SELECT * FROM Card WHERE name = ?", card.name);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->order, card.order);
  EXPECT_EQ(read->strength, 1.5f);
  EXPECT_TRUE(read->centred);
  EXPECT_EQ(read->tags, card.tags);
  EXPECT_FALSE(read->rank);
  EXPECT_EQ(read->assets, card.assets);
  EXPECT_EQ(read->abilityCount, 3) << "the setter runs";
  EXPECT_EQ(read->status, 0) << "not a column";
  // Columns find their members whatever the case: ID fills id, and Name fills name.
  EXPECT_EQ(database.Query<Card>("SELECT ID, name AS Name FROM Card")[0].name, card.name);
}

TEST_F(SqlTest, UpsertUpdateAndDeleteGoByPrimaryKey) {
  database.Upsert(Card{.id = 1, .name = "one"});
  database.Upsert(Card{.id = 2, .name = "two"});
  database.Upsert(Card{.id = 1, .name = "uno"});
  EXPECT_EQ(database.Query<std::string>("SELECT name FROM Card ORDER BY id"),
            (std::vector<std::string>{"uno", "two"}));
  EXPECT_TRUE(database.Update(Card{.id = 2, .name = "due"}));
  // No row has this key, so nothing is changed and false is returned.
  EXPECT_FALSE(database.Update(Card{.id = 3}));
  EXPECT_TRUE(database.Delete(Card{.id = 1}));
  EXPECT_FALSE(database.Delete(Card{.id = 1}));
  EXPECT_EQ(database.Single<Card>("SELECT * FROM Card")->name, "due");
  // MAX over no rows gives NULL, which is read as 0.
  EXPECT_EQ(database.Scalar<int>("SELECT MAX(\"order\") FROM Card WHERE id = 9"), 0);

  database.CreateTable<Fact>();
  database.Insert(Fact{"true"});
  EXPECT_EQ(database.Single<Fact>("SELECT * FROM facts")->text, "true");
}

TEST_F(SqlTest, ListsAreBoundWhateverTheirLength) {
  std::vector<int> ids;
  database.Transaction([&] {
    // More values than SQLite takes as separate parameters by default, 32766, so the list cannot
    // become one placeholder per element.
    for (int id = 0; id < 40000; ++id) ids.push_back(id);
    for (int id = 0; id < 10; ++id) database.Insert(Card{.id = id, .name = "n" + std::to_string(id)});
  });
  // Of the ids 0 to 9, those above 3 remain: 4 to 9, six rows.
  EXPECT_EQ(database.Query<int>("SELECT id FROM Card WHERE id IN ? AND id > ?", ids, 3).size(), 6u);
  // The number of deleted rows is returned. The third text matches no name and stays plain data.
  EXPECT_EQ(
      database.Execute("DELETE FROM Card WHERE name IN ?", std::vector<std::string>{"n1", "n2", "x' OR 1"}),
      2);
  EXPECT_EQ(
      database.Query<int>("SELECT id FROM Card WHERE id IN ?", std::vector<std::string>{"3", "4"}).size(),
      2u);
  // Nothing is in an empty list, so all rows left match: 10 - 2 = 8.
  EXPECT_EQ(database.Query<int>("SELECT id FROM Card WHERE id NOT IN ?", std::vector<int>{}).size(), 8u);
  // Unlike a vector, which fills one placeholder, this fills one for each of its values.
  const SqlValues collected{3, "n3"};
  EXPECT_EQ(database.Query<int>("SELECT id FROM Card WHERE id = ? AND name = ?", collected).size(), 1u);
}

TEST_F(SqlTest, TransactionsRollBackOnExceptions) {
  database.Transaction([&] {
    database.Insert(Card{.id = 1});
    EXPECT_TRUE(database.InTransaction());
    EXPECT_THROW(database.Transaction([&] {
      database.Insert(Card{.id = 2});
      // Repeats the key inserted outside, so it fails and takes row 2 with it. The outer
      // transaction catches the error and still commits row 1.
      database.Insert(Card{.id = 1});
    }),
                 DataError);
  });
  EXPECT_FALSE(database.InTransaction());
  EXPECT_EQ(Count(), 1) << "only the inner one is undone";
  // Any exception undoes the work, not just a DataError, and is then passed on unchanged.
  EXPECT_THROW(database.Transaction([&] {
    database.Execute("DELETE FROM Card");
    throw std::runtime_error("no");
  }),
               std::runtime_error);
  EXPECT_EQ(Count(), 1);
}

TEST_F(SqlTest, ThreadsNeverSeeHalfATransaction) {
  std::atomic<bool> done = false;
  // Rows are added in pairs, so an odd count would mean that the reader looked into an open
  // transaction.
  std::thread reader([&] {
    while (!done) EXPECT_EQ(Count() % 2, 0);
  });
  for (int id = 0; id < 100; id += 2) {
    database.Transaction([&] {
      database.Insert(Card{.id = id});
      database.Insert(Card{.id = id + 1});
    });
  }
  // Must come before the join, or the reader would never stop.
  done = true;
  reader.join();
  EXPECT_EQ(Count(), 100);
}

TEST_F(SqlTest, ErrorsSayWhatIsWrong) {
  // The message names the database, then gives SQLite's reason and the statement.
  EXPECT_EQ(ErrorOf([&] { database.Query<Card>("SELECT lost FROM Card"); }),
            ":memory:: no such column: lost (in: SELECT lost FROM Card)");
  EXPECT_NE(ErrorOf([&] { database.Query<int>("SELECT id FROM Card WHERE id = ?"); }), "no error");
  // One call takes one statement; a second is refused rather than silently dropped.
  EXPECT_NE(ErrorOf([&] { database.Execute("DELETE FROM Card; DELETE FROM Card"); }), "no error");
  // Lists are stored as JSON text, so this column can hold something that does not fit the member.
  // The error then names record, member and position.
  database.Execute("INSERT INTO Card (id, tags) VALUES (1, '[{}]')");
  EXPECT_EQ(ErrorOf([&] { database.Query<Card>("SELECT * FROM Card"); }),
            ":memory:: Card.tags[0]: expected text, got an object");
}

TEST(ShippedDatabase, IsCopiedKeptAndReplacedWhenDamagedOrOutdated) {
  const TemporaryFolder folder;
  const auto shipped = folder / "cards.db", data = folder / "data", copy = data / "cards.db";
  {
    // Closed at the end of the braces, so the file is complete before it is copied.
    Database made(shipped);
    made.CreateTable<Card>();
    made.Insert(Card{.id = 1});
  }
  const auto count = [](Database& database) { return database.Scalar<int>("SELECT COUNT(*) FROM Card"); };
  // The opened database lasts only for this statement, so the copy is closed again before the next
  // opening.
  Database::OpenShipped(shipped, data)->Insert(Card{.id = 2});
  EXPECT_EQ(count(*Database::OpenShipped(shipped, data)), 2) << "changes stay";

  WriteFile(copy, std::string(8192, 'x'));
  EXPECT_EQ(ErrorOf([&] { Database damaged(copy); }).substr(0, 36), "cards.db: file is not a database (in");
  const int errors = LoggedErrors();
  // The damaged copy is set aside and the shipped file copied afresh, so only its single row is
  // left.
  EXPECT_EQ(count(*Database::OpenShipped(shipped, data)), 1);
  WriteFile(copy, "");  // which SQLite takes for a new database
  EXPECT_EQ(count(*Database::OpenShipped(shipped, data)), 1);
  // One error for each of the two copies that were set aside.
  EXPECT_EQ(LoggedErrors(), errors + 2);
  EXPECT_TRUE(std::filesystem::exists(data / "cards.db.damaged-2"));

  Database::OpenShipped(shipped, data)->Insert(Card{.id = 2});
  // Makes the shipped file an hour newer than the copy, as an update would. The copy is then
  // replaced, and the row just inserted is gone.
  std::filesystem::last_write_time(shipped, std::filesystem::last_write_time(copy) + std::chrono::hours(1));
  EXPECT_EQ(count(*Database::OpenShipped(shipped, data)), 1);
  EXPECT_THROW(Database::OpenShipped(folder / "none.db", data), DataError);
}

}  // namespace
