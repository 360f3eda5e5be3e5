#include "engine/ui/LayoutFile.h"

#include <cstring>
#include <set>
#include <sstream>

#include "engine/core/Binder.h"
#include "engine/ui/Assets.h"
#include "engine/ui/Theme.h"

namespace {
// What happens on an object and can call a function of the layout's class.
constexpr const char* events[] = {"click",  "press",  "release", "hold", "change",
                                  "toggle", "submit", "focus",   "blur", "linkClick"};

// An attribute that brings a component along with it.
struct Implied {
  const char* attribute;
  const char* component;
};
constexpr Implied implied[] = {
    {"minSize", "LayoutElement"}, {"preferredSize", "LayoutElement"},
    {"grow", "LayoutElement"},    {"ignoreLayout", "LayoutElement"},
    {"fit", "ContentSizeFitter"}, {"aspect", "AspectRatioFitter"},
    {"opacity", "CanvasGroup"},   {"sortingOrder", "Canvas"},
    {"sortingLayer", "Canvas"},   {"clip", "Mask"},
    {"snapshot", "Snapshot"},
};
constexpr Implied layouts[] = {
    {"row", "RowLayout"}, {"column", "ColumnLayout"}, {"grid", "GridLayout"}, {"flow", "FlowLayout"}};

bool IsEvent(const std::string& name) {
  return std::find(std::begin(events), std::end(events), name) != std::end(events);
}

std::vector<std::string> Words(const std::string& text) {
  std::istringstream stream(text);
  return {std::istream_iterator<std::string>(stream), {}};
}

// A template's blanks, "{name}" or "{name:otherwise}", take what the element that uses it says. Those of
// texts to be formatted, "{0}", stay.
std::string Fill(const std::string& text, const Markup* asker, std::set<std::string>& blanks) {
  std::string filled;
  size_t done = 0;
  for (size_t open = text.find('{'); open != std::string::npos; open = text.find('{', open + 1)) {
    const size_t end = text.find('}', open);
    if (end == std::string::npos || !std::isalpha(static_cast<unsigned char>(text[open + 1]))) continue;
    const std::string blank = text.substr(open + 1, end - open - 1);
    const size_t colon = std::min(blank.find(':'), blank.size());
    const std::string name = blank.substr(0, colon);
    const std::string* given = asker ? asker->Find(name) : nullptr;
    filled += text.substr(done, open - done);
    filled += given ? *given : blank.substr(std::min(colon + 1, blank.size()));
    blanks.insert(name);
    done = end + 1;
  }
  return filled + text.substr(done);
}

void FillAll(Markup& markup, const Markup* asker, std::set<std::string>& blanks) {
  markup.text = Fill(markup.text, asker, blanks);
  for (auto& [name, value] : markup.attributes) value = Fill(value, asker, blanks);
  for (Markup& child : markup.children) FillAll(child, asker, blanks);
}
}  // namespace

const LayoutFile& LayoutFile::Get(const std::string& kind, const std::string& path) {
  static std::unordered_map<std::string, std::unique_ptr<LayoutFile>> files;
  static int version = 0;
  if (version != Assets::Version()) {
    files.clear();
    version = Assets::Version();
  }
  auto& file = files[kind + "/" + path];
  if (!file) {
    auto made = std::make_unique<LayoutFile>();
    std::vector<std::string> within;
    made->root = Compile(ReadTemplate(kind, path, nullptr, within), false);
    file = std::move(made);
  }
  return *file;
}

// --- Reading ---

Markup LayoutFile::ReadTemplate(const std::string& kind, const std::string& path, Markup* asker,
                                std::vector<std::string>& within) {
  const auto* file = Assets::Find(kind, path);
  const auto fail = [&](const std::string& message) {
    if (asker) asker->Fail(message);
    throw std::runtime_error(message);
  };
  if (!file) fail(fmt::format("there is no layout '{}' in assets/{}", path, kind));
  if (std::find(within.begin(), within.end(), file->string()) != within.end()) {
    fail(fmt::format("the template '{}' contains itself", path));
  }
  within.push_back(file->string());
  Markup read = Markup::Load(file->string());
  std::set<std::string> blanks;
  FillAll(read, asker, blanks);
  for (const std::string& name : blanks) {
    if (asker) asker->Take(name);
  }
  Markup root = Expand(read, file->stem().string(), within);
  within.pop_back();
  return root;
}

// Puts nested templates in place of the elements that name them, and gives a root its class.
Markup LayoutFile::Expand(const Markup& element, const std::string& stem, std::vector<std::string>& within) {
  Markup expanded = element;
  if (!stem.empty()) {
    expanded.SetDefault("id", stem);
    if (stem != element.element && ComponentTypes::Find(stem)) {
      std::string others = expanded.Take("components");
      const auto words = Words(others);
      if (std::find(words.begin(), words.end(), stem) == words.end()) others += " " + stem;
      expanded.Set("components", others);
    }
  }
  expanded.children.clear();
  for (const Markup& child : element.children) expanded.children.push_back(Expand(child, "", within));
  if (element.element != "Template") return expanded;

  const std::string source = expanded.Take("src");
  if (source.empty()) element.Fail("a Template needs src=\"...\"");
  Markup inner = ReadTemplate("templates", source, &expanded, within);
  for (auto& [name, value] : expanded.attributes) {
    if (name == "components") {
      inner.Set(name, inner.Take(name) + " " + value);
    } else {
      inner.Set(name, value);
    }
  }
  inner.children.insert(inner.children.end(), expanded.children.begin(), expanded.children.end());
  return inner;
}

