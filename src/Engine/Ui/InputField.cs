using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;

namespace Kiv.Engine.Ui;

/// <summary>The kind of text in a field. A name has only letters and digits. Its field leaves out spaces as they are typed.</summary>
public enum ContentType { Standard, Password, Number, Name }

/// <summary>A text field with one or several lines.</summary>
public class InputField : Selectable, IPointerClick, IBeginDrag, IDrag, IUpdate, ISubmit, ICancel
{
    private const float BlinkTime = 0.5f, DoubleClickTime = 0.4f;

    /// <summary>The time in seconds that a player needs to notice a new window, or the text that it suggests.</summary>
    internal const double TimeToRead = 1;

    private static long _submittedIn = -1;

    private readonly TextEditor _editor = new();
    private string _composition = "";
    private int _caretInComposition;
    private double _blinkStart, _pressedAt = double.NegativeInfinity;
    private double _heedsEnterFrom;
    private long _activatedIn = -1;
    private Label? _label;
    private Image? _caret;
    private TextMarks? _marks;
    private Vector2? _home;
    private Vector2 _caretShownFor;
    private bool _wantsCursor, _suggests;

    /// <summary>The text comes from the program, and the player has neither changed it nor clicked into it yet.</summary>
    private bool _isOffered;

    /// <summary>Whether the system converts keys to text for this field, although the player hasn't started to type yet.</summary>
    private bool _awaitsText;

    /// <summary>Whether the field contains a text that the player has written.</summary>
    private bool _hasDraft;

    /// <summary>The field in which the player is typing, or null.</summary>
    public static InputField? Focused { get; private set; }

    /// <summary>Raised after every change of the text, including changes by code.</summary>
    public event Action<string>? TextChanged;

    /// <summary>Raised when the player has finished, either by pressing Enter or by selecting something else.</summary>
    public event Action<string>? EditEnded;

    /// <summary>The label that shows the text. Its parent hides the parts that don't fit.</summary>
    [Authored]
    public Label? TextComponent
    {
        get => _label;
        set
        {
            _label = value;
            ShowText();
        }
    }

    /// <summary>Shown while the text is empty.</summary>
    [Authored]
    public Graphic? Placeholder { get; set; }

    [Authored("limit")]
    public int CharacterLimit { get; set; }

    [Authored("content")]
    public ContentType ContentType { get; set; }

    [Authored("multiline")]
    public bool IsMultiLine { get; set; }

    /// <summary>Whether the player can start typing as soon as the field appears, because its window is mainly for writing.</summary>
    [Authored("eager")]
    public bool IsEager { get; set; }

    public string Text
    {
        get => _editor.Text;
        set => SetText(Clean(value ?? ""));
    }

    public bool IsFocused => Focused == this;

    /// <summary>
    /// Whether the player types with the on-screen keyboard. The field then stays active while the focus is on those keys.
    /// </summary>
    public bool UsesScreenKeys { get; set; }

    /// <summary>Whether the player has finished a text with Enter in this frame.</summary>
    public static bool WasSubmitted => _submittedIn == Host.Current.Clock.Frame;

    /// <summary>
    /// Whether a window that appeared over the field has ended the input. The player may still press the Enter or the button that was
    /// meant for the text.
    /// </summary>
    internal static bool WasInterrupted { get; set; }

    /// <summary>The letter before the cursor, or null.</summary>
    public char? LastLetter => _editor is { SelectionLength: 0, Caret: > 0 } ? Text[_editor.Caret - 1] : null;

    /// <summary>
    /// Returns whether the field needs this key. In the first and last line, Up and Down move the focus to another control instead.
    /// </summary>
    internal bool Keeps(Key key) => key switch
    {
        Key.Escape => false,
        Key.Up or Key.Down when _composition.Length == 0 => IsMultiLine && FindInNextLine(key == Key.Up ? 1 : -1) != null,
        _ => true,
    };

