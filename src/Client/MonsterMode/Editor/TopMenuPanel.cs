/*
 * Fills the lists of the menu and connects its buttons to the editor. Each list belongs to a
 * Picker, which remembers the chosen row, and the buttons read these choices only when pressed.
 * Show must run before the menu is used for loading, because it reads the map names from the
 * folder and fills the chapters and stages. Choosing a chapter fills the stages again, using the
 * two parts into which Split divides a name.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The menu that creates, loads and saves maps, and starts any stage of the game. It keeps the author's choices while it is hidden.
/// </summary>
public sealed class TopMenuPanel
{
    /// <summary>The chapter for maps whose names contain no chapter.</summary>
    private const string NoChapter = "other";

    private readonly ProxyData_MapEditorMenu _view = KivUIs.Instance.Open<ProxyData_MapEditorMenu>(UISlotType.kMMEditor_Menu);
    private readonly Picker<string> _chapter, _name;
    private readonly Picker<MMPlayerCharacterTable.MMPlayerCharacterData> _hero;
    private readonly Picker<int> _strength;
    private readonly MapEditor _editor;

    public TopMenuPanel(MapEditor editor)
    {
        _editor = editor;
        var theme = new Picker<string>(_view.Themes, static name => I18N.Get($"MM_EDITOR:WORD_{name.ToUpperInvariant()}"))
            .Offer(["forest", "village", "cookie"]);
        // The second argument of Range is a count, so this offers 10 to 30 columns; the rows below
        // are 9, 11 and so on up to 19.
        var cols = new Picker<int>(_view.Cols).Offer(Enumerable.Range(10, 21));
        // The number of rows is odd, because the way out is in the middle row.
        var rows = new Picker<int>(_view.Rows).Offer(Enumerable.Range(9, 12).Where(int.IsOddInteger));
        var test = new Picker<MMStagesTable.MMStagesData>(_view.TestStages,
            static row => I18N.Format("MM_EDITOR:WORD_TEST_STAGE", row.ID, row.ChapterID, row.StageNo))
            .Offer(MMStagesTable.Get()!.Rows);
        _hero = new Picker<MMPlayerCharacterTable.MMPlayerCharacterData>(_view.Heroes, static row => I18N.Get(row.NameKey))
            .Offer(MMPlayerCharacterTable.Get()!.Rows);
        _strength = new Picker<int>(_view.Strengths, static percent => I18N.Format("MM_EDITOR:WORD_STRENGTH", percent))
            .Offer([100, 150, 200, 300, 500, 800]);
        // Shows only the part after the chapter, while the chosen value stays the full name that
        // loading needs.
        _name = new(_view.Stages, name => Split(name).Stage);
        _chapter = new(_view.Chapters, static name => name == NoChapter ? I18N.Get("MM_EDITOR:WORD_OTHER") : name, changed: () => ListStages(null));
        _view.CloseButton.Value = Hide;
        _view.NewButton.Value = Closing(() => editor.New(theme.Chosen!, cols.Chosen, rows.Chosen));
        _view.SaveButton.Value = Closing(editor.Save);
        _view.SaveAsButton.Value = Closing(() => editor.SaveAs(_view.NewFilename.Value.Trim()));
        // Does not close the menu itself. The trial hides it once it starts, so it stays open if
        // the author's map can't be loaded.
        _view.StartTestStageButton.Value = () => editor.PlayStage(test.Chosen!);
        _view.LoadButton.Value = () =>
        {
            // Stays open if no map is chosen or the loading fails, so that another can be picked.
            if (_name.Chosen is { } name && editor.Load(name))
                Hide();
        };
    }

    /// <summary>The hero for trials, and the strength that equipment would give them.</summary>
    public MMGameLauncher.StConfig Hero => new() { CharacterID = _hero.Chosen!.ID, Strength = _strength.Chosen };

    /// <summary>
    /// Splits at the first underscore only: forest_2_a gives forest and 2_a. A name without two
    /// non-empty parts, such as cave or _cave, goes whole under NoChapter.
    /// </summary>
    public static (string Chapter, string Stage) Split(string name) =>
        name.Split('_', 2, StringSplitOptions.RemoveEmptyEntries) is [var chapter, var stage] ? (chapter, stage) : (NoChapter, name);

    public void Show()
    {
        var name = _editor.Filename;
        _view.IsEditing.Value = name != null;
        _view.Filename.Value = _view.NewFilename.Value = name ?? "";
        // Offer doesn't call the changed callback, so the stages are listed separately, and only
        // after the chapter is chosen, because they are filtered by it. Without an open map, the
        // earlier choices stay if they still exist.
        _chapter.Offer(_editor.Folder.Names.Select(one => Split(one).Chapter).Distinct(), name == null ? null : Split(name).Chapter);
        ListStages(name);
        KivUIs.Instance.ActivateSlot(UISlotType.kMMEditor_Menu);
    }

    public static void Hide() => KivUIs.Instance.InactivateSlot(UISlotType.kMMEditor_Menu);

    /// <summary>
    /// Combined delegates run from left to right, so the menu is hidden before the action shows the
    /// map or a message.
    /// </summary>
    private static Action Closing(Action then) => Hide + then;

    private void ListStages(string? wanted) => _name.Offer(_editor.Folder.Names.Where(name => Split(name).Chapter == _chapter.Chosen), wanted);

    /// <summary>A list with one chosen row.</summary>
    private sealed class Picker<T>(ProxyData.ItemDataListField list, Func<T, string>? label = null, Action? changed = null)
    {
        public T? Chosen { get; private set; }

        /// <summary>Fills the list. Chooses the wanted row, or else the one that was chosen before, or else the first.</summary>
        public Picker<T> Offer(IEnumerable<T> options, T? wanted = default)
        {
            var all = options.ToList();
            // When no row is wanted, T's default is looked up first. For numbers that is 0, so a
            // list containing 0 would choose it instead of keeping the earlier choice; the number
            // lists here have no 0. An empty list leaves the default.
            Chosen = all.Contains(wanted!) ? wanted : all.Contains(Chosen!) ? Chosen : all.FirstOrDefault();
            // The rows are made anew each time, since each holds its own selected mark.
            list.Value = [.. all.Select(option => new SimpleFilterScrollItemData
            {
                NameText = label?.Invoke(option) ?? $"{option}", Selected = Equals(option, Chosen), OnSelected = _ => Choose(all, option),
            })];
            return this;
        }

        private void Choose(List<T> all, T option)
        {
            // Offer comes first because the callback reads Chosen: the stages are filtered by the
            // new chapter.
            Offer(all, option);
            changed?.Invoke();
        }
    }
}

public sealed class ProxyData_MapEditorMenu : ProxyData
{
    public readonly ItemDataListField Themes = new(), Cols = new(), Rows = new(), Chapters = new(), Stages = new();
    public readonly ItemDataListField TestStages = new(), Heroes = new(), Strengths = new();
    public readonly ButtonField NewButton = new(), LoadButton = new(), SaveButton = new(), SaveAsButton = new(), CloseButton = new();
    public readonly ButtonField StartTestStageButton = new();
    public readonly BoolField IsEditing = new();
    public readonly StringField Filename = new();
    public readonly InputField NewFilename = new();
}
