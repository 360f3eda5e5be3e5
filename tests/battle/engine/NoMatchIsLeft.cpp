#include <gtest/gtest.h>

#include "battle/engine/records/GameStaticData.h"

namespace {

// Each test begins without a match, whatever the one before it was about.
struct NoMatchIsLeft : testing::EmptyTestEventListener {
  void OnTestEnd(const testing::TestInfo&) override { GameStaticData::ClearData(); }
};

const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new NoMatchIsLeft), true);

}  // namespace
