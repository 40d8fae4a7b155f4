using Kiv.Client.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

// Journeys are written in English. In other languages, they are played only for their pictures.
public partial class Driver
{
    private const int MostForgiven = 60;

    private int _forgiven;

    /// <summary>The texts that the screen may show for a key, or for an English text.</summary>
    internal static string[] Words(string textOrKey) => I18N.Contains(textOrKey) ? [DeviceWords.Get(textOrKey)] : [textOrKey, .. Translations.Of(textOrKey)];

    /// <summary>
    /// Whether a failed check is only reported. This happens in other languages, since not all texts can be translated
    /// there. The limit ends loops that wait for a check.
    /// </summary>
    private bool Forgives(string what)
    {
        if (_options.Language == "en" || ++_forgiven > MostForgiven)
            return false;
        Console.WriteLine($"  not checked in this language: {what}");
        return true;
    }
}
