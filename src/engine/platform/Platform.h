#pragma once

// Makes FontLibrary::Get and PictureCodec::Get work. Call once at the start; again does nothing.
void InstallPlatform();
