using System.Numerics;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public static class TextWorldCornersProviderExtension
{
    /// <summary>
    /// Finds the place of the written text in the world, which can be smaller than the text's rectangle. The corners are lower left, upper
    /// left, upper right and lower right.
    /// </summary>
    public static void GetTextWorldCorners(this Label self, Span<Vector3> worldCorners, out Vector3 worldCenter)
    {
        var (area, world) = (self.TextArea, self.Transform.World);
        worldCorners[0] = Vector3.Transform(new Vector3(area.Left, area.Bottom, 0), world);
        worldCorners[1] = Vector3.Transform(new Vector3(area.Left, area.Top, 0), world);
        worldCorners[2] = Vector3.Transform(new Vector3(area.Right, area.Top, 0), world);
        worldCorners[3] = Vector3.Transform(new Vector3(area.Right, area.Bottom, 0), world);
        worldCenter = (worldCorners[0] + worldCorners[2]) / 2;
    }
}
