using Kiv.Client.App;
using Kiv.Engine.Scene;
using Kiv.Journeys.Plaza;

namespace Kiv.Lab.Match;

internal static class PlazaScene
{
    [LabScene("Plaza/Crowd")]
    private static void Crowd(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        _ = new TestPlazaLauncher(host, 20);
    }
}
