/*
 * Builds and draws the rows of the help popup's two lists: the page names to choose from, and the
 * content blocks of the chosen page. A content row of the table first becomes plain data in
 * EncyclopediaContentScrollItemData.Of, with its texts translated and its sprites loaded, and a
 * scroll item's Show later copies that data into the widgets. WrappedImage carries a sprite and
 * its display size through both steps, and the popup uses it for the page head too. A click on a
 * page row leaves through SelectAction with the page's id.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Guides;

namespace Kiv.Client.Widgets;

/// <summary>A picture of the help pages, and the size at which it is shown.</summary>
public readonly record struct WrappedImage(Sprite? Sprite, Vector2 Size)
{
    /// <summary>A scale of 0 or less counts as 1.</summary>
    public static WrappedImage Create(string path, float scaleX, float scaleY) => JOVResources.Load<Sprite>(path) is not { } sprite ? default
        : new(sprite, sprite.Size * Image.PixelsPerUnit * new Vector2(scaleX > 0 ? scaleX : 1, scaleY > 0 ? scaleY : 1));

    /// <summary>The same picture, shrunk if it is wider or higher than this.</summary>
    public WrappedImage Within(float side) => this with { Size = Size * Math.Min(1, side / Math.Max(Size.X, Size.Y)) };

    /// <summary>Hides the image if there is no picture.</summary>
    public void ShowIn(Image image)
    {
        // Create returns a default value when the path loads nothing; its null sprite hides the
        // object here.
        image.Object.ActiveSelf = Sprite != null;
        image.Sprite = Sprite;
        // The two scales of a picture may differ, and preserving the aspect would undo the
        // stretching they ask for.
        image.PreserveAspect = false;
        var wishes = image.Object.GetOrAdd<LayoutElement>();
        (wishes.PreferredWidth, wishes.PreferredHeight) = (Size.X, Size.Y);
        image.Rect.SetSize(Size);
    }
}

public sealed class EncyclopediaPageScrollItemData : JOVScrollItemData
{
    public int PageId { get; init; }
    public string PageName { get; init; } = "";
    /// <summary>
    /// Can be set after creation, unlike the values around it, because the popup changes it on the
    /// same objects that the list holds and then refreshes the visible rows.
    /// </summary>
    public bool IsSelected { get; set; }

    /// <summary>Called with the page's id, and with whether the list should scroll to the page.</summary>
    public Action<int, bool>? SelectAction { get; init; }
}

public sealed class EncyclopediaPageScrollItem : JOVScrollItem<EncyclopediaPageScrollItemData>
{
    public JOVText PageNameText = null!;
    public JOVButton MainButton = null!;

    /// <summary>
    /// Data is read at the moment of the click, so one subscription serves whichever row the item
    /// shows by then. The list need not scroll, as a clicked row is already in view.
    /// </summary>
    public override void Init() => MainButton.Clicked += () => Data.SelectAction?.Invoke(Data.PageId, false);

    protected override void Show(EncyclopediaPageScrollItemData data)
    {
        PageNameText.Text = data.PageName;
        MainButton.IsChosen = MainButton.IsDefault = data.IsSelected;
    }
}

public sealed class EncyclopediaContentScrollItemData : JOVScrollItemData
{
    public bool EnableTitle { get; init; }
    public string TitleText { get; init; } = "";
    public string Description { get; init; } = "";

    /// <summary>Three pictures, each with another picture behind it.</summary>
    public (WrappedImage Front, WrappedImage Back)[] Images { get; init; } = [];

    /// <summary>
    /// Gives three pairs in the order of the table's columns. A path that loads nothing leaves a
    /// default entry in its place, so the pictures after it keep their index.
    /// </summary>
    public static EncyclopediaContentScrollItemData Of(EncyclopediaContentsTable.EncyclopediaContentsData row) => new()
    {
        EnableTitle = row.EnableTitle,
        TitleText = PopupImplEncyclopedia.Translate(row.TitleText),
        Description = PopupImplEncyclopedia.Translate(row.Description),
        Images =
        [
            (WrappedImage.Create(row.Image1, row.Image1ScaleX, row.Image1ScaleY),
                WrappedImage.Create(row.BackImage1, row.BackImage1ScaleX, row.BackImage1ScaleY)),
            (WrappedImage.Create(row.Image2, row.Image2ScaleX, row.Image2ScaleY),
                WrappedImage.Create(row.BackImage2, row.BackImage2ScaleX, row.BackImage2ScaleY)),
            (WrappedImage.Create(row.Image3, row.Image3ScaleX, row.Image3ScaleY),
                WrappedImage.Create(row.BackImage3, row.BackImage3ScaleX, row.BackImage3ScaleY)),
        ],
    };
}

public sealed class EncyclopediaContentScrollItem : JOVScrollItem<EncyclopediaContentScrollItemData>
{
    /// <summary>The side of each picture's place in the template.</summary>
    private const float PictureRoom = 84;

    public JOVText TitleText = null!, DescriptionText = null!;
    public JOVImage[] Images = [], BackImages = [];

    protected override void Show(EncyclopediaContentScrollItemData data)
    {
        TitleText.Object.ActiveSelf = data.EnableTitle;
        TitleText.Text = data.TitleText;
        DescriptionText.Text = data.Description;
        // The position of a pair picks its widgets, so Images and BackImages need at least three
        // entries for data made by Of.
        foreach (var (index, (front, back)) in data.Images.Index())
        {
            // The whole place disappears when both pictures are missing. If one is there, ShowIn
            // hides just the other.
            Images[index].Object.Parent!.ActiveSelf = front.Sprite != null || back.Sprite != null;
            // A picture of 168 by 84 is halved to 84 by 42, and a smaller one keeps its size. For
            // an empty image the division by 0 gives infinity, which Min cuts to 1, so its size
            // stays 0.
            front.Within(PictureRoom).ShowIn(Images[index]);
            back.Within(PictureRoom).ShowIn(BackImages[index]);
        }
    }
}
