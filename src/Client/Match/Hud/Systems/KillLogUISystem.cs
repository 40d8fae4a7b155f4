using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows which player popped whom in up to three lines. The newest line is at the top, older lines are fainter. A player whom the tide took
/// stands on both sides.
/// </summary>
[HudSystem(EGameUISystemType.kKillLog)]
public sealed class KillLogUISystem : GameUISystem
{
    private const float Pace = 2, Shown = 6;
    private const int Zombie = (int)ECharacterIds.kZombie;

    private readonly Queue<Entry> _waiting = new();
    private readonly List<(Entry Entry, float ShownAt)> _lines = [];
    private ProxyData_KillLogUI _model = null!;
    private float _time, _steppedAt;

    private enum EEventType { kKilledByPlayer, kKilledByMagnetic, kTurnedIntoZombie }

    private readonly record struct Entry(EEventType Type, Player Killer, Player Victim);

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    public override void Update(float delta)
    {
        _time += delta;
        if (_lines.Count == 0 || _time >= _steppedAt + Pace)
        {
            _steppedAt = _time;
            if (_waiting.TryDequeue(out var entry))
            {
                _lines.Insert(0, (entry, _time));
                Show();
                _model.Lines[0].Animator.SendTriggerCondition("Start");
            }
        }
        if (_lines.Count > _model.Lines.Length || _lines.Count > 0 && _time >= _lines[^1].ShownAt + Shown)
        {
            _lines.RemoveAt(_lines.Count - 1);
            Show();
        }
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.KillLogUIHolder.Open<ProxyData_KillLogUI>();
        // If the shrinking zone pops a player, the death event has no killer. Only this event reports it.
        Listen<MagneticFieldStatusEventData>(field =>
        {
            foreach (var (player, status) in field.Status)
                if (status == MagneticFieldStatus.MFS_DEAD)
                    _waiting.Enqueue(new Entry(EEventType.kKilledByMagnetic, player, player));
        });
        Listen<PlayerDeathEventData>(death =>
        {
            // After the program was frozen, many old events arrive at once. They are skipped, because they would delay the new ones.
            if (death.PlayerWhoKilled is { } killer && Token.View.IsRecent(death))
                _waiting.Enqueue(new Entry(
                    killer == death.DeadPlayer ? EEventType.kKilledByMagnetic : EEventType.kKilledByPlayer, killer, death.DeadPlayer));
        });
        Listen<PlayerTurnedIntoPolymorphEventData>(turned =>
        {
            if (turned is { BecomesHunter: true, Contributor: { } hunter } && hunter != turned.TargetPlayer)
                _waiting.Enqueue(new Entry(EEventType.kTurnedIntoZombie, hunter, turned.TargetPlayer));
        });
    }

    private void Show()
    {
        for (var i = 0; i < _model.Lines.Length; i++)
        {
            _model.Lines[i].Shown.Value = i < _lines.Count;
            if (i < _lines.Count)
                Show(_model.Lines[i], _lines[i].Entry);
        }
    }

    private void Show(ProxyData_KillLogUI.Line line, Entry entry)
    {
        Show(line.Killer, entry.Killer);
        Show(line.Victim, entry.Victim);
        line.Mark.Value = Pictures.Hud(entry.Type switch
        {
            EEventType.kTurnedIntoZombie => "log_caught",
            EEventType.kKilledByMagnetic => "log_tide",
            _ => "log_splash",
        });
        if (entry.Type != EEventType.kTurnedIntoZombie)
            return;
        line.Killer.Icon.Value = Pictures.Head(Zombie, 0);
        line.Killer.Frame.ColorValue = GraphicConstant.Instance.ZombieTeamColorSet.TeamUIColor;
        line.Victim.Frame.ColorValue = GraphicConstant.Instance.CommonNicknameColor.ProfileBorderColor;
    }

    private void Show(ProxyData_KillLogUI.Who who, Player player)
    {
        var color = Token.GetColor(player);
        who.Name.Value = Token.GetName(player);
        who.Icon.Value = Pictures.Head(player.CharacterType, color);
        who.Frame.ColorValue = Pictures.TeamColor(color);
    }
}

public sealed class ProxyData_KillLogUI : ProxyData
{
    public readonly BoolField Shown = new();

    [FieldCapacity(3)]
    public readonly Line[] Lines = Populate<Line>(3);

    public sealed class Line
    {
        public readonly BoolField Shown = new();
        public readonly AnimatorField Animator = new();

        public readonly Who Killer = new();
        public readonly SpriteField Mark = new();
        public readonly Who Victim = new();
    }

    public sealed class Who
    {
        public readonly SpriteField Frame = new();
        public readonly SpriteField Icon = new();
        public readonly StringField Name = new();
    }
}
