#include <benchmark/benchmark.h>

#include "benchmarks/Matches.h"

// `benchmarks matches ...` plays whole matches; anything else goes to the benchmark library.
int main(int argc, char** argv) {
  if (argc > 1 && std::string_view(argv[1]) == "matches") return PlayMatches({argv + 2, argv + argc});
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
  benchmark::RunSpecifiedBenchmarks();
  benchmark::Shutdown();
}
