using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// A loading screen that explains one thing with a picture. It disposes itself once its minimum time is over and its owner has finished
/// loading.
/// </summary>
public sealed class LoadingUIWithTutorial : LoadingUI, IUpdate
{
    /// <summary>The page with the basics of the game, for the lessons with which players begin.</summary>
    public const int BasicPage = 10014;

    private const UISlotType Slot = UISlotType.kTutorial_GameStartLoading;
    private const int Shields = 8;

    private ProxyDataLoadingUIWithTutorial _model = null!;
    private int _id;

    /// <summary>Returns 0 if there is no page to show. Pages that are shown only once come first.</summary>
    public static int GetTutorialIdToShow(GameMode mode) => LoadingTutorialsTable.Get()?.Rows
        .Where(row => row.GameMode.Contains((int)mode))
        .OrderByDescending(static row => row.ShowOnce)
        .FirstOrDefault(static row =>
            DataManager.User.ServerData.Level >= row.MinLevel && !(row.ShowOnce && PlayerPreferences.Has(KeyOf(row.ID))))?.ID ?? 0;

    /// <summary>Marks the pages with this text as read, because the player has just read it elsewhere.</summary>
    public static void Skip(string description)
    {
        foreach (var row in LoadingTutorialsTable.Get()?.Rows.Where(row => row.Description == description) ?? [])
            PlayerPreferences.Set(KeyOf(row.ID), 1);
    }

    /// <param name="minimumDuration">In seconds. With a value below 1 the screen stays for ten frames.</param>
    public static LoadingUIWithTutorial Create(int id, float minimumDuration)
    {
        var screen = new SceneObject("LoadingTutorial").Add<LoadingUIWithTutorial>();
        screen.Initialize(id, minimumDuration);
        return screen;
    }

    public void Update()
    {
        DurationShown += Host.Clock.UnscaledDelta;
        FrameCountShown++;
        _model.ProgressSlider.Value = Progress;
        if (Progress < 1 || !IsLoadingFinished)
            return;
        _model.LoadingStatus.Value = I18N.Get("COMMON:WORD_LOADING_COMPLETE");
        Dispose();
    }

    public override void Dispose()
    {
        if (IsDisposed)
            return;
        base.Dispose();
        KivUIs.Instance.UnloadUI(Slot);
        if (_id > 0)
            PlayerPreferences.Set(KeyOf(_id), 1);
    }

    private static string KeyOf(int id) => $"LoadingTutorial_{id}";

    private void Initialize(int id, float minimumDuration)
    {
        (_id, MinimumDuration, _model) = (id, minimumDuration, KivUIs.Instance.Open<ProxyDataLoadingUIWithTutorial>(Slot));
        var row = LoadingTutorialsTable.GetTableRow(id) ?? LoadingTutorialsTable.Get()!.Rows[0];
        _model.Title.Value = I18N.Get(row.Title);
        _model.Description.Value = I18N.Get(row.Description);
        _model.LoadingStatus.Value = I18N.Get("COMMON:WORD_LOADING");
        _model.Guides.ElementAtOrDefault(row.ProxyIndex)?.Active.Value = true;

        var shields = Shields;
        _model.ShieldCount.Value = $"{shields}";
        _model.AnimatorItemCount.OnReceive = _ => _model.ShieldCount.Value = $"{shields = Math.Max(0, shields - 1)}";
    }
}

public sealed class ProxyDataLoadingUIWithTutorial : ProxyData
{
    public readonly StringField Title = new(), Description = new(), LoadingStatus = new(), ShieldCount = new();
    public readonly SliderField ProgressSlider = new();
    public readonly AnimatorField AnimatorItemCount = new();
    [FieldIndexer(typeof(EGuideID))] public readonly Guide[] Guides = Populate<Guide, EGuideID>();

    public enum EGuideID
    {
        kStandardMatch, kStatItem, kBuffItem, kSuperSkill, kItemCount, kVoiceChat, kMandoo, kZorevuro, kLadderMatch, kPushing,
        kSwinging, kFlag, kSurvival, kSurvivalTeam, kDeathMatch, kTeamMandoo, kElimination, kDeathMatchIndividual, kRugby, kZombie,
        kSandbars, kWorms, kKing,
    }

    public sealed class Guide
    {
        public readonly BoolField Active = new();
    }
}
