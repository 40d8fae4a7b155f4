/*
 * Turns death and polymorph events into a short log of who got whom. The Listen callbacks only put
 * entries in a waiting queue; Update moves them one at a time into the visible lines, and Show
 * copies those lines into the bound fields. One timer, set back by Show, paces both the arrival of
 * new lines and the departure of old ones. OnInitialize has to run first, because it loads the
 * model that the rest works on.
 */
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Hud;

/// <summary>Who popped whom, three lines at most: the newest above, older ones fainter.</summary>
public sealed class KillLogUISystem : GameUISystem
{
    /// <summary>
    /// In seconds: a waiting entry comes in once 2 have passed since the last change; with none
    /// waiting, the oldest line goes after 6.
    /// </summary>
    private const float Pace = 2, Shown = 6;

    private readonly Queue<Entry> _waiting = new();
    private readonly List<Entry> _lines = [];
    private ProxyData_KillLogUI _model = null!;
    /// <summary>
    /// Starts at Shown so that the first entry needn't wait. Removing a line sets it to 0 as well,
    /// so lines leave one by one, 6 seconds apart.
    /// </summary>
    private float _sinceAdded = Shown;

    private enum EEventType { kKilledByPlayer, kKilledByMagnetic, kTurnedIntoZombie }

    private readonly record struct Entry(EEventType Type, string Killer, int KillerColor, string Victim, int VictimColor);

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Load<ProxyData_KillLogUI>(Info.KillLogUIHolder);
        Listen<PlayerDeathEventData>(death =>
        {
            // Without a killer there is no line. A killer with the victim's own UID is logged as
            // kKilledByMagnetic, which Show turns into a false ByPlayer.
            if (death.PlayerWhoKilled is { } killer)
                Add(killer.UID == death.DeadPlayer.UID ? EEventType.kKilledByMagnetic : EEventType.kKilledByPlayer, killer, death.DeadPlayer);
        });
        Listen<PlayerTurnedIntoPolymorphEventData>(turned =>
        {
            // Polymorphs of other types, those without a contributor and those a player brought on
            // alone are left out.
            if (turned is { PolymorphType: Zombie, Contributor: { } hunter } && hunter.UID != turned.TargetPlayer.UID)
                Add(EEventType.kTurnedIntoZombie, hunter, turned.TargetPlayer);
        });
    }

    private const int Zombie = 1002;

    public override void Update(float delta)
    {
        _sinceAdded += delta;
        if (_waiting.Count > 0 && _sinceAdded >= Pace)
        {
            _lines.Insert(0, _waiting.Dequeue());
            // New lines go in at index 0, so with room for three the fourth pushes out index 3,
            // the oldest.
            if (_lines.Count > _model.Lines.Length)
                _lines.RemoveAt(_model.Lines.Length);
            Show();
        }
        else if (_lines.Count > 0 && _sinceAdded >= Shown)
        {
            _lines.RemoveAt(_lines.Count - 1);
            Show();
        }
    }

    /// <summary>
    /// Names and colours are fixed when the event comes, so an entry that waits in the queue still
    /// tells how things stood then.
    /// </summary>
    private void Add(EEventType type, Player killer, Player victim) => _waiting.Enqueue(new Entry(
        type, Token.GetName(killer), HudToken.GetColor(killer.Team), Token.GetName(victim), HudToken.GetColor(victim.Team)));

    private void Show()
    {
        _sinceAdded = 0;
        for (var i = 0; i < _model.Lines.Length; i++)
        {
            var line = _model.Lines[i];
            line.Shown.Value = i < _lines.Count;
            // Lines beyond the list are only hidden; their old contents stay until the next entry
            // fills them.
            if (i >= _lines.Count)
                continue;
            var entry = _lines[i];
            line.ByPlayer.Value = entry.Type != EEventType.kKilledByMagnetic;
            (line.Killer.Value, line.Victim.Value) = (entry.Killer, entry.Victim);
            line.KillerSign.Value = Pictures.Hud($"sign_{entry.KillerColor}");
            line.VictimSign.Value = Pictures.Hud($"sign_{entry.VictimColor}");
            line.KillerSign.ColorValue = Pictures.TeamColor(entry.KillerColor);
            line.VictimSign.ColorValue = Pictures.TeamColor(entry.VictimColor);
            line.Mark.Value = entry.Type == EEventType.kTurnedIntoZombie ? Pictures.Hud("log_caught") : Pictures.Hud("log_splash");
        }
        if (_lines.Count > 0)
            _model.Lines[0].Animator.SendTriggerCondition("Start");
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

        /// <summary>False when the match itself popped the player.</summary>
        public readonly BoolField ByPlayer = new();
        public readonly SpriteField KillerSign = new();
        public readonly StringField Killer = new();
        public readonly SpriteField Mark = new();
        public readonly SpriteField VictimSign = new();
        public readonly StringField Victim = new();
    }
}
