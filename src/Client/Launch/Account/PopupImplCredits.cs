using R3;

namespace Kiv.Client.Launch;

/// <summary>Shows the credits until they end or the player clicks. Their background covers the whole window.</summary>
public sealed class PopupImplCredits : PopupImpl<AllowBackBtn>
{
    private const string Music = "bgm_login";

    private readonly string? _prevMusic = Sounds.BgmName;

    private PopupImplCredits() : base(UISlotType.kCreditsPopup) { }

    private static SoundClipController Sounds => SoundClipController.Instance;

    /// <returns>An object that closes the credits without changing the music.</returns>
    public static IDisposable Open()
    {
        var popup = new PopupImplCredits();
        Sounds.PlayBGM(Music);
        var view = popup.Open<ProxyData_CreditsPopup>();
        view.ScreenButton.Value = view.Tweener.OnTweenComplete = () => popup.ClosePopup();
        KivUIs.Instance.UpdateProxyAndControls(view);
        view.ActiveCreditListLabel.Value = true;
        view.Tweener.StartTween(0);
        return Disposable.Create(popup.Unload);
    }

    public override bool ClosePopup()
    {
        // Another screen may have started its own music meanwhile.
        if (!AlreadyUnloaded && _prevMusic != null && Sounds.BgmName == Music)
            Sounds.PlayBGM(_prevMusic);
        return base.ClosePopup();
    }
}

public sealed class ProxyData_CreditsPopup : ProxyData
{
    public readonly BoolField ActiveCreditListLabel = new();
    public readonly StringField CreditsListLabel = new();
    public readonly RectTransformTweenerField Tweener = new();
    public readonly ButtonField ScreenButton = new();
}
