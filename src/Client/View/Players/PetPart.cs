/*
 * Gives each player with a PetID a pet mesh and lets it trail its owner. The constructor takes in
 * the players already there and then follows PlayerPart's Added and Removed, so view.Players has
 * to exist before this part. Update moves the pets, and OnCast plays an effect on the pet whose
 * owner used a pet skill.
 */
using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Client.View.Mesh;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;

namespace Kiv.Client.View.Players;

/// <summary>Pets that run after their players.</summary>
public sealed class PetPart : MatchPart
{
    /// <summary>Nearer than this they rest, farther than that they give up running.</summary>
    private const float Near = 1.1f;
    private const float Lost = 5;
    private const float RestSeconds = 0.125f;

    private static readonly Vector2 Beside = new(0.65f, -0.1f);

    private readonly List<Pet> _pets = [];

    public PetPart(MatchView view) : base(view)
    {
        // These players were added before anyone here listened, so no event will come for them.
        foreach (var player in view.Players.All)
            Add(player);
        view.Players.Added += Add;
        view.Players.Removed += Remove;
        Listen<CastedSkillEventData>(OnCast);
    }

    public override void Update(float delta)
    {
        foreach (var pet in _pets)
            pet.Update(delta);
    }

    private void Add(PlayerView owner)
    {
        if (owner.Player.PetID is { } id)
            _pets.Add(new Pet(owner, id, View));
    }

    private void Remove(PlayerView owner)
    {
        // The meshes go first: once RemoveAll has dropped the pets, nothing here could reach them.
        foreach (var pet in _pets)
            if (pet.Owner == owner)
                pet.Mesh.Object.Destroy();
        _pets.RemoveAll(pet => pet.Owner == owner);
    }

    private void OnCast(CastedSkillEventData casts)
    {
        // Failed casts, other kinds of skill and casters without a pet are passed over.
        foreach (var cast in casts.CastedDataList)
            if (cast.IsSuccess && SkillTable.GetTableRow(cast.SkillId).GetSkillClassType() == ESkillClassType.kPetSkill
                && _pets.Find(pet => pet.Owner.Player.UID == cast.CasterUID) is { } pet)
            {
                View.Effects.PlayOn(EEffect.PetSkillUse, pet.Mesh.Object, (int)cast.CasterUID);
                View.PlaySound("skill_pet_common");
            }
    }

    private sealed class Pet
    {
        private Vector2 _position;
        private float _resting;

        public Pet(PlayerView owner, int id, MatchView view)
        {
            Owner = owner;
            Mesh = JOVMeshCreator.Instance.CreatePet(id);
            Mesh.SetParent(view.Root);
            Mesh.SetIngameShadow(view.Art.Theme);
            Mesh.SetShadow(JOVPartedMesh.EShadowType.kIngame);
            _position = owner.Motion.Position + Beside;
        }

        public PlayerView Owner { get; }
        public JOVMeshPet Mesh { get; }

        public void Update(float delta)
        {
            var way = Owner.Motion.Position - _position;
            var distance = way.Length();
            if (distance >= Lost)
                _position = Owner.Motion.Position + Beside;
            else if (distance >= Near)
            {
                // Slightly slower than the owner, but never below 0.3: an owner's speed of 3 gives
                // 2.625. Since distance is at least Near here, the division cannot be by zero.
                _position += way / distance * MathF.Max(Owner.Player.Speed - 0.375f, 0.3f) * delta;
                Mesh.SetCharacterRotation(Quaternion.CreateFromAxisAngle(Vector3.UnitY, float.DegreesToRadians(StFacingAngle.FromVector2(way).ToAngle())));
                _resting = 0;
            }
            else
                _resting += delta;
            // Standing begins only after more than 0.125 seconds of rest, so a short pause between
            // two steps does not flip the animation.
            var state = _resting > RestSeconds ? JOVMeshPet.EState.kStand : JOVMeshPet.EState.kWalk;
            // Asking again for the running state each frame could start it over.
            if (Mesh.MeshAnimatorState != state)
                Mesh.PlayAnimation(state);
            // Drawn 0.38 lower than the position it runs by, while the depth comes from the
            // unshifted one.
            Mesh.Transform.Position = new Vector3(_position + new Vector2(0, -0.38f), Depth.Walker(_position.Y));
            // A hidden pet still follows, so it reappears at the right place.
            Mesh.SetActive(Owner is { IsVisible: true, Disguise: null } && !Owner.Player.HasPolymorphBuff && Owner.Player.State is not Player.PlayerDeadState);
        }
    }
}
