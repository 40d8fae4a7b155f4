/*
 * Holds what the on-screen keyboard displays and the actions behind its buttons. ScreenKeyboard
 * attaches the actions when it opens, and rewrites the key texts after each change of layout,
 * shift or spelled word.
 */
namespace Kiv.Client.Ui;

public sealed class ProxyData_ScreenKeyboard : ProxyData
{
    [FieldCapacity(KeyLayout.MostRows)] public readonly RowOfKeys[] Rows = Populate<RowOfKeys>(KeyLayout.MostRows);
    public readonly ButtonField Shift = new();
    public readonly BoolField IsShifted = new();
    public readonly ButtonField Signs = new();
    public readonly StringField SignsText = new();
    public readonly ButtonField Language = new();
    public readonly ButtonField Space = new();
    public readonly ButtonField Left = new();
    public readonly ButtonField Right = new();
    public readonly ButtonField Delete = new();
    public readonly ButtonField NewLine = new();
    public readonly ButtonField Done = new();
    public readonly BoolField HasLetters = new();
    /// <summary>
    /// True only for standard fields. Writing reads it too: while it is false, a typed space isn't
    /// inserted.
    /// </summary>
    public readonly BoolField HasSigns = new();
    public readonly BoolField HasLanguages = new();
    public readonly BoolField HasLines = new();

    /// <summary>Whether the keys show which gamepad buttons do the same.</summary>
    public readonly BoolField ShowsPad = new();

    public sealed class RowOfKeys
    {
        [FieldCapacity(KeyLayout.MostKeys)] public readonly LetterKey[] Keys = Populate<LetterKey>(KeyLayout.MostKeys);
    }

    public sealed class LetterKey
    {
        public readonly BoolField Shown = new();
        /// <summary>
        /// One letter, or in the first row a suggested word or "…" during spelling. Empty text
        /// hides the key.
        /// </summary>
        public readonly StringField Letter = new();
        /// <summary>
        /// Bound to the key's row and position, so it stays valid when the letter changes.
        /// </summary>
        public readonly ButtonField Press = new();
    }
}

/// <summary>The small button beside a text field that opens the on-screen keyboard.</summary>
public sealed class ProxyData_ScreenKeyboardOpener : ProxyData;
