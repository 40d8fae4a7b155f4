using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

public enum EPlayerStatus { kHidden, kOffline, kOnline, kPlaying }

public sealed record PlayerCardInfo(string Nickname, int Level, PlayerPicture Picture)
{
    /// <summary>The id of a row in the ladder table. Null hides the mark.</summary>
    public int? Tier { get; init; }

    /// <summary>Null hides the mark.</summary>
    public Gender? Gender { get; init; }
    public EPlayerStatus Status { get; init; }

    /// <summary>The line below the name. If null, the player's status is shown there.</summary>
    public string? Note { get; init; }

    /// <summary>If null, the line below the name has the colour of its template.</summary>
    public Color? NoteColor { get; init; }
    public bool IsComputer { get; init; }
}

/// <summary>A player, as all lists show them. Templates insert it with <c>use UI/Widgets/Parts/playercard</c>.</summary>
public sealed class PlayerCard : Component
{
    public Portrait Portrait = null!;
    public JOVText Nickname = null!, Level = null!, Note = null!;
    public JOVImage Tier = null!, GenderMark = null!, StatusMark = null!;
    public SceneObject ComputerMark = null!;

    public void Show(PlayerCardInfo player)
    {
        Portrait.Show(player.Picture);
        Nickname.Text = player.Nickname;
        Level.Text = I18N.Format("COMMON:WORD_LV", player.Level);
        ComputerMark.ActiveSelf = player.IsComputer;
        var (mark, word) = player.Status switch
        {
            EPlayerStatus.kOffline => ("offline", I18N.Get("WIDGET:WORD_OFFLINE")),
            EPlayerStatus.kOnline => ("online", I18N.Get("WIDGET:WORD_ONLINE")),
            EPlayerStatus.kPlaying => ("playing", I18N.Get("WIDGET:WORD_PLAYING")),
            _ => (null, ""),
        };
        Note.Text = player.Note ?? word;
        if (player.NoteColor is { } color)
            Note.Color = color;
        Note.Object.Parent!.ActiveSelf = Note.Text.Length > 0;
        Show(Tier, player.Tier is { } tier ? UIResourceWrapper.LoadLadderSprite(tier) : null);
        Show(StatusMark, LoadMark(mark));
        Show(GenderMark, LoadGenderMark(player.Gender));
    }

    /// <summary>A player who doesn't tell their gender has a mark of their own.</summary>
    public static Sprite? LoadGenderMark(Gender? gender) =>
        LoadMark(gender switch { null => null, Gender.GENDER_MALE => "male", Gender.GENDER_FEMALE => "female", _ => "secret" });

    private static Sprite? LoadMark(string? name) => name == null ? null : JOVResources.Load<Sprite>("UI/Mark/" + name);

    private static void Show(JOVImage image, Sprite? sprite) => (image.Object.ActiveSelf, image.Sprite) = (sprite != null, sprite);
}
