using Kiv.Client.Match;
using Kiv.Engine.Input;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Shows a short hint about one of the controls at the lower edge of the screen, when a run needs that control for the first time.
/// </summary>
public sealed class MMHowToPlay(ProxyData_MMInGameInfoUI view)
{
    private const float ReadingSeconds = 6, EnoughWalking = 0.5f;

    /// <summary>All hints, with the most urgent first.</summary>
    private static readonly Hint[] Hints = Enum.GetValues<Hint>();

    /// <summary>Chosen once for each run, so that the hint doesn't change while the player reads it.</summary>
    private readonly string _moveKeys = new GameKeys().NameOfMoving(SteeringDevice.Current);

    private readonly float[] _shownFor = new float[Hints.Length];
    private Hint? _shown;
    private float _walkedFor;

    private enum Hint { Move, Pop, Shoot, Skill, Turret, Wave, Meet, Leave }

    private static bool UsesMouse => SteeringDevice.Current == Device.Mouse;

    /// <param name="isPlaying">False while a window covers the room.</param>
    public void Update(float delta, MMGameLevel level, bool isPlaying)
    {
        _walkedFor += level.Player.IsMoving ? delta : 0;
        var hint = isPlaying && level is { IsZoomWithBoss: false, Player: { IsAlive: true, IsWaitingLevelup: false } } ? FindDue(level) : null;
        view.Hint.Shown.Value = hint != null;
        if (_shown != (_shown = hint) && hint != null)
            Show(hint.Value, level.Player);
        if (hint != null)
            _shownFor[(int)hint] += delta;
    }

    private static int? FindSlot(MMPlayer hero, EGameItemType type) => hero.GameItem1 == type ? 0 : hero.GameItem2 == type ? 1 : null;

    private Hint? FindDue(MMGameLevel level)
    {
        foreach (var hint in Hints)
            if (_shownFor[(int)hint] < ReadingSeconds && IsCalledFor(hint, level))
                return hint;
        return null;
    }

    private bool IsCalledFor(Hint hint, MMGameLevel level) => hint switch
    {
        Hint.Move => _walkedFor < EnoughWalking,
        Hint.Meet => level.Phase == MMGameLevel.EPhase.Encounters,
        Hint.Leave => level.Phase == MMGameLevel.EPhase.StairOpen,
        _ when level.Monsters.Count == 0 => false,
        // The room's last bubbles pop by themselves, but a player who runs into them doesn't have to wait.
        Hint.Pop => level.Monsters.All(static monster => monster.IsInBalloon),
        Hint.Turret => FindSlot(level.Player, EGameItemType.kTurret) != null,
        Hint.Wave => FindSlot(level.Player, EGameItemType.kHaeil) != null,
        Hint.Skill => level.Player.Skill is { IsReady: true },
        _ => true,
    };

    private void Show(Hint hint, MMPlayer hero)
    {
        var line = view.Hint;
        var (keys, name, textKey) = hint switch
        {
            Hint.Move => (_moveKeys, "", "INGAMEUI:WORD_HOW_MOVE"),
            Hint.Pop => ("", "", "MM_INGAME:MSG_HOW_POP"),
            Hint.Shoot => ("", "", "MM_INGAME:MSG_HOW_SHOOT"),
            Hint.Turret => Describe(EGameItemType.kTurret, "MM_INGAME:MSG_HOW_TURRET"),
            Hint.Wave => Describe(EGameItemType.kHaeil, "MM_INGAME:MSG_HOW_WAVE"),
            Hint.Skill => (view.Pad.SkillKey.Value, I18N.Get(hero.Skill!.Row.Name), hero.Skill.Row.Description),
            Hint.Meet => ("", "", "MM_INGAME:MSG_HOW_MEET"),
            _ => ("", "", "MM_INGAME:MSG_HOW_LEAVE"),
        };
        line.Keys.Value = keys;
        line.Name.Value = name;
        line.Text.Value = I18N.Get(textKey);
        (line.HasKeys.Value, line.HasName.Value) = (keys != "", name != "");

        (string?, string?, string) Describe(EGameItemType type, string text)
        {
            var item = view.Pad.Items[FindSlot(hero, type) ?? 0];
            return (UsesMouse ? I18N.Get("DEVICE:WORD_CLICK") : item.Key.Value, item.Name.Value, text);
        }
    }
}
