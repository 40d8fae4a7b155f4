using System.Globalization;
using Kiv.Client.Launch;
using Kiv.Engine.Scene;
using Kiv.Journeys.Plaza;

namespace Kiv.Lab.Match;

internal static class PlazaScene
{
    /// <summary>
    /// Shows a crowd on the plaza. Its options are <c>--map 1 --count 40 --character 5</c>. The last one chooses the user's own figure.
    /// </summary>
    [LabScene("Plaza/Crowd")]
    private static void Crowd(Host host)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        new TestPlazaLauncher(host)
        {
            MapID = Find("--map", 1),
            Players = { new(Find("--character", 1)) { HeadTop = "crown", Effect = "rainbow_trail" }, new(2) { BodyRear = "wings", Effect = "frost_trail" } },
            RandomCharacterCount = Find("--count", 18),
        }.Start();

        static int Find(string name, int usual) => LabOptions.Find(name) is { } value ? int.Parse(value, CultureInfo.InvariantCulture) : usual;
    }
}
