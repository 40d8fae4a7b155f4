/*
 * Turns the errors of a patch into one exception type with a code and a text for the player. The
 * patcher throws it directly where it finds a problem itself, and QdPatcherImpl passes what it
 * catches through From. Describe runs in the constructor, so the text is fixed when the exception
 * is created.
 */
using System.Net;
using System.Text.Json;

namespace Kiv.Client.Launch;

/// <summary>
/// Describe prints the number in some of the messages, so changing a value changes what players
/// see.
/// </summary>
public enum EQdPatcherErrorCode
{
    CODE_TIMEOUT = 80001,
    CODE_CONNECTION_ERROR = 80002,
    CODE_AUTH_FAIL = 80003,
    CODE_ETC = 80099,
    CODE_WRONG_FORMAT = 80101,
    CODE_SERVICE_DENIED = 80102,
    CODE_NOT_ENOUGH_SPACE = 80103,
    CODE_CANNOT_ACCESS_STORAGE = 80107,
    CODE_PATCH_FILES_CORRUPTION = 80108,
    CODE_WRONG_CONFIG_SETTING = 80111,
    CODE_INSUFFCIENT_SYSTEM_RESOURCES = 80114,
    CODE_NO_AVAILABLE_PATCH = 80116,
}

/// <summary>The reason why a patch failed, with a message for the player.</summary>
public sealed class PatchSystemException(EQdPatcherErrorCode code, Exception? actualError = null) : Exception(Describe(code), actualError)
{
    public EQdPatcherErrorCode Code => code;

    /// <summary>
    /// An error that already has a code is returned unchanged. Otherwise the first matching case
    /// wins, so the special HTTP statuses stand before the general HttpRequestException, and the
    /// full disk before the other storage errors. The mask keeps the low 16 bits: 0x80070070 on
    /// Windows becomes 112.
    /// </summary>
    public static PatchSystemException From(Exception error) => error as PatchSystemException ?? new(error switch
    {
        OperationCanceledException => EQdPatcherErrorCode.CODE_TIMEOUT,
        HttpRequestException { StatusCode: HttpStatusCode.Unauthorized } => EQdPatcherErrorCode.CODE_AUTH_FAIL,
        HttpRequestException { StatusCode: HttpStatusCode.Forbidden } => EQdPatcherErrorCode.CODE_SERVICE_DENIED,
        HttpRequestException { StatusCode: HttpStatusCode.NotFound } => EQdPatcherErrorCode.CODE_NO_AVAILABLE_PATCH,
        HttpRequestException => EQdPatcherErrorCode.CODE_CONNECTION_ERROR,
        JsonException => EQdPatcherErrorCode.CODE_WRONG_FORMAT,
        // The error codes for a full disk on Unix and on Windows.
        IOException when (error.HResult & 0xFFFF) is 28 or 112 => EQdPatcherErrorCode.CODE_NOT_ENOUGH_SPACE,
        IOException or UnauthorizedAccessException => EQdPatcherErrorCode.CODE_CANNOT_ACCESS_STORAGE,
        OutOfMemoryException => EQdPatcherErrorCode.CODE_INSUFFCIENT_SYSTEM_RESOURCES,
        _ => EQdPatcherErrorCode.CODE_ETC,
    }, error);

    /// <summary>
    /// Codes that fall to the last case share one text and differ only in the number: a timeout
    /// ends in "(QDP-80001)".
    /// </summary>
    private static string Describe(EQdPatcherErrorCode code) => code switch
    {
        EQdPatcherErrorCode.CODE_NOT_ENOUGH_SPACE => I18N.Get("QDPATCHER:MSG_NOT_ENOUGH_SPACE"),
        EQdPatcherErrorCode.CODE_CANNOT_ACCESS_STORAGE => I18N.Get("QDPATCHER:MSG_CANNOT_ACCESS_STORAGE_REQUIRED_REINSTALL"),
        EQdPatcherErrorCode.CODE_INSUFFCIENT_SYSTEM_RESOURCES => I18N.Get("QDPATCHER:MSG_INSUFFCIENT_SYSTEM_RESOURCES"),
        EQdPatcherErrorCode.CODE_ETC => $"{I18N.Get("QDPATCHER:MSG_UNEXPECTED_ERROR")} (QDP-{(int)code})",
        _ => $"{I18N.Get("QDPATCHER:MSG_TEMPORAL_SYSTEM_FAILURE")} (QDP-{(int)code})",
    };
}
