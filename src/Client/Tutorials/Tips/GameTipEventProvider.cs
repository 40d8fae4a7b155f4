/*
 * Collects match events and passes them on as tips once a frame. The constructor's callbacks raise
 * nothing themselves: they put tips into _waiting, set unboxed items aside in _unboxed, or note in
 * _ownWaterTime when the player's own water hit them. Update then turns items whose time has come
 * into a tip, checks for imminent water, raises what has gathered in order and empties _waiting.
 * OnTrapped compares the current time with _ownWaterTime, so a burst must be reported before the
 * trap that it causes.
 */
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using R3;
using static Kiv.Client.Tutorials.GameTipEvent;
using static Kiv.Client.Tutorials.GameTipEvent.EType;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Creates tip events from the events of a match. In each frame there is at most one event of each type, ordered by type.
/// </summary>
public sealed class GameTipEventProvider : IDisposable
{
    private const int Needle = 2002011, Shield = 2003011;
    /// <summary>
    /// Both limits are exclusive. A warning of 0.15 s makes the player endangered, but one of 0.2 s
    /// or 0 s doesn't, and a trap exactly 1 s after the player's own water no longer counts as
    /// their own.
    /// </summary>
    private const float EndangeredSeconds = 0.2f, OwnWaterSeconds = 1;

    private readonly GameCore _core;
    private readonly CompositeDisposable _callbacks = [];
    private readonly SortedList<EType, GameTipEvent> _waiting = [];
    /// <summary>
    /// Items from boxes that are announced but not yet due. They stay here across frames until
    /// TimeToPublish is reached.
    /// </summary>
    private readonly List<PublishItemEventData.StReservation> _unboxed = [];

    /// <summary>When water of the player's own bubble last reached their cell. An online match doesn't tell whose water has trapped them.</summary>
    private float _ownWaterTime = float.NegativeInfinity;

    public GameTipEventProvider(GameCore core)
    {
        _core = core;
        Listen<GameStartEventData>(_ => Add(null, kTuGameStart));
        Listen<AirPlaneStartEventData>(_ => Add(null, kGameAirplaneStarted));
        Listen<PublishItemEventData>(items => _unboxed.AddRange(items.PublishItemList.Where(static item => item.PublishedReason == EItemDropReason.kUnboxed)));
        // A burst that misses the player keeps the earlier time, so a later harmless burst can't
        // erase a recent hit.
        Listen<InvokeBurstEventData>(water => _ownWaterTime = water.BurstList.Any(HitsItsOwner) ? _core.CurrentTime : _ownWaterTime);
        Listen<InBubbledEventData>(trap => OnTrapped(trap.TargetPlayer));
        Listen<PlayerEscapedEventData>(escape => AddIf(escape.Saviour?.IsMe == true, escape.EscapedPlayer, kTuSavedCompanion, kGameSavedCompanion));
        Listen<RespawnEventData>(respawn => AddIf(respawn.TargetPlayer.IsMe, null, kTuMyPlayerRespawned, kGameMyPlayerRespawned));
        // An item can raise several tips. Item 3012 adds kGameEatAnyItem, kGameEatAnyVehicle and
        // kGameEatTurtle, which Update raises in the order of their numbers: vehicle, turtle, any
        // item.
        Listen<ResPlayerTakeItemEventData>(item => AddIf(item.IsSuccess && item.TargetPlayer.IsMe, null, [kGameEatAnyItem, .. TypesOf(item.ItemID)]));
        Listen<PlayerDeathEventData>(death =>
        {
            // A death without a killer raises none of these three tips. The first needs the local
            // player as the killer, while the other two accept any killer.
            AddIf(death.PlayerWhoKilled?.IsMe == true, death.DeadPlayer, kTuKilledEnemy, kGameKilledEnemy);
            AddIf(death.PlayerWhoKilled != null && HasPearls, death.DeadPlayer, kGameSpawnDumplingByDeath);
            AddIf(death.PlayerWhoKilled?.Bounty != null, death.PlayerWhoKilled, kGameBountyRaised);
        });
    }

    public event Action<GameTipEvent>? OnGameTipEvent;

    private bool HasPearls => _core.ScoringMatchType is ScoringMatchType.SMT_INDIV_EAT_DUMPLING or ScoringMatchType.SMT_TEAM_EAT_DUMPLING;

