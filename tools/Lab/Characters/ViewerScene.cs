using Kiv.Engine.Scene;
using Kiv.Journeys.Wardrobe;
using Kiv.Lab.Ui;

namespace Kiv.Lab.Characters;

internal static class ViewerScene
{
    /// <summary>Shows any figure with any clothes in any state. A changes clothes and movements automatically, and S stops that.</summary>
    [LabScene("Characters/Viewer")]
    private static void Build(Host host)
    {
        UiScenes.OpenCanvas(host);
        TestMeshCreator.Open();
    }
}
