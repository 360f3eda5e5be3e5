/*
 * Shows fire and smoke by tweening one number for each between 0, the whole picture, and 2,
 * nothing, and turning it into a material cutoff. A flare runs on by itself: FlareUpBurn leads to
 * FlareDownBurn and that to CheckSmolderState, which either puts out the flames and leaves the
 * smoke, or clears the smoke. VFXBurnCard passes its calls on to this and keeps its particles
 * running.
 */
#include "battle/view/effects/VFXBurnCard.h"

#include "engine/ui/ComponentTypes.h"

namespace {
Registered<BurnMaterialAnimationManager> manager;
Registered<VFXBurnCard> burn;

// highest follows from the tongues in FlameHeights: the largest, 1.3, reaches 0.05 * (1 + 2 * 1.3)
// = 0.18. If one changes, so must the other.
constexpr float lowest = 0.05f, highest = 0.18f;  // flames at rest, as parts of the card's height
// The lower the number, the more of the picture is there.
constexpr float smallFlames = 1, largeFlames = 0.01f, fullSizeSmoke = 0.094f;
constexpr double growing = 2, flareUp = 0.3, flareDown = 1, goingOut = 0.5;

// How late each place of the card burns, for the dissolve: small flames are tongues at its foot, and only a
// flare reaches the top.
const TexturePtr& FlameHeights() {
  static const TexturePtr heights = [] {
    constexpr int width = 150, height = 231;
    constexpr float tongues[] = {0.5f, 1, 0.6f, 1.2f, 0.8f, 1.3f, 0.55f, 1.1f, 0.7f};
    TexturePtr texture = Texture::Create(width, height);
    for (int y = 0; y < height; y++) {
      for (int x = 0; x < width; x++) {
        const float up = 1 - (static_cast<float>(y) + 0.5f) / height;
        const float across = static_cast<float>(x) / width + 0.01f * std::sin(up * 25);
        // The clamp keeps the index inside the table: at most 0.999 * 9 = 8.99, which is entry 8.
        const float place = std::clamp(across, 0.0f, 0.999f) * std::size(tongues);
        const float side = std::abs(place - std::floor(place) - 0.5f) * 2;  // 0 in the middle of a tongue
        const float reach = lowest * (1 + 2 * tongues[static_cast<size_t>(place)] * (1 - side) * (1 - side));
        // Alpha is 0.5 where up equals reach, so the cutoff for smallFlames, 1 / 2, falls on the
        // outline of the tongues.
        texture->At(x, y) = Color::White(1 / (1 + std::pow(up / reach, 1.5f))).Premultiplied();
      }
    }
    texture->Changed();
    return texture;
  }();
  return heights;
}
}  // namespace

void BurnMaterialAnimationManager::Bind(Binder& bind) {
  bind("fireImage", fireImage)("smokeImage", smokeImage);
}

void BurnMaterialAnimationManager::Awake() {
  fireImage->material =
      Material{.noise = FlameHeights(), .edge = {1, 0.25f, 0.05f, 0.6f}, .edgeWidth = 0.12f};
  smokeImage->material = Material{.edge = Color::Clear()};
  UpdateFireMaterialProperties();
  UpdateSmokeMaterialProperties();
}

// What comes later takes over from where the flames are.
Tween BurnMaterialAnimationManager::FlamesTo(float value, double seconds) {
  flames.Kill();
  flames = TweenTo(this, &BurnMaterialAnimationManager::currentFlamesValue, value, seconds);
  return flames.OnUpdate([this] { UpdateFireMaterialProperties(); });
}

Tween BurnMaterialAnimationManager::SmokeTo(float value, double seconds) {
  smoke.Kill();
  smoke = TweenTo(this, &BurnMaterialAnimationManager::currentSmokeValue, value, seconds);
  return smoke.OnUpdate([this] { UpdateSmokeMaterialProperties(); });
}

void BurnMaterialAnimationManager::ShowRest(Image& image, float value) {
  image.object().SetActive(value < hidden);
  image.SetMaterial("_Cutoff", value / hidden);
}

void BurnMaterialAnimationManager::UpdateFireMaterialProperties() {
  ShowRest(*fireImage, currentFlamesValue);
  // Nothing is there above the highest tongue: a dissolve costs by the pixel.
  const float width = fireImage->material->edgeWidth;
  // Solves the alpha formula of FlameHeights for the height of the highest tongue, so the power of
  // 1.5 must be the same in both. The minimum keeps the division below away from zero. For
  // smallFlames, gone is 0.44 and fillAmount about 0.26, with the margin of 0.05.
  const float gone = std::max(currentFlamesValue / hidden * (1 + width) - width, 0.001f);
  fireImage->fillAmount = std::min(highest * std::pow(1 / gone - 1, 1 / 1.5f) + 0.05f, 1.0f);
}
void BurnMaterialAnimationManager::UpdateSmokeMaterialProperties() {
  ShowRest(*smokeImage, currentSmokeValue);
  smokeImage->color.a = 1 - currentSmokeValue / hidden;  // no hard edges while there is little of it
}

void BurnMaterialAnimationManager::RevealBurn() {
  if (!isSmoldering) FlamesTo(smallFlames, growing).Delay(0.3).Ease(Easing::InSine);
}

void BurnMaterialAnimationManager::FlareUpBurn() {
  if (isSmoldering) return;
  FlamesTo(largeFlames, flareUp).Ease(Easing::OutSine).OnComplete([this] { FlareDownBurn(); });
  // The smoke needs 2 seconds, the flames 0.3 + 1 + 1 = 2.3 until CheckSmolderState, so the smoke
  // is at full size before its fate is decided.
  SmokeTo(fullSizeSmoke, growing).Ease(Easing::InSine);
}

void BurnMaterialAnimationManager::FlareDownBurn() {
  FlamesTo(smallFlames, flareDown).Delay(flareDown).Ease(Easing::InSine).OnComplete([this] {
    CheckSmolderState();
  });
}

void BurnMaterialAnimationManager::CheckSmolderState() {
  willSmolderAfterBurn ? ExtinguishFlamesAndStartSmoke() : RemoveSmoke();
}

void BurnMaterialAnimationManager::ExtinguishFlamesAndStartSmoke() {
  // isSmoldering isn't cleared again: from here on RevealBurn and FlareUpBurn do nothing.
  if (!std::exchange(isSmoldering, true)) ExtinguishFlames();
}

void BurnMaterialAnimationManager::RemoveSmoke() {
  SmokeTo(hidden, growing).Delay(0.5).Ease(Easing::OutSine);
}

// Called on its own this doesn't set isSmoldering, so a later flare can still light the flames
// again.
void BurnMaterialAnimationManager::ExtinguishFlames() { FlamesTo(hidden, goingOut).Ease(Easing::OutSine); }

void BurnMaterialAnimationManager::HideFlamesNow() {
  currentFlamesValue = hidden;
  UpdateFireMaterialProperties();
  UpdateSmokeMaterialProperties();
}

void VFXBurnCard::Bind(Binder& bind) {
  ParticleHandler::Bind(bind);
  bind("flames", burnAnimationManager);
}

void VFXBurnCard::PlayEffect() {
  Play();
  isPlaying = true;
  RevealEffect();
}

void VFXBurnCard::StopEffect() {
  Stop();
  // Otherwise Update would start the stopped particles again. Flames and smoke are left as they
  // are.
  isPlaying = false;
}

void VFXBurnCard::Update() {
  ParticleHandler::Update();
  if (!isPlaying) return;
  for (const auto& system : particleSystems)
    if (system && !system->Playing()) system->Play();
}
