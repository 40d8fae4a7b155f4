using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Journeys.Driving;
using Kiv.Tables;

namespace Kiv.Bench.Monkey;

/// <summary>Looks for changes of the player's money in the lobby that no window or message explains.</summary>
internal sealed class Witness
{
    private const float TimeToSpeak = 2;

    private readonly Driver _game;
    private Dictionary<EMoneyType, long> _money = [];
    private int _messages;
    private bool _hasSeenWindow;

    public Witness(Driver game)
    {
        _game = game;
        var run = game.RunFrame;
        // Also watches between the checks, since some windows close by themselves.
        game.RunFrame = host =>
        {
            run(host);
            _hasSeenWindow |= !game.IsShown(UISlotType.kLobby_Main)
                || game.ShownSlots.Any(static slot => slot.IsPopup || slot.Row.Layer == SlotLayer.Notice);
        };
    }

    /// <summary>
    /// Call this after each press and the pause that follows. An answer may be late, so an earlier press may have caused the change.
    /// </summary>
    public void CheckOutcomesAreTold()
    {
        var before = _money;
        _money = Enum.GetValues<EMoneyType>().Select(static money => (money, Balance: DataManager.User.GetMoneyByType(money)))
            .Where(static pair => pair.Balance != null).ToDictionary(static pair => pair.money, static pair => pair.Balance!.Value);
        var change = string.Join(", ", _money.Where(pair => before.TryGetValue(pair.Key, out var old) && old != pair.Value)
            .Select(pair => $"{pair.Key} {pair.Value - before[pair.Key]:+0;-0}"));
        if (change != "" && !HasHeard())
            _game.Run(TimeToSpeak);
        if (change != "" && !HasHeard())
            throw new FaultException(FaultKind.UntoldOutcome, $"Nothing says why the money changed: {change}.");
        (_hasSeenWindow, _messages) = (false, SharedMessageBox.Count);
    }

    private bool HasHeard() => _hasSeenWindow || SharedMessageBox.Count != _messages;
}
