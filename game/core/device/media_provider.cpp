/*
 * Reads the community links from the media data and hands them to the application to open. The
 * data is held by plain pointer and read at each call, so it must outlive the provider.
 */
#include "game/core/device/media_provider.h"

#include "engine/app/application.h"
#include "engine/engine.h"
#include "game/core/device/service_data.h"

namespace core {

// An empty string in the data is what marks a page as not offered.
bool MediaProvider::HasYoutube() const { return !_data->linkYoutube.empty(); }
bool MediaProvider::HasDiscord() const { return !_data->linkDiscord.empty(); }
bool MediaProvider::HasTelegram() const { return !_data->linkTelegram.empty(); }
void MediaProvider::OpenYoutube() { OpenURL(_data->linkYoutube); }
void MediaProvider::OpenDiscord() { OpenURL(_data->linkDiscord); }
void MediaProvider::OpenTelegram() { OpenURL(_data->linkTelegram); }
void MediaProvider::OpenURL(const std::string& url) { engine::TheApplication().OpenUrl(url); }
WordIDs MediaProvider::GetDisclaimer() const { return _data->disclaimerAndroid; }

}  // namespace core
