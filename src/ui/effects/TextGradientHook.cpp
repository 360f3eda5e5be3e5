#include "ui/effects/TextGradientHook.h"

#include "engine/ui/ComponentTypes.h"
#include "engine/ui/Text.h"
#include "ui/effects/AlbumsData.h"

namespace {
Registered<TextGradientHook> hook;
Registered<TextGradientHookAlbumColours> albums;
}  // namespace

void TextGradientHook::Bind(Binder& bind) { bind.Value("gradients", presets); }

void TextGradientHook::SetGradient(int index, float alpha) {
  auto* text = object().Get<Text>();
  if (text && index >= 0 && index < static_cast<int>(presets.size()))
    text->SetGradient(presets[static_cast<size_t>(index)], alpha);
}

void TextGradientHookAlbumColours::SetGradient(const std::string& albumCode) {
  auto* text = object().Get<Text>();
  if (!text || AlbumsData::IndexOf(albumCode) < 0) return;
  text->look.gradient = AlbumsData::GradientOf(albumCode);
  text->color = Color::White();
}
