using System.Collections;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables;

namespace Kiv.Client.MonsterMode;

/// <summary>Plays a run. Advances the rules step by step, and updates the picture, the sound, the interface and the saved run.</summary>
public sealed partial class MMGameLauncher : Component, IUpdate, IDisposable
{
    private StConfig _config = null!;
    private RunArt _art = null!;
    private MMInfoBar? _bar;
    private MMPlayerPadController? _pad;
    private MMHowToPlay? _howTo;
    private RoomBehindPanels? _behindPanels;
    private PromptWindows? _windows;
    private MMGamePausePopup? _pausePopup;
    private MMLevelTransitionPopup? _transition;
    private float _unstepped;
    private bool _isPlaying;

    public enum EGameResultType { kFailed, kCleared, kAbandonded }

    /// <summary>Null if the run couldn't be started.</summary>
    public MMRun? Run { get; private set; }

    public LevelView? View { get; private set; }

    /// <summary>Null until the run has ended and the player has closed its last window.</summary>
    public EGameResultType? GameResult { get; private set; }

    /// <summary>Supplies the input instead of the player.</summary>
    public Func<MMRun, MMInput>? Pilot { get; set; }

    /// <summary>Creates the run and shows its first room. Nothing moves until <see cref="Begin"/> is called.</summary>
    public static MMGameLauncher Create(StConfig config)
    {
        var launcher = new SceneObject("MMGameLauncher").Add<MMGameLauncher>();
        launcher.Open(config);
        return launcher;
    }

    public void Begin()
    {
        if (View == null)
            SharedOkMessageBox.Instance.Add(I18N.Get("MM_INGAME:MSG_START_FAILED"), () => GameResult = EGameResultType.kAbandonded);
        else
            StartRoutine(PlayStages());
    }

    public void PauseGame()
    {
        if (!_isPlaying || Host.Clock.IsPaused || Run!.Level.IsFrozen)
            return;
        _pausePopup = new MMGamePausePopup(Run.Level.Player.PlayerAddOns.Select(addOn => addOn.AddOnID), PromptWindows.WarnOfEnd(Run), Quit);
    }

    public void Update()
    {
        if (Run == null || View == null || _bar == null)
            return;
        var (input, delta) = (Host.Input, Host.Clock.Delta);
        var isKeyTaken = EventSystem.Current is { WasCancelTaken: true };
        var wasStopPressed = input.WasStopPressed() && !isKeyTaken;
        // Another window may be in front of the pause, such as the question whether to quit the game. Then the key closes only that one.
        if (_pausePopup is { IsShowing: true } && !UISceneManager.HasPopupAbove(_pausePopup)
            && (wasStopPressed || (input.WasPressed(PadButton.East) && !isKeyTaken)))
            _pausePopup.Unload();
        else if (!input.HasFocus || wasStopPressed)
            PauseGame();
        var isRunning = _isPlaying && delta > 0 && !Run.Level.IsFrozen;
        // While the player chooses an ability, the fight continues, but the window receives the keys.
        _pad!.ReadInput(isRunning && Run.Prompt == null, Run.Level, View.Camera.Camera);
        for (_unstepped += isRunning ? delta : 0; _unstepped >= MMRun.StepTime; _unstepped -= MMRun.StepTime)
            Run.Step(Pilot?.Invoke(Run) ?? _pad.TakeInput());
        Host.Clock.Scale = _isPlaying && !Run.Level.IsFrozen ? Run.Level.TimeScale : 1;
        TellRecords();
        View.Update(delta, _unstepped / MMRun.StepTime);
        _bar.Update(delta, Run.Level);
        _bar.View.PauseButtonActivation.Value = _pausePopup is not { IsShowing: true };
        _pad.Show(Run.Level.Player);
        _howTo!.Update(delta, Run.Level, isRunning);
        _windows!.Update();
    }

    public void Dispose()
    {
        CloseInterface();
        foreach (var popup in (Stages.PartialPanelImpl?[])[_pausePopup, _transition, _resultPopup])
            if (popup is { AlreadyUnloaded: false })
                popup.Unload();
        View?.Dispose();
        Host.Clock.Scale = 1;
        Object.Destroy();
    }

