using System.Numerics;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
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
    private const float EndangeredSeconds = 0.2f, NearPlayer = 5.5f, BesidePlayer = 2, OwnWaterSeconds = 1;

    private readonly GameCore _core;
    private readonly CompositeDisposable _callbacks = [];
    private readonly SortedList<EType, GameTipEvent> _waiting = [];
    private readonly List<PublishItemEventData.StReservation> _unboxed = [];

    private TileObject[]? _moles;

    /// <summary>When water of the player's own bubble last reached their cell. An online match doesn't tell whose water has trapped them.</summary>
    private float _ownWaterTime = float.NegativeInfinity;

    public GameTipEventProvider(GameCore core)
    {
        _core = core;
        Listen<GameStartEventData>(_ => Add(null, kTuGameStart));
        Listen<AirPlaneStartEventData>(_ => Add(null, kGameAirplaneStarted));
        Listen<PublishItemEventData>(items => _unboxed.AddRange(items.PublishItemList.Where(static item => item.PublishedReason == EItemDropReason.kUnboxed)));
        Listen<InvokeBurstEventData>(water => _ownWaterTime = water.BurstList.Any(HitsItsOwner) ? _core.CurrentTime : _ownWaterTime);
        Listen<InBubbledEventData>(trap => OnTrapped(trap.TargetPlayer));
        Listen<PlayerEscapedEventData>(escape => AddIf(escape.Saviour?.IsMe == true, escape.EscapedPlayer, kTuSavedCompanion, kGameSavedCompanion));
        Listen<RespawnEventData>(respawn => AddIf(respawn.TargetPlayer.IsMe, null, kTuMyPlayerRespawned, kGameMyPlayerRespawned));
        Listen<ResPlayerTakeItemEventData>(item => AddIf(item.IsSuccess && item.TargetPlayer.IsMe, null, [kGameEatAnyItem, .. TypesOf(item.ItemID)]));
        Listen<ActivatedBuffTaskEventData>(buff => AddIf(buff.TargetPlayer.IsMe && buff.CasterPlayer?.IsMe == false, null, TypesOfTrick(buff.InvokedSkillId)));
        Listen<ActivatedBuffTaskEventData>(buff => AddIf(buff.TargetPlayer.IsMe && buff.ActivatedBuffTask.Type == EBuffType.kZombieFog, null, kGameHunted));
        Listen<ActivatedBuffTaskEventData>(buff => AddIf(buff.ActivatedBuffTask.Type == EBuffType.kGhostCape
            && _core.GetTeamState(buff.TargetPlayer.Team) == ETeamState.kOpponent, buff.TargetPlayer, kGameRivalInvisible));
        Listen<UserSkillButtonDownEventData>(press => AddIf(
            _core.MyPlayer is { } me && me.TryGetSkillAvailability(press.SkillId, out var wait, out _) && wait > 0, null, kGameSkillNotReady));
        Listen<PlayerDeathEventData>(death =>
        {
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
        while (_unboxed.Count > 0 && _unboxed.FindIndex(IsPlaced) is >= 0 and var index)
        {
            _waiting.TryAdd(kTuItemUnboxed, new(kTuItemUnboxed, Coord: _unboxed[index].Coordinate, ItemID: _unboxed[index].ItemID));
            _unboxed.RemoveAt(index);
        }
        if (_core.MyPlayer is { } own && IsEndangered(own))
            Add(null, kTuMyPlayerBurstEndangered);
        if (_core.MyPlayer is { State: Player.PlayerNeutralState, TargetCoord: var cell } me)
        {
            var (here, ahead) = (_core.TileAt(cell), _core.TileAt(cell.Offset(me.Facing)));
            AddIf(here?.Surface is >= EMapSurfaceType.kFlowLeft and <= EMapSurfaceType.kFlowDown, null, kGameOnCurrent);
            AddIf(here?.Surface is EMapSurfaceType.kRoad, null, kGameOnRoad);
            AddIf(here?.Surface is EMapSurfaceType.kIce, null, kGameOnIce);
            AddIf(_core.BordersInfoList.Contains(cell), null, kGameOnBorder);
            AddIf(me.InTheAir && ahead != null && (ahead.OpenGround & ~ahead.OpenAir) != 0, null, kGameAtBunting);
            _moles ??= [.. _core.GetTileObjects<TileObject>().Where(static thing => thing.Specialty.IsBubbleSpitter())];
            AddThing(_moles.FirstOrDefault(IsNear), kGameNearMole);
            AddThing(_core.WaterPipes.FirstOrDefault(IsNear), kGameNearPipe);
            AddIf(here?.ObjectCaches.Exists(AISystem.HidesPlayers) == true, null, kGameHidden);
            if (_core.TileAt(cell.Offset(me.Facing, 2))?.CanPushInto(me.Facing) == true)
                AddThing(ahead?.ObjectCaches.Find(static thing => thing is TileObject { CanMove: true }), kGameAtPushable);
            AddThing(ahead?.ObjectCaches.Find(static thing => thing.Specialty.HasSpecialty(EMapObjectSpecialty.kContentTrigger)), kGameAtPlate);
            AddIf(ahead?.WarpGroup >= 0, null, kGameAtWhirlpool);
            AddIf(ahead is { Surface: EMapSurfaceType.kSpikeUp } or { Spikes: > 0 }, null, kGameAtThorns);
            // Other skills also keep players from using theirs, but without the red cross.
            if (_core.Players.Where(static other => other is { IsMe: false, HasSilenceBuff: true }
                    && other.AbnormalityContainers.Exists(static buffs => TypesOfTrick(buffs.FromSkillId) is [kGameHushed]))
                .MinBy(other => Vector2.Distance(other.Position, me.Position)) is { } hushed)
                Add(hushed, kGameOtherHushed);
            AddIf(_core.Monsters.Any(worm => Vector2.Distance(worm.Position, me.Position) < BesidePlayer), null, kGameAtWorm);
            // These traps can be seen, so the tip can come before the player steps on them.
            if (ahead?.ObjectCaches.Find(static thing => thing is SkillTrapObject) is SkillTrapObject { Owner.IsMe: false } trap
                && TypesOfTrick(trap.InvokedSkillId) is [kGameOnBanana or kGameOnUrchin] types)
                Add(null, types);
        }
        for (var i = 0; i < _waiting.Count; i++)
            OnGameTipEvent.SafeInvoke(_waiting.GetValueAtIndex(i));
        _waiting.Clear();
    }

    public void Dispose() => _callbacks.Dispose();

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
        // Some pearls have the effect of another item as well.
        3052 => [kGameEatSuperman, kGameEatDumpling],
        3053 => [kGameEatRedDevil, kGameEatDumpling],
        3054 => [kGameEatSpeed, kGameEatDumpling],
        3055 => [kGameEatCooltimeDrink, kGameEatDumpling],
        3056 => [kGameEatSuperTimeDrink, kGameEatDumpling],
        3051 or 3062 or 3063 => [kGameEatDumpling],
        3061 => [kGameEatFlag],
        _ => [],
    };

    /// <summary>The tip for a player whom somebody else's skill strikes. The last three digits of its id are the step and the level.</summary>
    private static EType[] TypesOfTrick(int skill) => (skill / 1000) switch
    {
        1001 or 1003 or 1012 or 1024 or 5002 => [kGameStunned],
        1011 => [kGameHushed],
        1013 => [kGameInFog],
        1014 => [kGameMarked],
        1025 => [kGameWornOut],
        1026 => [kGameInStink],
        1028 or 6012 => [kGameCoolsLonger],
        1111 or 2022 or 6011 => [kGameSlowed],
        2010 => [kGamePulled],
        2011 => [kGameHammered],
        2014 => [kGameOnBanana],
        2015 => [kGameOnUrchin],
        2007 => [kGameInClam],
        2016 => [kGameInKersplash],
        1029 => [kGameInRainCloud],
        _ => [],
    };

    private bool IsNear(TileObject thing) => _core.MyPlayer is { } me && Vector2.Distance(me.Position, thing.Coordinate.Center) < NearPlayer;

    private bool HitsItsOwner(StBurst water) => _core.MyPlayer is { } me && water.Explosive.OwnerUID == me.UID && water.Coordinate == me.TargetCoord;

    private bool IsPlaced(PublishItemEventData.StReservation item) => item.TimeToPublish <= _core.CurrentTime;

    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData => _callbacks.Add(_core.Events.RegisterEventCallback(callback));

    private void Add(Player? player, params ReadOnlySpan<EType> types)
    {
        foreach (var type in types)
            _waiting.TryAdd(type, new(type, player));
    }

    private void AddIf(bool holds, Player? player, params ReadOnlySpan<EType> types) => Add(player, holds ? types : []);

    private void AddThing(TileObjectBase? thing, EType type)
    {
        if (thing is TileObject part)
            _waiting.TryAdd(type, new(type, Thing: part));
    }

    private void OnTrapped(Player player)
    {
        var side = _core.GetTeamState(player.Team);
        AddIf(player.IsMe, null, kTuMyPlayerInBubble, kGameMyPlayerInBubble);
        AddIf(player.IsMe && _core.CurrentTime - _ownWaterTime < OwnWaterSeconds, null, kGameInOwnWater);
        AddIf(player.IsMe && player.PlayerSkillStatusInfos.TryGetValue(Needle, out var needle) && needle.CanUseAfter <= _core.CurrentTime, null,
            kGameCanUseNeedle);
        AddIf(!player.IsMe && side == ETeamState.kAlly, player, kGameCompanionInBubble);
        AddIf(side == ETeamState.kOpponent, player, kTuEnemyInBubble, kGameEnemyInBubble);
    }

    /// <summary>Whether water will reach the player in a moment and the shield could still protect them.</summary>
    private bool IsEndangered(Player me) =>
        _core.AICommonDataProvider?.GetWarningRemainTime(me.TargetCoord) is > 0 and < EndangeredSeconds
        && me.CanUseSkill(Shield) == PlayerResultType.kSuccess;
}
