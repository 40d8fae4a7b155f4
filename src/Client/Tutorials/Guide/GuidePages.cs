using System.Collections;
using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Ui;

namespace Kiv.Client.Tutorials;

/// <param name="Title">The key of the title's text. <paramref name="Desc"/> is a key too.</param>
/// <param name="ContentName">
/// The name of the template in UI/Tutorial/Pages that contains the picture. A template with the ending _mouse or _pad replaces it on that device.
/// </param>
/// <param name="MinTimeToDisplay">The seconds before the player can close the page.</param>
/// <param name="IsSpoken">Whether a voice reads the page.</param>
public readonly record struct StGuidePopupContents(string Title, string Desc, string ContentName, float? MinTimeToDisplay = null, bool IsSpoken = false);

/// <summary>Shows pages with a picture and a text. Each page slides in from below and waits until the player presses OK.</summary>
internal sealed class GuidePages : IClosePopup, IDisposable
{
    private const UISlotType Slot = UISlotType.kGuide_GuidePopup;
    private const float SlideSeconds = 0.7f;

    private readonly ProxyData_GuidePopupBase _model = KivUIs.Instance.Open<ProxyData_GuidePopupBase>(Slot);
    private readonly UiRect _window = KivUIs.Instance.GetSlotFromAllBones(Slot)!.Object.FindName("GuidePopupWindowBase")!.Get<UiRect>()!;
    private bool _isReading;
    private bool _hasLeft;

    /// <param name="minimumTime">The minimum time for pages that don't set their own.</param>
    /// <param name="canLeave">True if Escape closes all pages. In a lesson Escape asks whether to leave the lesson instead.</param>
    public static IEnumerator Show(IEnumerable<StGuidePopupContents> pages, float minimumTime, bool canLeave = false)
    {
        using var popup = new GuidePages();
        using var leaving = canLeave ? TutorialKeys.OnBack(() => popup._hasLeft = true) : null;
        popup._model.OnClickOkButton.Value = () => popup.ClosePopup();
        UISceneManager.OnPopupOpened(popup);
        foreach (var page in pages.TakeWhile(_ => !popup._hasLeft))
            yield return popup.Show(page, page.MinTimeToDisplay ?? minimumTime);
    }

    public bool CanClosePopup() => _model.OnClickOkButton.Enable;

    public bool ClosePopup()
    {
        _isReading = false;
        return true;
    }

    public void Dispose()
    {
        UISceneManager.OnPopupClosed(this);
        KivUIs.Instance.UnloadUI(_model);
    }

    private IEnumerator Show(StGuidePopupContents page, float minimumTime)
    {
        _model.GuideSubject.Value = TutorialKeys.Text(page.Title);
        _model.GuideContent.Value = TutorialKeys.Text(page.Desc);
        (_model.OnClickOkButton.Enable, _isReading) = (minimumTime <= 0, true);
        var (path, place) = ($"UI/Tutorial/Pages/{page.ContentName}", _window.Object.FindName("Picture")!);
        var picture = UiTemplates.Current.Create($"{path}_{TutorialKeys.Device}", place) ?? UiTemplates.Current.Create(path, place)
            ?? throw new InvalidOperationException($"There is no guide page '{page.ContentName}'.");
        picture.GetOrAdd<UiRect>().Fill();
        yield return Slide(static part => 1 - part, EJOVEasingType.kQuarticOut);
        using (page.IsSpoken ? TutorialVoice.Speak(page.Desc) : null)
        {
            var end = Host.Current.Clock.UnscaledTime + minimumTime;
            yield return Wait.Until(() => _hasLeft || Host.Current.Clock.UnscaledTime >= end);
            _model.OnClickOkButton.Enable = true;
            using var request = new ConfirmRequest(page.Title).Open();
            while (_isReading && !_hasLeft && !TutorialKeys.WasConfirmed)
                yield return null;
        }
        yield return Slide(static part => part, EJOVEasingType.kCircularOut);
        picture.Destroy();
    }

    private IEnumerator Slide(Func<float, float> depth, EJOVEasingType easing)
    {
        Place(0);
        return Tween.Over(SlideSeconds, Place, easing, unscaled: true);

        void Place(float part) => _window.Shift = new Vector2(0, -Host.Current.Screen.CanvasSize.Y * depth(part));
    }
}

/// <summary>The root object of a page's picture.</summary>
public sealed class GuidePicture : Component;

public sealed class ProxyData_GuidePopupBase : ProxyData
{
    public readonly StringField GuideSubject = new(), GuideContent = new();
    public readonly ButtonField OnClickOkButton = new();
}
