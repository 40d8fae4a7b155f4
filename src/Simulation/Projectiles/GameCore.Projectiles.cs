namespace Kiv.Simulation.World;

/// <summary>What skills throw and place: projectiles, bubbles, walls and traps.</summary>
public abstract partial class GameCore
{
    /// <summary>A projectile that flies left or down starts this far from the border, so that it is still in its own cell.</summary>
    private const float EdgeMargin = 0.0001f;

    /// <summary>The bubbles of this skill have the power of their owner. All others have a power of their own.</summary>
    private const int OwnPowerSkill = 2005011;

    /// <summary>How many seconds a remote bubble waits for its owner to set it off.</summary>
    internal const float RemoteFuse = 1000;

    private readonly List<ProjectileData> _projectiles = [];

    /// <summary>The flying projectiles, the oldest first.</summary>
    public IReadOnlyList<ProjectileData> ProjectileList => _projectiles;

    public void PerformProjectileOrInstalledObject(in StProjectileOrObjectParam param)
    {
        if (TileAt(param.FromCoord) is not { } tile)
            return;
        switch (SkillObjectTable.GetTableRow(param.SkillData.ObjectID).GetObjectType())
        {
            case ESkillObjectType.kProjectile:
                Launch(param);
                break;
            case ESkillObjectType.kBubble when CanPlaceBubbleAt(param.FromCoord) == PlayerResultType.kSuccess:
                PlaceSkillBubble(tile, param);
                break;
            // In an online match, trust the server that the cell was free. A bubble of the same tick may have arrived here first.
            case ESkillObjectType.kNonBlockObject or ESkillObjectType.kTack or ESkillObjectType.kTrap or ESkillObjectType.kCharacterBomb
                when tile.CanStack || !CanProcessSkill:
                Install(tile, new SkillTrapObject(this, param), param.InvokeTimestamp);
                break;
            case ESkillObjectType.kBlockObject:
                var bubbles = tile.Objects.OfType<Bubble>()
                    .Select(bubble => new DestroyedObjectsEventData.DestroyedObject(bubble.UID, 0, null, CurrentTimestamp)).ToArray();
                if (bubbles.Length > 0)
                    Events.SendEvent(new DestroyedObjectsEventData(bubbles, param.InvokeTimestamp));
                // In a wall, a player's skills would have no effect, and no water would reach the player.
                if (!CanProcessSkill || !IsOtherPlayerAt(null, param.FromCoord, checkPassAir: false))
                    Install(tile, new SkillWallObject(this, param), param.InvokeTimestamp);
                break;
        }
    }

    /// <summary>Ends the flight of a projectile in the next tick. This works only for projectiles with a longest flight time.</summary>
    public ProjectileData? RemoveProjectile(uint uid)
    {
        var projectile = _projectiles.Find(flying => flying.UID == uid);
        if (projectile != null)
            projectile.LiftTime = projectile.HoldingTime;
        return projectile;
    }

    /// <summary>Returns how many milliseconds it takes to pull something to a cell.</summary>
    public static int CalcDurationMs(StCellCoord from, StCellCoord to, float speed) =>
        speed > 0 ? (int)(StCellCoord.CalcDistanceCoord(from, to) / speed * 1000) : 500;

