#include "app/RWGenericRequest.h"

#include "app/AnalyticsManager.h"
#include "app/AppStaticData.h"
#include "app/Backend.h"
#include "app/LocalisationManager.h"
#include "app/Localised.h"
#include "app/RequestOverlay.h"
#include "engine/core/Answer.h"
#include "engine/core/World.h"
#include "engine/data/Log.h"
#include "services/Services.h"
#include "services/UniqueId.h"

namespace {

constexpr int attempts = 5;  // with pauses of 1, 2, 3 and 4 seconds between them
constexpr int longestPause = 20;
constexpr int noRoom = 507;     // on the device, for the operator inside the game
constexpr int takenBack = 410;  // what isn't carried out any more
constexpr int noSession = 401;

struct ErrorText {
  int code;
  const char* text;
};
constexpr ErrorText errorTexts[] = {
    {206, "Invalid code."},
    {207, "Code expired."},
    {208, "Code limit reached."},
    {209, "You've already claimed this code"},
    {210, "Your next reward isn't here yet."},
    {401, "Your session has ended. Please sign in again."},
    {402, "You don't have enough for this."},
    {404, "This is no longer there."},
    {409, "That isn't possible any more. Something has changed meanwhile."},
    {429, "Too many tries. Please wait a minute."},
    {503, "The server is busy. Please try again in a minute."},
    {noRoom, "This device has no room left. Make some, and try again."},
};

// Lives in a routine, which may be ended at any moment, even by the end of the world.
class OnceId {
 public:
  explicit OnceId(std::string what) : what(std::move(what)) {
    auto& unclear = Backend::Current().unclearRequests;
    const auto found = unclear.find(this->what);
    if (found == unclear.end()) {
      id = UniqueId();
    } else {
      id = found->second;
      unclear.erase(found);
    }
  }
  ~OnceId() {
    if (!clear && World::Exists()) Backend::Current().unclearRequests[what] = id;
  }
  const std::string& Text() const { return id; }
  void Clear() { clear = true; }

 private:
  const std::string what;
  std::string id;
  bool clear = false;
};

std::string SignedIn() {
  const SignInAccount* account = Services::Current().signIn.Account();
  return account ? account->uid : "";
}

std::string WithLocale(const std::string& address, const std::string& asked) {
  const std::string& language = asked.empty() ? LocalisationManager::Get().languageKey : asked;
  if (language.starts_with("en")) return address;
  return address + (address.find('?') == address.npos ? "?" : "&") + "locale=" + language;
}

RWErrorResponse RecordOf(const WebRequest& request) {
  RWErrorResponse record{.code = request.status, .responseCode = request.status, .message = request.error};
  if (request.status != 400) return record;
  const auto answer = TryParseJson(request.text);
  const Json* error = answer ? FindMember(*answer, "error") : nullptr;
  if (!error) return record;
  try {
    Populate(record, *error);
  } catch (const DataError& problem) {
    LogWarning("An error record makes no sense: {}", problem.what());
  }
  return record;
}

}  // namespace

void RWGenericRequest::Start(std::shared_ptr<RWGenericRequest> request, std::function<void()> ended) {
  RoutineScheduler& routines = World::Current().routines;
  request->made = World::Current().clock.time;
  auto& goingOn = Backend::Current().goingOn;
  if (auto before = goingOn.extract(request->What())) before.mapped().Stop();  // this one takes its place
  const RoutineHandle run = routines.Start(RunAndTell(request, ended));
  if (request->goesOn) {
    goingOn[request->What()] = run;
  } else if (request->needsSession) {  // the session itself is opened for all who need it
    routines.Start(HeedGoingBack(std::move(request), run, std::move(ended)));
  }
}

Routine RWGenericRequest::RunAndTell(std::shared_ptr<RWGenericRequest> request, std::function<void()> ended) {
  co_await request->Run();
  ended();
}

Routine RWGenericRequest::HeedGoingBack(std::shared_ptr<RWGenericRequest> request, RoutineHandle run,
                                        std::function<void()> ended) {
  co_await Until(
      [run, made = request->made] { return !run.Running() || Backend::Current().HasGivenUp(made); });
  if (!run.Running()) co_return;
  run.Stop();
  request->Fail({.message = "given up"}, request->IsUnclear());
  if (request->IsUnclear()) {
    request->isTakenBack = request->isQuiet = request->goesOn = true;
    request->hasError = false;
    Start(request, [request] {
      if (!request->hasError && request->request.status != takenBack)
        Backend::Current().answeredLate(request->request.path);
    });
  }
  ended();
}

std::string RWGenericRequest::What() const {
  return SignedIn() + " " + request.method + " " + request.path + " " + request.body;
}

