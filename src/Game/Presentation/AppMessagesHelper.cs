/*
 * Reads the UI text stored under the ServerUnavailable key.
 */
using Norvel.Ui;

namespace Norvel.Presentation;

public static class AppMessagesHelper
{
    public static string GetServerUnavailableMessage() => UiTexts.Get("ServerUnavailable");
}
