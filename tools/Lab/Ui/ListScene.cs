/*
 * Shows a list of 10,000 made-up friends to try scrolling, jumping and choosing. Build fills the
 * model with Friend items, and a FriendRow draws the item it is given through RefreshItemView. The
 * choice is kept in the item and not in the row, so it stays with the friend when a row is given
 * another item.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Lab.Ui;

public sealed class ProxyData_LabList : ProxyData
{
    public readonly ItemDataListField Records = new();
    public readonly ButtonField Jump = new();
    public readonly ButtonField End = new();
    public readonly ButtonField Close = new();
}

public sealed class Friend(int number) : JOVScrollItemData
{
    public string Name => $"Nemi {number}";
    public string Note => $"#{number}";
    /// <summary>
    /// The faces repeat after six, so friend 8 gets place 2, "dot".
    /// </summary>
    public string Face => Faces[number % Faces.Length];
    public bool IsChosen { get; set; }

    private static readonly string[] Faces = ["tiko", "conga", "dot", "fenn", "marlo", "olo"];
}

public sealed class FriendRow : JOVScrollItem
{
    private Friend? _friend;

    public JOVButton Row = null!;
    public Image Face = null!;
    public JOVText Name = null!;
    public JOVText Note = null!;

    /// <summary>
    /// The handler reads _friend at the time of the click, so it changes the item that the row
    /// shows then. RefreshItemView must have run before.
    /// </summary>
    public override void Init() => Row.Clicked += () =>
    {
        _friend!.IsChosen = !_friend.IsChosen;
        RefreshItemView(_friend);
    };

    public override void RefreshItemView(JOVScrollItemData? itemData)
    {
        // Remembers the item for the click handler. Another type than Friend makes the cast throw.
        _friend = (Friend)itemData!;
        Name.Text = _friend.Name;
        Note.Text = _friend.Note;
        Face.Sprite = Host.Resources.Load<Sprite>($"ui/jovscenes/ingame/image/slice/ingame_top_{_friend.Face}");
        Row.IsChosen = _friend.IsChosen;
    }
}

internal static class ListScene
{
    [LabScene("Ui/List")]
    private static void Build(Host host)
    {
        var model = UiScenes.Open<ProxyData_LabList>(host, "lab/list");
        model.Records.Value = [.. Enumerable.Range(0, 10_000).Select(static i => new Friend(i))];
        model.Jump.Value = () => model.Records.JumpDataIndex(5000, centerFocusing: true, tweenType: ETweenType.kEaseInOutCubic, tweenTime: 0.6f);
        // 9999 is the last index, since the items count from 0. It has to follow the number of
        // records above.
        model.End.Value = () => model.Records.JumpDataIndex(9999, tweenType: ETweenType.kEaseOutQuint, tweenTime: 0.6f);
        model.Close.Value = () => model.Object.Destroy();
        // Runs the same jump as the button, so the scene opens with the list moving to the middle.
        model.Jump.Value();
    }
}
