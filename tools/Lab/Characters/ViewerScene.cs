using Kiv.Engine.Scene;
using Kiv.Journeys.Wardrobe;
using Kiv.Lab.Ui;

namespace Kiv.Lab.Characters;

internal static class ViewerScene
{
    /// <summary>Any figure with any part in any state. A dresses and moves the characters by itself, S stops that.</summary>
    [LabScene("Characters/Viewer")]
    private static void Build(Host host)
    {
        UiScenes.OpenCanvas(host);
        TestMeshCreator.Open();
    }
}
