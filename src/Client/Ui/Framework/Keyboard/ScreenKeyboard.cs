using System.Numerics;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The on-screen keyboard, for writing without real keys. It opens when the player confirms a text field with a gamepad, or clicks the
/// small button in the field. It appears in the half of the view where it doesn't cover the field.
/// </summary>
public sealed class ScreenKeyboard : Component, IUpdate, ICancel
{
    private const float Margin = 8, OpenerWidth = 34;
    private const int WordsPerPage = 9;
    private const UISlotType Slot = UISlotType.kGlobal_ScreenKeyboard, Opener = UISlotType.kGlobal_ScreenKeyboardOpener;

    private static readonly (PadButton Button, Action<ScreenKeyboard> Act)[] Shortcuts =
    [
        (PadButton.West, static keys => keys.Delete()), (PadButton.North, static keys => keys.Write(' ')),
        (PadButton.LeftShoulder, static keys => keys.Shift()), (PadButton.Start, static keys => keys.Finish()),
    ];

    private InputField? _field;
    private ProxyData_ScreenKeyboard? _view;
    private KeyLayout[] _layouts = [];
    private int _layout;

    /// <summary>The text area of a field that is narrower for now, to make room for the small button.</summary>
    private UiRect? _narrowed;

    private bool _isShifted, _showsSigns;

    /// <summary>Whether the last key wrote the letter before the cursor. Only then can the next key be combined with that letter.</summary>
    private bool _isJoining;

    // The letters of a Chinese word that the player is spelling. Meanwhile the first row of keys shows the matching words, and its last key
    // turns the page.
    private string _spelling = "";
    private List<Pinyin.Entry> _words = [];
    private int _page;
    private (string File, Pinyin Words)? _dictionary;

    private KeyLayout Layout => _showsSigns ? KeyLayout.Signs : _layouts[_layout % _layouts.Length];

    public void Update()
    {
        // Scenes of the Lab may have an interface without slots.
        if (KivUIs.Instance.GetSlotFromAllBones(Slot) == null)
            return;
        var field = InputField.Focused;
        // The player types on a real keyboard, so the one on the screen isn't needed.
        if (Host.Input.Device == Device.Keys)
            field?.UsesScreenKeys = false;
        var wanted = field is { UsesScreenKeys: true } ? field : null;
        if (wanted != _field)
        {
            Close();
            if (wanted != null)
                Open(wanted);
        }
        Offer(field is { UsesScreenKeys: false } && Host.Input.Device == Device.Mouse && FocusStop.Of(field.Object) != null ? field : null);
        if (_view is not { } view)
            return;
        view.ShowsPad.Value = Host.Input.UsesPad;
        // The window may get another shape while the keyboard is open.
        Place(_field!);
        foreach (var (button, act) in Shortcuts)
            if (_view != null && Host.Input.Pads.Any(pad => pad.WasPressed(button)))
                act(this);
    }

    public bool OnCancel()
    {
        _field?.Deactivate();
        return _field != null;
    }

    protected override void OnStart() => EventSystem.Current!.Pressing += OnPressing;

    private static UiRect? GetPlate(UISlotType slot) => KivUIs.Instance.GetSlotFromAllBones(slot)?.Object.FindName("Plate")?.Get<UiRect>();

