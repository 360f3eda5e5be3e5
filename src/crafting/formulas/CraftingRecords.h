#pragma once
#include <optional>

#include "engine/data/Records.h"

// What the backend tells about crafting. It calls every job a fusion.

struct FusionInput {
  OrderedMap<int, std::vector<int>> card_model;  // an entry of the list for each copy used
  template <class V>
  void Members(V&& v) {
    v("card_model", card_model);
  }
};

// A card in the making.
struct Fusion {
  int fusionId = 0;  // also names its notification
  int formulaId = 0;
  int64_t dateInitiated = 0;                                         // epoch milliseconds
  int64_t dateReady = 0;                                             // from then on it can be claimed
  std::optional<OrderedMap<std::string, Json>> earlyCompletionPaid;  // by generator; none for a free job
  FusionInput input;
  std::string output;  // what it becomes, in words
  std::string timeFactorText;
  std::string outputImage;

  bool IsReady(int64_t now) const { return now >= dateReady; }
  // The card's id once for every copy that the job uses.
  std::vector<int> JobCopies() const;
  int Generator() const;  // that was paid for it
  template <class V>
  void Members(V&& v) {
    v("fusionId", fusionId);
    v("formulaId", formulaId);
    v("dateInitiated", dateInitiated);
    v("dateReady", dateReady);
    v("earlyCompletionPaid", earlyCompletionPaid);
    v("input", input);
    v("output", output);
    v("timeFactorText", timeFactorText);
    v("outputImage", outputImage);
  }
};

// A crafting slot of the player.
struct FusionContainer {
  std::string name;
  int minEcc = 0;  // the least generator that it takes
  std::optional<Fusion> fusion;

  bool IsFree() const { return name == "Free"; }  // takes no generator
  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("minEcc", minEcc);
    v("fusion", fusion);
  }
};

struct FusionOutputFormat {
  std::string plainText;
  std::string image, border;  // file keys
  int rarityTier = 0;         // 1 rare, 2 epic, 3 legendary, 4 limited
  template <class V>
  void Members(V&& v) {
    v("plainText", plainText);
    v("image", image);
    v("border", border);
    v("rarityTier", rarityTier);
  }
};

struct FusionOutput {
  FusionOutputFormat wild;
  template <class V>
  void Members(V&& v) {
    v("wild", wild);
  }
};

struct FusionEarlyCompletionCode {
  float multiplier = 1;  // of the time that the job takes
  std::string name, store;
  OrderedMap<std::string, Json> asset, cost;
  template <class V>
  void Members(V&& v) {
    v("multiplier", multiplier);
    v("name", name);
    v("store", store);
    v("asset", asset);
    v("cost", cost);
  }
};

// A slot that takes the job, and the least generator that it asks for.
struct FusionMatchAvailableSlots {
  std::string name;
  int minEarlyCompletionCode = 0;
  template <class V>
  void Members(V&& v) {
    v("name", name);
    v("minEarlyCompletionCode", minEarlyCompletionCode);
  }
};

// What nine cards would become.
struct FusionMatchResponse {
  int formulaId = 0;     // 0: nothing
  int64_t fuseTime = 0;  // seconds
  FusionOutput output;
  OrderedMap<std::string, FusionEarlyCompletionCode> earlyCompletionCode;  // by generator
  std::vector<FusionMatchAvailableSlots> availableSlots;
  OrderedMap<std::string, Json> wildInput, basicDictionary, fastDictionary, veryFastDictionary;

  int64_t CraftDuration(int generator) const;  // seconds; 0 stands for no generator
  template <class V>
  void Members(V&& v) {
    v("formulaId", formulaId);
    v("fuseTime", fuseTime);
    v("output", output);
    v("earlyCompletionCode", earlyCompletionCode);
    v("availableSlots", availableSlots);
    v("wildInput", wildInput);
    v("basicDictionary", basicDictionary);
    v("fastDictionary", fastDictionary);
    v("veryFastDictionary", veryFastDictionary);
  }
};

struct StartFusionResponse {
  int fusionId = 0;
  int64_t dateInitiated = 0, dateReady = 0;  // epoch milliseconds
  OrderedMap<std::string, Json> earlyCompletionCost;
  template <class V>
  void Members(V&& v) {
    v("fusionId", fusionId);
    v("dateInitiated", dateInitiated);
    v("dateReady", dateReady);
    v("earlyCompletionCost", earlyCompletionCost);
  }
};

struct ClaimFusionProducts {
  OrderedMap<std::string, int> currency;
  OrderedMap<int, std::vector<int>> card_model;
  template <class V>
  void Members(V&& v) {
    v("currency", currency);
    v("card_model", card_model);
  }
};

struct ClaimFusionResponse {
  int64_t dateInitiated = 0, dateCompleted = 0;
  int64_t xp = 0, xpTotal = 0;
  std::string backgroundImage, shareBgImage;  // file keys
  ClaimFusionProducts products;

  int CardMade() const { return products.card_model.empty() ? 0 : products.card_model.begin()->first; }
  template <class V>
  void Members(V&& v) {
    v("dateInitiated", dateInitiated);
    v("dateCompleted", dateCompleted);
    v("xp", xp);
    v("xpTotal", xpTotal);
    v("backgroundImage", backgroundImage);
    v("shareBgImage", shareBgImage);
    v("products", products);
  }
};
