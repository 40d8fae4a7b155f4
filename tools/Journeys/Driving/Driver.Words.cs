using Kiv.Client.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

// Journeys are worded in English. In another language they are played for their pictures only.
public partial class Driver
{
    private const int MostForgiven = 60;

    private int _forgiven;

    /// <summary>What the screen may say for a key, or for a whole English text.</summary>
    internal static string[] Words(string textOrKey) => I18N.Contains(textOrKey) ? [DeviceWords.Get(textOrKey)] : [textOrKey, .. Translations.Of(textOrKey)];

    /// <summary>Not all texts can be translated, so in other languages a failed check is only reported. The limit ends loops that rely on a check.</summary>
    private bool Forgives(string what)
    {
        if (_options.Language == "en" || ++_forgiven > MostForgiven)
            return false;
        Console.WriteLine($"  not checked in this language: {what}");
        return true;
    }
}