    /// <summary>Call this once a frame, after the match has been updated.</summary>
    public void Update()
    {
        // Removes all items that are due, although only the first can become the tip. With times
        // 5.0, 5.0 and 7.0 at 5.1, the first gives the tip, the second is dropped by TryAdd, and
        // the third waits.
        while (_unboxed.Count > 0 && _unboxed.FindIndex(IsPlaced) is >= 0 and var index)
        {
            _waiting.TryAdd(kTuItemUnboxed, new(kTuItemUnboxed, Coord: _unboxed[index].Coordinate, ItemID: _unboxed[index].ItemID));
            _unboxed.RemoveAt(index);
        }
        if (_core.MyPlayer is { } me && IsEndangered(me))
            Add(null, kTuMyPlayerBurstEndangered);
        for (var i = 0; i < _waiting.Count; i++)
            OnGameTipEvent.SafeInvoke(_waiting.GetValueAtIndex(i));
        // Without this, the same tips would be raised again in the next frame, and TryAdd would
        // reject new events of those types.
        _waiting.Clear();
    }

    public void Dispose() => _callbacks.Dispose();

    /// <summary>
    /// An id that isn't listed gives an empty array, so the pickup raises only kGameEatAnyItem.
    /// </summary>
    private static EType[] TypesOf(int item) => item switch
    {
        3009 => [kTuEatStatItem, kGameEatBalloon],
        3010 => [kTuEatStatItem, kGameEatPower],
        3011 => [kTuEatStatItem, kGameEatSpeed],
        3012 => [kGameEatAnyVehicle, kGameEatTurtle],
        3013 => [kGameEatAnyVehicle],
        3014 or 3037 => [kGameEatAnyVehicle, kGameEatUFO],
        3036 => [kGameEatAnyVehicle, kGameEatSuperTurtle],
        3016 => [kGameEatSuperman],
        3017 => [kGameEatInvisibleCape],
        3021 => [kGameEatShoes],
        3025 => [kGameEatRedDevil],
        3026 => [kGameEatUltraBubble],
        3035 => [kGameEatGlove],
        3038 or 3039 => [kGameEatSuperTimeDrink],
        3040 or 3041 => [kGameEatCooltimeDrink],
        (>= 3051 and <= 3056) or 3062 or 3063 => [kGameEatDumpling],
        3061 => [kGameEatFlag],
        _ => [],
    };

    private bool HitsItsOwner(StBurst water) => _core.MyPlayer is { } me && water.Explosive.OwnerUID == me.UID && water.Coordinate == me.TargetCoord;

    private bool IsPlaced(PublishItemEventData.StReservation item) => item.TimeToPublish <= _core.CurrentTime;

    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData => _callbacks.Add(_core.Events.RegisterEventCallback(callback));

    private void Add(Player? player, params ReadOnlySpan<EType> types)
    {
        // The first event of a type in a frame wins. If two enemies are trapped in one frame, the
        // tip names the first one.
        foreach (var type in types)
            _waiting.TryAdd(type, new(type, player));
    }

    private void AddIf(bool holds, Player? player, params ReadOnlySpan<EType> types) => Add(player, holds ? types : []);

    private void OnTrapped(Player player)
    {
        var side = _core.GetTeamState(player.Team);
        AddIf(player.IsMe, null, kTuMyPlayerInBubble, kGameMyPlayerInBubble);
        // Before the first hit, _ownWaterTime is negative infinity. The difference is then
        // infinite and the condition false, so no separate flag is needed.
        AddIf(player.IsMe && _core.CurrentTime - _ownWaterTime < OwnWaterSeconds, null, kGameInOwnWater);
        AddIf(player.IsMe && player.PlayerSkillStatusInfos.ContainsKey(Needle), null, kGameCanUseNeedle);
        // Excludes the local player, who must not count as their own companion.
        AddIf(!player.IsMe && side == ETeamState.kAlly, player, kGameCompanionInBubble);
        AddIf(side == ETeamState.kOpponent, player, kTuEnemyInBubble, kGameEnemyInBubble);
    }

    /// <summary>Whether water will reach the player in a moment and the shield could still protect them.</summary>
    private bool IsEndangered(Player me) =>
        _core.AICommonDataProvider?.GetWarningRemainTime(me.TargetCoord) is > 0 and < EndangeredSeconds
        && me.CanUseSkill(Shield) == PlayerResultType.kSuccess;
}
