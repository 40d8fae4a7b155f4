using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>
/// The computer players of a custom room. The owner can add one, choose its level, and open a window with all its settings.
/// </summary>
public sealed class AISettingComponent(ProxyData_CustomMatchingRoom_GameConfig settings) : BaseMatchingComponent
{
    private const float MESSAGE_INTAVAL = 0.5f;

    private readonly AISettingPopup _popup = new(Send);

    public override void Init() => settings.InviteAIButton.Value = AddAIPlayer;

    public override void OnRefresh(MatchDataContainer data)
    {
        settings.ActiveInviteAIButton.Value = data.IsMyPlayerLeader;
        settings.InviteAIButton.Enable = !data.IsFull && !IsReady;
        // Without an answer, the focus would move on to "Watch instead" when the room is full.
        settings.InviteAIButton.Refused = data.IsFull ? static () => Tell.Line("EC_GAME_MATCH_FULL", MESSAGE_INTAVAL, isModal: false) : null;
        // While the match can't start for lack of players, the focus begins here.
        settings.InviteAIButton.IsDefault.Value = data.IsMyPlayerLeader && MatchButtonsComponent.LacksPlayers(data);
    }

    public override void UILockEvent() => _popup.Unload();
    public override void OnDestory() => _popup.Unload();

    public void Open(PlayerSlotData bot)
    {
        if (!IsLocked && bot.CreateAIData() is { } data)
            _popup.Show(data, Room.Mode);
    }

    public void ChangeLevel(PlayerSlotData bot, int step)
    {
        if (bot.CreateAIData() is { } data)
            Send(data with { DifficultyMode = (CustomAiMode)Math.Clamp((int)data.DifficultyMode + step, 1, (int)CustomAiMode.CAM_HARD) }, static () => { });
    }

    private static void AddAIPlayer()
    {
        if (!IsLocked)
            Server.SendCSSCMatchAddAI(new(), static reply => TellRefusal(reply.result, MESSAGE_INTAVAL, isModal: false));
    }

    private static void Send(AIData data, Action onReply) => Server.SendCSSCMatchChangeAI(data.CreateRequest(), reply =>
    {
        TellRefusal(reply.result, MESSAGE_INTAVAL, isModal: false);
        onReply();
    });
}
