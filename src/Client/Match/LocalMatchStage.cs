using Kiv.Engine.Input;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>One match that was started by <c>./play match</c>, from the card with the rules to the final table.</summary>
public sealed class LocalMatchStage : IDisposable
{
    private readonly Host _host;
    private readonly LeaveMenu _menu;
    private readonly KeyboardPlayer[] _friends;
    private readonly IDisposable _update;

    public LocalMatchStage(Host host, MatchPlan plan)
    {
        _host = host;
        Match = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Map = plan.ReadBoard(), Duration = plan.Duration,
            Seed = plan.Seed ?? (ulong)GlobalRandom.Source.NextInt64(),
            Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(isMe: i == plan.Me))],
            Log = (message, error) => Debug.LogError(error == null ? message : $"{message}: {error}"),
        });
        uint[] people = plan.People.Count() > 1 ? [.. plan.People.Select(static person => (uint)person)] : [];
        _menu = new LeaveMenu(host, () => EndWith(again: false));
        Presentation = new MatchPresentation(host, new LocalMatchSource(Match, people), new MatchPresentationOptions
        {
            View = new MatchViewOptions
            {
                StartsWithWholeBoard = true,
                People = people,
                Names = plan.NamePlayers(),
                Slots = [.. plan.Players.Select(static (player, i) => player.ToSlot((uint)i))],
                TeamColorData = Match.Core.MyPlayer?.Team == 0 ? StTeamColorData.BlueFirst : default,
            },
            Pad = new GamePadView.StConfig { Keys = plan.KeysOf(plan.Me) ?? plan.Keys },
            // Only the user could choose, also against a friend.
            SuperSkills = people.Length > 0 ? null : new LocalSuperSkillChoice(Match.Core, plan.SuperSkills),
            LeaveGameAction = () => EndWith(again: false),
            Music = MapsTable.GetTableRow(plan.Map)?.BGM,
        });
        Presentation.Pad?.Menu = _menu;
        _friends =
        [
            .. plan.People.Where(person => person != plan.Me)
                .Select(person => new KeyboardPlayer(host, View, Match.Core.Players[person], plan.KeysOf(person)!)),
        ];
        host.Input.KeysOfOthers = plan.People.Where(person => person != plan.Me).SelectMany(person => plan.KeysOf(person)!.All).ToHashSet();
        _update = host.On(FramePhase.Match, UpdateFriends, order: -1);
        Presentation.Finished += ShowTable;
        Presentation.Begin();
    }

    /// <summary>Raised when the player has finished. The value is true if the player wants another match.</summary>
    public event Action<bool>? Ended;

    public LocalMatch Match { get; }
    public MatchPresentation Presentation { get; }
    public MatchView View => Presentation.View;

    /// <summary>True once the final table is shown, which also offers another match.</summary>
    public bool IsResultShown { get; private set; }

    public void EndWith(bool again) => Ended?.Invoke(again);

    public void Dispose()
    {
        _update.Dispose();
        _host.Input.KeysOfOthers = new HashSet<Key>();
        _menu.Dispose();
        Presentation.Dispose();
        Match.Dispose();
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_LocalResult);
    }

    private void UpdateFriends()
    {
        if (!Match.Core.HasStarted || _host.Clock.IsPaused)
            return;
        foreach (var friend in _friends)
            friend.Update();
    }

    private void ShowTable()
    {
        _menu.Dispose();
        KivUIs.Instance.InactivateSlot(UISlotType.kInGame_InGameInfo);
        KivUIs.Instance.Open<ProxyData_MatchResult>(UISlotType.kInGame_LocalResult).Show(Match.Ranks, Presentation.Hud.Token, EndWith);
        IsResultShown = true;
    }
}
