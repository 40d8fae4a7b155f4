using Kiv.Client.Widgets;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

public sealed class InGamePlayerScrollItemData(Player player, HudToken token, ENicknameColorType nameColor, bool isSelected, Action<Player> choose)
    : JOVScrollItemData
{
    public Player InGamePlayer => player;
    public HudToken Token => token;
    public ENicknameColorType NicknameColorType => nameColor;
    public bool IsSelected => isSelected;
    public bool IsAlive => player.State is not Player.PlayerDeadState;

    public void Choose() => choose(player);
}

/// <summary>One player in the list of players to watch.</summary>
public sealed class InGamePlayerScrollItem : JOVScrollItem<InGamePlayerScrollItemData>
{
    internal static readonly EInputType[] SkillInputs = [EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button, EInputType.kSuperSkillButton];

    public Portrait Portrait = null!;
    public SceneObject SelectedObject = null!, DimObject = null!;
    public JOVText NicknameText = null!, LevelText = null!;
    public JOVImage CharacterImage = null!, TeamBackgroundImage = null!, NormalSkillSlot01 = null!, NormalSkillSlot02 = null!, SuperSkillSlot = null!;

    public void OnClickInGamePlayer()
    {
        if (Data.IsAlive)
            Data.Choose();
    }

    /// <summary>
    /// Shows the profile picture of a player. A match without a room has no such pictures, so it shows the head of the character.
    /// </summary>
    internal static void ShowFace(Portrait portrait, PlayerSlotData? slot, Player player, int color)
    {
        if (slot == null)
            portrait.Show(Pictures.Head(player.CharacterType, color), border: 0);
        else
            portrait.Show(slot, color);
    }

    protected override void Show(InGamePlayerScrollItemData data)
    {
        var (player, token) = (data.InGamePlayer, data.Token);
        var (slot, color) = (token.FindSlot(player), token.GetColor(player));
        ShowFace(Portrait, slot, player, color);
        NicknameText.Text = token.GetName(player);
        LevelText.Text = slot == null ? "" : I18N.Format("COMMON:WORD_LV", slot.UserLevel);
        (NicknameText.Color, NicknameText.OutlineColor) = Pictures.NameColors(data.NicknameColorType, color);
        TeamBackgroundImage.Color = data.NicknameColorType == ENicknameColorType.kCommonColor ? Color.White : GraphicConstant.Instance.GetTeamColor(color);
        CharacterImage.Sprite = UIResourceWrapper.LoadCharacterSprite(player.CharacterType);
        foreach (var (icon, input) in new[] { NormalSkillSlot01, NormalSkillSlot02, SuperSkillSlot }.Zip(SkillInputs))
            icon.Sprite = player.GetSkillIdFromInputType(input) is > 0 and var skill ? Pictures.Skill(skill) : null;
        (SelectedObject.ActiveSelf, DimObject.ActiveSelf) = (data.IsSelected, !data.IsAlive);
    }
}
