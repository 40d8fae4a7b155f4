using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using EState = Kiv.Client.Figures.JOVMeshCharacter.EState;

namespace Kiv.Client.Rooms;

/// <summary>The animation and sound with which a character acts a chat line.</summary>
/// <param name="SoundClipName">For an emoji, the character's own sound. For a word in the text, only the name of a feeling, for which every
/// character has a sound.</param>
/// <param name="WithBubble">Whether the emoji also appears in a bubble. False for a word in the text.</param>
public sealed record ChatActing(EState AnimationState, string SoundClipName, int EmojiID, bool WithBubble)
{
    public string SoundOf(int characterId) =>
        WithBubble || SoundClipName == "" ? SoundClipName : $"{SoundClipName}_{CharacterTable.GetTableRow(characterId)?.Name}";
}

/// <summary>A place in a room with its character. It keeps what it shows, and animates changes.</summary>
public sealed class PlayerPlace(ProxyData_GameControl_PlayerSlot slot, ProxyData.SpriteField background)
{
    private const double SecondsToNotice = 0.5;

    private static readonly Color Dim = Color.Parse("#FFFFFF55");

    private readonly ProxyData_GameControl_PlayerSlot_DecorationSet _stand =
        slot.HolderDecorationSet.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!;
    private string _openId = "";
    private StSlotCharacter _character = new();
    private bool _isReady;
    private double _swappedAt = double.NegativeInfinity;

    public ProxyData_GameControl_MatchPlayerSlot_InformationSet Information { get; } =
        slot.HolderInfomationSet.GetProxyData<ProxyData_GameControl_MatchPlayerSlot_InformationSet>()!;

    public ProxyData_GameControl_MatchPlayerSlot_CustomSet OwnerButtons { get; } =
        slot.HolderCustomMatchSet.GetProxyData<ProxyData_GameControl_MatchPlayerSlot_CustomSet>()!;

    /// <summary>Null while the place is empty.</summary>
    public PlayerSlotData? Player { get; private set; }

    /// <summary>True if the room's owner has closed the place.</summary>
    public bool IsClosed { get; set; }

    /// <summary>True for a moment after a player has replaced another one here. A click was still meant for the other one then.</summary>
    public bool HasJustSwapped => Uptime.ElapsedSeconds < _swappedAt + SecondsToNotice;

    public CharacterDecoration Decoration => _stand.GetDecoration();

    private ProxyData_GameControl_PlayerSlot_ChatBubbleSet Talk => slot.HolderChatBubbleSet.GetProxyData<ProxyData_GameControl_PlayerSlot_ChatBubbleSet>()!;

    /// <summary>Whether a new character must be created to show this player, which takes time.</summary>
    public bool NeedsFigure(PlayerSlotData? player) => player != null && !StSlotCharacter.EqualityComparer.Default.Equals(_character, player.Character);

    public void Clear()
    {
        Player = null;
        _openId = "";
        _character = new();
        _isReady = false;
        Decoration.Destroy();
        _stand.ActiveBasicFoothold.SetValue(false, true);
        (Information.Active.Value, background.ColorValue) = (false, Dim);
        slot.HolderChatBubbleSet.Inactivate();
    }

    public void Show(PlayerSlotData player, int colorIndex, bool isMine)
    {
        var isAnother = _openId != player.OpenId;
        var isNew = NeedsFigure(player) || isAnother;
        var hasNewPet = _character.PetID != player.Character.PetID;
        var hasTurnedReady = _isReady != player.State.Ready;
        if (isAnother && Player != null)
            _swappedAt = Uptime.ElapsedSeconds;
        Player = player;
        _openId = player.OpenId;
        _character = player.Character;
        _isReady = player.State.Ready;
        if (isNew)
            Dress(player, hasNewPet);
        SetColor(colorIndex);
        Information.Active.Value = true;
        var isAway = player.State.Detached || player.State.Playing;
        Information.ActiveAwaySign.Value = isAway;
        Information.AwaySign.Value = I18N.Get(player.State.Detached ? "PS_CONNECTION_LOST" : "ROOM:WORD_STILL_PLAYING");
        Information.ActiveReadyEffect.Value = _isReady && !isAway;
        slot.HolderChatBubbleSet.Activate();
        if (isAnother)
            Talk.Hush();
        if (!isNew && !hasTurnedReady)
            return;
        Decoration.SetDefaultAnimation(_isReady ? EState.kReadyStart : EState.kStand);
        Decoration.PlayAnimation(!hasTurnedReady ? EState.kSpawn : _isReady ? EState.kReadyStart : EState.kReadyEnd);
        if (hasTurnedReady && isMine)
            SoundClipController.Instance.PlayFXClip(_isReady ? "ready" : "ready_cancel");
    }

    public void SetColor(int colorIndex)
    {
        Decoration.SetTeamColor(colorIndex);
        background.ColorValue = GraphicConstant.Instance.TeamBgColors.ElementAtOrDefault(colorIndex);
    }

    public void Jump()
    {
        if (Player == null)
            return;
        Decoration.PlayAnimation(EState.kReadyJump);
        Decoration.SetDefaultAnimation(EState.kNone);
        Decoration.Pet?.PlayAnimation(JOVMeshPet.EState.kReadyJump);
        Decoration.Pet?.SetDefaultAnimation(JOVMeshPet.EState.kNone);
        Information.ActiveJumpEffect.Value = true;
    }

    /// <inheritdoc cref="Speaker.Say"/>
    public AudioPlayInfo? Say(string text, bool isTeamChat, bool isTeamMate, ChatActing? acting) =>
        new Speaker(_openId, Decoration, Talk).Say(text, isTeamChat, isTeamMate, acting);

    public void Greet() => Talk.ShowAutoEmoji(_character.GetAutoEmoji(SlotType.ST_JOIN_EMOJI));

    private void Dress(PlayerSlotData player, bool hasNewPet)
    {
        // Take the character that the lobby has kept, so that it doesn't have to be created again.
        if (Decoration.GetCharacter() == null)
            Decoration.SetCharacetrFromStorage(player.OpenId);
        Decoration.Show(_character.Id, _character.Parts, _character.Balloons, _character.PetID);
        Decoration.SetMeshAnimationPreset(JOVMeshCharacter.EAnimationPreset.kMatchingRoom, JOVMeshCharacter.EAnimationPreset.kEmotion);
        if (hasNewPet)
            Decoration.Pet?.PlayAnimation(JOVMeshPet.EState.kSpawn);
    }
}
