#pragma once

#include <map>
#include <string>
#include <string_view>

// The records of the small game under data/, as a server sends them.
namespace Qor::Sandbox {

std::string GameConfigBytes();
std::string TextsBytes();
std::map<std::string, std::string> Translations();                          // the same in other languages, by locale: FR
std::string PlayerBytes(std::string_view name);                             // of data/players/
std::map<std::string, std::string> Messages();                              // what the server has to tell, of data/messages/
std::map<std::string, std::string> Bundles();                               // the content bundles by name, of data/bundles/

}
