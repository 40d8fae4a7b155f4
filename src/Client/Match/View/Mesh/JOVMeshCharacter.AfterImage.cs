using R3;

namespace Kiv.Client.Match;

public sealed partial class JOVMeshCharacter
{
    private readonly List<JOVCreatureMesh> _companions = [];
    private readonly ReactiveProperty<JOVMeshAfterImage?> _afterImageOption = new();

    /// <summary>The trail that its items give it, or null.</summary>
    public ReadOnlyReactiveProperty<JOVMeshAfterImage?> AfterImageEffectOption => _afterImageOption;

    /// <summary>From now on the pet or vehicle leaves the character's trail too, where the item allows it. What it rides does so unasked.</summary>
    public void ShareAfterImage(JOVCreatureMesh companion)
    {
        if (!_companions.Contains(companion))
            _companions.Add(companion);
        ApplyAfterImageEffect();
    }

    private void ApplyAfterImageEffect()
    {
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
