using R3;

namespace Kiv.Client.Launch;

/// <summary>
/// The view that the launcher and the login share: the title picture with the logo in the player's language, the version and a clock.
/// </summary>
public class ProxyData_Title : ProxyData
{
    public readonly StringField VersionLabel = new(), DateTimeLabel = new();
    public readonly BoolField KoreanLogoActive = new(), TaiwanLogoActive = new(), VietnamLogoActive = new(), EtcCountryLogoActive = new();

    public void SetLogoByLanguage()
    {
        KoreanLogoActive.Value = I18N.Locale == I18N.Localization.kKorean;
        TaiwanLogoActive.Value = I18N.Locale == I18N.Localization.kTraditionalChinese;
        VietnamLogoActive.Value = I18N.Locale == I18N.Localization.kVietnamese;
        EtcCountryLogoActive.Value = !(KoreanLogoActive || TaiwanLogoActive || VietnamLogoActive);
    }

    /// <summary>Shows the time, so that a screenshot of an error also shows when it was taken.</summary>
    public IDisposable StartClock()
    {
        Tick();
        return Observable.Interval(TimeSpan.FromSeconds(1)).Subscribe(_ => Tick());

        void Tick() => DateTimeLabel.Value = $"{Host.Clock.UtcNow:MMddHHmm}";
    }
}

public sealed class ProxyData_Launcher : ProxyData_Title
{
    public readonly StringField ProcessLabel = new(), ProgressLabel = new();
    public readonly SpriteField BlockerSprite = new();
    public readonly BoolField BottomActive = new(), LodingGaugeActive = new(), BlockerVisible = new(), VersionInfoActivation = new();
    public readonly SliderField Gauge = new();
}

public sealed class ProxyData_LauncherPopup : ProxyData
{
    public readonly StringField Message = new(), LeftBtnLabel = new(), MiddleBtnLabel = new(), RightBtnLabel = new();
    public readonly ButtonField LeftBtnAction = new(), MiddleBtnAction = new(), RightBtnAction = new();
    public readonly BoolField LeftBtnActive = new(), MiddleBtnActive = new(), RightBtnActive = new();
}

public sealed class ProxyData_LauncherServerSelect : ProxyData
{
    public readonly ItemDataListField ServerNameItemList = new();
}
