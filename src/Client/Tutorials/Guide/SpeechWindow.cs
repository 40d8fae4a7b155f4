/*
 * Plays a series of spoken lines in one window, driven by the coroutine Speak. It opens the
 * window, passes each key's table row to Say, and closes the window when the enumeration ends. Say
 * starts the voice, sets the speaker and text, lets Type reveal the letters, and then waits for
 * the player. Both waits end through GoesOn, which combines the stored click with the current key
 * state, so the click has to be cleared between them.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using Kiv.Tables.Guides;
using R3;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A window in which a character speaks. The text appears letter by letter. The first click or key shows the whole line, and the next one
/// continues.
/// </summary>
internal sealed class SpeechWindow : IClosePopup, IDisposable
{
    /// <summary>
    /// The area of the screen that the window covers, in units of the interface. It includes some room for the heads of players below it.
    /// </summary>
    public const float HalfWidth = 480, ReachFromBottom = 170, ReachFromTop = 270;

    /// <summary>If the window is at the bottom, the picture of the speaker covers an additional area on the left.</summary>
    public const float SpeakerX = -352, SpeakerHalfWidth = 82, SpeakerReach = 270;

    /// <summary>
    /// At the top, the window is moved to the right by this distance. Otherwise the speaker would cover the name of the lesson.
    /// </summary>
    public const float ShiftAtTop = 150;

    private const UISlotType Slot = UISlotType.kGuide_SpeechUI;

    private const float LetterSeconds = 0.015f, LineSeconds = 0.05f, HeightWithSpeaker = 246;

    private readonly ProxyData_SpeechUI _model = KivUIs.Instance.Open<ProxyData_SpeechUI>(Slot);
    private readonly Label _words;
    /// <summary>
    /// Assigning a new voice disposes the previous one, so two lines never overlap.
    /// </summary>
    private readonly SerialDisposable _voice = new();
    private JOVMeshCharacter? _speaker;
    private string _narrator = "";
    /// <summary>
    /// Set by the touch blocker's callback and kept until Type or Say clears it.
    /// </summary>
    private bool _wasClicked;

    private SpeechWindow(bool dims)
    {
        // The initializer of _model has already opened the slot, so the label can be found here.
        // Its object must have the same name as the field SpeechContent.
        _words = KivUIs.Instance.GetSlotFromAllBones(Slot)!.Object.FindName(nameof(_model.SpeechContent))!.Get<Label>()!;
        _model.OnClickTouchBlocker.Value = () => _wasClicked = true;
        _model.Dimmed.Value = dims;
        UISceneManager.OnPopupOpened(this);
    }

    private bool GoesOn => _wasClicked || TutorialKeys.WasConfirmed;

    public static IEnumerator Speak(IEnumerable<string> keys, bool dims, Func<bool> isAtTop)
    {
        // The window isn't created while a message box is showing.
        while (SharedOkCancelMessagebox.Instance.IsShowing)
            yield return null;
        using var window = new SpeechWindow(dims);
        // Asked only once, so the window keeps its place for all lines.
        if (isAtTop())
            window.MoveToTop();
        foreach (var key in keys)
        {
            if (SpeechTableTable.GetTableRow(key) is { } row)
                yield return window.Say(row);
            else
                Debug.LogWarning($"The line {key} has no row in the speech table.");
        }
        SoundClipController.Instance.PlayFXClip("btn_positive");
        yield return null;
    }

    /// <summary>
    /// Both methods refuse, so the window stays until Speak disposes it.
    /// </summary>
    public bool CanClosePopup() => false;

    public bool ClosePopup() => false;

    public void Dispose()
    {
        _voice.Dispose();
        UISceneManager.OnPopupClosed(this);
        KivUIs.Instance.UnloadUI(_model);
    }

    private void MoveToTop()
    {
        // Both anchors are the middle of the upper edge, so the position counts down from there.
        _model.Place.SetValue(ERectTransformCommand.kAnchorMin, new Vector2(0.5f, 1));
        _model.Place.SetValue(ERectTransformCommand.kAnchorMax, new Vector2(0.5f, 1));
        _model.Place.SetValue(ERectTransformCommand.kAnchorPosition, new Vector2(ShiftAtTop, -HeightWithSpeaker));
    }

    private IEnumerator Say(SpeechTableTable.SpeechTableData row)
    {
        _voice.Disposable = row.Sound == "" ? TutorialVoice.Speak(row.I18NKEY, row.Narrator) : TutorialVoice.Play(row.Sound);
        ShowSpeaker(row.Narrator, row.SpeechTemplate);
        _model.SpeechContent.Value = TutorialKeys.Text(row.I18NKEY);
        _model.IsWhole.Value = false;
        yield return Type();
        // Starts only after Type, which reads the text's length once and would miscount if the
        // text were replaced meanwhile.
        using var keys = TutorialKeys.OnEachDevice(() =>
            (_model.SpeechContent.Value, _model.NextKey.Value) = (TutorialKeys.Text(row.I18NKEY), TutorialKeys.NameOfNext));
        _model.IsWhole.Value = true;
        using var request = new ConfirmRequest(row.I18NKEY).Open();
        // Without this, the click that revealed the whole line would also dismiss it. The loop
        // yields before its first check for the same reason, as a key may still count as pressed
        // in this frame.
        _wasClicked = false;
        do
            yield return null;
        while (!GoesOn);
    }

    private IEnumerator Type()
    {
        var (text, time) = (_words.GetLayout().PlainText, 0f);
        (_words.Revealed, _wasClicked) = (0, false);
        do
        {
            yield return null;
            // Time below zero carries over to the next frame. With frames of 0.02 s, 2, 1 and 1
            // letters appear, which is 4 in 0.06 s.
            for (time += Host.Current.Clock.UnscaledDelta; time > 0 && _words.Revealed < text.Length; _words.Revealed++)
                time -= text[_words.Revealed] == '\n' ? LineSeconds : LetterSeconds;
        }
        while (_words.Revealed < text.Length && !GoesOn);
        // Not the text's length, because the text may be replaced by a longer one when the keys'
        // names change.
        _words.Revealed = int.MaxValue;
    }

    private void ShowSpeaker(string narrator, string pose)
    {
        // The figure is only created when the narrator changes. An empty narrator on the first
        // line equals the initial value and shows nobody.
        if (narrator != _narrator)
        {
            _narrator = narrator;
            _model.SpeakerName.Value = I18N.Get($"COMMON:WORD_{_narrator.ToUpperInvariant()}");
            _speaker = JOVMeshCreator.Instance.CreateCharacter((int)Enum.Parse<ECharacterIds>($"k{_narrator}", ignoreCase: true));
            _model.Speaker.SetObject(_speaker);
            _speaker?.PlayAnimation(JOVMeshCharacter.EState.kStand);
        }
        // An empty pose keeps the current animation. A name that isn't in the enum throws, and
        // here upper and lower case matter.
        if (pose != "")
            _speaker?.PlayAnimation(Enum.Parse<JOVMeshCharacter.EState>($"k{pose}"));
    }
}

public sealed class ProxyData_SpeechUI : ProxyData
{
    public readonly StringField SpeakerName = new(), SpeechContent = new(), NextKey = new();
    public readonly BoolField Dimmed = new(), IsWhole = new();
    public readonly ButtonField OnClickTouchBlocker = new();
    public readonly ObjectAnchorField Speaker = new();
    public readonly JOVRectTransformField Place = new();
}
