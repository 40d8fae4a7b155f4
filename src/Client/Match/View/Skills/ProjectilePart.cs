using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the projectiles of skills. The table of skill objects contains the picture of each projectile, which points up, the effect at its
/// end, and its chain if it has one.
/// </summary>
public sealed class ProjectilePart : MatchPart
{
    private readonly List<Chain> _chains = [];

    public ProjectilePart(MatchView view) : base(view)
    {
        foreach (var projectile in Core.ProjectileList)
            AddChain(projectile);
        Listen<ProjectileStateChangeEventData>(OnChange);
    }

    /// <summary>The current length of a projectile's chain in cells. It is 0 after the chain has been pulled back.</summary>
    public float ChainLength(uint uid) => _chains.Find(chain => chain.Projectile.UID == uid)?.Length ?? 0;

    public override void Update(float delta)
    {
        for (var i = _chains.Count - 1; i >= 0; i--)
        {
            var chain = _chains[i];
            var projectile = chain.Projectile;
            var speed = chain.Projectile.Speed > 0 ? chain.Projectile.Speed : 10;
            chain.Length = chain.IsDrawnBack ? chain.Length - speed * delta : Vector2.Distance(projectile.StartCoord.Center, projectile.CurrentPos);
            chain.Sound.Keep(View.IsRunning);
            if (chain is { IsDrawnBack: true, Length: <= 0 })
                Remove(chain);
        }
    }

    public override void Draw(in Painter painter)
    {
        if (View.Sight.IsOver)
            return;
        foreach (var projectile in Core.ProjectileList)
            if (SkillObjectTable.GetTableRow(projectile.ObjectID) is { ChainPath: "" } row)
                Put(painter, Art.Picture(row.ResourcePath), projectile.CurrentPos, projectile.ToDir);
        foreach (var chain in _chains)
        {
            var (start, way) = (chain.Projectile.StartCoord.Center, chain.Projectile.ToDir);
            // The chain begins in the cell in front of the player, so it is drawn a little longer to reach the player's hand.
            for (var link = chain.Length - 0.5f; link > -0.8f; link -= 0.5f)
                Put(painter, Art.Picture(chain.Row.ChainPath), start + way.ToVector2() * link, way, isLink: true);
            Put(painter, Art.Picture(chain.Row.ResourcePath), start + way.ToVector2() * chain.Length, way);
        }
    }

    public override void Dispose()
    {
        while (_chains.Count > 0)
            Remove(_chains[0]);
        base.Dispose();
    }

    private static void Put(in Painter painter, Sprite? sprite, Vector2 at, EDirectionType way, bool isLink = false) =>
        // A projectile that flies up covers its player, but its chain doesn't.
        painter.Put(sprite, at, Depth.Effect((int)at.Y) - (way == EDirectionType.kUp && !isLink ? 8 : 0), isLink ? 0 : 1, turn: way.TurnFromUp());

    private bool AddChain(ProjectileData projectile)
    {
        if (SkillObjectTable.GetTableRow(projectile.ObjectID) is not { ChainPath.Length: > 0 } row)
            return false;
        if (!_chains.Exists(chain => chain.Projectile.UID == projectile.UID))
            _chains.Add(new Chain(projectile, row));
        return true;
    }

    private void Remove(Chain chain)
    {
        chain.Sound.Keep(false);
        _chains.Remove(chain);
    }

    private void OnChange(ProjectileStateChangeEventData change)
    {
        var projectile = change.InvokeProjectileData;
        if (SkillObjectTable.GetTableRow(projectile.ObjectID) is not { } row)
            return;
        if (change.ToState == ProjectileStateChangeEventData.ProjectileState.kCreated)
        {
            if (!AddChain(projectile) && View.IsRecent(change))
                View.PlaySound(row.SpawnSound, projectile.CurrentPos);
            return;
        }
        if (_chains.Find(chain => chain.Projectile.UID == projectile.UID) is { } ended)
        {
            // A chain that has caught something is pulled back. Otherwise it disappears at once.
            ended.IsDrawnBack = true;
            if (projectile.CheckedPlayerList.Count + projectile.CheckedTileObjectList.Count == 0)
                Remove(ended);
        }
        if (!View.IsRecent(change))
            return;
        View.PlaySound(row.DisposeSound, projectile.CurrentPos);
        View.Effects.Play((EEffect)row.EndParticle, new StCellCoord(projectile.CurrentPos));
    }

    private sealed class Chain(ProjectileData projectile, SkillObjectTable.SkillObjectData row)
    {
        public ProjectileData Projectile => projectile;
        public SkillObjectTable.SkillObjectData Row => row;
        public SoundLoop Sound { get; } = new(row.SpawnSound);
        public float Length { get; set; }
        public bool IsDrawnBack { get; set; }
    }
}
