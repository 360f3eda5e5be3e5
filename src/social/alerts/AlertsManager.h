#pragma once
#include <set>

#include "engine/data/OrderedMap.h"
#include "progression/tasks/UpdatedTask.h"
#include "services/LiveDatabase.h"
#include "social/alerts/RWAlert.h"

class Customer;

// The signed-in player's inbox, as it lies in the live database. Only the operator writes alerts; the game
// marks them as read and removes them.
//
//   auto& inbox = Customer::Instance()->Get<AlertsManager>();
//   inbox.alertsUpdated.Add(this, [&] { badge->Show(inbox.UnreadCount()); });
//   for (const auto& [id, alert] : inbox.alerts) ...
class AlertsManager : public Referable {
 public:
  explicit AlertsManager(Customer& player) : customer(player) {}

  // Once, when the player is loaded. From then on `alerts` follows the database.
  void GetAlerts();

  OrderedMap<int, RWAlert> alerts;  // by id
  bool isLoaded = false;            // until then nobody knows whether there are any
  Event<> alertsUpdated;
  int UnreadCount() const;
  std::vector<int> UnreadOffers() const;  // trades that wait for an answer, by alert

  void MarkAsRead(const std::vector<int>& ids) const;
  void Remove(const std::vector<int>& ids) const;

  // Shows which achievements have been reached meanwhile. Not during a battle, so the home screen calls it
  // once more.
  void HandleUpdatedTasks();

 private:
  Customer& customer;
  DataReference reference;
  OrderedMap<int, std::vector<UpdatedTask>> updatedTasks;  // by alert, until they are shown
  std::set<int> shownTasks;

  void Take(const Json& inbox);
  void Take(const RWAlert& alert);
  void Change(const std::vector<int>& ids, const char* part, const Json& value) const;
};
