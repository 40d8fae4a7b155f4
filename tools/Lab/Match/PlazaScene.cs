using Kiv.Client.Launch;
using Kiv.Engine.Scene;
using Kiv.Journeys.Plaza;

namespace Kiv.Lab.Match;

internal static class PlazaScene
{
    [LabScene("Plaza/Crowd")]
    private static void Crowd(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        new TestPlazaLauncher(host)
        {
            Players = { new(1) { HeadTop = "crown", Effect = "rainbow_trail" }, new(2) { BodyRear = "wings", Effect = "frost_trail" } },
            RandomCharacterCount = 18,
        }.Start();
    }
}