    /// <summary>Pulls a player to a cell, through everything in the way. Nobody can touch them during this time.</summary>
    public void ProcessGrab(Player player, Vector2 position, StCellCoord target, int durationMs, uint timestamp, bool forceHardSnap)
    {
        if (player.TargetCoord == target)
            return;
        player.MoveHint = new(Player.MoveHintType.kGrab, false, default);
        PushViewTask(new PlayerViewRoutineVisualMove(player.UID, durationMs.MsToSec(), forceHardSnap, timestamp));
        PerformSetPlayerPosition(player, position, player.FacingAngle, stopped: true, ignorePass: true);
        Events.SendEvent(new GrabbedEventData(player, target, timestamp));
        var arrival = CurrentTimestamp + (uint)durationMs;
        player.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableBeTouched, arrival);
        player.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, arrival);
    }

    /// <summary>Pulls a bubble to a cell. Its fuse starts again when it arrives.</summary>
    public void ProcessGrab(TileObjectBase tileObject, StCellCoord target, int durationMs, uint timestamp)
    {
        if (tileObject is not Bubble bubble || bubble.Coordinate == target || TileAt(bubble.Coordinate) is not { } from || TileAt(target) is not { } to)
            return;
        RemoveObjectFromTile(from, bubble, isRemoveInMatch: true);
        AddObjectIntoTile(to, bubble);
        InvokeTileObjectChange(bubble, ETileObjectChange.kMoved, timestamp, EDirectionType.kNone, durationMs);
        Events.SendEvent(new GrabbedEventData(bubble, target, timestamp));
        bubble.ExpireAfterInSec(this, durationMs.MsToSec() + GetBubbleExplodeTime());
    }

    /// <summary>Called when a projectile hits an object. Returns true if this had an effect.</summary>
    protected virtual bool HandleProjectileHitInSceneObject(TileObjectBase tileObject, ProjectileData projectile) => false;

    protected virtual bool HandleProjectileHitPlayer(Player player, ProjectileData projectile) => false;

    private void Launch(in StProjectileOrObjectParam param)
    {
        var center = param.FromCoord.Center;
        var row = SkillObjectTable.GetTableRow(param.SkillData.ObjectID)!;
        var projectile = new ProjectileData
        {
            UID = param.UID,
            ToDir = param.ToDir,
            StartCoord = param.FromCoord,
            StartCasterCoord = FindFooting(param.Owner.TargetCoord, param.ToDir),
            CurrentPos = param.ToDir switch
            {
                EDirectionType.kLeft => center with { X = MathF.Ceiling(center.X) - EdgeMargin },
                EDirectionType.kRight => center with { X = MathF.Floor(center.X) },
                EDirectionType.kUp => center with { Y = MathF.Floor(center.Y) },
                EDirectionType.kDown => center with { Y = MathF.Ceiling(center.Y) - EdgeMargin },
                _ => center,
            },
            Owner = param.Owner,
            Team = param.Owner.Team,
            InvokedSkillId = param.SkillData.ID,
            ObjectID = param.SkillData.ObjectID,
            SelfBitFlag = row.SelfBitFlag,
            PenetrateBitFlag = row.PenetrateBitFlag,
            NoDestroyFromCharacter = row.NoDestroyFromCharacter,
            Speed = param.SkillData.ObjectSpeed,
            HoldingTime = param.SkillData.ObjectHoldingTime.MsToSec(),
            CreatedTimestamp = param.InvokeTimestamp,
            BuffActivatorList = param.BuffActivatorList,
        };
        if (param.FlownSec <= 0 || Fly(projectile, param.FlownSec))
            _projectiles.Add(projectile);
    }

    /// <summary>Returns the first cell in this direction on which players can stand. A caster who flies can be above a wall.</summary>
    private StCellCoord FindFooting(StCellCoord from, EDirectionType direction)
    {
        var cell = from;
        while (direction != EDirectionType.kNone && TileAt(cell)?.CanMoveThrough(inTheAir: false) == false)
            cell = cell.Offset(direction);
        return InBounds(cell) ? cell : from;
    }

    private void PlaceSkillBubble(Tile tile, in StProjectileOrObjectParam param)
    {
        var fuse = param.SkillData.RemoteActive ? RemoteFuse : GetBubbleExplodeTime();
        var bubble = Bubble.Create(this, new()
        {
            Coordinate = tile.Coordinate, BubbleItemId = param.SkillData.ID, Power = param.SkillData.ID == OwnPowerSkill ? param.Owner.Power : 0,
            CreatedTimestamp = param.InvokeTimestamp, ExpireGameTime = param.InvokeTimestamp.MsToSec() + fuse,
            OwnerUID = param.Owner.UID, Team = param.Owner.Team,
        });
        bubble.BuffActivatorList!.AddRange(param.BuffActivatorList);
        // Until it bursts, this bubble counts as one of those that the player can place.
        if (!bubble.IsRemote)
            param.Owner.BubbleDeployed();
        PerformPlaceBubble(tile, bubble, CurrentTimestamp);
        Events.SendEvent(new PlacedSkillBubbleEventData(new(
            bubble.OwnerUID, bubble.UID, param.SkillData.ID, ShadowId: 0, tile.Coordinate, bubble.Power, DelayMs: 0, CurrentTimestamp, EDirectionType.kNone)));
    }

    private void Install(Tile tile, SkillTileObject skillObject, uint timestamp)
    {
        AddObjectIntoTile(tile, skillObject);
        InvokeTileObjectChange(skillObject, ETileObjectChange.kCreated, timestamp);
    }

    private void HandleProjectiles(float timeDelta)
    {
        for (var i = 0; i < _projectiles.Count;)
        {
            var projectile = _projectiles[i];
            if (!projectile.Notified)
            {
                Events.SendEvent(new ProjectileStateChangeEventData(projectile, ProjectileStateChangeEventData.ProjectileState.kCreated, CurrentTimestamp));
                projectile.Notified = true;
            }
            if (Fly(projectile, timeDelta))
            {
                i++;
                continue;
            }
            Events.SendEvent(new ProjectileStateChangeEventData(projectile, ProjectileStateChangeEventData.ProjectileState.kDestroy, CurrentTimestamp));
            _projectiles.RemoveAt(i);
        }
    }

    /// <summary>Moves a projectile. Returns false when its flight ends. Every cell on the way is checked, even in a long tick.</summary>
    private bool Fly(ProjectileData projectile, float timeDelta)
    {
        projectile.LiftTime += timeDelta;
        if (!InBounds(new(projectile.CurrentPos)) || (projectile.HoldingTime > 0 && projectile.LiftTime > projectile.HoldingTime))
            return false;
        var way = projectile.ToDir == EDirectionType.kNone ? 0 : projectile.Speed * timeDelta;
        var start = projectile.CurrentPos;
        for (var done = 0f; ; done = Math.Min(done + 1, way))
        {
            var position = start + projectile.ToDir.ToVector2() * done;
            if (!CanPassProjectile(position, projectile, out var hitObject, out var hitPlayer))
            {
                if (hitObject != null)
                    HandleProjectileHitInSceneObject(hitObject, projectile);
                if (hitPlayer != null)
                    HandleProjectileHitPlayer(hitPlayer, projectile);
                // A projectile that has left the board ends only in the next tick, so that the view can show how it leaves.
                var fliesOn = hitObject == null && (hitPlayer == null || projectile.NoDestroyFromCharacter);
                if (fliesOn)
                    projectile.CurrentPos = position;
                return fliesOn;
            }
            if (done >= way)
            {
                projectile.CurrentPos = position;
                return true;
            }
        }
    }

    private bool CanPassProjectile(Vector2 position, ProjectileData projectile, out TileObjectBase? hitObject, out Player? hitPlayer)
    {
        hitObject = null;
        hitPlayer = null;
        if (TileAt(new(position)) is not { } tile)
            return false;
        if (!Penetrates(projectile.PenetrateBitFlag, EPenetrateType.kCharacter))
            hitPlayer = FindHitPlayer(position, projectile);
        // A player shields what is on their cell, such as a bubble that they have just placed.
        if (hitPlayer != null)
            return false;
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (!Stops(tileObject, projectile.PenetrateBitFlag) || projectile.CheckedTileObjectList.Contains(tileObject))
                continue;
            projectile.CheckedTileObjectList.Add(tileObject);
            hitObject = tileObject;
            return false;
        }
        return true;
    }

    private Player? FindHitPlayer(Vector2 position, ProjectileData projectile)
    {
        foreach (var player in Players)
        {
            var offset = position - player.Position;
            if (player == projectile.Owner || player.State is Player.PlayerDeadState || offset.X is < -0.5f or >= 0.5f || offset.Y is < -0.5f or >= 0.5f
                || projectile.CheckedPlayerList.Contains(player))
                continue;
            projectile.CheckedPlayerList.Add(player);
            return player;
        }
        return null;
    }

    private static bool Stops(TileObjectBase tileObject, uint penetrated)
    {
        if ((tileObject.SelfBitFlag & penetrated) != 0)
            return false;
        if (tileObject is Bubble && !Penetrates(penetrated, EPenetrateType.kBubble))
            return true;
        if (tileObject.CanPass)
            return false;
        var isLetThrough = tileObject.Specialty.CanPassProjectile();
        return tileObject.CanBreak
            ? !isLetThrough && !Penetrates(penetrated, EPenetrateType.kDestructibleObject)
            : tileObject.CanBlockSkillScope || (!isLetThrough && !Penetrates(penetrated, EPenetrateType.kNoDestructibleObject));
    }

    private static bool Penetrates(uint penetrated, EPenetrateType type) => (penetrated & (uint)type) != 0;
}

/// <summary>Something that a skill throws or places.</summary>
public readonly record struct StProjectileOrObjectParam
{
    /// <summary>The UID from the server; 0 for a local one.</summary>
    public uint UID { get; init; }

    public required Player Owner { get; init; }

    /// <summary>The cell where the thing is created.</summary>
    public StCellCoord FromCoord { get; init; }

    public EDirectionType ToDir { get; init; }

    public required IReadOnlyList<BuffActivator> BuffActivatorList { get; init; }

    public required SkillTable.SkillData SkillData { get; init; }

    /// <summary>One use of a skill can create several objects. This is the index of the object among them.</summary>
    public int CurrentIndex { get; init; }

    public int MaxIndex { get; init; }

    public uint InvokeTimestamp { get; init; }

    /// <summary>For how many seconds a projectile has already been flying.</summary>
    public float FlownSec { get; init; }
}
