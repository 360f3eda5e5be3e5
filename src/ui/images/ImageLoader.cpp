#include "ui/images/ImageLoader.h"

#include "app/RemoteConfigVariablesManager.h"
#include "engine/data/Log.h"
#include "services/Services.h"

namespace {
// When the operator's pictures last changed, and the date of all files that were fetched since.
std::filesystem::file_time_type Drawn() {
  const double moment = RemoteConfigVariablesManager::GetNumberVariable("picturesDrawn");
  const std::chrono::milliseconds since1970(static_cast<int64_t>(std::clamp(moment, 0.0, 4e12)));
  return std::chrono::file_clock::from_sys(std::chrono::system_clock::time_point(since1970));
}
}  // namespace

SavingFiles ImageLoader::filekeysSaving;

ImageRequest::ImageRequest(std::string key, Image* view, Callback callback)
    : key(std::move(key)),
      view(view),
      hasView(view != nullptr),
      spriteBefore(view ? view->SpriteName() : ""),
      callback(std::move(callback)) {}

bool ImageRequest::Wanted() const {
  if (state != State::Waiting) return false;
  return !hasView || (view && view->SpriteName() == spriteBefore);
}

void ImageRequest::Answer(const TexturePtr& texture) {
  state = State::Done;
  const Callback call = std::exchange(callback, {});
  if (call) call(texture);
}

ImageLoader::~ImageLoader() {
  if (Downloading()) filekeysSaving.Remove(file);
}

bool ImageLoader::GivenUp() const {
  if (onlyFetches || stage == Stage::Downloading || stage == Stage::Finished) return false;
  return std::none_of(requests.begin(), requests.end(), [](auto& request) { return request->Wanted(); });
}

void ImageLoader::Step(ImageThread& thread, bool mayDownload, bool waitsForThread) {
  if (stage == Stage::Looking) Look(thread, mayDownload);
  if (stage == Stage::Downloading && call->Done()) TakeAnswer(thread);
  if (stage == Stage::Reading || stage == Stage::Decoding) TakeTexture(thread, waitsForThread);
}

void ImageLoader::Look(ImageThread& thread, bool mayDownload) {
  if (filekeysSaving.Contains(file)) return;  // soon it can be read
  std::error_code missing;
  const auto date = std::filesystem::last_write_time(file, missing);
  isOld = !missing && date < Drawn();
  if (!wasDamaged && !missing && !(isOld && onlyFetches)) {
    if (onlyFetches) {
      stage = Stage::Finished;
      return;
    }
    work = thread.Begin({.file = file, .date = date});
    stage = Stage::Reading;
  } else if (mayDownload) {
    filekeysSaving.Add(file);
    isOld = false;
    call = Services::Current().network->Send({.url = address, .headers = {{"User-Agent", "z"}}});
    stage = Stage::Downloading;
  }
}

void ImageLoader::TakeAnswer(ImageThread& thread) {
  const HttpResponse& answer = call->response;
  if (!answer.Ok() || answer.body.empty()) {
    LogWarning("The picture '{}' didn't come: {} {}", key, answer.status, answer.error);
    filekeysSaving.Remove(file);
    unanswered = answer.status == 0 || answer.status >= 500;
    stage = Stage::Finished;
    return;
  }
  work = thread.Begin(
      {.file = file, .date = Drawn(), .bytes = answer.body, .decodes = !onlyFetches, .isNew = true});
  stage = onlyFetches ? Stage::Finished : Stage::Decoding;
  call = nullptr;
}

void ImageLoader::TakeTexture(ImageThread& thread, bool waitsForThread) {
  if (waitsForThread) thread.WaitFor(*work);
  if (!thread.Finished(*work)) return;
  texture = work->texture;  // not moved: it may be being saved still
  if (!texture) LogWarning("{}", work->error);
  wasDamaged = !texture && stage == Stage::Reading;  // then once more, from the network
  stage = wasDamaged ? Stage::Looking : Stage::Finished;
  work = nullptr;
}
