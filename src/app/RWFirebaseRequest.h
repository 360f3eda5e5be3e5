#pragma once
#include <functional>
#include <string>

#include "engine/core/Ref.h"
#include "services/LiveDatabase.h"

class Component;

// One reading of the live database. `done` hears true only when the node exists; the snapshot is in
// `returnedFirebaseData`. It always hears something, also when the database can't be reached, unless this
// object is gone by then.
class RWFirebaseRequest : public Referable {
 public:
  using Done = std::function<void(bool exists)>;
  DataSnapshot returnedFirebaseData;

  void MakeFirebaseGetRequestForPath(const Component* caller, const std::string& path, Done done);
  // Follows the node while it is read; it stays followed when it is missing.
  void MakeFirebaseGetRequestForPathWithKeepSynced(const Component* caller, const std::string& path,
                                                   Done done);
  void MakeFirebaseGetRequestForPathWithPersistentKeepSynced(const Component* caller, const std::string& path,
                                                             Done done);

 private:
  void Read(const std::string& path, bool stopFollowing, Done done);
};
