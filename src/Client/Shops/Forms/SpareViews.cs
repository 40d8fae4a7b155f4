/*
 * Declares the fields of four views: a core machine room, a box list, and the background and
 * confirmation of a rewarded ad. There is no logic here; the code that opens a view must fill its
 * fields and set its button actions.
 */
namespace Kiv.Client.Shops;

/// <summary>The view of two machines for cores, a normal one and a premium one.</summary>
public sealed class ProxyDataCoreGachaRoom : ProxyData
{
    public readonly BoolField IsFreeGachaButtonLabelActive = new(), IsFreeGachaBalloonLabelActive = new(), IsPremiumSingleGachaPriceActive = new();
    public readonly ButtonField NormalSingleGachaButton = new(), NormalMultipleGachaButton = new(), PremiumSingleGachaButton = new(),
        PremiumMultipleGachaButton = new();
    /// <summary>
    /// Each of the four buttons above has its own price text here. The remaining time is text too,
    /// so whoever sets it must format it first.
    /// </summary>
    public readonly StringField NormalSingleGachaPrice = new(), NormalMultipleGachaPrice = new(), PremiumSingleGachaPrice = new(),
        PremiumMultipleGachaPrice = new(), TimeLeftTillFreeGacha = new();
}

public sealed class ProxyData_BoxManagementWidget : ProxyData
{
    public readonly ItemDataListField BoxList = new();
}

public sealed class ProxyData_RewardedAdBg : ProxyData
{
    public readonly BoolField EnableCloseButton = new();
    public readonly ButtonField CloseButton = new();
}

public sealed class ProxyData_RewardedAdConfirmPopup : ProxyData
{
    public readonly StringField TitleText = new(), MainText = new(), AlertText = new();
    /// <summary>
    /// These switch parts of the popup on and off separately from their content, which is set
    /// through the fields around them.
    /// </summary>
    public readonly BoolField RewardHolderActive = new(), SkipConfirmUIActive = new();
    public readonly GameControlHolderField RewardHolder = new();
    public readonly ToggleField SkipConfirmToggle = new();
    public readonly ButtonField OkButton = new(), CancelButton = new();
}
