#include "app/Configuration.h"

#include "engine/data/Files.h"

std::string Configuration::EnvironmentOf(const std::string& applicationId) {
  if (applicationId.find("sandbox") != applicationId.npos) return "beta";
  if (applicationId.find("staging") != applicationId.npos) return "staging";
  return "production";
}

Configuration Configuration::Load(const std::filesystem::path& file, const std::string& environment,
                                  const std::string& operatorAddress) {
  const Json json = ParseJson(ReadFile(file));
  Configuration configuration;
  for (const std::string& part : {std::string("shared"), environment}) {
    if (const Json* values = FindMember(json, part)) Populate(configuration, *values);
  }
  for (std::string* address : {&configuration.baseUrl, &configuration.cdnPath, &configuration.localeUrl,
                               &configuration.tagsUrl, &configuration.linkUrl}) {
    constexpr std::string_view mark = "{operator}/";
    if (address->starts_with(mark)) address->replace(0, mark.size(), operatorAddress);
  }
  return configuration;
}
