#include "crafting/formulas/CraftingRequests.h"

#include "account/Customer.h"
#include "app/Backend.h"
#include "app/Localised.h"
#include "crafting/formulas/Generators.h"
#include "engine/core/World.h"
#include "links/PushNotificationHandler.h"

int CraftingSlots::ReadyCount(int64_t now) const {
  return static_cast<int>(std::ranges::count_if(containersList, [now](const FusionContainer& container) {
    return container.fusion && container.fusion->IsReady(now);
  }));
}

bool CraftingSlots::HasJob() const {
  return std::ranges::any_of(containersList,
                             [](const FusionContainer& container) { return container.fusion.has_value(); });
}

bool CraftingSlots::HasRoom(int generator) const {
  return std::ranges::any_of(containersList, [generator](const FusionContainer& container) {
    return container.IsFree() == (generator == 0) && !container.fusion;
  });
}

bool CraftingSlots::Holds(int fusionID) const {
  return std::ranges::any_of(containersList, [fusionID](const FusionContainer& container) {
    return container.fusion && container.fusion->fusionId == fusionID;
  });
}

void CraftingSlots::Take(std::vector<FusionContainer> containers) {
  const auto place = [](const FusionContainer& container) {
    if (container.IsFree()) return int64_t{-1};
    return container.fusion ? container.fusion->dateReady : INT64_MAX;
  };
  std::ranges::stable_sort(containers, {}, place);
  containersList = std::move(containers);
}

void CraftingSlots::Empty(int fusionID) {
  for (FusionContainer& container : containersList)
    if (container.fusion && container.fusion->fusionId == fusionID) container.fusion.reset();
  Take(std::move(containersList));  // the others move up at once, not under a finger later
}

// Each time that the job is heard of: a sign-out has cleared the reminders.
static void PlanReminder(const Fusion& job) {
  if (job.IsReady(World::Current().clock.UtcNow()) || job.Generator() == Generators::instant) return;
  PushNotificationHandler::ScheduleNotificationWithEpoch(
      job.dateReady, std::to_string(job.fusionId), Localised::Of("NOTIFICATION Claim NOW!"),
      Localised::Of("NOTIFICATION crafting complete check"), "", NotificationChannel::CRAFTING);
}

void CraftingFusionContainersRequest::Succeeded() {
  Backend::Current().Settle("fusion/start/");
  PushNotificationHandler::CancelAll(NotificationChannel::CRAFTING);  // another device may have stopped a job
  for (const FusionContainer& container : answer)
    if (container.fusion) PlanReminder(*container.fusion);
  Customer* player = Customer::Instance();
  if (!player) return;
  auto& slots = player->Get<CraftingSlots>();
  slots.Take(answer);
  slots.heard();
}

static Json StartBody(const std::vector<std::string>& codes, int generator) {
  Json body = {{"cards", codes}};
  if (generator) body["earlyCompletionCode"] = generator;
  return body;
}

CraftingFusionStartRequest::CraftingFusionStartRequest(int formulaID, const std::vector<std::string>& codes,
                                                       int generator)
    : OwnershipRequest(WebRequest::Post("fusion/start/{}", formulaID).Body(StartBody(codes, generator))) {}

static Json IngredientsOf(const FusionFormulaResponse& formula) {
  Json ingredients = Json::object();
  for (const auto& [card, copies] : formula.card_model) ingredients[std::to_string(card)] = copies.required;
  return {{"ingredients", std::move(ingredients)}};
}

StartFusionRequest::StartFusionRequest(int formulaID, const FusionFormulaResponse& seen)
    : OwnershipRequest(WebRequest::Put("fusion/start/{}", formulaID).Body(IngredientsOf(seen))) {}
