using Kiv.Tables.Items;
using Kiv.Tables.Paths;

namespace Kiv.Client.Widgets;

/// <summary>
/// Shows a character's bubbles one after another. All of them are created at once, so that the anchor can set the drawing order of each.
/// </summary>
public sealed class MultiBalloonUIComponent : Component, IUpdate
{
    public const float DEFAULT_SWITCH_INTERVAL_IN_SEC = 2.5f;

    private readonly List<(int ID, SceneObject Object)> _balloons = [];
    private float _switchTimeLeft;
    private int _showIndex;

    public float SwitchIntervalInSec { get; set; } = DEFAULT_SWITCH_INTERVAL_IN_SEC;

    /// <summary>The item id of the visible bubble, or 0 for the default bubble.</summary>
    public int ShownID => _balloons.Count > 0 ? _balloons[_showIndex].ID : UIResourceWrapper.DEFAULT_BALLOON_ID;

    /// <summary>Ignores ids that don't belong to a bubble. If none is left, the default bubble is shown.</summary>
    public static MultiBalloonUIComponent CreateInstance(IEnumerable<int>? balloonIds)
    {
        int[] ids = [.. balloonIds ?? []];
        var balloons = new SceneObject($"Balloon({string.Join(", ", ids)})").Add<MultiBalloonUIComponent>();
        foreach (var id in ids.Where(id => ItemTable.GetTableRow(id)?.CheckBalloonItem() == true))
            balloons.Add(id);
        if (balloons._balloons.Count == 0)
            balloons.Add(UIResourceWrapper.DEFAULT_BALLOON_ID);
        balloons.Show(0);
        return balloons;
    }

    /// <summary>Shows this bubble now, for its full time. Returns false if it isn't in the list.</summary>
    public bool GotoAndRestartPlay(int balloonId)
    {
        var index = _balloons.FindIndex(balloon => balloon.ID == balloonId);
        if (index >= 0)
            Show(index);
        return index >= 0;
    }

    public void Update()
    {
        _switchTimeLeft -= Host.Clock.Delta;
        if (_switchTimeLeft <= 0 && _balloons.Count > 1)
            Show((_showIndex + 1) % _balloons.Count);
    }

    private void Show(int index)
    {
        (_showIndex, _switchTimeLeft) = (index, SwitchIntervalInSec);
        for (var i = 0; i < _balloons.Count; i++)
            _balloons[i].Object.ActiveSelf = i == index;
    }

    private void Add(int id)
    {
        var path = ResourcePathBubblesTable.Get().GetResPath(id);
        if (!UiTemplates.Current.Exists(path))
        {
            Debug.LogError($"Invalid balloon identifier({id}), Unable to load resource from ({path})");
            return;
        }
        var balloon = UiTemplates.Current.Create(path, Object)!;
        balloon.FindName("shadow_ui", includeInactive: true)?.ActiveSelf = true;
        balloon.FindName("shadow_game", includeInactive: true)?.ActiveSelf = false;
        _balloons.Add((id, balloon));
    }
}
