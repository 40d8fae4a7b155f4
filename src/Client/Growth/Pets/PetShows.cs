/*
 * Puts a pet's 3D figure on a background stand and runs the two panels that follow a pet upgrade.
 * PetShow holds the figure from Present until Unload, where it is destroyed. The hatching panel
 * lets its animation's triggers decide when the pet appears and when the panel ends, then calls
 * back. The result panel fills in level, gift and skills, and calls back once when it is unloaded.
 * The proxy classes at the end hold the fields that these panels write to.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;

namespace Kiv.Client.Growth;

/// <summary>A panel that shows a pet on a stand in the background.</summary>
public abstract class PetShow(UISlotType slot, UISlotType stand) : PopupImpl<DiscardBackBtn>(slot)
{
    /// <summary>
    /// Null until Present has run. The hatching panel can be unloaded before that, so Unload has to
    /// cope with null.
    /// </summary>
    private JOVMeshPet? _mesh;

    /// <summary>
    /// The caller owns the returned figure and must destroy it. Entrance is played at once, and
    /// rest is set as the default animation before that. The pet screen passes kSpawn and kStand,
    /// while Present passes one state for both.
    /// </summary>
    public static JOVMeshPet PutOnStand(UISlotType stand, int petId, JOVMeshPet.EState entrance, JOVMeshPet.EState rest)
    {
        var mesh = JOVMeshCreator.Instance.CreatePet(petId);
        mesh.SetShadow(JOVPartedMesh.EShadowType.kUI);
        mesh.SetDefaultAnimation(rest);
        KivUIs.Instance.Open<ProxyData_Pet_CharacterSlot>(stand).AnchorPet.SetObject(mesh);
        mesh.PlayAnimation(entrance);
        return mesh;
    }

    public override void Unload()
    {
        _mesh?.Object.Destroy();
        // Cleared so that a second Unload doesn't destroy the same figure again.
        _mesh = null;
        base.Unload();
    }

    protected void Present(int petId, JOVMeshPet.EState state) => _mesh = PutOnStand(stand, petId, state, state);
}

/// <summary>Shows how the egg rocks and cracks, and the pet comes out.</summary>
public sealed class PanelImplPetAcquireDirect() : PetShow(UISlotType.kPet_AcquireDirection, UISlotType.kBackground_Pet_AcquireCharacterSlot)
{
    public void Show(int petId, Action onEnded)
    {
        // The animator's callback and the waiting routine share hasEnded, which is how the end of
        // the animation reaches AwaitEnd.
        var (view, hasEnded) = (Open<ProxyData_Pet_Get>(), false);
        view.EggPart1Sprite.Value = UIResourceWrapper.LoadPetEggSprite(petId, 1);
        view.EggPart2Sprite.Value = UIResourceWrapper.LoadPetEggSprite(petId, 2);
        view.EggPart3Sprite.Value = UIResourceWrapper.LoadPetEggSprite(petId, 3);
        view.Animator.OnReceive = trigger =>
        {
            // The |= keeps the flag set once "End" has come, because any later trigger would
            // otherwise turn it back to false.
            hasEnded |= trigger == "End";
            if (trigger == "Hatch")
                Present(petId, JOVMeshPet.EState.kStand);
            if (trigger is "PlaySound1" or "PlaySound2")
                SoundClipController.Instance.PlayFXClip(trigger == "PlaySound1" ? "pet_appear01" : "pet_appear02");
        };
        view.StartRoutine(AwaitEnd());

        IEnumerator AwaitEnd()
        {
            // Checks once a frame, so the panel is unloaded from this routine and not from inside
            // the animator's own callback.
            while (!hasEnded)
                yield return null;
            // Unload comes before the callback, because the callback opens the result panel, which
            // should not appear over this one.
            Unload();
            onEnded();
        }
    }
}

public sealed class PanelImplPetLevelUpResult() : PetShow(UISlotType.kPet_UpgradeResultPopup, UISlotType.kBackground_Pet_UpgradeCharacterSlot)
{
    /// <summary>
    /// Holds the callback until the first Unload takes it. The pet screen counts on it to bring its
    /// hidden slots back.
    /// </summary>
    private Action? _onClosed;

    /// <param name="gift">What a new pet brings with it.</param>
    public void Show(PbPet pet, PbItem? gift, Action onClosed)
    {
        var view = Open<ProxyData_Pet_LevelUpResult>();
        (_onClosed, view.ConfirmButton.Value) = (onClosed, Unload);
        // Level 1 means that the pet has just been acquired, so it gets its own title. Every other
        // level counts as an upgrade.
        view.TitleString.Value = I18N.Get(pet.level == 1 ? "PIECE:WORD_UPGRADE_COMPLETE_1" : "PIECE:WORD_UPGRADE_COMPLETE_2");
        view.PetNameString.Value = I18N.Get(PetTable.GetTableRow(pet.pet_id)!.Name);
        view.PetLevelString.Value = $"{pet.level}";
        view.HasGift.Value = gift != null;
        if (gift != null)
            view.GiftString.Value = $"{I18N.Get(ItemTable.GetTableRow(gift.item_id)!.Name)} {I18N.Format("COMMON:WORD_COUNT", gift.count_delta)}";
        // The index starts at 0 but skill numbers start at 1, so the first set shows skill 1.
        foreach (var (index, skill) in view.SkillSets.Index())
            PetPopupHelper.SetPetSkill(skill, pet.pet_id, index + 1, pet.level, applyMyBlessing: true);
        Present(pet.pet_id, JOVMeshPet.EState.kHappy);
        SoundClipController.Instance.PlayFXClip("pet_appear02");
    }

    public override bool CanClosePopup() => true;

    public override void Unload()
    {
        base.Unload();
        // Takes the callback and clears the field in one step, so a repeated or nested Unload
        // can't call it twice. It runs after the base has unloaded the panel, whichever way the
        // panel was closed.
        Interlocked.Exchange(ref _onClosed, null)?.Invoke();
    }
}

public sealed class ProxyData_Pet_CharacterSlot : ProxyData
{
    public readonly ObjectAnchorField AnchorPet = new();
}

public sealed class ProxyData_Pet_Get : ProxyData
{
    public readonly AnimatorField Animator = new();
    public readonly SpriteField EggPart1Sprite = new(), EggPart2Sprite = new(), EggPart3Sprite = new();
}

public sealed class ProxyData_Pet_LevelUpResult : ProxyData
{
    public readonly StringField TitleString = new(), PetNameString = new(), PetLevelString = new(), GiftString = new();
    public readonly BoolField HasGift = new();
    public readonly ButtonField ConfirmButton = new();
    [FieldCapacity(PetTableExtension.SkillCount)] public readonly PetSkillSet[] SkillSets = Populate<PetSkillSet>(PetTableExtension.SkillCount);
}
