using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Simulation.Movement;

namespace Kiv.Client.Match;

/// <summary>A pet that runs after its player. It is visible when its player is.</summary>
public sealed class PetView
{
    /// <summary>
    /// Distances to the player in cells. Nearer than the first one, the pet stands still. Farther than the second one, it stops following.
    /// </summary>
    private const float Near = 1.1f;
    private const float Lost = 5;
    private const float RestSeconds = 0.125f;

    private const float MarkStep = 0.23f;

    /// <summary>Where the pet stands in its player's cell, measured from the lower left corner.</summary>
    private static readonly Vector2 InCell = new(0.15f, 0.2f);

    /// <summary>The position of the marks above the pet, relative to the pet.</summary>
    private static readonly Vector2 Over = new(0, 0.42f);

    private float _resting = RestSeconds;
    private bool _spawns;

    public PetView(PlayerView owner, int id, MatchView view)
    {
        Owner = owner;
        Mesh = JOVMeshCreator.Instance.CreatePet(id);
        Mesh.SetParent(view.Root);
        Mesh.SetIngameShadow(view.Art.Theme);
        Mesh.SetDefaultAnimation(JOVMeshPet.EState.kStand);
        owner.Figure.Character?.ShareAfterImage(Mesh);
        JoinOwner();
        owner.Spawned += () => _spawns = true;
    }

    public PlayerView Owner { get; }
    public JOVMeshPet Mesh { get; }
    public Vector2 Position { get; private set; }

    /// <summary>Moves the pet to the cell to which its player has warped.</summary>
    public void Warp(Vector2 to)
    {
        var cell = new StCellCoord(to);
        Position = new Vector2(cell.X, cell.Y);
        Face(Owner.Player.FacingAngle);
    }

    public void Update(float delta)
    {
        var player = Owner.Player;
        Mesh.SetActive(Owner is { IsVisible: true, IsDead: false } && !player.HasPolymorphBuff && !player.HasCamouflageBuff);
        Mesh.SetShadow(player.HasGhostCapeBuff ? JOVPartedMesh.EShadowType.kNone : JOVPartedMesh.EShadowType.kIngame);
        if (Mesh.Alpha != Owner.Alpha)
            Mesh.SetAlpha(Owner.Alpha);
        if (_spawns)
        {
            JoinOwner();
            Face(StFacingAngle.Down);
            Mesh.PlayAnimation(JOVMeshPet.EState.kSpawn);
            _spawns = false;
        }
        Follow(delta);
        Mesh.Transform.Position = new Vector3(Position + PlayerView.Feet, Depth.Walker(Position.Y));
    }

    /// <summary>Draws a star for each time that the pet can still use its skill in this match.</summary>
    public void DrawUses(in Painter painter, PlayerSprites sprites)
    {
        var uses = Owner.Player.PetSkillCountLeft;
        if (!Mesh.IsActivated || !Owner.Sign.IsShown)
            return;
        for (var i = 0; i < uses; i++)
        {
            var at = Position + Over + new Vector2((i - (uses - 1) / 2f) * MarkStep, 0);
            painter.Put(sprites.SkillDim, at, Depth.Signs, scale: 0.65f);
            painter.Put(sprites.Star, at, Depth.Signs, order: 1, scale: 0.65f);
        }
    }

    private void JoinOwner() => Position = new Vector2(Owner.Player.TargetCoord.X, Owner.Player.TargetCoord.Y) + InCell;

    private void Follow(float delta)
    {
        var way = Owner.Motion.Position - Position;
        var distance = way.Length();
        var state = Mesh.MeshAnimatorState;
        _resting += delta;
        if (distance >= Lost)
        {
            JoinOwner();
            Mesh.PlayAnimation(JOVMeshPet.EState.kStand);
        }
        else if (distance >= Near)
        {
            Position += way / distance * MathF.Max(Owner.Player.Speed - 0.375f, 0.3f) * delta;
            Face(StFacingAngle.FromVector2(way));
            _resting = 0;
            if (state != JOVMeshPet.EState.kWalk)
                Mesh.PlayAnimation(JOVMeshPet.EState.kWalk);
        }
        else if (state == JOVMeshPet.EState.kNone || (state == JOVMeshPet.EState.kWalk && _resting > RestSeconds))
        {
            Mesh.PlayAnimation(JOVMeshPet.EState.kStand);
        }
    }

    private void Face(StFacingAngle facing) =>
        Mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(facing.ToAngle())));
}
