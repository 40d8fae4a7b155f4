/*
 * Connects the shared quick menu to the account's data instead of a room's. Loadout gathers level,
 * character, pet and skills from DataManager, and Init subscribes to the account fields whose
 * changes must lead to Refresh. Choices go to the server as requests: the replies for character
 * and pet update the figure in playerDeco, while the reply for skills only hands its result to
 * onResult. OnDestory ends the subscription and drops the figure.
 */
using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>The quick menu outside rooms. It changes the account's own equipment and the character on the screen.</summary>
public sealed class TreasureIslandQuickSlotsComponent(ProxyData_QuickMenu menu, CharacterDecoration? playerDeco) : QuickSlotsComponent(menu)
{
    private IDisposable? _changes;

    protected override LoadoutRules Rules => LoadoutRules.Everything;

    protected override StInitData Loadout
    {
        get
        {
            // Read anew on every access, so a reply handler that asks for Loadout gets the data of
            // that moment.
            var skills = DataManager.Inventory.CustomData.AccountEquippedSkill.Value;
            return new(DataManager.User.ServerData.Level, DataManager.Characters.ServerData.CurrentCharacterID, DataManager.Pet.CustomData.EquipedPetId,
                skills.SuperSkill, DataManager.Inventory.GetSkillLevel(skills.SuperSkill), skills.BasicSkill1, skills.BasicSkill2);
        }
    }

    public override void Init()
    {
        base.Init();
        // Only the fact of a change matters, so the values are dropped and the five sources merge
        // into one stream.
        _changes = Observable.Merge(DataManager.Inventory.CustomData.AccountEquippedSkill.AsUnitObservable(),
            DataManager.Inventory.ServerData.AddedSkillTicket.AsUnitObservable(), DataManager.User.ServerData.Virir.AsUnitObservable(),
            DataManager.Characters.ServerData.CurrentCharacterID.AsUnitObservable(), DataManager.Pet.CustomData.EquipedPetId.AsUnitObservable())
            .Subscribe(_ => Refresh());
    }

    public override void OnDestory()
    {
        base.OnDestory();
        _changes?.Dispose();
        // Forget the character, because a late reply could still try to dress it.
        playerDeco = null;
    }

    protected override bool IsLent(int superSkillId) => DataManager.Inventory.CheckInRotation(superSkillId);
    protected override InventoryData.EGameItemFreePassStatus GetFreePass(int skillId) => DataManager.Inventory.CheckInFreePass(skillId);

    /// <summary>
    /// The figure is built from the current character in DataManager, not from the requested id,
    /// and only after the server has accepted.
    /// </summary>
    protected override void SelectedMatchingCharacter(int id) => Server.SendCSSCCharChange(new() { char_id = id }, reply =>
    {
        if (Tell.Succeeded(reply.result) && DataManager.Characters.GetCurrentCharacter() is { } character)
            playerDeco?.Show(character.Characterid, character.PartIDs, character.BalloonIDs, Loadout.PetID, character.GetColorIndex());
    });

    protected override void SelectedMatchingPet(int id) => Server.SendCSSCPetEquip(new() { pet_id = id }, _ => playerDeco?.SetPet(id));

    protected override void SelectedMatchingSkills(PbSkill skills, Action<ErrorCode> onResult) =>
        Server.SendCSSCSkillUpdate(new() { skills = skills }, reply => onResult(reply.result));
}
