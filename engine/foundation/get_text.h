/*
 * Holds fixed English wording for connection and authentication failures as compile-time
 * constants, so showing one needs no lookup, no allocation and no loaded data. The NetworkError
 * texts speak of the server, the ApiError texts of the authentication API, and each group has one
 * title for its messages. Every message asks the player to check the internet connection and then
 * to retry or reconnect, the two words that the button labels at the end repeat.
 */
#pragma once

// What the dialogs of the connection say before the server has sent the texts of the player's language.
namespace Qor::Engine::GetText {

// Being inline constexpr, each pointer is one object shared by all sources that include the
// header. The literals live as long as the program, so a caller may keep the pointer and must not
// free it.
inline constexpr const char* NetworkErrorTitle = "Server connection lost";
// Timeout, failed send, closed connection and network error end in "reconnect"; the texts on
// authentication, opening, localization and configuration end in "retry". An edited text has to
// stay in step with the button shown beside it.
inline constexpr const char* NetworkErrorTimeout =
    "No response from server, connection to server timed out. Check your internet connection and reconnect.";
inline constexpr const char* NetworkErrorSend = "Sending message to server failed. Check your internet connection and reconnect.";
inline constexpr const char* NetworkErrorSendControl =
    "Sending authentication message to server failed. Check your internet connection and retry.";
inline constexpr const char* NetworkErrorConnectionClosed = "Server connection closed. Check your internet connection and reconnect.";
inline constexpr const char* NetworkErrorOnError =
    "Disconnected from server because of network error. Check your internet connection and reconnect.";
inline constexpr const char* NetworkErrorOpen = "Network error while opening server connection. Check your internet connection and retry.";
inline constexpr const char* NetworkErrorL10N = "Error receiving localization data from server. Check your internet connection and retry.";
inline constexpr const char* NetworkErrorGameConfig =
    "Error receiving configuration data from server. Check your internet connection and retry.";
inline constexpr const char* ApiErrorTitle = "API request failed";
inline constexpr const char* ApiErrorGeneric = "Error while connecting to authentication API. Check your internet connection and retry.";
inline constexpr const char* ApiErrorFailed = "Authentication API request failed. Check your internet connection and retry.";
inline constexpr const char* ApiErrorAborted = "Authentication API request aborted. Check your internet connection and retry.";
inline constexpr const char* ApiErrorConnectTimeout =
    "Connection to authentication API timed out. Check your internet connection and retry.";
// Reads the same as ApiErrorNoResponse, so a change of wording has to be made in both.
inline constexpr const char* ApiErrorTimeout = "No response from authentication API. Check your internet connection and retry.";
inline constexpr const char* ApiErrorUnknown = "Authentication API request error. Check your internet connection and retry.";
inline constexpr const char* ApiErrorNoResponse = "No response from authentication API. Check your internet connection and retry.";
inline constexpr const char* ApiErrorNotAvailable = "Authentication service not available. Check your internet connection and retry.";
// The Invalid texts name the part of the response that could not be parsed; only
// ApiErrorInvalidData names none.
inline constexpr const char* ApiErrorInvalidMsgId =
    "Unable to parse authentication API response message. Check your internet connection and retry.";
inline constexpr const char* ApiErrorInvalidContent =
    "Unable to parse authentication API response content. Check your internet connection and retry.";
inline constexpr const char* ApiErrorInvalidHost =
    "Unable to parse authentication API response host information data. Check your internet connection and retry.";
inline constexpr const char* ApiErrorInvalidMaintenance =
    "Unable to parse authentication API maintenance mode message. Check your internet connection and retry.";
inline constexpr const char* ApiErrorInvalidUpgrade =
    "Unable to parse authentication API upgrade message. Check your internet connection and retry.";
inline constexpr const char* ApiErrorInvalidData = "Unable to parse authentication API message. Check your internet connection and retry.";
inline constexpr const char* ApiErrorParseException =
    "Error while handling authentication API response. Check your internet connection and retry.";
inline constexpr const char* ButtonRetry = "Retry";
inline constexpr const char* ButtonReconnect = "Reconnect";

}
