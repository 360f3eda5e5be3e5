#pragma once
#include <cstdio>
#include <memory>
#include <mutex>

#include "operator/competition/MatchJudge.h"

// Lets a referee work beside the operator: should the rules crash or never end, that is one match's bad luck,
// and the operator goes on. Create it before the first thread.
class RefereeProcess {
 public:
  explicit RefereeProcess(const Referee& referee);
  Replay operator()(const MatchRecord& match, const std::string& id, Replay& soFar) const;

 private:
  using File = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;
  mutable std::mutex mutex;
  File questions{nullptr, &std::fclose}, answers{nullptr, &std::fclose};
};
