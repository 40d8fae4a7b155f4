/*
 * Keeps a PetView for each player who has a pet ID, and adds or removes it as players come and go.
 * Warp and skill events find the pet by its owner's UID and do nothing if there is none. Update
 * advances the pets, while Draw adds only their remaining uses.
 */
using Kiv.Simulation.Events;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Draws the pets that follow their players, and how often each pet can still help.</summary>
public sealed class PetPart : MatchPart
{
    private readonly List<PetView> _pets = [];

    public PetPart(MatchView view) : base(view)
    {
        // Players who are already there need this loop, because the handler below hears only of
        // later ones.
        foreach (var player in view.Players.All)
            Add(player);
        view.Players.Added += Add;
        view.Players.Removed += Remove;
        Listen<CastedSkillEventData>(OnCast);
        Listen<WarpStartEventData>(warp => Find(warp.TargetPlayer.UID)?.Warp(warp.ToPos));
    }

    public PetView? Find(uint owner) => _pets.Find(pet => pet.Owner.Player.UID == owner);

    public override void Update(float delta)
    {
        foreach (var pet in _pets)
            pet.Update(delta);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var pet in _pets)
            pet.DrawUses(painter, View.Players.Sprites);
    }

    private void Add(PlayerView owner)
    {
        if (owner.Player.PetID is { } id)
            _pets.Add(new PetView(owner, id, View));
    }

    private void Remove(PlayerView owner)
    {
        // This must come before the removal from the list, or Find would return null and the
        // mesh's object would not be destroyed.
        Find(owner.Player.UID)?.Mesh.Object.Destroy();
        _pets.RemoveAll(pet => pet.Owner == owner);
    }

    private void OnCast(CastedSkillEventData casts)
    {
        foreach (var cast in casts.CastedDataList)
            if (cast.IsSuccess && SkillTable.GetTableRow(cast.SkillId).GetSkillClassType() == ESkillClassType.kPetSkill && Find(cast.CasterUID) is { } pet)
            {
                View.Effects.PlayOn(EEffect.PetSkillUse, pet.Mesh);
                View.PlaySound("skill_pet_common");
            }
    }
}
