#pragma once

// Fusion cards for which the player has all the ingredients. The device remembers which of them were seen.
namespace ReadyFusions {
int UnseenCount();
void MarkAsSeen();
}  // namespace ReadyFusions
