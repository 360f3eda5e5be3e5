#pragma once
#include "cards/filters/RWFilteredCollection.h"
#include "ui/popups/Popup.h"

class Button;
class TextField;

// Gives filters a name and keeps them.
class FilterSaveView : public Popup {
 public:
  Event<> saved;

  void Save(const FilterCriteriaDictionary& criteria);  // as a new one
  void Edit(const RWFilteredCollection& existing);

  void Bind(Binder& bind) override;

 private:
  Ref<Object> filtersContainerPanel;
  Ref<TextField> inputField;
  Ref<Button> savedButton;
  RWFilteredCollection filteredCollection;
  Json before;  // its node; null for a new one

  void OnValueChanged();
  void SaveButtonPressed();
  Routine Write();
};
