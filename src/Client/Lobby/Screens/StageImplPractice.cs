/*
 * Fills the practice screen with its list of entries and draws each of them as a button. Open
 * creates the view and has Entries build the whole list once, so texts, locks and progress are
 * those of that moment until the screen is opened again. An entry carries its finished texts, its
 * picture and an action that runs a lobby command, and PracticeScrollItem copies these into its
 * widgets. Close unloads the view and drops it.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The training screen, which provides the player's progress for the list of ways to practise.</summary>
public interface ITrainingProgress
{
    (int Cleared, int Total) CountTrainings();
}

/// <summary>The screen with matches that don't count for the rankings: a custom room, the trainings and the training ground.</summary>
[LobbyScreen(ELobbyScreen.kPractice)]
public sealed class StageImplPractice : StageImpl
{
    private const string Pictures = "UI/JOVScenes/Lobby/image/prefab/nonpacked/lobby_btn_";

    private ProxyData_Practice? _view;

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    public override void Open(StageContext? context)
    {
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        _view = KivUIs.Instance.Open<ProxyData_Practice>(UISlotType.kPractice);
        // Entries is an iterator, and the spread runs it to its end here, so the view gets a
        // finished list.
        _view.PracticeItemList.Value = [.. Entries()];
        var bar = Lobby.TopUserInfo;
        bar.SetAsShopMode(I18N.Get("COMMON:WORD_PRACTICE"));
        bar.InfoButtonActive.Value = true;
        bar.OnClickInfoPopup.Value = static () => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kPractice);
        IsVisible = true;
    }

    public override bool Close()
    {
        // IsVisible becomes true only at the end of Open, after _view is set. A second Close
        // therefore returns before it touches the null view.
        if (!IsVisible)
            return true;
        _view.Unload();
        (_view, IsVisible) = (null, false);
        return base.Close();
    }

    /// <summary>
    /// The empty text stands for "unlocked", and IsContentsLock relies on that. A locked entry with
    /// level 12 gets the level text with 12 in it.
    /// </summary>
    private static string LockText(bool isUnlocked, int level) => isUnlocked ? "" : I18N.Format("COMMON:WORD_LV", level);

    private IEnumerable<PracticeScrollItemData> Entries()
    {
        const GameMode custom = GameMode.GM_STANDARD_CUSTOM;
        yield return Entry("COMMON:WORD_CUSTOMMATCH", "UNLOCK:MSG_POPUP_CUSTOM_MATCH", "custommatch", ELobbyCommandType.kTryCustomMatch,
            LockText(custom.IsUnlock(), custom.RequiredLevel()));
        if (Lobby.Screens.Has(ELobbyScreen.kTrainingMenu))
        {
            // Null if no screen implements ITrainingProgress. The pattern below then fails, which
            // leaves the center text empty, and a comparison of nulls is false, so the entry isn't
            // the default. With (3, 10) the text shows both numbers and the focus begins here;
            // with (10, 10) it doesn't.
            var progress = Lobby.Screens.All<ITrainingProgress>().FirstOrDefault()?.CountTrainings();
            yield return Entry("TRAINING:WORD_TRAINING_GROUND", "TRAINING:MSG_TRAINING_GROUND_DESC", "trainingroom", ELobbyCommandType.kOpenTrainingRoom,
                LockText(EUnlockIdForContents.kTraining.IsUnlock(), EUnlockIdForContents.kTraining.RequiredLevel()),
                progress is var (cleared, total) ? I18N.Format("COMMON:WORD_COMPLETION_MY_PROGRESS", cleared, total) : "",
                isDefault: progress?.Cleared < progress?.Total);
        }

        // Passes no lock text, so this entry is either missing or shown as unlocked.
        if (GameStageContainer.GetScene(StageEnum.kTrainingGround) != null)
            yield return Entry("TRAINING:WORD_FREE_TRAINING", "TRAINING:MSG_FREE_TRAINING_DESC", "practice", ELobbyCommandType.kOpenTrainingGround);
    }

    /// <summary>
    /// The title and description are text keys, while center and lockText are already translated.
    /// The picture is the end of the path: "practice" loads the sprite "lobby_btn_practice".
    /// </summary>
    private PracticeScrollItemData Entry(string title, string description, string picture, ELobbyCommandType command, string lockText = "",
        string center = "", bool isDefault = false) =>
        new()
        {
            Title = I18N.Get(title),
            Description = I18N.Get(description),
            MainSprite = UIResourceWrapper.Load<Sprite>(Pictures + picture),
            CenterText = center,
            ContentsLockText = lockText,
            OnClicked = () => Lobby.ExecuteLobbyCommand(command),
            IsDefault = isDefault,
        };
}

public sealed class ProxyData_Practice : ProxyData
{
    public readonly ItemDataListField PracticeItemList = new();
}

public sealed class PracticeScrollItemData : JOVScrollItemData
{
    public string Title { get; init; } = "";
    public string Description { get; init; } = "";
    public string CenterText { get; init; } = "";
    public string ContentsLockText { get; init; } = "";
    public Sprite? MainSprite { get; init; }
    public Action? OnClicked { get; init; }

    /// <summary>Whether the focus begins here. Until all lessons are done, it begins at them.</summary>
    public bool IsDefault { get; init; }

    public bool CenterActive => CenterText != "";
    public bool IsContentsLock => ContentsLockText != "";
}

public sealed class PracticeScrollItem : JOVScrollItem<PracticeScrollItemData>
{
    public JOVButton Button = null!;
    public JOVImage Picture = null!;
    public JOVText Title = null!, Description = null!, CenterText = null!, LockText = null!;
    public SceneObject Center = null!, Lock = null!;

    /// <summary>
    /// Attached once, but it reads Data at the click, so the action is that of the entry held then.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.OnClicked.SafeInvoke();

    /// <summary>
    /// Sets every widget, also for empty texts, so that nothing remains from an entry shown before.
    /// </summary>
    protected override void Show(PracticeScrollItemData entry)
    {
        Button.IsDefault = entry.IsDefault;
        Title.Text = entry.Title;
        Description.Text = entry.Description;
        Picture.Sprite = entry.MainSprite;
        (Center.ActiveSelf, CenterText.Text) = (entry.CenterActive, entry.CenterText);
        (Lock.ActiveSelf, LockText.Text) = (entry.IsContentsLock, entry.ContentsLockText);
    }
}
