using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField.ERectTransformCommand;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>
/// The four groups of modes. A click on a card starts the search for its mode. The name on the card opens a list of the group's other modes
/// that are open, always or at certain hours. When the page opens, each card shows the group's current mode, or the one that Play starts.
/// </summary>
[LobbyScreen(ELobbyScreen.kArcadeCenter)]
public sealed class StageImplArcadeCenter : StageImpl, ILobbyPart
{
    private static readonly GameMode[] ModeList = [.. ModeAccess.RankedGroups, GM_21_EXPERIMENTAL_MODE];

    private const float ListWidth = 264, RowHeight = 31, ListRim = 15;

    /// <summary>The most rows of a list that fit above its field. A longer list scrolls.</summary>
    private const int MostRows = 11;

    private readonly Dictionary<GameMode, GameMode> _modeOnCard = [];
    private ProxyData_ArcadeCenter? _view;

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    public override void Open(StageContext? context)
    {
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        _view = KivUIs.Instance.Open<ProxyData_ArcadeCenter>(UISlotType.kLobby_ArcadeCenter);
        Lobby.TopUserInfo.SetAsArcadeCenterMode();
        IsVisible = true;
        // The focus begins at the mode that Play starts.
        var chosen = PlayCard.Chosen;
        var group = DataManager.User.GetGameModeGroupByGameMode(chosen);
        _modeOnCard.Clear();
        _modeOnCard[group] = chosen;
        Refresh();
        MakeDefault(_view.ModeGroupButtons[ModeList.IndexOf(group)]);
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        _view.Unload();
        (_view, IsVisible) = (null, false);
        Lobby.TopUserInfo.SetAsLobbyMode();
        return base.Close();
    }

    public void Refresh()
    {
        if (_view == null)
            return;
        ModeAccess.UpdateCurrentTimeGameMode();
        foreach (var (group, card) in ModeList.Zip(_view.ModeGroupButtons))
            Show(group, card);
    }

    public void EachSecond() => Refresh();

    private static List<GameMode> ModesOf(GameMode group) => [.. GameModesTable.Get()!.Rows
        .Where(row => row.Active && row.ModeGroup == (int)group && (row.PeriodLimit || ((GameMode)row.ID).IsAlwaysOpen()))
        .Select(row => (GameMode)row.ID).Append(group.CurrentMode()).Distinct()
        // While none of its modes has its turn, the group itself is current, and it has no row.
        .Where(static mode => mode.Row() != null).OrderBy(static mode => mode.Row()!.Order)];

    private static string TextOf(EGameModeOpenState state, GameMode mode, string message) => state switch
    {
        EGameModeOpenState.kOpenLater =>
            I18N.Format("LOBBY:WORD_OPENS_AT", DataManager.User.GetGameModeOpenTimes(mode).Open.ToLocalTime()),
        EGameModeOpenState.kOpenTomorrow => I18N.Get("LOBBY:WORD_OPENS_TOMORROW"),
        EGameModeOpenState.kClosed => message,
        _ => "",
    };

    private static void ShowMode(GameMode mode, GameModesTable.GameModesData row, ProxyData_ArcadeCenter.ModeButtonSet card)
    {
        card.ModeMatchName.Value = I18N.Get(row.ModeName);
        card.ModeRule.Value = I18N.Get(row.WinningRuleMsg);
        card.ModeLineup.Value = mode.Lineup();
        card.ModeButtonImage.Value = JOVResources.Load<Sprite>(row.ModeSelectIconPath);
        card.ModePicture.Value = mode.Picture();
        var standing = DataManager.User.GetLadderProfile((RankingMode)row.RankingModeType);
        card.ModeLadderActive.Value = standing != null;
        if (standing != null)
        {
            card.ModeScore.Value = $"{standing.ladder_rating}";
            card.ModeLadderMark.Value = UIResourceWrapper.LoadLadderSprite((int)standing.ladder_tier);
        }
    }

