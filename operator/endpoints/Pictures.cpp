#include "operator/pictures/Pictures.h"
#include "operator/Operator.h"
#include "operator/endpoints/Endpoints.h"

void AddPictures(Operator& host) {
  // Read from its files when the first picture is asked for.
  const auto pictures = [&host, loaded = std::make_shared<std::optional<Pictures>>()]() -> const Pictures& {
    if (!*loaded) loaded->emplace(host.Files());
    return **loaded;
  };

  // "cdn/filekey/ab/cd/ef...": the key with "/" after its second and fourth letters.
  host.router.Get(
      "cdn/filekey/{key...}",
      [pictures](Call& call) {
        std::string key = call.Part("key");
        std::erase(key, '/');
        return pictures().Find(key);
      },
      Caller::Anyone);
  // Pictures that the game asks for by name.
  for (const char* folder : {"avatar", "bg_images", "card_backs", "game_card_backs", "deck_sleeve_images",
                             "help_cards_v2", "theme"}) {
    host.router.Get(
        "cdn/" + std::string(folder) + "/{name...}",
        [pictures, folder](Call& call) {
          return pictures().Find(std::string(folder) + "/" + call.Part("name"));
        },
        Caller::Anyone);
  }
}
