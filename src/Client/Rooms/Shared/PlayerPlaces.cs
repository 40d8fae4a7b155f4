using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using R3;
using Rect = Kiv.Common.Rect;

namespace Kiv.Client.Rooms;

/// <summary>The places that a mode needs. Loads them and moves them to their positions.</summary>
public sealed class PlayerPlaces(ProxyData_MatchingRoom_Scoring_CharacterSlot view)
{
    private readonly Dictionary<int, PlayerPlace> _loaded = [];
    private Dictionary<int, Rect> _rects = [];

    public IReadOnlyCollection<int> Indexes => _rects.Keys;
    public IEnumerable<PlayerPlace> Loaded => _loaded.Values;

    /// <summary>Loads the place when it is first used, so that a room can load its places over several frames.</summary>
    public PlayerPlace this[int index]
    {
        get
        {
            if (_loaded.TryGetValue(index, out var place))
                return place;
            var holder = view.CharacterSlotHolder[index].Holder;
            view.Places[index].ActiveSelf = true;
            holder.Load();
            var slot = holder.GetProxyData<ProxyData_GameControl_PlayerSlot>()!;
            slot.HolderChatBubbleSet.GetData()!.Object.GetOrAdd<Canvas>().SortingOrder = view.TalkOrder;
            return _loaded[index] = new PlayerPlace(slot, view.CharacterBackgrounds[index].Background);
        }
    }

    public void Arrange(GameMode mode)
    {
        _rects = RoomLayout.GetPlaces(mode, view.FloorWidth);
        view.ActiveVersus.Value = RoomLayout.HasTwoSides(mode);
        var floor = view.Floor.Get<UiRect>()!;
        floor.SetSize(0, view.FloorWidth);
        floor.AnchoredPosition = floor.AnchoredPosition with { X = (view.FloorWidth - RoomLayout.FullWidth) / 2 };
        foreach (var (index, rect) in _rects)
            Put(view.Places[index], rect);
        foreach (var index in _loaded.Keys)
        {
            if (_rects.ContainsKey(index))
                continue;
            _loaded.Remove(index);
            view.CharacterSlotHolder[index].Holder.Unload();
            view.Places[index].ActiveSelf = false;
        }
    }

    /// <summary>Shows hearts between two partners at neighbouring places. At level 0 there are none.</summary>
    public void ShowPartners(int pair, int level)
    {
        view.Pairs[pair].ActiveSelf = level > 0;
        if (level == 0 || !_rects.TryGetValue(2 * pair, out var left) || !_rects.TryGetValue(2 * pair + 1, out var right))
            return;
        // Usually the hearts are between the two heads. In staggered rows there is no space, so they are above the player in front.
        var (x, height) = left.Y == right.Y ? ((left.X + right.X) / 2, 0.8f) : (left.X, 0.95f);
        Put(view.Pairs[pair], new Rect(x, left.Y + left.Height * height, left.Width, left.Height * 0.2f));
        foreach (var (index, heart) in view.PartnerEffects[pair].Hearts.Index())
            heart.Value = index < level;
    }

    private static void Put(SceneObject element, Rect rect)
    {
        var place = element.Get<UiRect>()!;
        place.AnchorMin = place.AnchorMax = Vector2.Zero;
        place.SetOffsets(new Vector2(rect.X, rect.Y), new Vector2(rect.X + rect.Width, rect.Y + rect.Height));
    }
}
