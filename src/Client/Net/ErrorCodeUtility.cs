/*
 * Picks the error code out of a fixed set of replies, and turns a code into text for the player
 * with the code's own name as translation key.
 */
using Kiv.Tables.Config;

namespace Kiv.Client.Net;

public static class ErrorCodeUtility
{
    /// <summary>Reads only the replies whose code can end the session. <see cref="Replies.ResultOf"/> reads any reply.</summary>
    public static bool TryGetErrorCode(object? message, out ErrorCode code)
    {
        var isKnown = message is SCMatchJoinFailure or SCLogin or SCSignup or SCMatchRanking or SCShowQuest or SCShowBoxCenter or SCShopBuy;
        // EC_OK together with false only means that the message is null or of another type, so
        // check the return value before the code.
        code = isKnown ? Replies.ResultOf(message!) : ErrorCode.EC_OK;
        return isKnown;
    }

    public static string ConvertToI18N(this ErrorCode code)
    {
        if (code == ErrorCode.EC_USER_NICKNAME_INVALID_LENGTH)
            return I18N.Format(code.ToString(), ConfigGlobalTable.GetInt("User:NicknameLengthMin"), ConfigGlobalTable.GetInt("User:NicknameLengthMax"));
        if (I18N.TryGetValue(code.ToString(), out var text))
            return text;
        // For a code without a text, the number follows the general text, so 12 ends in "(12)". If
        // that key is missing too, the enum's name is shown.
        return I18N.TryGetValue("COMMON:WORD_UNKNOWN_ERROR", out var unknown) ? $"{unknown} ({(int)code})" : code.ToString();
    }
}
