using Kiv.Client.Models;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Journeys.Driving;
using Kiv.Tables;

namespace Kiv.Bench.Monkey;

/// <summary>Watches the bare lobby for money that comes or goes while no window and no line says why.</summary>
internal sealed class Witness(Driver game, Diary diary)
{
    private const float TimeToSpeak = 2;

    private Dictionary<EMoneyType, long> _money = [];
    private int _messages;
    private bool _wasInBareLobby;

    /// <summary>After each press and its rest. An answer may be late, so the last press needn't be its cause.</summary>
    public void CheckOutcomesAreTold()
    {
        var (before, messages, wasInBareLobby) = (_money, _messages, _wasInBareLobby);
        Look();
        // A window that the player has just closed has said it.
        if (!wasInBareLobby || !_wasInBareLobby || messages != _messages || Describe(before) is not { Length: > 0 } change)
            return;
        diary.Note($"money without a word: {change}");
        for (var time = 0f; time < TimeToSpeak; time += Driver.Frame)
        {
            game.Run();
            if (!IsInBareLobby || SharedMessageBox.Count != messages)
                return;
        }
        throw new FaultException(FaultKind.UntoldOutcome, $"Nothing says why the money changed: {change}.");
    }

    private bool IsInBareLobby => game.IsShown(UISlotType.kLobby_Main)
        && !game.ShownSlots.Any(static slot => slot.IsPopup || slot.Row.Layer == SlotLayer.Notice);

    private void Look()
    {
        (_messages, _wasInBareLobby) = (SharedMessageBox.Count, IsInBareLobby);
        _money = Enum.GetValues<EMoneyType>().Select(static money => (money, Balance: DataManager.User.GetMoneyByType(money)))
            .Where(static pair => pair.Balance != null).ToDictionary(static pair => pair.money, static pair => pair.Balance!.Value);
    }

    private string Describe(Dictionary<EMoneyType, long> before) => string.Join(", ", _money
        .Where(pair => before.TryGetValue(pair.Key, out var old) && old != pair.Value).Select(pair => $"{pair.Key} {pair.Value - before[pair.Key]:+0;-0}"));
}
