/*
 * Translates a result category into a medal picture, a text key and the category to show for the
 * other side. Of builds the record, and Sprite loads the picture by its name.
 */
using Kiv.Engine.Drawing;
using static Kiv.Protocol.MatchResult;
using static Kiv.Protocol.MatchResult.MatchResultCategory;

namespace Kiv.Client.Results;

/// <summary>The medal and the words for the way in which a team has won or lost.</summary>
public sealed record ResultMedal(string Picture, string Key, MatchResultCategory Opposite, bool IsWin = false)
{
    public static ResultMedal Undecided { get; } = new("playing", "RESULT:WORD_PLAYING_ON", MRC_QUIT);

    /// <summary>
    /// Goes by the picture name, which must stay the same as in the last case of Of.
    /// </summary>
    public bool HasQuit => Picture == "retire";

    public Sprite? Sprite => JOVResources.Load<Sprite>($"UI/Results/medal_{Picture}");

    /// <summary>
    /// Categories not listed count as quitting. Opposite doesn't always lead back: a sweep gives
    /// MRC_LOSE, whose opposite is the plain MRC_WIN.
    /// </summary>
    public static ResultMedal Of(MatchResultCategory category) => category switch
    {
        MRC_WIN_SWEEP => new("perfect", "RESULT:WORD_PERFECT_WIN", MRC_LOSE, IsWin: true),
        MRC_WIN_COME_FROM_BEHIND => new("comeback", "RESULT:WORD_COME_FROM_BEHIND_WIN", MRC_LOSE_REGRETTABLE, IsWin: true),
        MRC_WIN => new("win", "COMMON:WORD_WIN", MRC_LOSE, IsWin: true),
        MRC_TIMEOUT_WIN => new("win_timeout", "RESULT:WORD_TIMEOUT_WIN", MRC_TIMEOUT_LOSE, IsWin: true),
        MRC_LOSE_REGRETTABLE => new("close", "RESULT:WORD_CLOSE_LOSS", MRC_WIN_COME_FROM_BEHIND),
        MRC_LOSE => new("lose", "COMMON:WORD_LOSE", MRC_WIN),
        MRC_TIMEOUT_LOSE => new("lose_timeout", "RESULT:WORD_TIMEOUT_LOSS", MRC_TIMEOUT_WIN),
        MRC_DRAW => new("draw", "COMMON:WORD_DRAW", MRC_DRAW),
        _ => new("retire", "COMMON:WORD_QUIT", MRC_QUIT),
    };
}
