using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Shows a line of text when the user pops or rescues a player, or is popped or rescued.</summary>
public sealed class OwnDeeds : IDisposable
{
    private const float Seconds = 1.8f;

    private readonly HudToken _token;
    private readonly ProxyData_InGameInfo _info;
    private readonly IDisposable[] _callbacks;
    private float _left;

    public OwnDeeds(HudToken token)
    {
        (_token, _info) = (token, token.Info);
        _callbacks =
        [
            token.Core.Events.RegisterEventCallback<PlayerDeathEventData>(OnDeath),
            token.Core.Events.RegisterEventCallback<PlayerEscapedEventData>(OnEscaped),
        ];
    }

    public void Update(float delta)
    {
        if (_left > 0 && (_left -= delta) <= 0)
            _info.DeedActive.Value = false;
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
    }

    private void OnDeath(PlayerDeathEventData death)
    {
        if (death.PlayerWhoKilled is { } killer && killer != death.DeadPlayer && _token.View.IsRecent(death))
            Tell(killer, "INGAMEUI:MSG_YOU_POPPED", death.DeadPlayer, "INGAMEUI:MSG_POPPED_YOU");
    }

    private void OnEscaped(PlayerEscapedEventData escape)
    {
        if (escape.Saviour is { } friend && friend != escape.EscapedPlayer && _token.View.IsRecent(escape))
            Tell(friend, "INGAMEUI:MSG_YOU_FREED", escape.EscapedPlayer, "INGAMEUI:MSG_FREED_YOU");
    }

    private void Tell(Player doer, string asDoer, Player other, string asOther)
    {
        // In a replay the user may watch another player. The texts say "you" and would be wrong then.
        if ((!doer.IsMe && !other.IsMe) || _token is { PadView: null, Watched.IsMe: false })
            return;
        if (doer.IsMe)
            SoundClipController.Instance.PlayFXClip("treat");
        Show(doer.IsMe ? I18N.Format(asDoer, _token.GetName(other)) : I18N.Format(asOther, _token.GetName(doer)));
    }

    private void Show(string text)
    {
        _info.Deed.Value = text;
        _info.DeedActive.Value = true;
        _info.DeedAnimator.SendTriggerCondition("Show");
        _left = Seconds;
    }
}
