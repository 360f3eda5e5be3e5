#include "launch/PublicDataRequest.h"

#include "app/AppStaticData.h"
#include "app/LoadingBar.h"
#include "app/Localised.h"
#include "engine/data/Log.h"
#include "services/Services.h"

namespace {

std::optional<PublicVariables> Parse(const DataSnapshot& node) {
  if (!node.Exists()) return std::nullopt;
  try {
    PublicVariables variables = FromJson<PublicVariables>(node.value);
    if (variables.requestTimeout <= 0) variables.requestTimeout = PublicVariables().requestTimeout;
    return variables;
  } catch (const DataError& error) {
    LogWarning("The public status node makes no sense: {}", error.what());
    return std::nullopt;
  }
}

}  // namespace

Routine PublicDataRequest::Fetch() {
  Services& services = Services::Current();
  const DataSnapshot node = co_await services.database.Reference("public").Read();
  auto variables = Parse(node);
  if (!variables) {
    outcome = node.unanswered ? Outcome::Unanswered : Outcome::Failed;
    co_return;
  }
  const Device& device = services.device;
  const std::string& minimum =
      device.IsAndroid() ? variables->minimumVersionAndroid : variables->minimumVersionIOS;
  outcome = Outcome::Ready;
  if (variables->maintenance) {
    outcome = Outcome::Maintenance;
  } else if (CompareVersions(device.version, minimum) < 0) {
    outcome = Outcome::UpdateNeeded;
  }
  AppStaticData::Get().publicVariables = std::move(*variables);
}

std::string PublicDataRequest::Message() const {
  const PublicVariables& variables = AppStaticData::Get().publicVariables;
  const auto told = [](const std::string& own, const char* otherwise) {
    return own.empty() ? Localised::Of(otherwise) : own;
  };
  switch (outcome) {
    case Outcome::Ready:
      return "";
    case Outcome::Maintenance:
      return told(variables.maintenanceMessage, "We'll be back soon.");
    case Outcome::UpdateNeeded:
      return told(variables.updateMessage, "Please update to keep playing.");
    default:
      return Localised::Of("Cannot contact the server. Please try again.");
  }
}

Routine PublicDataRequest::FetchEnvironmentPublicData(LoadingBar* loadingBar,
                                                      std::function<void(bool)> done) {
  const Ref<LoadingBar> bar = loadingBar;
  PublicDataRequest request;
  co_await request.Fetch();
  if (bar) bar->UpdateLoadingBar(0.2f, request.Message());
  if (done) done(request.outcome == Outcome::Ready);
}
