using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Client.Tactics;

/// <summary>
/// The screen on which four players choose their names and characters. The first two players form the left team. The next game begins with
/// the same choices.
/// </summary>
internal sealed class InitialPopupPanel(Random random)
{
    private const int Characters = (int)CharacterType.CT_MAX;

    private readonly InitialPlayerInfo[] _players =
    [
        .. from id in Enumerable.Range(0, 4)
           select new InitialPlayerInfo(id, id / 2, (CharacterType)random.Next(Characters), I18N.Format("TACTICS:WORD_PLAYER", id + 1)),
    ];

    public void Show(Action<InitialPlayerInfo[]> start)
    {
        var view = KivUIs.Instance.Open<ProxyData_TacticsSetup>(UISlotType.kTactics_Setup);
        foreach (var (id, row) in view.UserPanels.Index())
        {
            var team = _players[id].Team;
            row.TeamText.Value = I18N.Get(team == 0 ? "TACTICS:WORD_LEFT" : "TACTICS:WORD_RIGHT");
            row.TeamText.ColorValue = ResourceReference.ColorOf(team);
            row.PlayerNameField.Value = _players[id].Name;
            row.PrevCharButton.Value = () => Turn(id, row, -1);
            row.NextCharButton.Value = () => Turn(id, row, 1);
            Turn(id, row, 0);
        }
        view.StartButton.Value = () => CheckStartMatch(view, start);
    }

    private void Turn(int id, ProxyData_TacticsSetup.UserPanel row, int by)
    {
        var type = (CharacterType)(((int)_players[id].CharType + Characters + by) % Characters);
        var (min, max) = CharInitAttr.Get(type);
        _players[id] = _players[id] with { CharType = type };
        row.CharacterIcon.Value = ResourceReference.Of(type);
        row.CharacterDescText.Value =
            I18N.Format("TACTICS:MSG_ATTRIBUTES", min.Bubble, max.Bubble, min.Speed, max.Speed, min.Power, max.Power, min.Action, max.Action);
    }

    private void CheckStartMatch(ProxyData_TacticsSetup view, Action<InitialPlayerInfo[]> start)
    {
        if (view.UserPanels.Any(static row => string.IsNullOrEmpty(row.PlayerNameField.Value)))
        {
            MessagePopupPanel.ShowOk(I18N.Get("TACTICS:MSG_NEEDS_NAMES"));
            return;
        }
        foreach (var (id, row) in view.UserPanels.Index())
            _players[id] = _players[id] with { Name = row.PlayerNameField.Value };
        KivUIs.Instance.UnloadUI(view);
        start([.. _players]);
    }
}
