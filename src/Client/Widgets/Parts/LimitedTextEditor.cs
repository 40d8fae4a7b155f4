using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>
/// A text field that counts its letters and checks whether the text is allowed. Templates insert it with <c>use
/// UI/Widgets/Parts/editor</c>.
/// </summary>
public sealed class LimitedTextEditor : Component
{
    private int _minLength, _maxLength;
    private bool _checksWords;

    public JOVInputField Input = null!;
    public JOVText Counter = null!, Complaint = null!;

    /// <summary>Called after each edit.</summary>
    public Action? OnChanged { get; set; }

    /// <summary>Called when the player has ended the input with Enter.</summary>
    public Action? OnSubmitted { get; set; }

    public string Text => Input.Text;

    public bool IsValid => Text.Length >= _minLength && !HasBannedWord;

    private bool HasBannedWord => _checksWords && BannedWordManager.Instance.FindBannedWordIncluded(Text).Any();

    /// <param name="checksWords">False for texts in which unfriendly words are allowed, or are hidden when the text is sent.</param>
    /// <param name="isCut">False if the player may type more than <paramref name="maxLength"/> letters. The caller then checks the
    /// length.</param>
    public void Show(string text, int maxLength, int minLength = 0, string placeholder = "", bool checksWords = true, bool isCut = true)
    {
        (_minLength, _maxLength, _checksWords, Input.CharacterLimit) = (minLength, maxLength, checksWords, isCut ? maxLength : 0);
        Input.Text = text;
        (Input.Placeholder as Label)?.Text = placeholder;
        Input.TextChanged -= OnEdited;
        Input.TextChanged += OnEdited;
        Input.EditEnded -= OnEditEnded;
        Input.EditEnded += OnEditEnded;
        ShowState();
    }

    private void OnEdited(string text)
    {
        ShowState();
        OnChanged?.Invoke();
    }

    private void OnEditEnded(string text)
    {
        if (InputField.WasSubmitted)
            OnSubmitted?.Invoke();
    }

    private void ShowState()
    {
        Counter.Text = $"{Text.Length}/{_maxLength}";
        Complaint.Text = HasBannedWord ? I18N.Get("WIDGET:MSG_BANNED_WORD")
            : Text.Length > 0 && Text.Length < _minLength ? I18N.Format("WIDGET:MSG_TOO_SHORT", _minLength) : "";
    }
}
