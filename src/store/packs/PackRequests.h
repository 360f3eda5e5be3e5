#pragma once
#include "app/BackendRequest.h"

// One thing that came out of a pack: a card, or an amount of a currency.
struct OpenPackCardModel {
  std::string cmid;   // of a card
  std::string curid;  // of a currency, with the amount in `qty`
  std::string qty;
  int xp = 0;  // that the card gives the player
  // Told by the backend, and shown nowhere.
  std::string id, rec, status;
  std::vector<std::string> noncons;
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("rec", rec);
    v("status", status);
    v("noncons", noncons);
    v("cmid", cmid);
    v("curid", curid);
    v("qty", qty);
    v("xp", xp);
  }
};

// How a kind of pack looks.
struct RWPackModel {
  int id = 0;
  std::string name;
  int status = 0;
  OrderedMap<std::string, std::string> assets;  // file keys: "img" and "packOpeningBackground"
  std::string Asset(const std::string& name) const {
    const std::string* key = assets.Find(name);
    return key ? *key : "";
  }
  template <class V>
  void Members(V&& v) {
    v("id", id);
    v("name", name);
    v("status", status);
    v("assets", assets);
  }
};

// What comes out is the player's as soon as the backend has answered.
struct OpenPackRequest : BackendRequest<std::vector<OpenPackCardModel>> {
  explicit OpenPackRequest(const std::string& packID)
      : BackendRequest(WebRequest::Put("store/pack/{}/", packID)) {}
};

struct GetPackModelRequest : BackendRequest<RWPackModel> {
  explicit GetPackModelRequest(const std::string& packModelID)
      : BackendRequest(WebRequest::Get("store/packModel/{}/", packModelID)) {}
};