    /// <summary>
    /// Shows the small button while the player uses only the mouse. The text area of a single-line field becomes narrower, so that the
    /// button covers no text.
    /// </summary>
    private void Offer(InputField? field)
    {
        var line = field is { IsMultiLine: false } ? field.TextComponent?.Rect.Parent : null;
        if (line != _narrowed)
        {
            if (_narrowed.IsAlive())
                _narrowed.OffsetMax += new Vector2(OpenerWidth, 0);
            line?.OffsetMax -= new Vector2(OpenerWidth, 0);
            _narrowed = line;
        }
        if (field == null)
        {
            if (KivUIs.Instance.GetSlotStatus(Opener) != UISlotStatus.kUnloaded)
                KivUIs.Instance.UnloadUI(Opener);
            return;
        }
        if (KivUIs.Instance.GetSlotStatus(Opener) == UISlotStatus.kUnloaded)
            KivUIs.Instance.Open<ProxyData_ScreenKeyboardOpener>(Opener);
        var (area, plate) = (field.Rect.GetWorldArea(), GetPlate(Opener)!);
        plate.WorldPosition = new(area.Right - plate.Width / 2 - 3, field.IsMultiLine ? area.Top + plate.Height / 2 + 2 : area.Center.Y, 0);
        // While the window of the field fades in, the button does so too.
        plate.Object.GetOrAdd<Fade>().Alpha = Fade.GetAlphaOf(field.Object);
    }

    /// <summary>A click on the on-screen keyboard continues the input. A click anywhere else ends it.</summary>
    private void OnPressing(PointerEvent pointer)
    {
        if (InputField.Focused is not { } field)
            return;
        if (pointer.Hit?.FindAbove<UISlot>()?.SlotType is Slot or Opener)
            field.UsesScreenKeys = true;
        else if (pointer.Hit?.IsBelow(field.Object) != true)
            field.Deactivate();
    }

    private void Open(InputField field)
    {
        _field = field;
        _layouts = KeyLayout.For(field.ContentType);
        _isShifted = false;
        _showsSigns = false;
        _isJoining = false;
        _spelling = "";
        var view = _view = KivUIs.Instance.Open<ProxyData_ScreenKeyboard>(Slot);
        for (var row = 0; row < view.Rows.Length; row++)
            for (var key = 0; key < view.Rows[row].Keys.Length; key++)
            {
                var (atRow, atKey) = (row, key);
                view.Rows[row].Keys[key].Press.Value = () => Press(atRow, atKey);
            }
        view.Shift.Value = Shift;
        view.Signs.Value = ChangeSigns;
        view.Language.Value = ChangeLanguage;
        view.Space.Value = () => Write(' ');
        view.Delete.Value = Delete;
        view.NewLine.Value = () => Press(Key.Return);
        view.Done.Value = Finish;
        (view.Left.Value, view.Right.Value) = (() => Press(Key.Left), () => Press(Key.Right));
        view.HasLetters.Value = field.ContentType != ContentType.Number;
        view.HasSigns.Value = field.ContentType == ContentType.Standard;
        view.HasLanguages.Value = _layouts.Length > 1;
        view.HasLines.Value = field.IsMultiLine;
        Show();
        if (EventSystem.Current is { ShowsFocus: true } events)
            events.Select(GetPlate(Slot)!.Object.FindName(field.ContentType == ContentType.Number ? "Key_1_1" : "Key_2_4"));
    }

    /// <summary>Places the keyboard at the lower edge of the view, or at the upper edge if it would cover the field.</summary>
    private void Place(InputField field)
    {
        var plate = GetPlate(Slot)!;
        var edge = (Host.Screen.CanvasSize.Y - plate.Height) / 2 - Margin;
        var coversField = field.Rect.GetWorldArea().Bottom < -edge + plate.Height / 2;
        plate.WorldPosition = new(0, coversField ? edge : -edge, 0);
    }

    private void Close()
    {
        if (_view == null)
            return;
        var field = _field;
        (_field, _view) = (null, null);
        // Removes the unfinished letters from the field. They would otherwise stay there when the player continues on a real keyboard.
        if (_spelling != "" && field is { IsFocused: true })
            field.Compose("");
        KivUIs.Instance.UnloadUI(Slot);
        if (EventSystem.Current is { ShowsFocus: true, Selected: null } events && field.IsAlive() && field.IsActive)
            events.Select(field.Object);
    }

