using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Tables.Paths;

namespace Kiv.Client.Ui;

/// <summary>
/// Provides the border around a profile picture by its id, as one picture or an animation. An unknown id gives the plainest border.
/// </summary>
[TemplateKind("profileframes")]
public sealed class ProfileFrameImageProvider : JOVAnimatedImageProvider
{
    private const int StillBorder = 2;
    private const int AnimatedBorder = 3;

    public override void GetFrames(ref List<Sprite?>? frames, ref float interval, object? frameIdentifier)
    {
        if (frameIdentifier is not int id || FindRow(id) is not { } row)
            return;
        interval = row.FrameInterval;
        frames = row.Type == StillBorder
            ? [Host.Resources.Load<Sprite>(row.Path)]
            : [.. Enumerable.Range(1, row.FrameCount).Select(frame => Host.Resources.Load<Sprite>($"{row.Path}/{frame:00}"))];
    }

    private static ResourcePathProfileImagesTable.ResourcePathProfileImagesData? FindRow(int id) =>
        ResourcePathProfileImagesTable.GetTableRow(id) is { Type: StillBorder or AnimatedBorder } row ? row
        : ResourcePathProfileImagesTable.Get()?.AllRows.Cast<ResourcePathProfileImagesTable.ResourcePathProfileImagesData>()
            .Where(static other => other.Type == StillBorder).MinBy(static other => other.ID);
}
