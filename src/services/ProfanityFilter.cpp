#include "services/ProfanityFilter.h"

#include "services/Network.h"

void ProfanityFilter::Load(Network& network) {
  network.Send({.url = network.Address() + "texts/profanity.txt"}, [this](const HttpResponse& response) {
    if (response.Ok()) words = response.body;
  });
}