Routine RWGenericRequest::Run() {
  Backend& backend = Backend::Current();
  Network& network = *Services::Current().network;
  // Whoever signs in while this one waits has nothing to do with it.
  const std::string player = SignedIn();
  std::string refusedToken;
  std::optional<OnceId> once;
  for (int attempt = 1;;) {
    if (!network.Reachable()) {
      if (StillWanted()) {
        const WaitingForConnection waiting;
        co_await Until([&] { return network.Reachable() || !StillWanted(); });
      }
      if (!StillWanted()) {
        Fail({.message = "given up"}, false);
        co_return;
      }
    }
    std::string token;
    if (needsSession) {
      co_await backend.EnsureSession(refusedToken);
      const Session* session = backend.sessions ? backend.sessions->CurrentSession() : nullptr;
      const bool usable = session && !session->token.empty() && session->token != refusedToken;
      if (!usable && SignedIn() == player) {
        co_await Seconds(goesOn && network.Reachable() ? longestPause : 1);  // a silent line is known by then
        if (goesOn || !network.Reachable()) continue;
      }
      if (!usable || SignedIn() != player) {
        // The exchange has told the player why.
        Fail({.code = noSession, .responseCode = noSession, .message = "no session"}, false);
        co_return;
      }
      token = session->token;
    }
    if (request.once && !once) once.emplace(What());

    co_await SendOnce(once ? once->Text() : "", token);
    if (needsSession && SignedIn() != player) {
      Fail({.code = noSession, .responseCode = noSession, .message = "the player has left"}, false);
      co_return;
    }
    if (request.status >= 200 && request.status < 300) {
      if (Succeed() && once) once->Clear();
      co_return;
    }
    if (request.status == takenBack && once) {
      once->Clear();
      once.reset();
      if (isTakenBack) co_return;
      continue;  // the player wants it again
    }
    if (request.status == 400) {
      if (once) once->Clear();
      Fail(RecordOf(request), !supressErrorMessage && StillWanted());
      co_return;
    }
    if (!network.Reachable()) continue;
    if (request.status == noSession && !needsSession) {  // the same proof would be refused again
      Fail(RecordOf(request), false);
      co_return;
    }
    if (request.status == noSession && refusedToken.empty()) {
      refusedToken = token;
      continue;
    }
    if (!StillWanted() || ((attempt == attempts || request.status == noRoom) && !goesOn)) {
      Fail(RecordOf(request), StillWanted());
      co_return;
    }
    co_await Seconds(std::min(attempt, longestPause));
    ++attempt;
  }
}

Routine RWGenericRequest::SendOnce(std::string id, std::string sessionToken) {
  const std::string& baseUrl = AppStaticData::Get().configuration.baseUrl;
  const bool isWhole = request.path.starts_with("http://") || request.path.starts_with("https://");
  const std::string address = isWhole ? request.path : baseUrl + request.path;
  HttpRequest http{
      .url = WithLocale(address, request.language), .method = request.method, .body = request.body};
  http.timeout = request.timeout > 0 ? request.timeout : AppStaticData::Get().publicVariables.requestTimeout;
  http.headers = request.headers;
  http.headers.emplace_back("Content-Type", "application/json");
  // The session is the backend's business only.
  if (!sessionToken.empty() && address.starts_with(baseUrl))
    http.headers.emplace_back("sessionToken", sessionToken);
  if (!id.empty()) {
    http.headers.emplace_back("requestId", id);
    Backend::Current().sent.insert(id);
  }
  if (isTakenBack) http.headers.emplace_back("takenBack", "true");

  const Answer<HttpResponse> answered;
  const bool mayHaveBefore = std::exchange(mayHaveArrived, true);  // as long as nobody knows
  Services::Current().network->Send(std::move(http), answered);
  HttpResponse response = co_await answered;
  mayHaveArrived = mayHaveBefore || (response.reached && response.status == 0);
  request.status = response.status;
  request.text = std::move(response.body);
  request.error = std::move(response.error);
}

bool RWGenericRequest::Succeed() {
  try {
    succeeded = !isTakenBack;  // who asked was told otherwise
    HandleRequestSuccess(request);
    return true;
  } catch (const std::exception& problem) {
    succeeded = false;
    mayHaveArrived = true;
    LogWarning("The answer to {} {} makes no sense: {}", request.method, request.path, problem.what());
    Fail({.code = request.status, .responseCode = request.status, .message = problem.what()},
         !supressErrorMessage);
    return false;
  }
}

void RWGenericRequest::Fail(RWErrorResponse record, bool show) {
  LogWarning("{} {} failed: {} {}", request.method, request.path, record.code, record.message);
  error = std::move(record);
  hasError = true;
  if (!HasAnswer() && IsUnclear())
    error.custMessage = Localised::Of("There is no answer yet. It may have been done all the same.");
  if (show && !isQuiet) {
    const Backend& backend = Backend::Current();
    const std::string text = GetErrorMessage(error);
    const auto read = backend.read.find(text);
    const bool isKnown = read != backend.read.end() && made <= read->second;
    if (backend.overlay && !isKnown) backend.overlay->ShowErrorView(text);
  }
  HandleRequestError(request);
}

bool RWGenericRequest::HasAnswer() const {
  const int refusal = error.responseCode;
  return succeeded || (refusal >= 400 && refusal < 500 && refusal != noSession);
}

void RWGenericRequest::HandleRequestSuccess(const WebRequest& request) {
  LogInfo("{} {} succeeded", request.method, request.path);
}

void RWGenericRequest::ShowErrorMessage(int code) const {
  RequestOverlay* overlay = Backend::Current().overlay;
  if (!overlay) return;
  if (!hasError) {
    overlay->ShowErrorView(
        Localised::Of("An Unexpected Error Occurred {0}", code ? fmt::format("({})", code) : ""));
  } else if (error.code != 0) {
    overlay->ShowErrorView(GetErrorMessage(error));
  }
}

std::string RWGenericRequest::GetErrorMessage(const RWErrorResponse& error) {
  AnalyticsManager::SendGenericAnalyticsEvent("network_error", {{"error_code", error.code}});
  if (!error.custMessage.empty()) return error.custMessage;
  for (const ErrorText& known : errorTexts) {
    if (known.code == error.code) return Localised::Of(known.text);
  }
  if (error.code == 0) return Localised::Of("Cannot contact the server. Please try again.");
  const bool noServer = error.code >= 500 && error.code < 600;
  return Localised::Of(
      noServer ? "Cannot contact the server. ({0})" : "Something went wrong, please try again. ({0})",
      error.code);
}