    private void Show(GameMode group, ProxyData_ArcadeCenter.ModeButtonSet card)
    {
        var modes = ModesOf(group);
        var mode = _modeOnCard.GetValueOrDefault(group, group).CurrentMode();
        var isCurrent = mode == group.CurrentMode();
        card.HasMoreModes.Value = modes.Exists(other => other != mode);
        card.ModeListButton.Value = () => OpenList(group, modes, mode, card);
        card.ModeListArea.Value = () => ShowList(card, false);
        // A click on the current mode chooses the whole group, so that the Play button follows when the group changes its mode.
        card.ModeButton.Value = card.StartButton.Value = () => Lobby.MatchEntry.OnClickArcadeMode(isCurrent ? group : mode);
        var row = mode.Row();
        if (row != null)
            ShowMode(mode, row, card);
        var isOffered = row != null && DataManager.Version.IsReleased(row.ContentsVersion);
        var objection = mode.Objection();
        var state = DataManager.User.GetGameModeOpenState(mode, out var period);
        var next = isCurrent ? DataManager.User.CustomData.NextGameModeGroup.Value.GetValueOrDefault(group).Row() : null;
        card.ContentVersionLockActive.Value = !isOffered;
        card.LockedUIActive.Value = isOffered && objection is not (EObjection.kNone or EObjection.kCredit);
        card.LockedMessage.Value = objection == EObjection.kHours ? TextOf(state, mode, period) : mode.LockText();
        card.LockedByCreditPointActive.Value = isOffered && objection == EObjection.kCredit;
        card.PeriodLabelActive.Value = isOffered && objection != EObjection.kLevel && next != null && period != "";
        card.PeriodLabel.Value = period;
        card.NextModeName.Value = next == null ? "" : I18N.Format("LOBBY:WORD_NEXT_MODE", I18N.Get(next.ModeName));
        card.CanPlay.Value = isOffered && objection == EObjection.kNone;
        // A mode that is locked by the player's level, credit or party stays enabled, so that a click can show the reason.
        card.ModeButton.Enable = isOffered && objection != EObjection.kHours;
    }

    private void OpenList(GameMode group, List<GameMode> modes, GameMode shown, ProxyData_ArcadeCenter.ModeButtonSet card)
    {
        ShowList(card, true);
        card.ModeListPanel.SetValue(kSizeDelta, new Vector2(ListWidth, Math.Min(modes.Count, MostRows) * RowHeight + ListRim));
        card.ModeList.Value = [.. modes.Select(mode => new ModeScrollItemData
        {
            ContentsItemId = (int)mode,
            IsShown = mode == shown,
            OnClicked = () =>
            {
                ShowList(card, false);
                _modeOnCard[group] = mode == group.CurrentMode() ? group : mode;
                Refresh();
                MakeDefault(card);
                card.ModeButton.LeadOn?.Invoke();
            },
        })];
    }

    /// <summary>Enter starts the mode on this card, also if the player has chosen it with the mouse.</summary>
    private void MakeDefault(ProxyData_ArcadeCenter.ModeButtonSet card)
    {
        foreach (var other in _view!.ModeGroupButtons)
            other.ModeButton.IsDefault.Value = other == card;
    }

    /// <summary>While a list is open, the cards are covered, so that a click beside the list closes it and starts no match.</summary>
    private void ShowList(ProxyData_ArcadeCenter.ModeButtonSet card, bool isShown) =>
        _view!.AreCardsCovered.Value = card.ActiveModeList.Value = isShown;
}

public sealed class ProxyData_ArcadeCenter : ProxyData
{
    [FieldIndexer(typeof(EGameModeGroupButton))] public readonly ModeButtonSet[] ModeGroupButtons = Populate<ModeButtonSet, EGameModeGroupButton>();

    public readonly BoolField AreCardsCovered = new();

    public enum EGameModeGroupButton { kRevive, kSurvival, kCasual, kExperimental }

    public sealed class ModeButtonSet
    {
        public readonly ButtonField ModeButton = new(), StartButton = new(), ModeListButton = new();
        public readonly MiniPopupField ModeListArea = new();
        public readonly JOVRectTransformField ModeListPanel = new();
        public readonly ItemDataListField ModeList = new();
        public readonly SpriteField ModeButtonImage = new(), ModePicture = new(), ModeLadderMark = new();
        public readonly StringField ModeMatchName = new(), ModeRule = new(), ModeLineup = new(), ModeScore = new(),
            LockedMessage = new(), PeriodLabel = new(), NextModeName = new();
        public readonly BoolField ModeLadderActive = new(), ContentVersionLockActive = new(), LockedUIActive = new(), LockedByCreditPointActive = new(),
            PeriodLabelActive = new(), CanPlay = new(), HasMoreModes = new(), ActiveModeList = new();
    }
}

public sealed class ModeScrollItemData : JOVScrollItemData
{
    public bool IsShown { get; init; }
    public required Action OnClicked { get; init; }
}

public sealed class ModeScrollItem : JOVScrollItem<ModeScrollItemData>
{
    public JOVButton Button = null!;
    public JOVImage Sign = null!;
    public JOVText Title = null!;
    public SceneObject Tick = null!;

    public override void Init() => Button.Clicked += () => Data.OnClicked();

    protected override void Show(ModeScrollItemData data)
    {
        var mode = (GameMode)data.ContentsItemId;
        Sign.Sprite = mode.Sign();
        Title.Text = I18N.Get(mode.Row()!.ModeName);
        Button.IsChosen = Button.IsDefault = Tick.ActiveSelf = data.IsShown;
    }
}
