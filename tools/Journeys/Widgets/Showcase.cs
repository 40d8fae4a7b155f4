using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Scene;
using Kiv.Journeys.Board;
using Kiv.Protocol;

namespace Kiv.Journeys.Widgets;

/// <summary>An empty lobby in which widgets are shown. The player has level 3, and the back key works.</summary>
internal static class Showcase
{
    public static void Enter(Driver game)
    {
        game.Prepare();
        GameStageContainer.Instance.Initialize(StageEnum.kLobby, [typeof(EmptyLobby), typeof(StageImplEncyclopedia), typeof(StageImplContentUnlockList)]);
        Make("box\n  image at=center sprite=ui/scene/lobby");
        var user = DataManager.User.ServerData;
        (user.Level.Value, user.Virir.Value, user.Diamond.Value) = (3, 1200, 40);
        game.Run(0.1f);
    }

    /// <summary>Creates a template from its text, binds it, and shows it below all slots.</summary>
    public static SceneObject Make(string template, SceneObject? parent = null) => Bind(UiTemplates.Current.CreateFromText(template, parent ?? Canvas));

    public static SceneObject Page() => Make("box\n  box page fill=8");

    public static T Open<T>(string path) where T : ProxyData => Bind(UiTemplates.Current.Create(path, Canvas)!).Get<T>()!;

    /// <summary>Shows this many copies of a template in a grid on a page. Returns their view models.</summary>
    public static List<T> Grid<T>(string path, int count, string cell) where T : ProxyData
    {
        var page = Make($"template ProxyData_WidgetPage\nbox page fill=8\ngrid fill=20 cell={cell} gap=10\n  each i in {count}\n    holder {path}");
        return [.. page.FindName("grid")!.Children.Select(holder => (T)holder.Get<JOVGameControlHolder>()!.ControlProxyData!)];
    }

    /// <summary>Shows a list of rows. Its place and size are written like "at=left 400x300".</summary>
    public static ProxyData.ItemDataListField List(string row, string place, params IEnumerable<JOVScrollItemData> records)
    {
        var rows = Make($"template ProxyData_WidgetPage\nbox page {place}\n  list fill=16 gap=10 =Rows row=UI/Widgets/Rows/{row}")
            .Get<ProxyData_WidgetPage>()!.Rows;
        rows.Value = [.. records];
        return rows;
    }

    public static void ShotAtRest(this Driver game, string name)
    {
        game.Run(0.3f);
        game.Shot(name);
    }

    public static PbItem Item(int id, int count) => new() { item_id = id, count_delta = count };

    private static SceneObject Canvas => KivUIs.Instance.UICamera.Object.Children[0];

    private static SceneObject Bind(SceneObject top)
    {
        top.Get<JOVProxyRoot>()?.Init();
        top.Get<JOVProxyRoot>()?.UpdateBindingProxy();
        return top;
    }

    [Stage(StageEnum.kLobby)]
    private sealed class EmptyLobby : GameStage;
}

internal sealed class ProxyData_WidgetPage : ProxyData
{
    public readonly ItemDataListField Rows = new();
}

internal sealed class ProxyData_WidgetParts : ProxyData
{
    public readonly ButtonField Send = new();
    public readonly GameControlHolderField Stand = new();

    public PlayerCard[] Cards { get; set; } = [];
    public RewardIcon[] Rewards { get; set; } = [];
    public PriceTag[] Prices { get; set; } = [];
    public LimitedTextEditor Editor { get; set; } = null!;
    public Pager Pager { get; set; } = null!;
    public CountdownLabel Clock { get; set; } = null!;
}
