using System.Collections;
using Kiv.Client.Plaza;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.View.Mesh;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables.Menus;
using static Kiv.Client.View.Mesh.JOVMeshCharacter;

namespace Kiv.Journeys.Plaza;

/// <summary>A plaza without a server, with a dressed crowd that wanders and acts by itself. The first figure is the player's.</summary>
public sealed class TestPlazaLauncher
{
    private static readonly EState[] Emotions =
        [EState.kStand, EState.kHappy, EState.kJump, EState.kAngry, EState.kDancing, EState.kSad, EState.kStun, EState.kDeath, EState.kLose];

    private readonly PlazaView _view = new(PlazaMap.Load(1)!);
    private readonly ProxyData_Plaza _ui = KivUIs.Instance.Open<ProxyData_Plaza>(UISlotType.kPlaza_Main);
    private readonly Random _random = new(1);
    private readonly bool _onlyWalks;

    public TestPlazaLauncher(Host host, int count, bool onlyWalks = false)
    {
        var controller = new PlazaPlayerController(_view, static _ => { });
        (_onlyWalks, _ui.DeveloperButtonsActive.Value, _ui.AddCharacterButton.Value) = (onlyWalks, true, AddRandomPlayer);
        _ui.ShimmerButton.Value = static () => JOVAfterImageMeshStaticBatchedEffect.EnableGlobally ^= true;
        for (var i = 0; i < count; i++)
            AddRandomPlayer();
        host.On(FramePhase.Update, () =>
        {
            controller.UpdatePlayerController(host.Clock.Delta, takesKeys: true);
            _view.Update(host.Clock.Delta);
        });
    }

    private void AddRandomPlayer()
    {
        var (index, start) = (_view.Players.Count, _view.Map.RandomStartingPosition(_random));
        var player = _view.AddPlayer(new PbPlazaUser
        {
            open_id = $"LoginID{index:00}", char_id = _random.Next(1, 13), pos_x = start.X, pos_y = start.Y,
            parts = { 120001 + _random.Next(5), 120006 + _random.Next(3), 120009 + _random.Next(3), 120201 + _random.Next(7) },
        }, isLocal: index == 0);
        _ui.DescLabel.Value = $"Characters: {index + 1}";
        if (index > 0 || _onlyWalks)
            Host.Current.StartRoutine(Wander(player));
    }

    private IEnumerator Wander(PlazaPlayer player)
    {
        while (true)
        {
            var choice = _onlyWalks ? 1 : _random.Next(3);
            if (choice == 0)
                player.Animate(Emotions[_random.Next(Emotions.Length)]);
            if (choice == 1)
                player.TriggerMoveTo(_view.Map.RandomPassPosition(_random));
            yield return choice == 1 ? Wait.Until(() => player.HasArrived) : Wait.Seconds(choice == 0 ? 5 : _random.Next(1, 5));
        }
    }
}
