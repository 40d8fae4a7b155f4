using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>The four groups of modes, each with the mode whose turn it is. A click on one starts the search.</summary>
[LobbyScreen(ELobbyScreen.kArcadeCenter)]
public sealed class StageImplArcadeCenter : StageImpl, ILobbyPart
{
    private static readonly GameMode[] ModeList = [.. ModeAccess.RankedGroups, GM_21_EXPERIMENTAL_MODE];

    private ProxyData_ArcadeCenter? _view;

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    public override void Open(StageContext? context)
    {
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        _view = KivUIs.Instance.Open<ProxyData_ArcadeCenter>(UISlotType.kLobby_ArcadeCenter);
        Lobby.TopUserInfo.SetAsArcadeCenterMode();
        IsVisible = true;
        Refresh();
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

    private static void ShowMode(GameMode mode, GameModesTable.GameModesData row, ProxyData_ArcadeCenter.ModeButtonSet card)
    {
        card.ModeMatchName.Value = I18N.Get(row.ModeName);
        card.ModeRule.Value = I18N.Get(row.WinningRuleMsg);
        card.ModeLineup.Value = mode.Lineup();
        card.ModeButtonImage.Value = mode.Sign() ?? JOVResources.Load<Sprite>(row.ModeSelectIconPath);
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
        card.ModeButton.Value = () => Pick(group);
        var mode = group.CurrentMode();
        var row = mode.Row();
        if (row != null)
            ShowMode(mode, row, card);
        var isOffered = row != null && DataManager.Version.IsReleased(row.ContentsVersion);
        var (isUnlocked, lacksCredit) = (mode.IsUnlock(), ModeAccess.LacksCreditFor(group));
        var isOpen = DataManager.User.GetGameModeOpenState(mode, out var period) == EGameModeOpenState.kOpen;
        var next = DataManager.User.CustomData.NextGameModeGroup.Value.GetValueOrDefault(group).Row();
        card.ContentVersionLockActive.Value = !isOffered;
        var isBarred = Lobby.Party.IsBarredFrom(mode);
        card.LockedUIActive.Value = isOffered && (!isUnlocked || (!lacksCredit && (!isOpen || isBarred)));
        card.LockedMessage.Value = !isUnlocked ? ModeAccess.LimitText(mode.RequiredLevel()) : isBarred ? I18N.Get("LOBBY:WORD_NOT_IN_PARTY") : "";
        card.LockedByCreditPointActive.Value = isOffered && isUnlocked && lacksCredit;
        card.PeriodLabelActive.Value = isOffered && isUnlocked && next != null && period != "";
        card.PeriodLabel.Value = period;
        card.NextModeName.Value = next == null ? "" : I18N.Format("LOBBY:WORD_NEXT_MODE", I18N.Get(next.ModeName));
        card.CanPlay.Value = isOffered && isUnlocked && !lacksCredit && !isBarred && isOpen;
        // A mode locked by level, credit or party stays enabled, so that a press can explain the lock.
        card.ModeButton.Enable = isOffered && (!isUnlocked || lacksCredit || isBarred || isOpen);
    }

    private void Pick(GameMode group)
    {
        if (ModeAccess.LacksCreditFor(group))
            Tell.LackOfCredit();
        else
            Lobby.MatchEntry.OnClickArcadeMode(group);
    }
}

public sealed class ProxyData_ArcadeCenter : ProxyData
{
    [FieldIndexer(typeof(EGameModeGroupButton))] public readonly ModeButtonSet[] ModeGroupButtons = Populate<ModeButtonSet, EGameModeGroupButton>();

    public enum EGameModeGroupButton { kRevive, kSurvival, kCasual, kExperimental }

    public sealed class ModeButtonSet
    {
        public readonly ButtonField ModeButton = new();
        public readonly SpriteField ModeButtonImage = new(), ModePicture = new(), ModeLadderMark = new();
        public readonly StringField ModeMatchName = new(), ModeRule = new(), ModeLineup = new(), ModeScore = new(), LockedMessage = new(),
            PeriodLabel = new(), NextModeName = new();
        public readonly BoolField ModeLadderActive = new(), ContentVersionLockActive = new(), LockedUIActive = new(), LockedByCreditPointActive = new(),
            PeriodLabelActive = new(), CanPlay = new();
    }
}
