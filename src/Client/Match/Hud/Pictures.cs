using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;
using Kiv.Tables.Paths;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Finds the pictures of the interface over a match by their meaning.</summary>
public static class Pictures
{
    private const string Folder = "UI/JOVScenes/InGame/image/slice/";

    /// <summary>The icon on a skill's button. A skill without a description gets a plain mask.</summary>
    public static Sprite? Skill(int skillId)
    {
        var description = SkillTable.GetTableRow(skillId)?.SkillDescriptionID ?? 0;
        return Load(SkillDescriptionTable.GetTableRow(description)?.IconResource) ?? Load("UI/Icons/Skills/image/slice/icon_mask");
    }

    /// <summary>The icon on a skill's button while pressing it would end the running skill.</summary>
    public static Sprite? CancelSkill(int skillId) =>
        Load(SkillDescriptionTable.GetTableRow(SkillTable.GetTableRow(skillId)?.SkillDescriptionID ?? 0)?.CancelButtonIconResourcePath) ?? Skill(skillId);

    /// <summary>Shows the player's picture. A picture of their own character gets their colour in the match.</summary>
    public static void Show(this Portrait portrait, PlayerSlotData slot, int color)
    {
        portrait.Show(PlayerPicture.Of(slot));
        if (ResourcePathProfileImagesTable.GetTableRow(slot.ProfileImageIndex)?.Name is { } name
            && name == CharacterTable.GetTableRow(slot.Character.Id)?.DispName && Head(slot.Character.Id, color) is { } head)
            portrait.Picture.Texture = head.Texture;
    }

    /// <summary>The head of a character, or of a shape into which skills turn a player.</summary>
    public static Sprite? Head(int characterId, int color) =>
        (CharacterTable.GetTableRow(characterId)?.Name ?? ModelsTable.GetTableRow(characterId)?.Name) is not { } name ? null
            : Load($"{Folder}ingame_top_{name}_{color}") ?? Load($"{Folder}ingame_top_{name}");

    public static Sprite? Pet(int petId) =>
        PetTable.GetTableRow(petId) is { } row ? Load($"UI/Commons/pets/image/slice/{row.SlotImage}") : null;

    public static Sprite? Item(string name) => Load($"Ingame/Map/forest/item/{name}");

    public static Sprite? Hud(string name) => Load($"UI/Ingame/{name}");

    public static Sprite? TeamSign(int color) => Hud($"portrait_{color}_sign");

    public static Sprite? PortraitFrame(int color) => Hud($"portrait_{color}");

    public static Sprite? ScorePanel(int color, bool isOwn) => Hud(isOwn ? $"score_{color}_own" : $"score_{color}");

    /// <summary>The small bubble that stands for one point of a team.</summary>
    public static Sprite? Point(int color) => Load($"{GraphicConstant.BOUNTY_ICON_PATH_PREFIX}{color}");

    public static Sprite? StatIcon(string name) => Load(Folder + name);

    public static (Color Font, Color Outline) NameColors(ENicknameColorType type, int color)
    {
        var colors = GraphicConstant.Instance;
        return type == ENicknameColorType.kCommonColor ? (colors.CommonNicknameColor.FontColor, colors.CommonNicknameColor.OutlineColor)
            : (colors.TeamTextColor.GetOrDefault(color, Color.White), colors.TeamTextOutlineColor.GetOrDefault(color, Color.Black));
    }

    public static Color TeamColor(int color) => GraphicConstant.Instance.InGameUITeamColors.GetOrDefault(color, Color.White);

    /// <summary>The colour of a team in texts on a dark background, such as its total score.</summary>
    public static Color TotalColor(int color) => GraphicConstant.Instance.TeamTotalKillScoreLabelColors.GetOrDefault(color, Color.White);

    private static Sprite? Load(string? path) => string.IsNullOrEmpty(path) ? null : JOVResources.Load<Sprite>(path);
}