    private void Show()
    {
        for (var row = 0; row < KeyLayout.MostRows; row++)
            for (var key = 0; key < KeyLayout.MostKeys; key++)
            {
                var (view, text) = (_view!.Rows[row].Keys[key], _spelling != "" && row == 0 ? GetWord(key) : $"{GetLetter(row, key)}");
                view.Shown.Value = text != "";
                view.Letter.Value = text;
            }
        _view!.IsShifted.Value = _isShifted;
        _view.SignsText.Value = _showsSigns ? "ABC" : "?!#";
    }

    private void Press(int row, int key)
    {
        if (_spelling == "" || row > 0)
            Write(GetLetter(row, key)!.Value);
        else if (key < WordsPerPage)
            Choose(_page * WordsPerPage + key);
        else
        {
            _page = (_page + 1) * WordsPerPage < _words.Count ? _page + 1 : 0;
            Show();
        }
    }

    /// <summary>Returns the letter of a key, or null if there is no key here. For names there are only letters and digits.</summary>
    private char? GetLetter(int row, int key) => Layout.GetLetter(row, key, _isShifted) is { } letter
        && (_field!.ContentType != ContentType.Name || !(char.IsPunctuation(letter) || char.IsSymbol(letter))) ? letter : null;

    private string GetWord(int key) => key < WordsPerPage ? _words.ElementAtOrDefault(_page * WordsPerPage + key).Word ?? ""
        : key == WordsPerPage && _words.Count > WordsPerPage ? "…" : "";

    private void Spell(string letters)
    {
        if (Layout.Words is { } file && _dictionary?.File != file)
            _dictionary = (file, new Pinyin(JOVResources.Load<TextResource>(file)!.Text));
        (_spelling, _page) = (letters, 0);
        _words = letters == "" ? [] : _dictionary!.Value.Words.Find(letters);
        _field!.Compose(letters);
        Show();
    }

    /// <summary>Writes a word. The letters that don't belong to it begin the next word.</summary>
    private void Choose(int index)
    {
        var (word, spelling) = _words[index];
        var rest = _spelling[Math.Min(spelling.Length, _spelling.Length)..];
        Spell("");
        _field!.Insert(word);
        if (rest != "")
            Spell(rest);
    }

    /// <summary>Writes the first suggested word for all remaining letters.</summary>
    private void EndSpelling()
    {
        while (_spelling != "")
            Choose(0);
    }

    private void Write(char letter)
    {
        if (_field is not { } field)
            return;
        if (Layout.Words != null && char.IsAsciiLetterLower(letter))
        {
            Spell(_spelling + letter);
            return;
        }
        var endsWord = _spelling != "" && letter == ' ';
        EndSpelling();
        if (endsWord || (letter == ' ' && !_view!.HasSigns))
            return;
        var joined = _isJoining && field.LastLetter is { } last ? Layout.Join?.Invoke(last, letter) : null;
        if (joined != null)
            field.ReplaceLast(joined);
        else if (!Accents.Tones.Contains(letter))
            field.Insert($"{letter}");
        _isJoining = true;
        if (_isShifted)
            Shift();
    }

    private void Delete()
    {
        if (_spelling != "")
            Spell(_spelling[..^1]);
        else if (_isJoining && Layout.Join == Hangul.Join && _field?.LastLetter is { } last && Hangul.TakeBack(last) is { Length: > 0 } rest)
            _field.ReplaceLast(rest);
        else
            Press(Key.Backspace);
    }

    private void Press(Key key)
    {
        EndSpelling();
        _isJoining = false;
        _field?.Press(key);
    }

    private void Shift()
    {
        _isShifted = !_isShifted;
        Show();
    }

    private void ChangeSigns()
    {
        EndSpelling();
        (_showsSigns, _isShifted) = (!_showsSigns, false);
        Show();
    }

    private void ChangeLanguage()
    {
        EndSpelling();
        (_layout, _showsSigns, _isJoining) = (_layout + 1, false, false);
        Show();
    }

    private void Finish()
    {
        EndSpelling();
        _field?.Submit();
    }
}
