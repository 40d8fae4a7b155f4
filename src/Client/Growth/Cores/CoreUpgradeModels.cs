namespace Kiv.Client.Growth;

/// <summary>The popup for a core's level-up outside the laboratory. The laboratory itself uses the shared popup.</summary>
public sealed class ProxyData_UpgradeCorePopup : ProxyData
{
    [FieldIndexer(typeof(ECoreInfo))] public readonly CoreInfoSet[] CoreInfoSets = Populate<CoreInfoSet, ECoreInfo>();
    public readonly StringField TextMaxLevelMessage = new(), TextPrice = new();
    public readonly SpriteField SpriteMoneyIcon = new();
    public readonly ButtonField ButtonUpgrade = new(), ButtonCancel = new();

    public enum ECoreInfo { kPrev, kNext }

    public sealed class CoreInfoSet
    {
        public readonly SpriteField SpriteCoreImage = new();
        public readonly StringField TextCoreLevel = new(), TextCoreName = new(), TextCoreDesc = new(), TextCoreCount = new();
        public readonly SliderField SliderCoreCount = new();
    }
}

public sealed class ProxyData_UpgradeCoreResultPopup : ProxyData
{
    public readonly ProxyData_UpgradeCorePopup.CoreInfoSet Core = new();
    public readonly BoolField ActiveUpgradeEffect = new(), ActiveSkipEffect = new(), ActiveUpgradeSucceed = new();
    public readonly ButtonField ButtonOK = new(), ButtonSkip = new();
}
