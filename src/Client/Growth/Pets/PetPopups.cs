using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Growth;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Growth;

/// <summary>Asks the player to confirm; the caller sends the request. The level-up popup works in the same way.</summary>
public sealed class PopupImplPetAcquire : SharedAcquirementPopup
{
    private Action? _onConfirm;

    public void Show(int petId, Action onConfirm)
    {
        if (GrowthPlan.OfPet(petId) is not { } plan)
            return;
        _onConfirm = onConfirm;
        var count = DataManager.Pet.GetPetPieceCount(petId);
        var description = Prepare<ProxyData_PetDescription>(EIcon.kPet, plan, count);
        PetPopupHelper.SetPetStat(description, petId, level: 1, count - plan.PiecesFrom(0), applyMyBlessing: false);
        Open(description.NameString);
    }

    protected override void Confirm()
    {
        Close();
        _onConfirm.SafeInvoke();
    }
}

public sealed class PopupImplPetLevelUp : SharedUpgradePopup
{
    private Action? _onConfirm;

    public void Show(int petId, Action onClickUpgrade)
    {
        if (GrowthPlan.OfPet(petId) is not { } plan)
            return;
        _onConfirm = onClickUpgrade;
        var (level, count) = (DataManager.Pet.GetPetLevel(petId), DataManager.Pet.GetPetPieceCount(petId));
        var (current, next) = Prepare<ProxyData_PetDescription>(EIcon.kPet, plan, level, count);
        PetPopupHelper.SetPetStat(current, petId, level, count, applyMyBlessing: true);
        PetPopupHelper.SetPetStat(next, petId, level + 1, null, applyMyBlessing: true);
        Open();
    }

    protected override void Confirm()
    {
        Close();
        _onConfirm.SafeInvoke();
    }
}

public sealed class GrindPetPopup : SharedGrindingPopup
{
    private int _petId;
    private Action<int>? _onGround;

    /// <param name="onGround">Gets the amount of dust that the player received.</param>
    public void Open(int petId, Action<int> onGround)
    {
        (_petId, _onGround) = (petId, onGround);
        if (GrowthPlan.OfPet(petId) is not { } plan)
            return;
        var icon = Prepare<ProxyData_CharacterIcon>(EIcon.kPet, plan, DataManager.Pet.GetPetLevel(petId), DataManager.Pet.GetPetPieceCount(petId));
        icon.PieceSprite.Value = UIResourceWrapper.LoadPetPieceSprite(plan.PieceId);
        Open();
    }

    /// <summary>If the server refuses, the popup stays open.</summary>
    protected override void Confirm(int count)
    {
        var answer = Proxy.ExtractButton.BusyUntil<SCGrindPet?>(reply =>
        {
            if (reply == null)
                return;
            Close();
            _onGround?.Invoke(reply.powder_info.delta);
        });
        KivGameServerManager.Instance.SendCSSCGrindPet(new() { pet_id = _petId, amount = count }, answer, _ => answer(null));
    }
}
