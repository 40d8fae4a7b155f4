namespace Kiv.Engine.Ui;

/// <summary>A text with a cursor and a selection. It changes them as the keys of a text field do.</summary>
internal sealed class TextEditor
{
    private string _text = "";

    public string Text
    {
        get => _text;
        set
        {
            _text = value;
            Select(value.Length, value.Length);
        }
    }

    public int Caret { get; private set; }

    /// <summary>The other end of the selection. If nothing is selected, it is at the cursor.</summary>
    public int Anchor { get; private set; }

    public int SelectionLength => Math.Abs(Caret - Anchor);
    public string SelectedText => _text.Substring(Math.Min(Caret, Anchor), SelectionLength);

    public void Select(int anchor, int caret)
    {
        Anchor = Math.Clamp(anchor, 0, _text.Length);
        Caret = Math.Clamp(caret, 0, _text.Length);
    }

    /// <summary>Selects the word around this position.</summary>
    public void SelectWord(int at)
    {
        Select(at, at);
        while (IsInside(Anchor, -1) && !char.IsWhiteSpace(Next(Anchor, -1)))
            Anchor--;
        while (IsInside(Caret, 1) && !char.IsWhiteSpace(Next(Caret, 1)))
            Caret++;
    }

    /// <summary>Returns whether the text has changed.</summary>
    public bool Replace(string text)
    {
        if (text.Length == 0 && SelectionLength == 0)
            return false;
        var start = Math.Min(Caret, Anchor);
        _text = string.Concat(_text.AsSpan(0, start), text, _text.AsSpan(start + SelectionLength));
        Select(start + text.Length, start + text.Length);
        return true;
    }

    public bool Delete(bool forward, bool wholeWord)
    {
        if (SelectionLength == 0)
            Caret = Step(forward ? 1 : -1, wholeWord);
        return Replace("");
    }

    public void Move(int direction, bool wholeWord, bool selects)
    {
        // Without Shift, an arrow key removes the selection and moves the cursor to the end of it on that side.
        var target = !selects && SelectionLength > 0 && !wholeWord
            ? direction < 0 ? Math.Min(Caret, Anchor) : Math.Max(Caret, Anchor)
            : Step(direction, wholeWord);
        Select(selects ? Anchor : target, target);
    }

    private int Step(int direction, bool wholeWord)
    {
        var at = Caret;
        if (!wholeWord)
            return Math.Clamp(at + direction, 0, _text.Length);
        while (IsInside(at, direction) && char.IsWhiteSpace(Next(at, direction)))
            at += direction;
        while (IsInside(at, direction) && !char.IsWhiteSpace(Next(at, direction)))
            at += direction;
        return at;
    }

    private bool IsInside(int at, int direction) => direction < 0 ? at > 0 : at < _text.Length;

    private char Next(int at, int direction) => _text[direction < 0 ? at - 1 : at];
}
