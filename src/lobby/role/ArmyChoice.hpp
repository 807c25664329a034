#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What a player calls his army: a number, a branch and a grade. It stands on the piece `ArmyChoice`.
class ArmyChoice : public Component {
  COMPONENT_CLASS(ArmyChoice);

 public:
  /// Branch and grade are ids of their tables. An unknown one shows the first row.
  void Show(int32_t number, int32_t armyType, int32_t armyGrade);

  int32_t Number() const;
  int32_t ArmyType() const { return _types.Chosen().id; }
  int32_t ArmyGrade() const { return _grades.Chosen().id; }
  std::string TypeText() const { return _types.Chosen().text; }
  std::string GradeText() const { return _grades.Chosen().text; }

  /// "Armoured Division No. 7".
  static std::string NameOf(int32_t number, const std::string& type, const std::string& grade);

 private:
  /// The rows of a table, of which one is chosen.
  class Selector {
   public:
    struct Option {
      int32_t id = 0;
      std::string text;
    };

    template <class Table>
    void Read(const Table& table);
    void Choose(int32_t id);
    /// Chooses the next row or the previous one, around the ends.
    void Turn(int step);
    Option Chosen() const { return _options.empty() ? Option() : _options[_chosen]; }

   private:
    std::vector<Option> _options;
    size_t _chosen = 0;
  };

  void Wake() override;
  void AddArmyType() { Turn(_types, 1); }
  void ReduceArmyType() { Turn(_types, -1); }
  void AddArmyGrade() { Turn(_grades, 1); }
  void ReduceArmyGrade() { Turn(_grades, -1); }
  void Turn(Selector& selector, int step);
  void Refresh();

  Ref<TextInput> _numInput;
  Ref<Label> _typeLabel, _gradeLabel, _name;
  Selector _types, _grades;
};

}  // namespace kx
