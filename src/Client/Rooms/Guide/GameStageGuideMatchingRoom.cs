using System.Collections;
using Kiv.Client.Chat;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>The room in a tutorial. It works without a server: a script places the players and counts down.</summary>
[Stage(StageEnum.kGuideMatchingRoom)]
public sealed class GameStageGuideMatchingRoom : GameStage
{
    public const GameMode FIXED_GAME_MODE = GameMode.GM_21_BOUNTY_4V4;
    public const int PLAYER_COUNT = 8, OPPONENT_START_INDEX = RoomLayout.FirstOpponent;

    private const UISlotType MainSlot = UISlotType.kMatchingRoom_Scoring_Main;
    private const int FirstCount = 5;
    private const float JumpSeconds = 2.5f;

    private readonly CompositeDisposable _disposables = [];
    private ProxyData_ScoringMatchingRoom _view = null!;
    private PlayerPlaces _places = null!;

    /// <summary>
    /// Removes the picture that covers the change to this stage. The code that shows the picture sets this, and the stage subscribes to it.
    /// </summary>
    public static Observable<Unit>? TransitionFinalizer { get; set; }

    /// <summary>The quick menu. The tutorial's script waits for its ready button.</summary>
    public ProxyData_MatchingRoom_Custom_QuickMenu ProxyQuickMenu => _view.GetQuickSlotsProxy();

    private StageImplChatWindow Chat => GetStageImpl<StageImplChatWindow>()!;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        InitializeUI();
        SoundClipController.Instance.PlayBGM("bgm_matching");
        if (StageTutorials.Current is { } tutorials)
            StartRoutine(tutorials.Run(MyStage, _disposables));
        TransitionFinalizer?.Subscribe();
        TransitionFinalizer = null;
    }

    public override void ExitStage()
    {
        base.ExitStage();
        // The countdown switches the keys off, and the player may skip it.
        EventSystem.Current?.UsesKeys = true;
        _disposables.Clear();
        KivUIs.Instance.UnloadUI(MainSlot);
        RoomTopBar.Hide();
    }

    public void SetPlayer(PlayerSlotData info, int index, JOVMeshCharacter.EState startAnim)
    {
        if (index is < 0 or >= PLAYER_COUNT)
            return;
        var (place, labels) = (_places[index], _places[index].Information);
        place.Show(info, info.Team, isMine: false);
        place.Decoration.PlayAnimation(startAnim);
        labels.ShowName(info, FIXED_GAME_MODE, info.Team);
        labels.ShowSkills(info, allowsSuperSkill: true, _ => false);
        labels.GameItemSlots[0].Active.Value = info.Skill.SuperSkill > 0 && index < OPPONENT_START_INDEX;
        labels.GameItemSlots[1].Active.Value = labels.GameItemSlots[2].Active.Value = index < OPPONENT_START_INDEX;
        labels.ActiveQuickSlotRoot.Value = true;
        labels.ActiveMeFrame.Value = index == 0;
        labels.LadderInfoActivation.Value = false;
    }

    public void SetReady(int index)
    {
        _places[index].Decoration.PlayAnimation(JOVMeshCharacter.EState.kReadyStart);
        _places[index].Information.ActiveReadyEffect.Value = true;
    }

    public void SetQuickSlot(PlayerSlotData info)
    {
        ProxyQuickMenu.ShowLoadout(StInitData.Of(info), LoadoutRules.Everything, isSuperSkillLent: false);
        // A lock would look as if the player had lost the super skill.
        ProxyQuickMenu.ShowsSuperSkill.Value = info.Skill.SuperSkill > 0;
        // The tutorial lends both basic skills, also to players whose second place is still locked.
        ProxyQuickMenu.EnableSkill1Button.Value = ProxyQuickMenu.EnableSkill2Button.Value = true;
        ProxyQuickMenu.ShowCores(areAllowed: true);
        ProxyQuickMenu.EnableCoreLocked.Value = ProxyQuickMenu.ActiveCoreLockedText.Value = true;
        // The player can only look at these things here.
        ProxyQuickMenu.EnableQuickSlotDim.Value = true;
    }

    /// <summary>Shows all characters. The player can't choose one here.</summary>
    public void ShowChangeCharacterWindow()
    {
        ProxyQuickMenu.EnableCharacterPopup.Value = true;
        var ids = CharacterTable.Get()!.Rows.Select(row => row.ID).Order();
        ProxyQuickMenu.CharacterList.ShowAt(ids.Select(id => new FigureChoiceData
        {
            ContentsItemId = id,
            IsDisabled = true,
            Grade = DataManager.Characters.GetCharacterGrade(id),
        }), 0);
    }

    public void HideChangeCharacterWindow() => ProxyQuickMenu.EnableCharacterPopup.Value = false;

    public void ChangeColor(int index, int color)
    {
        if (index is >= 0 and < PLAYER_COUNT && _places[index].Player != null)
            _places[index].SetColor(color);
    }

    public void TransitionButtonActive(bool isReadyButtonActive, bool isCancelButtonActive)
    {
        ProxyQuickMenu.EnableReadyButton.Value = isReadyButtonActive;
        ProxyQuickMenu.EnableCancelReadyButton.Value = isCancelButtonActive;
    }

    /// <summary>Counts down five seconds, and then lets the characters jump.</summary>
    public IEnumerator ShowStartGame()
    {
        Chat.Close();
        var clock = new CountDownComponent(_view);
        TransitionButtonActive(false, false);
        foreach (var skill in Enumerable.Range(OPPONENT_START_INDEX, OPPONENT_START_INDEX).SelectMany(index => _places[index].Information.GameItemSlots[1..]))
            skill.Active.Value = true;
        for (var count = FirstCount; count >= 0; count--)
        {
            clock.Show(new MatchData.StMatchCountDown(count > 0, count, CountDownType.CDT_START), isCommitted: true);
            if (count > 0)
                yield return Wait.Seconds(1);
        }
        _view.EnableRemainedTime.Value = false;
        foreach (var place in _places.Loaded)
            place.Jump();
        yield return Wait.Seconds(JumpSeconds);
    }

    private void InitializeUI()
    {
        _view = KivUIs.Instance.Open<ProxyData_ScoringMatchingRoom>(MainSlot);
        _places = new PlayerPlaces(_view.BindPlaces(MainSlot));
        _places.Arrange(FIXED_GAME_MODE);
        foreach (var index in _places.Indexes)
            _places[index].Clear();
        RoomTopBar.Show(StringUtility.ToDisplayName((int)FIXED_GAME_MODE));
        _view.ShowMode(FIXED_GAME_MODE);
        _view.ActiveMapGroup.Value = true;
        _view.MapSprite.Value = UIResourceWrapper.Load<Sprite>("UI/Commons/Maps/image/slice/forest_tutorial02");
        _view.MapNameLabel.Value = I18N.Get("CUSTOMMATCH:MAP_TUTORIAL");
        ProxyQuickMenu.EnableRoot.Value = true;
        TransitionButtonActive(true, false);
        Chat.LoadUI(showChatBubble: null);
        // The log stays closed, because computer players don't chat.
        Chat.SwitchToMatchroomChatMode();
    }
}
