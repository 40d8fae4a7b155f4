using R3;

namespace Kiv.Client.Figures;

public sealed partial class JOVMeshCharacter
{
    private readonly List<JOVCreatureMesh> _companions = [];
    private bool _isTrailStale;
    private readonly ReactiveProperty<JOVMeshAfterImage?> _afterImageOption = new();

    /// <summary>The trail that the character gets from its items, or null.</summary>
    public ReadOnlyReactiveProperty<JOVMeshAfterImage?> AfterImageEffectOption => _afterImageOption;

    /// <summary>Lets a pet leave the same trail as the character, if the item allows it. Vehicles do this without a call.</summary>
    public void ShareAfterImage(JOVCreatureMesh companion)
    {
        if (!_companions.Contains(companion))
            _companions.Add(companion);
        _isTrailStale = true;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _isTrailStale = true;
    }

    /// <summary>Finds the trail again after the character has changed clothes.</summary>
    private void ApplyAfterImageEffect()
    {
        if (!_isTrailStale)
            return;
        _isTrailStale = false;
        var option = _afterImageOption.Value = JOVMeshAfterImage.FindAfterImageOption(Attached.Select(attached => attached.Object));
        JOVMeshAfterImage.ApplyEffect(this, option);
        _companions.RemoveAll(companion => !companion.IsAlive());
        foreach (var companion in _companions)
        {
            var isInfected = companion is JOVMeshPet ? option?.InfectEffectsToPet : option?.InfectEffectsToVehicles;
            JOVMeshAfterImage.ApplyEffect(companion, isInfected == true ? option : null);
        }
    }
}
