/*
 * Draws the players of a matching room and spreads the slow part over frames. OnRefresh takes in
 * the room's data: it arranges the places for the mode, seats the players, works out closed places
 * and colours, and queues the places. OnStageUpdate empties that queue through Draw and stops
 * after a place that needed a figure. OnCountDown and OnMatchStart switch the private data and
 * refresh again; the start of the match also draws the rest at once and makes later refreshes do
 * nothing.
 */
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>Shows the room's players at their places. It creates one character in each frame, beginning with the player's own.</summary>
public sealed class ReactivePlayerComponent(ProxyData_MatchingRoom_Scoring_CharacterSlot view, bool isScoring) : BaseMatchingComponent
{
    private readonly PlayerPlaces _places = new(view);
    private readonly Queue<int> _outdated = new();
    private readonly CompositeDisposable _sounds = [];
    private readonly HashSet<string> _greeted = [];
    private readonly int[] _partnerLevels = new int[MatchDataContainer.SlotCount / 2];
    private SortedList<int, PlayerSlotData> _seated = [];
    private List<int> _closed = [];
    private StTeamColorData _colors;
    private GameMode? _mode;
    private bool _showsPrivateData, _hasStarted;

    /// <summary>Raised when a place has been drawn, so that the owner's buttons can be drawn too.</summary>
    public event Action<int, PlayerPlace>? PlaceDrawn;

    public bool IsComplete => _outdated.Count == 0;

    public override void OnRefresh(MatchDataContainer data)
    {
        if (_hasStarted)
            return;
        // Arrange decides which indexes exist, so it must run before they are read below for
        // seats, closed places and the queue. _mode begins as null, so the first refresh gets here
        // in any case.
        if (_mode != data.Mode)
            _places.Arrange((_mode = data.Mode).Value);
        _seated = RoomLayout.Seat(data, _places.Indexes);
        // The free places with the highest indexes count as closed. With places 0 to 7, players at
        // 0, 1 and 4, and a ClosedCount of 2, these are 7 and 6.
        _closed = [.. _places.Indexes.Except(_seated.Keys).OrderDescending().Take(data.ClosedCount)];
        var players = _seated.Values;
        // Forgets players who have left, so that they are greeted again if they come back.
        _greeted.IntersectWith(players.Select(player => player.OpenId));
        _colors = isScoring
            ? TeamColorHelper.CalculateTeamColorsByColorType(GameModesTable.GetTableRow((int)data.Mode)?.TeamColorType ?? 0, players, data.PlayerIndex)
            : TeamColorHelper.CalculateTeamColors(data.Mode, players, data.PlayerIndex, isTreasureIsland: false);
        _outdated.Clear();
        foreach (var index in _places.Indexes.Order())
            _outdated.Enqueue(index);
        ShowPartners(data);
    }

    public override void OnStageUpdate()
    {
        while (_outdated.TryDequeue(out var index))
        {
            var (place, player) = (_places[index], _seated.GetValueOrDefault(index));
            // Asked before Draw changes the place. A place that needs no figure doesn't end the
            // frame's work, so the loop goes on to the next.
            var takesLong = place.NeedsFigure(player);
            Draw(index, place, player);
            if (takesLong)
                return;
        }
    }

    public override void OnCountDown(MatchData.StMatchCountDown countdown)
    {
        if (_showsPrivateData == IsCommitted(countdown))
            return;
        _showsPrivateData = IsCommitted(countdown);
        OnRefresh(Room);
    }

    public override void OnMatchStart()
    {
        _showsPrivateData = true;
        OnRefresh(Room);
        // Each call takes at least one index from the queue, so this ends. _hasStarted is set only
        // afterwards, because OnRefresh returns at once when it is true.
        while (!IsComplete)
            OnStageUpdate();
        _hasStarted = true;
        foreach (var place in _places.Loaded)
            place.Jump();
    }

    public override void OnDestory() => _sounds.Dispose();

    public void ShowChatBubble(string loginID, string text, bool isTeamChat, ChatActing? acting)
    {
        var place = _places.Loaded.FirstOrDefault(place => place.Player?.OpenId == loginID);
        if (place?.Say(text, isTeamChat, place.Player!.Team == Room.MySlot?.Team, acting) is { } sound)
            _sounds.Add(sound);
    }

    private void Draw(int index, PlayerPlace place, PlayerSlotData? player)
    {
        if (player.IsEmptySlot())
            place.Clear();
        else
            DrawPlayer(place, player);
        view.CharacterBackgrounds[index].ActiveClosedSign.Value = place.IsClosed = _closed.Contains(index);
        PlaceDrawn?.Invoke(index, place);
    }

    private void DrawPlayer(PlayerPlace place, PlayerSlotData player)
    {
        var mode = Room.Mode;
        var labels = place.Information;
        var isMine = Room.IsMyIndex(player.SlotIndex);
        var color = _colors.ColorsByUID?.GetValueOrDefault(player.UID) ?? 0;
        place.Show(player, color, isMine);
        // Greet each player only once, and not when they change places.
        if (_greeted.Add(player.OpenId))
            place.Greet();
        labels.ShowName(player, mode, color);
        labels.ActiveCostumPointRoot.Value = !mode.IsCustomType();
        labels.ShowCostumePoint(player.CostumePoint, _seated.Values.Max(other => other.CostumePoint));
        labels.ShowSkills(player, LoadoutRules.AllowsSuperSkill(mode, isScoring), id => PlayerLabels.IsBanned(mode, id));
        (labels.ActiveMeFrame.Value, labels.ActiveMeTag.Value) = (isMine && isScoring, isMine && !isScoring);
        labels.ActiveLeaderTag.Value = mode.IsCustomType() && player.State.Leader;
        // In custom modes, other players' quick slots stay hidden until private data is shown. In
        // other modes, those of team-mates are visible from the beginning.
        labels.ActiveQuickSlotRoot.Value = _showsPrivateData || isMine || !mode.IsCustomType() && player.Team == Room.MySlot?.Team;
    }

    private void ShowPartners(MatchDataContainer data)
    {
        for (var pair = 0; pair < _partnerLevels.Length; pair++)
        {
            var left = _seated.GetValueOrDefault(2 * pair)?.UID;
            var right = _seated.GetValueOrDefault(2 * pair + 1)?.UID;
            // Pair 1 means places 2 and 3. If both are empty, both ids are null, and left != right
            // keeps them from being looked up as a couple.
            var level = data.PartnerInfo?.FirstOrDefault(couple => left != right && couple.Names(left) && couple.Names(right))?.partner_level ?? 0;
            level = Math.Clamp(level, 0, ProxyData_MatchingRoom_Scoring_CharacterSlot.PartnerLevels);
            // Compared with the level of the last refresh, so an unchanged level stays silent. A
            // lower level above 0 also plays its sound; level 2 plays partner_level_02.
            if (level > 0 && level != _partnerLevels[pair])
                SoundClipController.Instance.PlayFXClip($"partner_level_{level:D2}");
            _places.ShowPartners(pair, _partnerLevels[pair] = level);
        }
    }
}
