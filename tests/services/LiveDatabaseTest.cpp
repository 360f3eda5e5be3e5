#include "services/LiveDatabase.h"

#include "services/EventReader.h"
#include "services/TestWorld.h"

namespace {

struct LiveDatabaseTest : testing::Test, TestWorld {
  std::vector<std::string> heard;
  std::string prefs;
  DataReference place;

  void SetUp() override {
    SignInAsGuest();
    prefs = "prefs/" + services->signIn.Account()->uid;
    place = services->database.Reference(prefs);
  }
  Json Stored(const std::string& path) { return host.database.Read(DataPath(path)); }
  void WriteElsewhere(const std::string& path, const Json& value) {
    host.Change([&] { host.database.Write(DataPath(path), value, host.Now()); });
  }
  void Hear(const char* name, DataEvent event) {
    place.On(event, nullptr, [this, name](const DataSnapshot& snapshot) {
      heard.push_back(fmt::format("{} {} {}", name, snapshot.key, snapshot.RawJson()));
    });
  }
  std::vector<std::string> Heard() { return std::exchange(heard, {}); }
};

TEST_F(LiveDatabaseTest, TellsChildrenInOrderAndThenTheValue) {
  WriteElsewhere(prefs, {{"b", 1}, {"10", 1}, {"9", 1}});
  Hear("value", DataEvent::Value);
  Hear("added", DataEvent::ChildAdded);
  Hear("changed", DataEvent::ChildChanged);
  Hear("removed", DataEvent::ChildRemoved);
  Wait(1);
  const std::string uid = place.Key();
  EXPECT_EQ(Heard(), std::vector<std::string>({"added 9 1", "added 10 1", "added b 1",
                                               "value " + uid + R"( {"9":1,"10":1,"b":1})"}));

  // Own writes are heard before the call returns, and not again when the operator confirms them.
  place.Update({{"9", 2}, {"a", 3}, {"b", nullptr}});
  const std::vector<std::string> changes = {"removed b 1", "added a 3", "changed 9 2",
                                            "value " + uid + R"( {"9":2,"10":1,"a":3})"};
  EXPECT_EQ(Heard(), changes);
  Wait(1);
  EXPECT_EQ(Heard(), std::vector<std::string>());
  EXPECT_EQ(Stored(prefs), Json({{"10", 1}, {"9", 2}, {"a", 3}}));

  WriteElsewhere(prefs + "/a/deep", 4);
  Wait(1);
  EXPECT_EQ(Heard().front(), R"(changed a {"deep":4})");
}

TEST_F(LiveDatabaseTest, ListenersMayLeaveAndWriteWhileTheyHear) {
  WriteElsewhere(prefs, {{"a", 1}, {"b", 1}});
  int once = 0;
  DataListenerId id = place.On(DataEvent::ChildAdded, nullptr, [&](const DataSnapshot&) {
    ++once;
    place.Off(id);
    place.Child("b").Remove();
  });
  Hear("added", DataEvent::ChildAdded);
  Hear("removed", DataEvent::ChildRemoved);
  Object& owner = world->Root().AddChild("owner");
  int owned = 0;
  place.On(DataEvent::Value, &owner, [&](const DataSnapshot&) { ++owned; });
  Wait(1);
  EXPECT_EQ(once, 1);
  EXPECT_EQ(Heard(), std::vector<std::string>({"added a 1", "added b 1", "removed b 1"}));
  const int before = owned;
  owner.Destroy();
  Wait(1);
  place.Child("c").Set(1);
  EXPECT_EQ(owned, before);
}

TEST_F(LiveDatabaseTest, AFullPlaceComesOverSeveralFrames) {
  constexpr size_t many = 2000;
  Json full = Json::object();
  for (size_t i = 0; i < many; ++i) full[fmt::format("{:04}x", i)] = 1;
  WriteElsewhere(prefs, full);
  Hear("added", DataEvent::ChildAdded);
  WaitUntil([&] { return !heard.empty(); });
  EXPECT_LT(heard.size(), many / 2);
  // An own write is heard at once all the same, after what came before it.
  place.Child("mine").Set(1);
  ASSERT_EQ(heard.size(), many + 1);
  EXPECT_EQ(heard[many - 1], "added 1999x 1");
  EXPECT_EQ(heard[many], "added mine 1");
}

TEST_F(LiveDatabaseTest, FillsInTimesCountsAndKeys) {
  place.Child("at").Set(ServerTimestamp());
  place.Child("n").Increment();
  place.Child("n").Increment(2);
  const DataReference first = place.Child("list").Push(), second = place.Child("list").Push();
  second.Set(2);
  first.Set(1);
  bool counted = false;
  place.Child("n").Transaction([](const Json& present) { return present.get<int>() * 10; },
                               [&](bool written) { counted = written; });
  const auto read = place.Read();
  WaitUntil([&] { return counted && read.Ready(); });
  EXPECT_LT(first.Key(), second.Key());
  EXPECT_EQ(read.Value().value["list"].begin().key(), first.Key());
  EXPECT_EQ(Stored(prefs + "/n"), 30);
  EXPECT_GE(Stored(prefs + "/at"), testStart);
}

TEST_F(LiveDatabaseTest, TakesBackWhatIsRefused) {
  place = services->database.Reference("public/maintenance");
  Hear("value", DataEvent::Value);
  Wait(1);
  bool written = true;
  place.Set(true, [&](bool kept) { written = kept; });
  Wait(1);
  EXPECT_FALSE(written);
  EXPECT_EQ(Heard(), std::vector<std::string>(
                         {"value maintenance false", "value maintenance true", "value maintenance false"}));
  // A place that may not be read is told once, as missing.
  place = services->database.Reference("prefs/somebody");
  Hear("value", DataEvent::Value);
  Wait(5);
  EXPECT_EQ(Heard(), std::vector<std::string>({"value somebody null"}));
}

TEST_F(LiveDatabaseTest, SurvivesLosingTheConnection) {
  Hear("value", DataEvent::Value);
  place.Child("present").Set(1);
  place.Child("present").SetOnDisconnect(0);
  Wait(1);
  Heard();
  services->network->faults.offline = true;
  Wait(1);
  EXPECT_EQ(Stored(prefs + "/present"), 0);
  place.Child("meanwhile").Set(1);
  bool answered = false;
  services->database.Reference("level").Read([&](const DataSnapshot& snapshot) {
    EXPECT_NE(snapshot.error, "");
    answered = true;
  });
  Wait(20);
  EXPECT_TRUE(answered);
  WriteElsewhere(prefs + "/other", 1);
  services->network->faults.offline = false;
  Wait(3);
  EXPECT_EQ(Stored(prefs), Json({{"meanwhile", 1}, {"other", 1}, {"present", 0}}));
  EXPECT_EQ(Heard().back(), "value " + place.Key() + R"( {"meanwhile":1,"other":1,"present":0})");

  // An answer that gets lost on its way doesn't make a count count twice.
  services->network->faults.lostAnswers = 2;
  place.Child("present").Increment();
  Wait(10);
  EXPECT_EQ(Stored(prefs + "/present"), 1);

  // Signing out ends the connection, and what was still to be written is written.
  place.Child("present").SetOnDisconnect(-1);
  Wait(1);
  place.Child("last").Set(1);
  place.Child("words").Set(1);
  services->database.Reset();
  services->signIn.SignOut();
  Wait(1);
  EXPECT_EQ(Stored(prefs),
            Json({{"last", 1}, {"meanwhile", 1}, {"other", 1}, {"present", -1}, {"words", 1}}));
}

TEST_F(LiveDatabaseTest, WritesWhatIsLeftWhenTheGameEnds) {
  place.Child("present").SetOnDisconnect(0);
  Wait(1);
  place.Child("present").Set(2);
  place.Child("saved").Set(1);
  Start();
  EXPECT_EQ(Stored(prefs), Json({{"present", 0}, {"saved", 1}}));
}

TEST_F(LiveDatabaseTest, EndsTheConnectionOfAnAccountThatLeaves) {
  Start();  // the account is still signed in
  services->database.Reference(prefs + "/present").SetOnDisconnect(0);
  Wait(1);
  services->signIn.SignOut();
  Wait(1);
  EXPECT_EQ(Stored(prefs + "/present"), 0);
}

TEST_F(LiveDatabaseTest, AnswersReadsOfSyncedPlacesWithoutAsking) {
  WriteElsewhere(prefs, {{"a", {{"b", 7}}}});
  place.KeepSynced(true);
  Wait(1);
  services->network->faults.offline = true;
  const auto read = place.Child("a/b").Read();
  world->Step(0.1);
  ASSERT_TRUE(read.Ready());
  EXPECT_EQ(read.Value().value, 7);
}

TEST_F(LiveDatabaseTest, TellsTheNewestOfOwnWritesWhileEventsAreLate) {
  place.Child("followed").KeepSynced(true);
  Wait(0.3);
  auto& lines = host.database.connections;
  for (const std::string& line : lines.Of(services->signIn.Account()->uid)) lines.Close(line);
  place.Update({{"followed", 1}, {"other", 1}});
  place.Child("other").Set(2);
  Wait(0.4);
  place = place.Child("other");
  Hear("value", DataEvent::Value);
  Wait(3);
  EXPECT_EQ(Heard(), std::vector<std::string>({"value other 2"}));
}

TEST_F(LiveDatabaseTest, ListenersDontWaitForOneAnothersAnswers) {
  Hear("value", DataEvent::Value);
  Wait(1);
  Heard();
  services->network->faults.delay = 4;
  int told = 0;
  for (const char* child : {"a", "b", "c"})
    place.Child(child).On(DataEvent::Value, nullptr, [&](const DataSnapshot&) { ++told; });
  Wait(1);
  EXPECT_EQ(told, 3);
}

TEST(EventReaderTest, EventsKeepTheirOrderWhileAThreadReadsALargeOne) {
  const World world;  // whose time runs, as on a phone: no frame waits for the thread
  EventReader reader;
  std::vector<Json> events = reader.Read({JsonText(Json(std::vector<int>(100'000))), "no JSON", "2", "3"});
  for (const double end = Clock::RealSeconds() + 20; events.size() < 3 && Clock::RealSeconds() < end;)
    std::ranges::move(reader.Read({}), std::back_inserter(events));
  ASSERT_EQ(events.size(), 3);
  EXPECT_EQ(events[0].size(), 100'000);
  EXPECT_EQ(events[1], 2);
  EXPECT_EQ(events[2], 3);
}

}  // namespace
