using Kiv.Tables.Guides;

namespace Kiv.Client.Tutorials;

/// <summary>The loading screen of a lesson. It disposes itself once its minimum time is over and its owner has finished loading.</summary>
public sealed class LoadingUIForTutorial : LoadingUI, IUpdate
{
    private const UISlotType Slot = UISlotType.kTutorial_GameStartLoading;

    /// <summary>The number of frames in which the characters get dressed and their pictures load.</summary>
    private const int FramesToDress = 10;

    private ProxyData_TutorialLoading _model = null!;
    private int _framesSinceLoaded;

    /// <param name="minimumDuration">In seconds. With a value below 1 the screen stays for ten frames.</param>
    public static LoadingUIForTutorial Create(int minimumDuration = 0, bool isLoadingFinished = false)
    {
        var screen = CreateBare();
        screen.MinimumDuration = minimumDuration;
        screen.IsLoadingFinished = isLoadingFinished;
        screen._model.DescriptionActive.Value = screen._model.ProgressSliderActive.Value = true;
        screen._model.Description.Value = TutorialManager.Instance.IsTutorialCleared(ETutorialType.kTutorial1)
            ? LoadingTipsTable.Get().GetTrainingTip()
            : I18N.Get("LOADINGTUTO:MSG_WELCOME_TO_VUVIZOZA");
        return screen;
    }

    /// <summary>Creates the screen without a tip and without a progress bar.</summary>
    public static LoadingUIForTutorial CreateBare()
    {
        var screen = new SceneObject("LoadingUI").Add<LoadingUIForTutorial>();
        KivUIs.Instance.UnloadUI(Slot);
        screen._model = KivUIs.Instance.Open<ProxyData_TutorialLoading>(Slot, "Tutorial");
        screen._model.LoadingStatus.Value = I18N.Get("COMMON:WORD_LOADING");
        return screen;
    }

    public void Update()
    {
        DurationShown += Host.Clock.UnscaledDelta;
        FrameCountShown++;
        _model.ProgressSlider.Value = Progress;
        if (IsLoadingFinished && ++_framesSinceLoaded >= FramesToDress && Progress >= 1)
            Dispose();
    }

    public override void Dispose()
    {
        base.Dispose();
        KivUIs.Instance.UnloadUI(_model);
    }
}

public sealed class ProxyData_TutorialLoading : ProxyData
{
    public readonly StringField LoadingStatus = new(), Description = new();
    public readonly BoolField DescriptionActive = new(), ProgressSliderActive = new();
    public readonly SliderField ProgressSlider = new();
}