void LayoutFile::AddComponent(Element& element, const std::string& type) {
  const auto* found = ComponentTypes::Find(type);
  if (!found) element.place.Fail(fmt::format("there is no component '{}'", type));
  auto& list = element.components;
  if (std::find(list.begin(), list.end(), found) == list.end()) list.push_back(found);
}

LayoutFile::Element LayoutFile::Compile(Markup markup, bool inLayout) {
  Element element;
  element.place = {.element = markup.element, .file = markup.file, .line = markup.line};
  Theme::Get().Apply(markup);
  const auto* type = ComponentTypes::Find(markup.element);
  if (!type && markup.element != "Object")
    markup.Fail(fmt::format("there is no element '{}'", markup.element));
  if (type) element.components.push_back(type);
  if (type && type->reader) {
    element.place = markup;
    for (auto& [name, value] : markup.attributes) element.attributes.push_back({name, value});
    element.checked = true;  // it reads its markup itself
    return element;
  }

  if (markup.text.find_first_not_of(" \n\r\t") != std::string::npos) markup.SetDefault("text", markup.text);
  element.name = markup.Take("id");
  if (element.name.empty()) element.name = markup.element;
  element.tag = markup.Take("tag");
  if (const std::string active = markup.Take("active"); !active.empty()) {
    if (active != "true" && active != "false") markup.Fail("active is true or false");
    element.active = active == "true";
  }
  // In a layout, the size that an element names is the one it would like.
  if (inLayout && !markup.Find("ignoreLayout")) {
    const std::string* size = markup.Find("size");
    if (size) markup.SetDefault("preferredSize", *size);
    for (const char* side : {"width", "height"}) {
      if (const std::string* length = markup.Find(side)) {
        markup.SetDefault(std::string("preferred") + static_cast<char>(side[0] - 32) + (side + 1), *length);
        AddComponent(element, "LayoutElement");
      }
    }
  }
  element.rect = RectAttributes::Take(markup);

  const std::string layout = markup.Take("layout");
  if (!layout.empty()) {
    const auto found = std::find_if(std::begin(layouts), std::end(layouts),
                                    [&](const Implied& one) { return layout == one.attribute; });
    if (found == std::end(layouts))
      markup.Fail(fmt::format("layout=\"{}\" is not row, column, grid or flow", layout));
    AddComponent(element, found->component);
  }
  for (const auto& [attribute, component] : implied) {
    if (markup.Find(attribute)) AddComponent(element, component);
  }
  for (const std::string& component : Words(markup.Take("components"))) AddComponent(element, component);

  for (auto& [name, value] : markup.attributes) {
    if (IsEvent(name)) {
      if (!value.empty()) element.actions.push_back({name, value, {}});  // else a blank that nobody fills
    } else {
      element.attributes.push_back({name, value});
    }
  }
  for (Markup& child : markup.children) {
    Element part = Compile(std::move(child), !layout.empty());
    (part.components.size() == 1 && part.components[0]->reader ? element.tables : element.children)
        .push_back(std::move(part));
  }
  return element;
}

// --- Making ---

void LayoutFile::Build(Object& object) const {
  Make(root, object);
  CheckActions(root, object);
}

void LayoutFile::Make(const Element& element, Object& object) {
  object.tag = element.tag;
  object.SetActive(element.active);
  object.actions = element.actions;
  element.rect.ApplyTo(object.rect);
  const size_t before = object.Components().size();
  for (const auto* type : element.components) type->make(object);
  for (const Element& child : element.children) Make(child, object.AddSleepingChild(child.name));
  for (const Element& table : element.tables) {
    Component& component = table.components[0]->make(object);
    table.components[0]->reader(component)->Read(table.place);
    table.BindTo(component);
  }
  for (size_t i = before; i < before + element.components.size(); ++i)
    element.BindTo(*object.Components()[i]);
  element.CheckAttributes();
}

void LayoutFile::Element::BindTo(Component& component) const {
  Binder binder(component, [this](const char* attribute) { return Value(attribute); });
  try {
    component.BindBase(binder);
    component.Bind(binder);
  } catch (const std::exception& error) {
    place.Fail(error.what());
  }
}

const char* LayoutFile::Element::Value(const char* attribute) const {
  for (const Attribute& own : attributes) {
    if (std::strcmp(own.name.c_str(), attribute) != 0) continue;
    own.used = true;
    return own.value.c_str();
  }
  return nullptr;
}

void LayoutFile::Element::CheckAttributes() const {
  if (checked) return;
  for (const Attribute& own : attributes) {
    if (!own.used) place.Fail(fmt::format("{} has no attribute '{}'", place.element, own.name));
  }
  checked = true;
}

void LayoutFile::CheckActions(const Element& element, const Object& object) {
  for (const Object::Action& action : object.actions) {
    if (action.call) continue;
    element.place.Fail(
        fmt::format("{}=\"{}\": no class around it has that action", action.event, action.method));
  }
  for (size_t i = 0; i < element.children.size(); ++i) CheckActions(element.children[i], object.Child(i));
}