    /// <summary>Activates the field as soon as the mouse could reach it. A new window may need a moment for that.</summary>
    /// <param name="suggests">Whether the field contains a suggestion. Enter accepts it only after a second without this key.</param>
    public void TakeCursor(bool suggests = false) => (_wantsCursor, _suggests) = (true, suggests);

    /// <summary>Lets the player type in this field.</summary>
    public void Activate()
    {
        if (IsFocused || !IsActive || !Interactable)
            return;
        Focused?.Deactivate();
        (Focused, _activatedIn, WasInterrupted) = (this, Host.Clock.Frame, false);
        _blinkStart = Host.Clock.UnscaledTime;
        IsChosen = true;
        ShowText();
    }

    /// <summary>Lets the player type from the keyboard. In a field with one line, the first letter replaces the text.</summary>
    internal void StartTyping()
    {
        Activate();
        if (IsFocused && !IsMultiLine)
            SelectAll();
    }

    public void Deactivate()
    {
        if (!IsFocused)
            return;
        (Focused, UsesScreenKeys, _composition) = (null, false, "");
        // The selection isn't visible any more, so an emoticon must not replace it.
        _editor.Select(_editor.Caret, _editor.Caret);
        Host.Platform.StopTextInput();
        IsChosen = false;
        ShowText();
        // Not raised while the program quits. Comes last, because a listener may remove the field.
        if (!Host.IsQuitting)
            EditEnded?.Invoke(Text);
    }

    /// <summary>Ends the input although the player hasn't finished.</summary>
    internal void Interrupt()
    {
        if (!IsFocused)
            return;
        // With a game pad, the player writes only on the on-screen keyboard.
        var mayStillWrite = UsesScreenKeys || !Host.Input.UsesPad;
        Deactivate();
        WasInterrupted = mayStillWrite;
    }

    /// <summary>Ends the input in the same way as the Enter key.</summary>
    public void Submit()
    {
        _submittedIn = Host.Clock.Frame;
        Deactivate();
    }

    /// <summary>
    /// Selects the text, so that the player can type over it. If the player hasn't written it, the first click leaves it selected.
    /// </summary>
    public void SelectAll()
    {
        _editor.Select(0, Text.Length);
        ShowText();
    }

    /// <summary>Replaces the selected text, as if the player had typed this.</summary>
    public void Insert(string text)
    {
        text = Clean(text);
        // A refused character must not delete the selected text.
        if (text == "")
            return;
        if (CharacterLimit > 0)
            text = text[..Math.Clamp(CharacterLimit - Text.Length + _editor.SelectionLength, 0, text.Length)];
        if (_editor.Replace(text))
            TellChange();
    }

    /// <summary>Shows letters at the cursor that aren't part of the text yet.</summary>
    public void Compose(string letters)
    {
        (_composition, _caretInComposition) = (letters, letters.Length);
        ShowText();
    }

