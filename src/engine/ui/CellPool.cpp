#include "engine/ui/CellPool.h"

#include <stdexcept>

#include "engine/ui/Templates.h"

// The last that came back: lists return theirs from the end, so after a reload items have the cells that they
// had.
CellView* CellPool::Waiting(Kind& kind) {
  while (!kind.waiting.empty()) {
    const Ref<CellView> cell = kind.waiting.back();
    kind.waiting.pop_back();
    if (cell && !cell->object().Destroyed()) return cell;
  }
  return nullptr;
}

CellView& CellPool::CellOf(Object& object, int kind) {
  auto* cell = object.Get<CellView>();
  if (!cell)
    throw std::logic_error(fmt::format("'{}' is no template for a list: it has no cell", object.name));
  cell->kind = kind;
  return *cell;
}

CellView& CellPool::Take(const std::string& path, Object& parent) {
  auto kind = std::ranges::find(kinds, path, &Kind::path);
  if (kind == kinds.end()) kind = kinds.insert(kinds.end(), Kind{.path = path});
  if (CellView* cell = Waiting(*kind)) return *cell;
  const int number = static_cast<int>(kind - kinds.begin());
  return CellOf(Templates::Create(path, parent), number);
}

CellView& CellPool::Take(Object& model, Object& parent) {
  auto kind = std::ranges::find_if(kinds, [&](const Kind& one) { return one.model == &model; });
  if (kind == kinds.end()) kind = kinds.insert(kinds.end(), Kind{.model = model});
  if (CellView* cell = Waiting(*kind)) return *cell;
  const int number = static_cast<int>(kind - kinds.begin());
  return CellOf(model.Clone(&parent), number);
}

void CellPool::Return(CellView& cell) {
  if (cell.kind >= 0) kinds[cell.kind].waiting.push_back(cell);
}

void CellPool::Clear() {
  for (Kind& kind : kinds) {
    for (auto& cell : kind.waiting) {
      if (cell) cell->object().Destroy();
    }
    kind.waiting.clear();
  }
}
