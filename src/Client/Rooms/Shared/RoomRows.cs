using Kiv.Client.Growth;
using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>A character in a list of choices, without name and pieces. The row's id is the character's id.</summary>
public sealed class FigureChoiceData : JOVScrollItemData
{
    /// <summary>The character's grade; 0 hides it.</summary>
    public int Grade { get; init; }

    public bool IsSelected { get; init; }
    public bool IsDisabled { get; init; }
    public Action<int>? OnSelect { get; init; }
    public Action<int>? OpenTooltip { get; init; }
}

public sealed class FigureChoice : JOVScrollItem<FigureChoiceData>
{
    public JOVButtonEx Button = null!;
    public JOVImage Picture = null!;
    public JOVText Grade = null!;
    public SceneObject Chosen = null!;

    public override void Init()
    {
        Button.Clicked += () => Data.OnSelect?.Invoke(Data.ContentsItemId);
        Button.OnPointerHoldHandler = () => Data.OpenTooltip?.Invoke(Data.ContentsItemId);
        Button.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
    }

    protected override void Show(FigureChoiceData data)
    {
        Picture.Sprite = UIResourceWrapper.LoadCharacterSprite(data.ContentsItemId);
        Chosen.ActiveSelf = data.IsSelected;
        Picture.Color = data.IsDisabled ? PieceGauge.NotOwned : Color.White;
        (Grade.Object.Parent!.ActiveSelf, Grade.Text) = (data.Grade > 0, $"{data.Grade}");
    }
}

public sealed class TeamColorScrollItemData : JOVScrollItemData
{
    public bool Selected { get; set; }
    public bool Using { get; set; }

    /// <summary>The row in the table of colours; used in lists of colours.</summary>
    public int ColorID { get; set; }

    public int ColorIndex { get; set; }
    public Color TeamColor { get; set; } = Color.White;
    public Action<JOVScrollItemData>? OnClickEvent { get; set; }

    /// <summary>Fills the row for a team. Teams without a colour can't be clicked.</summary>
    public TeamColorScrollItemData SetTeam(int team, bool isUsed, Action<JOVScrollItemData> onClick)
    {
        ColorIndex = team;
        ContentsItemId = team;
        Selected = isUsed;
        Using = isUsed;
        if (team < GraphicConstant.Instance.TeamBgColors.Length)
            (OnClickEvent, TeamColor) = (onClick, GraphicConstant.Instance.TeamBgColors[team]);
        return this;
    }
}

public sealed class TeamColorScrollItem : JOVScrollItem<TeamColorScrollItemData>
{
    public JOVButton SelectButton = null!;
    public JOVImage ColorImage = null!;
    public SceneObject Using = null!, Selected = null!;

    public override void Init() => SelectButton.Clicked += () => Data.OnClickEvent?.Invoke(Data);

    protected override void Show(TeamColorScrollItemData data)
    {
        Using.ActiveSelf = data.Using;
        Selected.ActiveSelf = data.Selected;
        // The focus begins at the present colour. Once the player has chosen another one, it begins at the next step.
        SelectButton.IsDefault = data.Using && data.Selected;
        ColorImage.Color = data.TeamColor;
    }
}

internal static class RoomLists
{
    /// <summary>Fills the list and scrolls to the row with this id.</summary>
    public static void ShowAt(this ProxyData.ItemDataListField list, IEnumerable<JOVScrollItemData> rows, int id, bool isCentered = true)
    {
        List<JOVScrollItemData> all = [.. rows];
        list.Value = all;
        if (all.Count > 0)
            list.JumpDataIndex(Math.Max(0, all.FindIndex(row => row.ContentsItemId == id)), centerFocusing: isCentered);
    }
}
