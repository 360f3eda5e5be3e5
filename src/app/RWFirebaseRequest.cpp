#include "app/RWFirebaseRequest.h"

#include "engine/data/Log.h"
#include "services/Services.h"

void RWFirebaseRequest::Read(const std::string& path, bool stopFollowing, Done done) {
  const DataReference reference = Services::Current().database.Reference(path);
  reference.Read([self = Ref<RWFirebaseRequest>(this), reference, stopFollowing,
                  done = std::move(done)](const DataSnapshot& snapshot) {
    if (stopFollowing) reference.KeepSynced(false);
    if (!self) return;
    self->returnedFirebaseData = snapshot;
    if (!snapshot.Exists()) LogInfo("Snapshot error: {} {}", reference.Path(), snapshot.error);
    if (done) done(snapshot.Exists());
  });
}

void RWFirebaseRequest::MakeFirebaseGetRequestForPath(const Component*, const std::string& path, Done done) {
  Read(path, false, std::move(done));
}

void RWFirebaseRequest::MakeFirebaseGetRequestForPathWithKeepSynced(const Component*, const std::string& path,
                                                                    Done done) {
  Services::Current().database.Reference(path).KeepSynced(true);
  Read(path, true, std::move(done));
}

void RWFirebaseRequest::MakeFirebaseGetRequestForPathWithPersistentKeepSynced(const Component*,
                                                                              const std::string& path,
                                                                              Done done) {
  Services::Current().database.Reference(path).KeepSynced(true);
  Read(path, false, std::move(done));
}
