#pragma once
#include "engine/ui/ComponentTypes.h"
#include "engine/ui/RectAttributes.h"

// A layout as read from its file: all names looked up, ready to be made into objects many times.
class LayoutFile {
 public:
  // `kind` is the folder under assets. Throws with file and line. Files stay until Assets changes.
  static const LayoutFile& Get(const std::string& kind, const std::string& path);

  const std::string& Name() const { return root.name; }
  // Into an object that is asleep: parts are bound innermost first, nothing is woken.
  void Build(Object& root) const;

 private:
  struct Attribute {
    std::string name, value;
    mutable bool used = false;
  };
  struct Element {
    Markup place;  // for messages, and for tables all that they hold
    std::string name, tag;
    bool active = true;
    RectAttributes rect;
    std::vector<const ComponentTypes::Type*> components;
    std::vector<Attribute> attributes;
    std::vector<Object::Action> actions;
    std::vector<Element> tables, children;
    mutable bool checked = false;  // that every attribute is one that a component knows

    const char* Value(const char* attribute) const;
    void BindTo(Component& component) const;
    void CheckAttributes() const;
  };

  static Markup Expand(const Markup& element, const std::string& stem, std::vector<std::string>& within);
  static Markup ReadTemplate(const std::string& kind, const std::string& path, Markup* asker,
                             std::vector<std::string>& within);
  static Element Compile(Markup markup, bool inLayout);
  static void AddComponent(Element& element, const std::string& type);
  static void Make(const Element& element, Object& object);
  static void CheckActions(const Element& element, const Object& object);

  Element root;
};
