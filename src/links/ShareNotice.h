#pragma once

// On a desktop what is shared goes to the clipboard, and a picture to a folder. Tells the player so.
struct ShareNotice {
  static void Listen();  // once, at start-up
};
