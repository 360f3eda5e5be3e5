#include "battle/engine/live/RefereeProcess.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <system_error>

#include "engine/data/Log.h"

namespace {

constexpr unsigned longestReplay = 5;  // seconds; a whole match takes some hundredths of one

void Require(bool success, const char* what) {
  if (!success) throw std::system_error(errno, std::generic_category(), what);
}

// --- A question: one line with what a referee reads of a match ---

std::string Ask(const MatchRecord& match, const std::string& id) {
  const auto side = [&](const MatchRecord::Side& player) -> Json {
    return {{"customer", player.customer},
            {"deck", match.terms.decks.at(player.customer)},
            {"said", ToJson(player.said)}};
  };
  return JsonText({{"id", id},
                   {"rules", match.terms.rules},
                   {"arenas", match.terms.arenas},
                   {"host", side(match.host)},
                   {"guest", side(match.guest)}});
}

MatchRecord Read(const Json& question) {
  MatchRecord match;
  match.terms = {.rules = question.at("rules"), .arenas = question.at("arenas")};
  for (const auto& [side, name] : {std::pair(&match.host, "host"), {&match.guest, "guest"}}) {
    const Json& player = question.at(name);
    side->customer = player.at("customer");
    side->said = FromJson<MatchMoves>(player.at("said"));
    match.terms.decks[side->customer] = player.at("deck");
  }
  return match;
}

// --- The other process: each match gets one of its own, which may die of it ---

void Judge(const Referee& referee, const Json& question, Replay& soFar) {
  alarm(longestReplay);
  try {
    soFar = referee(Read(question), question.at("id"), soFar);
  } catch (const std::exception& error) {
    LogError("Match {} can't be played again: {}", question.at("id").get<std::string>(), error.what());
  }
}

[[noreturn]] void Serve(const Referee& referee, std::FILE* questions, std::FILE* answers) {
  void* shared = mmap(nullptr, sizeof(Replay), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  Require(shared != MAP_FAILED, "mmap");
  Replay& verdict = *new (shared) Replay;
  char* line = nullptr;
  for (size_t size = 0; getline(&line, &size, questions) > 0;) {
    verdict = Replay::Impossible;
    const pid_t judge = fork();
    if (judge == 0) {
      Judge(referee, ParseJson(line), verdict);
      std::_Exit(0);
    }
    int end = 0;
    if (judge > 0) waitpid(judge, &end, 0);
    if (judge < 0 || end != 0)
      LogError("A match broke the referee off: {}", std::string(line).substr(0, 200));
    std::fputc(static_cast<int>(verdict), answers);
    std::fflush(answers);
  }
  std::_Exit(0);  // the operator has ended
}

}  // namespace

RefereeProcess::RefereeProcess(const Referee& referee) {
  int asked[2], answered[2];
  Require(pipe2(asked, O_CLOEXEC) == 0 && pipe2(answered, O_CLOEXEC) == 0, "pipe");
  const pid_t process = fork();
  Require(process >= 0, "fork");
  if (process == 0) {
    close(asked[1]);
    close(answered[0]);
    Serve(referee, fdopen(asked[0], "r"), fdopen(answered[1], "w"));
  }
  close(asked[0]);
  close(answered[1]);
  questions.reset(fdopen(asked[1], "w"));
  answers.reset(fdopen(answered[0], "r"));
  std::signal(SIGPIPE, SIG_IGN);  // even without a referee there is an operator
}

Replay RefereeProcess::operator()(const MatchRecord& match, const std::string& id, Replay& soFar) const {
  const std::lock_guard lock(mutex);
  std::fputs((Ask(match, id) + "\n").c_str(), questions.get());
  std::fflush(questions.get());
  const int answer = std::fgetc(answers.get());
  if (answer == EOF) throw std::runtime_error("the referee has gone");
  return soFar = static_cast<Replay>(answer);
}
