#pragma once
#include <functional>
#include <string>

class Customer;

// The mails that an account gets: their links confirm its address, or lead to a new password.
struct AccountMails {
  // An address waits for the player's answer.
  static bool AreOpen(const Customer& player);
  // None does, or Google or Apple vouch for the player.
  static bool AreAnswered(const Customer& player);
  // Asks whether one was answered, as long as that is open.
  static void Check();
  static void Answered();  // the account may have another address now
  // Once more, to the address that waits. Tells the player.
  static void SendVerification();
  static void TellOfMail();  // that one is on its way
  // What a mail's link asks for; empty when the address is no such link.
  static std::function<void()> ActionOf(const std::string& address);
};
