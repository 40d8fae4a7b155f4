/*
 * Runs the waiting room of a searched match, from lifting the cover over the lobby change to
 * handling a cancelled match. EnterStage prepares the cover's removal and then calls the base,
 * which opens the screen and calls Initialize to fill it. ShowCategory derives title, rating and
 * colours from the mode's table row. Release lifts a cover that is still there when the room is
 * left.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>The room for every match that was found by a search. Players leave it only when the match begins.</summary>
[Stage(StageEnum.kScoringMatchingRoom)]
public sealed class GameStageScoringMatchingRoom : GameStageBaseMatching
{
    private const float SmoothFrameRate = 10, LongestCurtain = 3;
    private const int FirstGroup = 2000, GroupStep = 100;

    private static readonly string[] CategoryKeys =
        ["RANKING:WORD_CATEGORY_REVIVAL", "RANKING:WORD_CATEGORY_SURVIVAL", "RANKING:WORD_CATEGORY_CASUAL", "RANKING:WORD_CATEGORY_LAB"];

    private readonly PopupImplGameModeGuidePopup _guide = new();
    private Observable<Unit>? _finalizeTransition;

    public sealed class Args : StageContext
    {
        /// <summary>Removes the picture that covers the change from the lobby. The room subscribes to it.</summary>
        public Observable<Unit>? FinalizeTransitionAsync { get; init; }
    }

    protected override UISlotType MainProxySlot => UISlotType.kMatchingRoom_Scoring_Main;

    public override void EnterStage(StageContext? context)
    {
        _finalizeTransition = (context as Args)?.FinalizeTransitionAsync;
        // Players is created in base.EnterStage, which runs later, so the filter reads it only
        // when a frame rate arrives.
        var isSmooth = FPSCounter.Average(5).Where(rate => rate > SmoothFrameRate && Players.IsComplete).AsUnitObservable();
        // Whichever comes first lifts the cover: a rate above 10 with all players complete, or the
        // 3 second timer. Take(1) then ends both sources.
        Disposables.Add(isSmooth.Merge(Observable.Timer(TimeSpan.FromSeconds(LongestCurtain))).Take(1).Subscribe(_ => LiftCurtain()));
        base.EnterStage(context);
    }

    protected override void Initialize()
    {
        var menu = MainProxy.GetQuickSlotsProxy();
        // The base calls Init on the whole list after Initialize, so components must be added here
        // to get it.
        ComponentList.AddRange([new QuickSlotsComponent(menu, isScoring: true), new MatchButtonsComponent(menu, isScoring: true)]);
        var mode = GameModesTable.GetTableRow((int)Room.Mode) ?? new();
        MainProxy.ShowMode(Room.Mode);
        MainProxy.ShowMap(Room.MapId);
        var help = (StageImplEncyclopedia.EPage)mode.EncyclopediaID;
        // The table stores a plain number, so a page that the enum doesn't define hides the button
        // just as kNone does.
        MainProxy.EnableEncyclopediaButton.Value = help != StageImplEncyclopedia.EPage.kNone && Enum.IsDefined(help);
        MainProxy.EncyclopediaButton.Value = () => StageImplEncyclopedia.OpenEncyclopedia(help);
        ShowCategory(mode);
        _guide.ShowOnce(Room.Mode);
    }

    protected override void Release()
    {
        _guide.Unload();
        LiftCurtain();
    }

    /// <summary>
    /// Reached through LeaveOnce when the match data still counts the player as in a match. The
    /// room is first marked as left and the callback gets a blank message, then the base shows the
    /// cancellation and goes back once it is confirmed.
    /// </summary>
    protected override void OnBackOnGameServer()
    {
        DataManager.Match.RoomLeft(MatchData.EMatchRoomLeftReasonType.kLeft, Room.PlayerIndex);
        MatchData.Manager.Callbacks.OnMatchRoomLeft(new SCMatchRoomLeft());
        OnMatchRoomLeft();
    }

    private void ShowCategory(GameModesTable.GameModesData mode)
    {
        // Groups are 100 apart: 2100 gives (2100 - 2000) / 100 = 1, the survival key. 2400 gives
        // 4, which has no key, so the subtitle stays blank and colour set 0 is used.
        var category = (mode.ModeGroup - FirstGroup) / GroupStep;
        var key = CategoryKeys.ElementAtOrDefault(category);
        var bar = RoomTopBar.Show(I18N.Get("COMMON:WORD_WAITING_ROOM"), key == null ? "" : I18N.Get(key));
        var standing = DataManager.User.GetLadderProfile((RankingMode)mode.RankingModeType);
        bar.ActiveLeagueMark.Value = mode.ModeGroup != (int)GameMode.GM_21_EXPERIMENTAL_MODE;
        // Without a ladder profile the rating is blank and the sprite is that of tier 0.
        bar.LadderRatingLabel.Value = $"{standing?.ladder_rating}";
        bar.TierSprite.Value = UIResourceWrapper.LoadLadderSprite((int)(standing?.ladder_tier ?? 0));
        if (GraphicConstant.Instance.MatchingRoomColorSets.ElementAtOrDefault(key == null ? 0 : category) is not { } colors)
            return;
        RoomTopBar.Paint(bar, colors);
        MainProxy.MajorMatchTypeLabel.OutlineColorValue = colors.ModeNameTextOutlineColor;
        MainProxy.TitleBackGroundSprite.ColorValue = colors.TitleBgColor;
        MainProxy.DividerSprite.ColorValue = colors.DividerColor;
        CharacterSlotProxy.BgSprite.ColorValue = colors.BgColor;
    }

    private void LiftCurtain()
    {
        // The field is cleared before subscribing, so the cover is removed only once, although
        // Release calls this again after the timer or the frame rate has.
        var transition = _finalizeTransition;
        _finalizeTransition = null;
        transition?.Subscribe();
    }
}
