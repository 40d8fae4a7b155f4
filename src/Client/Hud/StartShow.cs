using System.Numerics;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;
using Command = Kiv.Client.Ui.Framework.Binding.ProxyData.JOVRectTransformField.ERectTransformCommand;

namespace Kiv.Client.Hud;

/// <summary>
/// How a match begins: the board with a light on the own place, the players arriving, then the countdown. The template's
/// animation tells what happens when.
/// </summary>
public sealed class StartShow
{
    private static readonly Vector2 Breast = new(0, 0.1f);

    private readonly HudToken _token;
    private readonly ProxyData_StartShow _model;
    private readonly ProxyData.GameControlHolderField _holder;

    public StartShow(HudToken token, ProxyData_InGameInfo info)
    {
        (_token, _holder) = (token, info.StartShowHolder);
        _holder.Load();
        _model = _holder.GetProxyData<ProxyData_StartShow>()!;
        _model.Animator.OnReceive = OnEvent;
        if (GameModesTable.GetTableRow((int)token.Core.CurrentGameMode) is not { } mode)
            return;
        _model.Mode.Value = I18N.Get(mode.ModeName);
        _model.Rule.Value = I18N.Get(mode.WinningRuleMsg);
        if (RefereeTable.Get()?.GetGoal(mode.ID, token.Core.PlayerCount) is { EndScore: > 0 } goal)
            _model.Goal.Value = I18N.Format("INGAMEUI:MSG_GOAL", goal.EndScore);
    }

    /// <summary>The players may move.</summary>
    public event Action? Started;

    /// <summary>The light stays on the player while the camera moves.</summary>
    public void Update()
    {
        if (!_holder.IsLoaded() || _token.Core.MyPlayer is not { } me)
            return;
        var place = _token.View.Camera.Camera.ToView(me.Position + Breast) - new Vector2(0.5f);
        _model.Light.SetValue(Command.kPosition, place * KivUIs.Instance.GetCanvasSize);
    }

    private void OnEvent(string name)
    {
        switch (name)
        {
            case "ShowMap":
                _token.View.HidePlayers();
                _model.LightShown.Value = _token.Core.MyPlayer != null;
                break;
            case "ShowCharacters":
                _token.View.ShowPlayers(withEffect: true);
                Play("respawn");
                break;
            case "Count_3" or "Count_2" or "Count_1":
                Play(name.ToLowerInvariant());
                break;
            case "Game_Start":
                _token.View.ShowPlayers(withEffect: false);
                SoundClipController.Instance.PlayFXClip("game_start", isMustAlive: true);
                Started?.Invoke();
                break;
            case "End":
                _holder.Unload();
                break;
        }
    }

    private static void Play(string clip) => SoundClipController.Instance.PlayFXClip(clip);
}

public sealed class ProxyData_StartShow : ProxyData
{
    public readonly AnimatorField Animator = new();
    public readonly StringField Mode = new();
    public readonly StringField Rule = new();
    public readonly StringField Goal = new();
    public readonly BoolField LightShown = new();
    public readonly JOVRectTransformField Light = new();
}
