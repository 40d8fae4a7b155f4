using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;

namespace Kiv.Client.Lobby;

/// <summary>Where the login ends: the player's character on its island, and a match against the computer.</summary>
[Stage(StageEnum.kLobby)]
public sealed class GameStageLobby : GameStage
{
    public override void InitializeOnceAtStartup() => NetworkUIView!.KeepAlive = true;

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        SoundClipController.Instance.PlayBGM("bgm_lobby");
        var lobby = KivUIs.Instance.Open<ProxyData_Lobby>(UISlotType.kLobby_Main);
        lobby.Nickname.Value = DataManager.User.ServerData.Nickname;
        lobby.Hero.SetObject(JOVMeshCreator.Instance.CreateCharacter(DataManager.Characters.ServerData.CurrentCharacterID));
        lobby.Play.Value = static () => UISceneManager.MoveNext(StageEnum.kTestYRVO);
    }

    public override void ExitStage()
    {
        base.ExitStage();
        KivUIs.Instance.UnloadUI(UISlotType.kLobby_Main);
    }
}

public sealed class ProxyData_Lobby : ProxyData
{
    public readonly StringField Nickname = new();
    public readonly ObjectAnchorField Hero = new();
    public readonly ButtonField Play = new();
}
