using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

// Journeys are worded in English. In another language they are played for their pictures only.
public partial class Driver
{
    private const int MostForgiven = 60;

    private int _forgiven;

    /// <summary>What the screen may say for a key, or for a whole English text.</summary>
    internal static string[] Words(string textOrKey) => I18N.Contains(textOrKey) ? [I18N.Get(textOrKey)] : [textOrKey, .. Translations.Of(textOrKey)];

    /// <summary>Not all words can be translated, so there a failed check is only told. The limit ends loops that a check guards.</summary>
    private bool Forgives(string what)
    {
        if (_options.Language == "en" || ++_forgiven > MostForgiven)
            return false;
        Console.WriteLine($"  not checked in this language: {what}");
        return true;
    }
}
