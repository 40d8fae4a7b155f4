using System.Collections;
using Kiv.Client.Rooms;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The base class of all result panels: the background, the stands, the music, the rewards, the replay and the buttons to leave.
/// </summary>
public abstract class PanelImplResult(UISlotType slotType, FinishedMatch match, Component owner) : PartialPanelImpl(slotType)
{
    private ProxyData_BaseResult _view = null!;
    private ReplaySaver _replay = null!;
    private bool _isOkayPressed;

    /// <summary>Gets a line for the chat when a player has left.</summary>
    public Action<string>? AddPlayerQuitMessage { get; set; }

    /// <summary>True if the panel, or its present page, shows no speech bubbles and emotions over the players.</summary>
    public bool DisabledChatBubble { get; protected set; }

    protected FinishedMatch Match => match;
    protected SocialActions Social { get; } = new(match);
    protected CompositeDisposable Held { get; } = [];
    protected Dictionary<PlayerSlotData, ResultPlace> Places { get; } = [];

    /// <summary>Creates the panel for the match's mode; null if the mode shows no result.</summary>
    public static PanelImplResult? Create(FinishedMatch match, Component owner) => match.Type switch
    {
        EResultType.kNone => null,
        EResultType.kSurvival or EResultType.kCustomSurvival => new PanelImplResultSurvival(match, owner),
        EResultType.kZorevuroCoop => new PanelImplResultZorevuroCoop(match, owner),
        EResultType.kScoringLadderTeam or EResultType.kScoringLabTeam => new PanelImplResultScoring(match, owner, isTeam: true),
        EResultType.kScoringLadderIndiv or EResultType.kScoringLabIndiv => new PanelImplResultScoring(match, owner, isTeam: false),
        _ => new PanelImplResultNormal(match, owner),
    };

    public static string WordFor(EGameResultType outcome) => I18N.Get(outcome switch
    {
        EGameResultType.kWin => "COMMON:WORD_WIN",
        EGameResultType.kDraw => "COMMON:WORD_DRAW",
        EGameResultType.kLose => "COMMON:WORD_LOSE",
        EGameResultType.kUndecided => "RESULT:WORD_PLAYING_ON",
        _ => "COMMON:WORD_QUIT",
    });

    /// <summary>Shows the result. The routine ends when the player wants to leave.</summary>
    public abstract IEnumerator Present();

    public void ShowChatBubble(string loginID, string text, bool isTeamChat, ChatActing? acting)
    {
        if (IsShowing && !DisabledChatBubble && Places.FirstOrDefault(place => place.Key.OpenId == loginID).Value?.Say(text, isTeamChat, acting) is { } sound)
            Held.Add(sound);
    }

    public override void Unload()
    {
        Held.Clear();
        Social.Dispose();
        base.Unload();
    }

    protected T OpenView<T>() where T : ProxyData_BaseResult
    {
        var view = Open<T>();
        _view = view;
        view.Background.Value = match.Backdrop;
        view.OkayButton.Value = () => _isOkayPressed = true;
        view.BestMomentsButton.Value = () => BestMoments.Show(match);
        Held.Add(_replay = new ReplaySaver(match, view.SaveReplayButton, view.ReplaySavedActive));
        Start(ReleaseLeavers());
        return view;
    }

    protected void Start(IEnumerator steps) => Held.Add(Disposable.Create(owner.StartRoutine(steps).Stop));

    /// <param name="pose">The outcome that decides the pose; null for the player's own outcome.</param>
    protected void Seat(PlayerSlotData slot, ResultPlace place, EGameResultType? pose = null) =>
        (Places[slot] = place).Show(match, slot, pose ?? match.OutcomeOf(slot));

    /// <summary>Shows the buttons for like, follow and report beside the team-mate.</summary>
    protected void OfferRequestsForMate()
    {
        if (match.FindMate() is { } mate && Places.TryGetValue(mate, out var place))
            Social.Offer(mate, place.Requests);
    }

    /// <summary>Plays the music for the outcome, and shows confetti for a win.</summary>
    protected void Announce(EGameResultType outcome)
    {
        var sounds = SoundClipController.Instance;
        _view.ActiveWinEffect.Value = outcome == EGameResultType.kWin;
        if (outcome == EGameResultType.kWin)
        {
            Held.Add(sounds.PlayFXClip("resultscene_win"));
            Held.Add(sounds.PlayFXClip("resultscene_win_effect", delay: 3));
        }
        else if (outcome is EGameResultType.kDraw or EGameResultType.kLose)
        {
            Held.Add(sounds.PlayFXClip(outcome == EGameResultType.kDraw ? "resultscene_draw" : "resultscene_lose"));
        }
    }

    protected void StartRewardRoutine()
    {
        _view.ActiveNoRewards.Value = match.IsCustom || match.WasAway || match.Result.is_disk_full;
        _view.ActiveRewards.Value = !_view.ActiveNoRewards;
        _view.WhyNoRewards.Value = I18N.Get(match.IsCustom ? "RESULT:MSG_CUSTOM_NO_REWARDS"
            : match.Result.is_disk_full ? "RESULT:MSG_DISK_FULL_NO_REWARDS" : "RESULT:MSG_AWAY_NO_REWARDS");
        if (_view.ActiveRewards)
            Held.Add(new RewardActing(_view.Rewards, match, owner));
    }

    protected void OfferReplay()
    {
        _view.SaveReplayButtonActive.Value = _replay.IsOffered;
        _view.BestMomentsButtonActive.Value = BestMoments.FindStar(match) != null;
    }

    /// <summary>Shows the buttons. Ends when the player presses OK.</summary>
    protected IEnumerator WaitForOkay()
    {
        (_isOkayPressed, _view.ButtonGroupActivation.Value) = (false, true);
        yield return Wait.Until(() => _isOkayPressed);
    }

    protected void Release(PlayerSlotData slot)
    {
        if (!Places[slot].IsPresent)
            return;
        Places[slot].Release();
        match.Released.Add(slot);
        AddPlayerQuitMessage?.Invoke(I18N.Format("RESULT:MSG_USER_OUT", slot.Name));
    }

    private IEnumerator ReleaseLeavers()
    {
        while (match.Type is EResultType.kScoringLadderTeam or EResultType.kScoringLabTeam)
        {
            foreach (var slot in Places.Keys)
                if (match.HasLeft(slot))
                    Release(slot);
            yield return null;
        }
    }
}

public abstract class ProxyData_BaseResult : ProxyData
{
    public readonly SpriteField Background = new();
    public readonly RewardBoard Rewards = new();
    public readonly StringField WhyNoRewards = new();
    public readonly ButtonField OkayButton = new(), DetailButton = new(), SaveReplayButton = new(), BestMomentsButton = new();
    public readonly BoolField ButtonGroupActivation = new(), DetailButtonActivation = new(), SaveReplayButtonActive = new(), ActiveWinEffect = new(),
        ActiveRewards = new(), ActiveNoRewards = new(), BestMomentsButtonActive = new(), ReplaySavedActive = new();
}
