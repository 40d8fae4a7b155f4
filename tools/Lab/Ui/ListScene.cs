using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Ui;

public sealed class ProxyData_LabList : ProxyData
{
    public readonly ItemDataListField Records = new();
    public readonly ButtonField Jump = new();
    public readonly ButtonField End = new();
    public readonly ButtonField Close = new();
}

public sealed class Friend(string name) : JOVScrollItemData
{
    public string Name => name;
    public bool IsChosen { get; set; }
}

public sealed class FriendRow : JOVScrollItem
{
    private Friend? _friend;

    public JOVButton Row = null!;
    public JOVText Name = null!;
    public JOVText Note = null!;

    public override void Init() => Row.Clicked += () =>
    {
        _friend!.IsChosen = !_friend.IsChosen;
        RefreshItemView(_friend);
    };

    public override void RefreshItemView(JOVScrollItemData? itemData)
    {
        _friend = (Friend)itemData!;
        Name.Text = _friend.Name;
        Note.Text = $"#{_friend.Name.Length * 37 % 100}";
        Row.IsChosen = _friend.IsChosen;
    }
}

public sealed class ProxyData_LabMessage : ProxyData
{
    public readonly ButtonField Stay = new();
    public readonly ButtonField Leave = new();
}

internal static class ListScene
{
    [LabScene("Ui/List")]
    private static void Build(Host host)
    {
        var model = UiScenes.Open<ProxyData_LabList>(host, "lab/list");
        model.Records.Value = [.. Enumerable.Range(0, 10_000).Select(static i => new Friend($"Nemi {i}"))];
        model.Jump.Value = () => model.Records.JumpDataIndex(5000, centerFocusing: true, tweenType: ETweenType.kEaseInOutCubic, tweenTime: 0.6f);
        model.End.Value = () => model.Records.JumpDataIndex(9999, tweenType: ETweenType.kEaseOutQuint, tweenTime: 0.6f);
        model.Jump.Value();
    }

    [LabScene("Ui/Message")]
    private static void Message(Host host)
    {
        var canvas = UiScenes.OpenCanvas(host);
        UiScenes.Open<ProxyData_LabLobby>(canvas, "lab/lobby");
        var model = UiScenes.Open<ProxyData_LabMessage>(canvas, "lab/message");
        model.Stay.Value = model.Leave.Value = () => model.Object.Destroy();
    }
}
