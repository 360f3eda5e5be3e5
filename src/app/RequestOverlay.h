#pragma once
#include <string>

// What the request layer asks of the screen.
class RequestOverlay {
 public:
  virtual ~RequestOverlay() = default;
  virtual void ShowErrorView(const std::string& text) = 0;
  // Stays up while requests wait for the connection.
  virtual void ShowWaitingView(const std::string& text) = 0;
  virtual void HideWaitingView() = 0;
};
