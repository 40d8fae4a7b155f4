/*
 * Adds steps for the profile screens to the driver, and builds the photo that the journeys upload
 * or store. Steps that open a screen end by waiting for something on it, so the caller can click
 * at once. PickPhoto is PreviewPhoto plus the confirmation; a journey that wants to cancel calls
 * PreviewPhoto alone.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Social;
using Kiv.Server;

namespace Kiv.Journeys.Profiles;

internal static class ProfileDriver
{
    public static void OpenMyProfile(this Driver game)
    {
        game.Click("TopUserInfo/Profile");
        game.See("PROFILE:WORD_ALBUM");
    }

    public static void Visit(this Driver game, string openId)
    {
        GameStageLobby.Instance.OpenProfile(openId, "");
        game.See("PROFILE:WORD_ALBUM");
    }

    /// <summary>Replaces the text in the open editor, and confirms it with the button, or with Enter if there is none.</summary>
    public static void Write(this Driver game, string text, string? button = "SpeechPopup/Ok")
    {
        game.Type("Editor", text);
        if (button == null)
            game.Key(Key.Return);
        else
            game.Click(button);
    }

    /// <summary>
    /// Looks up the journey's own account inside the server call, so the player must have an
    /// account by then.
    /// </summary>
    public static T OnServer<T>(this Driver game, Func<Account, T> work) => game.Server.Server.Run(call => work(call.Find(SocialDriver.MyId)!));

    /// <summary>Draws a picture of a sunset, which serves as a photo.</summary>
    public static Picture Photo() => new(64, 48,
    [
        .. Enumerable.Range(0, 64 * 48).SelectMany(static at =>
            float.Hypot(at % 64 - 32, at / 64 - 20) < 10 ? (byte[])[255, 220, 80, 255] : [255, (byte)(170 - at / 32), (byte)(120 + at / 32), 255]),
    ]);

    /// <returns>The id of the photo's file.</returns>
    public static string StorePhoto(this Account owner)
    {
        // Reserve yields the id under which Write then stores the bytes, so the order is fixed.
        var file = FileStore.Reserve(owner, "picture", 100_000);
        FileStore.Write(owner.Call, file, Photo().ToJpeg(80));
        return file;
    }

    public static void PickPhoto(this Driver game)
    {
        game.PreviewPhoto();
        game.Click("PicUploadPopup/OK");
    }

    public static void PreviewPhoto(this Driver game)
    {
        // The path and the file must be in place before the click below, because the platform has
        // no dialog and answers with PickedFile.
        var file = ((HeadlessPlatform)game.Host.Platform).PickedFile = Path.Combine(game.UserFolder, "photo.png");
        File.WriteAllBytes(file, Photo().ToPng());
        game.Click("MessageBox/Confirm");
        game.See(UISlotType.kProfile_PicUploadPopup);
    }
}