    private void Open(StConfig config)
    {
        (_config, _art) = (config, new RunArt(Host));
        var context = config.IsContinued ? SavedRuns.Load(config.UserID)
            : MMGameContext.Create(config.ChapterID, config.StageID, config.CharacterID, config.CharacterDecorations, config.StageInfoOverrides);
        if (context == null)
        {
            Debug.LogError("Game context initialization failed");
            return;
        }
        if (config.EnterInfo is var (request, reply))
            context.Patch(request, reply);
        if (config.Strength is { } percent)
        {
            var (health, attack) = (context.PlayerData.MaxHP * percent / 100, context.PlayerData.BaseAD * percent / 100);
            context.PlayerData = context.PlayerData with { HP = health, MaxHP = health, BaseAD = attack };
        }
        Run = new MMRun(context, config.EnterInfo == null ? null : new ServerHooks(), config.EnterInfo?.Reply.in_game_status, Host.Resources,
            config.Seed ?? (ulong)GlobalRandom.Source.NextInt64())
        {
            FinalShotTimeScaler = GraphicConstant.Instance.MonsterModeFinalShotTimeScaler.At,
        };
        if (!TryStage(() => Run.StartNewStage(context.CurrentStageIndex, config.IsContinued, config.Map)))
            return;
        _bar = new MMInfoBar(Host, Run.Level.Player, PauseGame);
        _howTo = new MMHowToPlay(_bar.View);
        _behindPanels = KivUIs.Instance.Object.Add<RoomBehindPanels>();
        _behindPanels.View = View;
        (_pad, _windows) = (new MMPlayerPadController(Host, _bar.View.Pad, Run.Level.Player), new PromptWindows(Run, config.OpenShop));
    }

    /// <summary>Starts a stage. Returns false if its map is missing or damaged.</summary>
    private bool TryStage(Action start)
    {
        try
        {
            start();
        }
        catch (Exception error) when (error is MMMapException or IndexOutOfRangeException)
        {
            Debug.LogError(error.Message);
            return false;
        }
        View?.Dispose();
        View = new LevelView(_art, Run!.Level);
        _behindPanels?.View = View;
        Save();
        return true;
    }

    private IEnumerator PlayStages()
    {
        while (true)
        {
            _isPlaying = true;
            yield return Wait.Until(() => Run!.Level.Result != null);
            _isPlaying = false;
            if (Run!.IsOver)
                break;
            yield return (_transition = new MMLevelTransitionPopup()).ShowAsync();
            var hasStarted = TryStage(Run.StartNextStage);
            yield return _transition.HideAsync();
            if (!hasStarted)
            {
                var isRead = false;
                SharedOkMessageBox.Instance.Add(I18N.Get("MM_INGAME:MSG_NEXT_ROOM_FAILED"), () => isRead = true);
                yield return Wait.Until(() => isRead);
                break;
            }
        }
        yield return ProcessResult();
    }

    private void TellRecords()
    {
        var isSaveDue = false;
        foreach (var record in Run!.Records)
        {
            View!.Show(record);
            isSaveDue |= record is MMSaveDue;
            Tell(record);
        }
        Run.Records.Clear();
        if (isSaveDue)
            Save();
    }

    private void Tell(MMRecord record)
    {
        switch (record)
        {
            case MMSound sound:
                SoundClipController.Instance.PlayFXClip(sound.Name);
                break;
            case MMMusic music:
                SoundClipController.Instance.PlayBGM(music.Name);
                break;
            case MMMessage message:
                // The message isn't modal, because the fight continues below it and many players steer by clicks.
                Shared1LineMessagePopup.Instance.AddTask(I18N.Get(message.TextKey), message.Seconds, isModal: false);
                break;
            case MMAddOnGained gained:
                ProxyData_MMIngameEvent_BuffItemEntry.Announce(gained.AddOnID);
                break;
        }
    }

    private void Save()
    {
        if (!Run!.IsStandAlone)
            SavedRuns.Save(_config.UserID, Run.Context);
    }

    private void CloseInterface()
    {
        _windows?.Dispose();
        _pad?.Dispose();
        _bar?.Dispose();
        _behindPanels?.Destroy();
        _windows = null;
        _pad = null;
        _bar = null;
        _howTo = null;
        _behindPanels = null;
    }

    public sealed record StConfig
    {
        /// <summary>The player to whom the saved run belongs.</summary>
        public string? UserID { get; init; }
        public int ChapterID { get; init; } = 1;

        /// <summary>The number of the stage, from 1.</summary>
        public int StageID { get; init; } = 1;
        public int CharacterID { get; init; } = 1;
        public List<int> CharacterDecorations { get; init; } = [];

        /// <summary>True to continue the saved run after the last room that the player has cleared.</summary>
        public bool IsContinued { get; init; }

        /// <summary>The request to enter and the server's reply; null for a run without a server.</summary>
        public (CSMMEnterGame Request, SCMMEnterGame Reply)? EnterInfo { get; init; }

        /// <summary>Opens the shop that sells this kind of money.</summary>
        public Action<EMoneyType> OpenShop { get; init; } = _ => { };

        /// <summary>The map that replaces the first stage's own map.</summary>
        public MMMapFile? Map { get; init; }
        public ulong? Seed { get; init; }

        /// <summary>Stages that replace those of the chapter.</summary>
        public IReadOnlyCollection<StStageInfo> StageInfoOverrides { get; init; } = [];

        /// <summary>The hero's health and attack in percent, to imitate the effect of equipment. Null changes nothing.</summary>
        public int? Strength { get; init; }
    }
}
