#pragma once

#include <map>
#include <set>

#include "engine/template/template_file.hpp"

namespace engine {

/// Builds the object tree of one template. What makes no sense is noted and left out; the rest works.
class TemplateReader {
 public:
  /// What becomes of a template's samples.
  enum class Samples {
    Dropped,  ///< literals are blank, and what code is to copy is hidden
    Hidden,   ///< literals stay
    Shown
  };

  TemplateReader(std::vector<TemplateFault>& faults, Samples samples) : _faults(faults), _samples(samples) {}

  /// The tree of a file's root element, below `parent`; none when there is nothing to build.
  Ref<Object> Build(const std::string& name, const TemplateFile& file, Ref<Object> parent);

  /// Notes texts and groups of the latest tree that have no room on the current screen.
  void CheckRoom(Object& root, const std::string& screen);
  /// Notes frames of the latest tree that touches go through, though they don't say so.
  void CheckTouches(Object& root);

  /// Pieces are read once; afterwards they are read again.
  static void ForgetPieces();

 private:
  struct Attribute {
    std::string name, value;
    std::string file;
    int line;
  };
  /// Where an element stands: what "{name}" means there, and what belongs in the place of "<Children/>".
  struct Scope {
    const TemplateFile* file = nullptr;
    std::map<std::string, std::string, std::less<>> parameters;
    const Scope* user = nullptr;
    pugi::xml_node use;
    int depth = 0;
  };
  struct Link {
    Ref<Component> component;
    const Field* field;
    Attribute attribute;
  };

  static const TemplateFile* FindPiece(std::string_view name);

  void Element(pugi::xml_node node, const Scope& scope, Object& parent, const std::vector<Attribute>& more);
  void Piece(pugi::xml_node node, const TemplateFile& piece, const Scope& scope, Object& parent,
             std::vector<Attribute> attributes);
  void Fill(pugi::xml_node node, const Scope& scope, Object& object, const std::vector<Attribute>& attributes);
  void Children(pugi::xml_node node, const Scope& scope, Object& parent);
  std::vector<Attribute> AttributesOf(pugi::xml_node node, const Scope& scope);
  std::string FillIn(const Attribute& attribute, const Scope& scope);

  void AddClasses(Object& object, const Attribute& attribute);
  Ref<Component> AddClass(Object& object, const Attribute& attribute, const std::string& name);
  void AddComponent(Object& object, std::vector<Attribute>& attributes, int line);
  void Set(Object& object, const Attribute& attribute);
  bool SetOwn(Object& object, const Attribute& attribute);
  void SetField(Component& component, const Field& field, const Attribute& attribute);
  void BindField(Object& object, const Attribute& attribute);
  void CheckName(const Attribute& attribute);
  void Finish(Object& root);
  void DropSamples(Object& object, bool keepsLiterals);
  void Shield(Object& object);
  void FaultAt(const Object& object, const Object& root, std::string text);

  template <class Call>
  bool Try(const Attribute& attribute, const Call& call) {
    try {
      call();
      return true;
    } catch (const std::exception& error) {
      Fault(attribute, attribute.name + "=\"" + attribute.value + "\" " + error.what());
      return false;
    }
  }
  void Fault(const std::string& file, int line, std::string text) { _faults.push_back({file, line, std::move(text)}); }
  void Fault(const Attribute& at, std::string text) { Fault(at.file, at.line, std::move(text)); }

  std::vector<TemplateFault>& _faults;
  const Samples _samples;
  std::set<const Object*> _sample, _fixed, _through;  // who has that attribute
  std::vector<Link> _links;                           // fields that name another object of the template
  std::vector<Link> _handlers;                        // signals and the handler they name
  std::map<const Component*, Attribute> _classes;     // where each class was named
  std::map<const Object*, std::pair<std::string, int>> _places;
};

}  // namespace engine
