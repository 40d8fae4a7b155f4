/*
 * Fills the training screen: categories with their progress, the trainings of one category, and
 * the detail of one training. Open binds the view and chooses a category and training from kept
 * parameters, from a lobby request or by default. From there SelectCategory leads to SelectEntry,
 * which rebuilds both lists and passes the selected row to ShowDetail. The category, training and
 * scroll position live in fields, which Remember packs into Parameters, so that Open can restore
 * them. The view must be bound before anything is selected, because the selecting methods write
 * straight into it.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;

namespace Kiv.Client.Growth;

/// <summary>
/// Lists the trainings by category and starts them. When it opens, it also reports the trainings that the player has completed since.
/// </summary>
[LobbyScreen(ELobbyScreen.kTrainingMenu)]
public sealed class StageImplTrainingMenu() : GrowthScreen(UISlotType.kTrainingMenu_Main), ITrainingProgress
{
    /// <summary>
    /// Compared with CategoryID. The first also decides which table a row's ReferenceKey points
    /// into, see IsInVersion.
    /// </summary>
    private const int ModeCategory = 1, SuperSkillCategory = 2;

    private ProxyData_TrainingMenuUI _view = null!;
    private int _categoryId, _entryId;
    private float _scrollPosition;

    /// <summary>The trainings that are released and that this client can play.</summary>
    internal static IEnumerable<TrainingMenuTable.TrainingMenuData> Offered => TrainingMenuTable.Get()!.Rows
        .Where(row => row.CategoryID != 0 && IsInVersion(row) && Tutorial.All.Contains((ETutorialType)row.TutorialID)).OrderBy(row => row.OrderInCategory);

    /// <summary>
    /// Offered is a query that runs anew at each use, so both numbers follow the present state of
    /// the tables and of the player's progress.
    /// </summary>
    public (int Cleared, int Total) CountTrainings() => (Offered.Count(IsCleared), Offered.Count());

    public override void Open(StageContext? context)
    {
        base.Open(context);
        _view = ShowView<ProxyData_TrainingMenuUI>("TRAINING:WORD_TRAINING_GROUND", StageImplEncyclopedia.EPage.kPractice);
        _view.ButtonIndivisualTraining.Value = () => Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenTrainingGround);
        // Both buttons start whatever _entryId holds when pressed, so a new selection needs no new
        // handler.
        _view.ButtonDoTraining1.Value = _view.ButtonDoTraining2.Value = RunTraining;
        _view.TrainingEntryItems.OnScrollPosChanged = (position, _) => _scrollPosition = position;
        // Stays null if the request names no training that the table knows; the choice below then
        // falls back to a category.
        var wanted = TrainingMenuTable.GetTableRow(context is LobbyRequest { Args: TrainingRoomCommandArgs args } ? args.TrainingId : 0);
        var isForSuperSkills = context is LobbyRequest { Command: ELobbyCommandType.kOpenTrainingRoomSuperSkill };
        if (context is Parameters kept)
        {
            SelectCategory(kept.SelectedCategoryID, kept.SelectedEntryID);
            // Must follow SelectCategory, which jumps to the selected training and would otherwise
            // undo the restored position.
            _view.TrainingEntryItems.ScrollPosition(kept.ScrollPosition);
        }
        else
        {
            // The category of the wanted training goes first, then the one for super skills if the
            // command asks for it, then the first in the table. A plain opening thus gives the
            // first category and, with a null id, its first training.
            SelectCategory(wanted?.CategoryID ?? (isForSuperSkills ? SuperSkillCategory : TrainingMenuCategoriesTable.Get()!.Rows.First().ID), wanted?.ID);
        }
        // Comes last, because the routine selects _entryId again and so needs the view and a
        // selection.
        RunWhileOpen(SettleClearedTrainings());
    }

    /// <summary>
    /// Progress is kept by tutorial, so this asks with TutorialID and not with the training's own
    /// ID.
    /// </summary>
    internal static bool IsCleared(TrainingMenuTable.TrainingMenuData row) => TutorialManager.Instance.IsTutorialCleared((ETutorialType)row.TutorialID);

    protected override StageContext Remember() => new Parameters(_categoryId, _entryId, _scrollPosition);

    /// <summary>
    /// In category 1 ReferenceKey is a game mode, in the others a skill. A skill that isn't in the
    /// table hides its training, while a missing mode is judged as version 0.
    /// </summary>
    private static bool IsInVersion(TrainingMenuTable.TrainingMenuData row) => row.CategoryID == ModeCategory
        ? DataManager.Version.IsReleased(GameModesTable.GetTableRow(row.ReferenceKey)?.ContentsVersion ?? 0)
        : SkillTable.GetTableRow(row.ReferenceKey) is { } skill && DataManager.Version.IsReleased(skill.ContentsVersion);

    /// <summary>Marks the training as started. Only this device stores these marks, separately for each player.</summary>
    private static void SetAsOld(int trainingId)
    {
        // The hash of the login in the key keeps the marks of several players on one device apart.
        var (store, key) = (DeviceStore.Instance, $"OldTrainings_{DataManager.User.LoginIDHash}");
        // The marks are stored as a list in brackets: "[3,7]" gives "3" and "7", and starting
        // training 9 then stores "[3,7,9]". Empty pieces are dropped, so "[]" gives no marks. A
        // training that is already listed causes no write.
        var started = store.GetString(key).Trim('[', ']').Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        if (!started.Contains($"{trainingId}"))
            store.Set(key, $"[{string.Join(',', started.Append($"{trainingId}"))}]");
    }

    private static IEnumerable<TrainingMenuTable.TrainingMenuData> OfferedIn(int categoryId) => Offered.Where(row => row.CategoryID == categoryId);

    private IEnumerator SettleClearedTrainings()
    {
        yield return Trainings.ResolveCleared();
        // Reads _entryId only after the wait, so a training chosen meanwhile stays selected.
        // Selecting it again refreshes the cleared marks, the counts and the reward.
        SelectEntry(_entryId);
    }

    /// <param name="entryId">The training to select. Without one it is the first.</param>
    private void SelectCategory(int categoryId, int? entryId = null)
    {
        // Set before SelectEntry, which lists the trainings of this category. An empty category
        // ends with training 0, which selects no row.
        _categoryId = categoryId;
        _view.TrainingEntryItems.Value = [];
        SelectEntry(entryId ?? OfferedIn(categoryId).FirstOrDefault()?.ID ?? 0);
        // Jumps here and not in SelectEntry, so a click on a row leaves the list where the player
        // scrolled it.
        _view.TrainingEntryItems.JumpTo(_entryId);
    }

    private void Choose(int entryId)
    {
        // Has to come first: through ShowDetail it sets the reward group and the Enable flags that
        // the next lines read.
        SelectEntry(entryId);
        // The first button goes with the reward group, the second with its opposite. For a locked
        // training both are disabled, and nothing more happens.
        var start = _view.RewardGroupActivated ? _view.ButtonDoTraining1 : _view.ButtonDoTraining2;
        if (start.Enable)
            start.LeadOn?.Invoke();
    }

    private void SelectEntry(int entryId)
    {
        _entryId = entryId;
        // The selection and the counts are fixed when a row is created, so each selection builds
        // the rows of both lists anew.
        _view.CategoryItems.Refill(TrainingMenuCategoriesTable.Get()!.Rows.Select(category => new TrainingCategoryScrollItemData
        {
            ContentsItemId = category.ID, CategoryName = I18N.Get(category.NameKey), IsSelected = category.ID == _categoryId,
            TrainingCount = OfferedIn(category.ID).Count(), ClearedTrainingCount = OfferedIn(category.ID).Count(IsCleared),
            OnSelected = () => SelectCategory(category.ID),
        }));
        // Made into a list once, so that the rows shown, counted and searched below are the same
        // objects.
        var entries = OfferedIn(_categoryId)
            .Select(row => new TrainingEntryScrollItemData(row) { IsSelected = row.ID == entryId, OnClickAction = () => Choose(row.ID) }).ToList();
        _view.TrainingEntryItems.Refill(entries);
        _view.ClearedTrainingsCountLabel.Value = $"{entries.Count(entry => entry.IsCleared)}";
        _view.TotalTrainingsCountLabel.Value = $"/{entries.Count}";
        // Without entries no row is selected and ShowDetail isn't called, so the detail is
        // switched off here.
        _view.DetailActive.Value = entries.Count > 0;
        if (entries.Find(entry => entry.IsSelected) is { } selected)
            ShowDetail(selected);
    }

    private void ShowDetail(TrainingEntryScrollItemData entry)
    {
        _view.TrainingNameLabel.Value = I18N.Get(entry.Row.NameKey);
        _view.TrainingDescLabel.Value = I18N.Get(entry.Row.DescKey);
        _view.IconType1Active.Value = entry.Row.IconVisualType == 1;
        _view.IconType2Active.Value = entry.Row.IconVisualType == 2;
        // Both pictures get the same sprite; IconVisualType decides above which of them shows, and
        // a value other than 1 or 2 shows neither.
        _view.IconType1.Value = _view.IconType2.Value = entry.Icon;
        _view.LockGroupActivated.Value = entry.IsLocked;
        _view.LockConditionLabel.Value = entry.LockText;
        // Choose relies on both flags being set alike, as it asks only the button that belongs to
        // the current group.
        _view.ButtonDoTraining1.Enable = _view.ButtonDoTraining2.Enable = !entry.IsLocked;
        _view.RewardGroupActivated.Value = entry.HasReward;
        _view.NonRewardGroupActivated.Value = !entry.HasReward;
        _view.RewardIcon1.Value = entry.RewardIcon;
        _view.RewardAmountLabel1.Value = $"{entry.RewardAmount}";
    }

    private void RunTraining()
    {
        SetAsOld(_entryId);
        // Replaces the parameters of the scene before the training starts, so that Open can find
        // this selection and scroll position again.
        UISceneManager.ReplaceCurrentSceneParams(Remember());
        // Needs _entryId to name a row of the table, as the lookup has no fallback.
        Lobby.StartRoutine(Trainings.Start((ETutorialType)TrainingMenuTable.GetTableRow(_entryId)!.TutorialID));
    }

    /// <summary>
    /// A snapshot that doesn't change afterwards. Open recognizes a restored screen by this type,
    /// and then ignores any wish for a certain training.
    /// </summary>
    public sealed class Parameters(int categoryId, int entryId, float scrollPosition) : StageContext
    {
        public int SelectedCategoryID => categoryId;
        public int SelectedEntryID => entryId;
        public float ScrollPosition => scrollPosition;
    }
}

public sealed class ProxyData_TrainingMenuUI : ProxyData
{
    public readonly ItemDataListField CategoryItems = new(), TrainingEntryItems = new();
    public readonly ButtonField ButtonIndivisualTraining = new(), ButtonDoTraining1 = new(), ButtonDoTraining2 = new();
    public readonly StringField ClearedTrainingsCountLabel = new(), TotalTrainingsCountLabel = new(), RewardAmountLabel1 = new(), TrainingNameLabel = new(),
        TrainingDescLabel = new(), LockConditionLabel = new();
    public readonly SpriteField RewardIcon1 = new(), IconType1 = new(), IconType2 = new();
    /// <summary>
    /// The two reward groups are set as opposites, so exactly one is on once a detail has been
    /// shown.
    /// </summary>
    public readonly BoolField DetailActive = new(), RewardGroupActivated = new(), NonRewardGroupActivated = new(), IconType1Active = new(),
        IconType2Active = new(), LockGroupActivated = new();
}
