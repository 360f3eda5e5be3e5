#pragma once
#include "app/BackendRequest.h"
#include "engine/ui/ListView.h"
#include "ui/widgets/EmptyStateHelper.h"

// A list whose rows are asked of the backend: a spinner first, then the rows, or why there are none and where
// to go from there. After a failure it offers to try again.
//
//   <Template src="Lists/LoadedList" id="list"/>
//
//   void FriendsView::Start() {
//     list->SetSource(*this);  // fills the rows, as for every ListView
//     list->whenEmpty = {EmptyStateEnum::FRIENDS, "Find friends", [this] { search->Focus(); }};
//     list->Load<FriendsRequest>([this](const auto& answer) { friends = answer; });
//   }
class LoadedList : public Component {
 public:
  Ref<ListView> scroller;
  struct {
    EmptyStateEnum state = EmptyStateEnum::NONE;  // shows nothing
    std::string wayOn;                            // the button's text, by its key; without one there is none
    std::function<void()> leadsTo;
    std::string header;  // in place of the state's, already translated
    int headings = 0;    // with so many rows it counts as empty, too
    bool waits = false;  // for something else than the answer, too
  } whenEmpty;

  template <class Source>
  void SetSource(Source& newSource) {
    source = &newSource;
    scroller->SetSource(newSource);
  }
  // Asks for other contents than before. Of several answers on their way the first counts, too, while there
  // is none yet, then only the last.
  template <class Request, class Take, class... Arguments>
  void Load(Take take, Arguments... arguments) {
    ask = [this, take, arguments...] {
      Send<Request>(arguments...).Then(this, [this, take, number = ++asked](const auto& request) {
        if (number <= outdated) return;
        outdated = number;
        if (request->succeeded) take(request->answer);
        Answered(request->succeeded);
      });
    };
    state = State::Waiting;
    Reload(true);
  }
  // The same once more; what is shown stays until then. When the player has `changed` it, older answers no
  // longer count.
  void Reload(bool changed = false);
  void ShowRows();  // the source has changed

  void Bind(Binder& bind) override;

 private:
  enum class State { Waiting, Failed, Loaded } state = State::Waiting;
  Ref<EmptyStateHelper> emptyState;
  Ref<Object> spinner;
  ListSource* source = nullptr;
  std::function<void()> ask;
  int asked = 0, outdated = 0;  // answers up to the latter come too late

  void Answered(bool succeeded);
};
