#include <benchmark/benchmark.h>
#include <malloc.h>

#include "benchmarks/Matches.h"

namespace {
// On a virtual machine each new page costs tens of times what it costs a phone. The games to measure get
// memory that was in use before.
void WarmMemory() {
  constexpr size_t part = 16 << 20, parts = 40;
  mallopt(M_MMAP_THRESHOLD, 2 * part);
  mallopt(M_TRIM_THRESHOLD, INT_MAX);
  std::vector<std::unique_ptr<char[]>> memory(parts);
  for (auto& one : memory) {
    one = std::make_unique_for_overwrite<char[]>(part);
    for (size_t page = 0; page < part; page += 4096) const_cast<volatile char&>(one[page]) = 1;
  }
}
}  // namespace

// `benchmarks matches ...` plays whole matches; anything else goes to the benchmark library.
int main(int argc, char** argv) {
  if (argc > 1 && std::string_view(argv[1]) == "matches") return PlayMatches({argv + 2, argv + argc});
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
  WarmMemory();
  benchmark::RunSpecifiedBenchmarks();
  benchmark::Shutdown();
}