    /// <summary>Replaces the letter before the cursor. Does nothing if the new text is too long for the field.</summary>
    public void ReplaceLast(string text)
    {
        if (CharacterLimit > 0 && Text.Length - 1 + text.Length > CharacterLimit)
            return;
        _editor.Select(_editor.Caret - 1, _editor.Caret);
        Insert(text);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!Interactable)
            return;
        Activate();
        var at = GetCharacterAt(pointer.Position);
        // The first click leaves either the cursor here or an offered text selected.
        var isDoubleClick = Host.Clock.UnscaledTime - _pressedAt < DoubleClickTime
            && (_editor.SelectionLength == 0 ? _editor.Caret == at : _editor.SelectionLength == Text.Length);
        _pressedAt = Host.Clock.UnscaledTime;
        var staysSelected = _isOffered && _editor.SelectionLength == Text.Length;
        _isOffered = false;
        if (isDoubleClick)
            _editor.SelectWord(at);
        else if (!staysSelected)
            _editor.Select(Host.Input.IsShiftHeld ? _editor.Anchor : at, at);
        ShowText();
    }

    public virtual void OnPointerClick(PointerEvent pointer) { }

    public void OnBeginDrag(PointerEvent pointer)
    {
        // The press may have left the whole text selected.
        if (_editor.SelectionLength != Text.Length)
            return;
        var start = GetCharacterAt(pointer.PressPosition);
        _editor.Select(start, start);
    }

    public void OnDrag(PointerEvent pointer)
    {
        if (!IsFocused)
            return;
        _editor.Select(_editor.Anchor, GetCharacterAt(pointer.Position));
        ShowText();
    }

    public void OnSubmit()
    {
        Activate();
        UsesScreenKeys = IsFocused && Host.Input.UsesPad;
    }

    public bool OnCancel()
    {
        // Escape closes the window at once, unless the player would lose a text. Then the first press only ends the input.
        var keepsWindow = IsFocused && (_hasDraft || _composition.Length > 0 || UsesScreenKeys);
        Deactivate();
        return keepsWindow;
    }

    public override void OnDeselect()
    {
        if (!UsesScreenKeys)
            Deactivate();
    }

    public void Update()
    {
        if (_wantsCursor && FocusStop.Of(Object) != null)
        {
            _wantsCursor = false;
            EventSystem.Current?.Select(Object);
            StartTyping();
            _heedsEnterFrom = _suggests ? Host.Clock.UnscaledTime + TimeToRead : 0;
        }
        // The field may be disabled while the player is typing.
        if (!Interactable)
            Interrupt();
        AwaitText(!IsFocused && Interactable && Host.Input.Device == Device.Keys
            && EventSystem.Current is { ShowsFocus: true, UsesKeys: true } events && events.Selected == Object);
        if (!IsFocused)
            return;
        // The Enter that has activated the field must not also end the input.
        foreach (var input in Host.Input.Events)
            if (_activatedIn != Host.Clock.Frame || input is not KeyEvent { Key: Key.Return or Key.KeypadEnter })
                Process(input);
        // The layout may change the width of the field after the cursor was placed.
        if (_label.IsAlive() && _caretShownFor != _label.Rect.Size)
            ShowCaret();
        _caret?.Object.ActiveSelf = IsFocused && (Host.Clock.UnscaledTime - _blinkStart) % (2 * BlinkTime) < BlinkTime;
    }

    /// <summary>While the focus ring is on the field, the player can start to type at once. Without this call, no letters would arrive.</summary>
    private void AwaitText(bool isDue)
    {
        if (isDue && !_awaitsText)
            TellPlatform(Rect);
        else if (!isDue && _awaitsText && Focused == null)
            Host.Platform.StopTextInput();
        _awaitsText = isDue;
    }

    /// <summary>Removes characters that the field doesn't allow.</summary>
    protected virtual string Clean(string text)
    {
        if (!IsMultiLine)
            text = text.ReplaceLineEndings(" ");
        return ContentType switch
        {
            ContentType.Number => string.Concat(text.Where(char.IsAsciiDigit)),
            ContentType.Name => string.Concat(text.Where(static letter => !char.IsWhiteSpace(letter))),
            _ => text,
        };
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        _wantsCursor |= IsEager;
    }

    protected override void OnDisable()
    {
        _wantsCursor = false;
        AwaitText(false);
        Interrupt();
        base.OnDisable();
    }

    private void SetText(string text)
    {
        if (_editor.Text == text)
            return;
        _editor.Text = text;
        // If the last text was long, the label may still be scrolled to its end.
        if (!IsFocused && _home is { } home)
            _label!.Rect.AnchoredPosition = home;
        TellChange();
        (_isOffered, _hasDraft) = (true, _hasDraft && IsFocused);
    }

    private void TellChange()
    {
        (_isOffered, _hasDraft) = (false, Text.Length > 0);
        _blinkStart = Host.Clock.UnscaledTime;
        ShowText();
        TextChanged?.Invoke(Text);
    }

    private void Process(InputEvent input)
    {
        switch (input)
        {
            case TextEvent text:
                _composition = "";
                Insert(text.Text);
                break;
            case CompositionEvent composition:
                (_composition, _caretInComposition) = (composition.Text, composition.Caret);
                ShowText();
                break;
            case KeyEvent { Key: Key.Return or Key.KeypadEnter, IsRepeat: true } when !IsMultiLine:
                break;
            // The player may go on pressing Enter for what was there before the window. That must not accept the suggested text.
            case KeyEvent { Key: Key.Return or Key.KeypadEnter, IsDown: true }
                when _isOffered && Host.Clock.UnscaledTime < _heedsEnterFrom:
                _heedsEnterFrom = Host.Clock.UnscaledTime + TimeToRead;
                break;
            case KeyEvent { IsDown: true } key when _composition.Length == 0:
                Press(key.Key, key.WithShift, key.WithControl);
                break;
        }
    }

    /// <summary>Changes the text or the selection in the same way as this key.</summary>
    public void Press(Key key, bool isShift = false, bool isControl = false)
    {
        switch (key)
        {
            case Key.Left or Key.Right:
                _editor.Move(key == Key.Left ? -1 : 1, isControl, isShift);
                break;
            case Key.Up or Key.Down when IsMultiLine:
                MoveLine(key == Key.Up ? 1 : -1, isShift);
                break;
            case Key.Home or Key.End:
                var target = key == Key.Home ? 0 : Text.Length;
                _editor.Select(isShift ? _editor.Anchor : target, target);
                break;
            case Key.Backspace or Key.Delete:
                if (_editor.Delete(key == Key.Delete, isControl))
                    TellChange();
                return;
            case Key.A when isControl:
                _editor.Select(0, Text.Length);
                break;
            case Key.C or Key.X when isControl && ContentType != ContentType.Password:
                Copy(cuts: key == Key.X);
                break;
            case Key.V when isControl:
                Insert(Host.Platform.Clipboard);
                return;
            case Key.Return or Key.KeypadEnter when IsMultiLine && !isControl:
                Insert("\n");
                return;
            case Key.Return or Key.KeypadEnter:
                Submit();
                return;
            default:
                return;
        }
        _blinkStart = Host.Clock.UnscaledTime;
        ShowText();
    }

    private void Copy(bool cuts)
    {
        if (_editor.SelectionLength == 0)
            return;
        Host.Platform.Clipboard = _editor.SelectedText;
        if (cuts && _editor.Replace(""))
            TellChange();
    }

    private void MoveLine(int step, bool selects)
    {
        if (FindInNextLine(step) is { } target)
            _editor.Select(selects ? _editor.Anchor : target, target);
    }

    /// <summary>Returns the position above or below the cursor, or null in the first or last line.</summary>
    private int? FindInNextLine(int step)
    {
        if (_label?.GetLayout() is not { } layout)
            return null;
        var caret = layout.CaretAt(_editor.Caret);
        var target = caret.Center + new Vector2(0, step * caret.Height);
        return target.Y > 0 || target.Y < -layout.Size.Y ? null : layout.CharacterAt(target);
    }

    private int GetCharacterAt(Vector2 worldPoint)
    {
        if (_label == null)
            return 0;
        var layout = _label.GetLayout();
        return layout.CharacterAt(_label.Rect.ToLocal(worldPoint) - layout.PlaceIn(_label.Rect.Rect));
    }

    private void ShowText()
    {
        if (_label == null)
            return;
        _label.RichText = false;
        if (IsMultiLine)
            (_label.Wraps, _label.Align) = (true, TextAlign.TopLeft);
        var text = Text.Insert(Math.Min(_editor.Caret, Text.Length), _composition);
        _label.Text = ContentType == ContentType.Password ? new string('*', text.Length) : text;
        if (Placeholder.IsAlive())
            Placeholder.Object.ActiveSelf = text.Length == 0;
        ShowCaret();
    }

    private void ShowCaret()
    {
        if (!IsFocused)
        {
            _caret?.Object.ActiveSelf = false;
            _marks?.Clear();
            return;
        }
        if (_caret == null)
            CreateMarks();
        _caretShownFor = _label!.Rect.Size;
        var layout = _label.GetLayout();
        var corner = layout.PlaceIn(_label.Rect.Rect);
        var caret = layout.CaretAt(_editor.Caret + Math.Min(_caretInComposition, _composition.Length));
        KeepInView(new Rect(corner.X, corner.Y - layout.Size.Y, layout.Size.X, layout.Size.Y), caret.Min + corner, caret.Max + corner);
        corner = layout.PlaceIn(_label.Rect.Rect);
        var rect = _caret!.Rect;
        rect.SizeDelta = new Vector2(2.6f, caret.Height * 0.95f);
        rect.LocalPosition = new Vector3(corner + caret.Center, 0);
        _marks!.Show(layout, corner, Math.Min(_editor.Anchor, _editor.Caret), Math.Max(_editor.Anchor, _editor.Caret));
        TellPlatform(rect);
    }

    /// <summary>Scrolls a long text so that the cursor is visible and there is no empty space at the end.</summary>
    private void KeepInView(Rect text, Vector2 caretStart, Vector2 caretEnd)
    {
        if (_label!.Rect.Parent is not { } window)
            return;
        var (rect, view, axis) = (_label.Rect, window.Rect.Grow(-2), IsMultiLine ? 1 : 0);
        var place = _home ??= rect.AnchoredPosition;
        var shift = rect.AnchoredPosition[axis] - place[axis];
        // The position of the label if it weren't scrolled.
        var home = (axis == 0 ? rect.Transform.Position.X : rect.Transform.Position.Y) - shift;
        if (text.Size[axis] > view.Size[axis])
        {
            shift = Math.Min(Math.Max(shift, view.Min[axis] - home - caretStart[axis]), view.Max[axis] - home - caretEnd[axis]);
            place[axis] += Math.Min(Math.Max(shift, view.Max[axis] - home - text.Max[axis]), view.Min[axis] - home - text.Min[axis]);
        }
        rect.AnchoredPosition = place;
    }

    private void CreateMarks()
    {
        _marks = UiRect.Create("Selection", _label!.Object).Fill().Object.Add<TextMarks>();
        _marks.Color = new Color(0.18f, 0.72f, 0.94f, 0.35f);
        _caret = UiRect.Create("Caret", _label.Object).Object.Add<Image>();
        _caret.Color = Color.Parse("#1577C9");
    }

    private void TellPlatform(UiRect caret)
    {
        var place = (new Vector2(caret.WorldPosition.X, caret.WorldPosition.Y - caret.Height / 2) + Host.Screen.CanvasSize / 2) * Host.Screen.CanvasScale;
        Host.Platform.StartTextInput(place + new Vector2(Host.Screen.View.X, Host.Screen.View.Y), caret.Height * Host.Screen.CanvasScale);
    }
}

/// <summary>Draws the background of the selected text.</summary>
internal sealed class TextMarks : Graphic
{
    private readonly List<Rect> _areas = [];

    public void Clear()
    {
        if (_areas.Count > 0)
            MarkDirty();
        _areas.Clear();
    }

    public void Show(TextLayout layout, Vector2 corner, int start, int end)
    {
        Clear();
        foreach (var line in layout.Lines)
        {
            var (from, to) = (Math.Max(start, line.Start), Math.Min(end, line.End));
            if (to <= from)
                continue;
            var left = layout.CaretAt(from).X;
            var right = to == line.End ? line.Area.Right : layout.CaretAt(to).X;
            _areas.Add(new Rect(corner.X + left, corner.Y + line.Area.Y, right - left, line.Area.Height));
            MarkDirty();
        }
    }

    protected override void Build(UiMesh mesh)
    {
        foreach (var area in _areas)
            mesh.AddQuad(null, area, new Rect(0, 0, 1, 1), Color);
    }
}
