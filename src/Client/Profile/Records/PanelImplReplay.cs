/*
 * Downloads the descriptions of the saved replays, lists them, and lets the player play or delete
 * them. Begin starts one download per replay through Describe and opens the view once all have
 * ended, with the readable ones kept in Replays. RefreshReplayDatas builds the list from Replays,
 * and does so again when the edit toggle changes or a deletion is answered. Play and Delete reach
 * the rows as callbacks.
 */
using System.Text;
using System.Text.Json;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;

namespace Kiv.Client.Profile;

/// <summary>Shows the player's saved replays. If a replay's description can't be read, the replay isn't listed.</summary>
public sealed class PanelImplReplay() : ProfilePanelImplBase(UISlotType.kProfile_Panel_Replay)
{
    /// <summary>
    /// The download limit for one description is 256 &lt;&lt; 10 = 262144 bytes.
    /// </summary>
    private const int LargestDescription = 256 << 10, OldestPlayableVersion = 28;

    /// <summary>
    /// Set once all the descriptions have been fetched; the toggle and the rows that use it are
    /// bound after that.
    /// </summary>
    private ProxyData_Profile_Replay _view = null!;

    private static DataField<List<StReplayInfo>> Replays => DataManager.Profiles.CustomData.LastReceivedReplayInfos;

    protected override void Begin() => WithGameData(play =>
        WebFileTransferManager.When(Task.WhenAll(play.replay_list.Select(Describe)), Life.Guard<Task<StReplayInfo?[]>>(fetched =>
        {
            Replays.Value = [.. fetched.Result.OfType<StReplayInfo>()];
            _view = Open<ProxyData_Profile_Replay>();
            _view.ReplayCountDescString.Value = I18N.Format("REPLAY:MSG_REPLAY_SAVE_MAX", StReplayInfo.CAPACITY_FOR_REPLAYS);
            // The required level is told to players who look at their own profile before the
            // unlock; otherwise the text says that there are no replays.
            _view.EmptyText.Value = !IsMyProfile || EUnlockIdForContents.kReplay.IsUnlock() ? I18N.Get("PROFILE:MSG_NO_REPLAYS")
                : I18N.Format("COMMON:MGS_SKILL_TRAINING_UNLOCK", EUnlockIdForContents.kReplay.RequiredLevel());
            _view.OnEditToggle.Bind(false, RefreshReplayDatas);
            RefreshReplayDatas(isEditing: false);
        })));

    private static async Task<StReplayInfo?> Describe(PbUserProfile.GameData.ReplayInfo saved)
    {
        try
        {
            var json = await Web.Instance.GetFromServerAsync(saved.replay_info_url, LargestDescription).ConfigureAwait(false);
            // The address of the recording and the id come from the profile's entry and replace
            // whatever the description contains. Delete sends this id.
            var replay = StReplayInfo.FromJson(Encoding.UTF8.GetString(json)) with { BinaryUrl = saved.replay_binary_url, ReplayID = saved.replay_id };
            // Accepts the replay if it has a slot list without null entries. A null list makes the
            // left side null, which isn't equal to false, so it is rejected as well.
            return replay.SlotDatas?.Contains(null!) == false ? replay : null;
        }
        catch (Exception error) when (error is JsonException or HttpRequestException or IOException or OperationCanceledException)
        {
            // An unreadable or unreachable description becomes null, which Begin filters out; an
            // exception here would fail WhenAll for the whole list.
            return null;
        }
    }

    private void RefreshReplayDatas(bool isEditing)
    {
        _view.ReplaySavedCountString.Value = $"{Replays.Value.Count}/{StReplayInfo.CAPACITY_FOR_REPLAYS}";
        _view.IsEmpty.Value = Replays.Value.Count == 0;
        _view.EditToggleButtonActive.Value = IsMyProfile && Replays.Value.Count > 0;
        // Modes absent from the table are left out, because ReplayScrollItem.Show needs their row.
        // The delete callback is null outside of editing, which hides the button.
        _view.ReplayList.SetValueExtension(
        [
            .. Replays.Value.Where(replay => GameModesTable.GetTableRow((int)replay.GameMode) != null).OrderByDescending(replay => replay.PlayDateTime)
                .Select(replay => new ReplayScrollItemData(replay, () => Play(replay), isEditing ? () => Delete(replay) : null)),
        ], new(KeepPosition: true));
    }

    private void Delete(StReplayInfo replay) => Life.Confirm("", I18N.Get("REPLAY:MSG_DELETE_REPLAY_CONFIRM"), () => Server.SendFileDelete(
        new() { file_upload_type = FileUploadType.FUT_REPLAY, file_id = replay.ReplayID },
            Life.Guard<SCFileDelete>(reply =>
            {
                if (reply.result != ErrorCode.EC_OK)
                    Tell.Box(reply.result);
                // Runs after success and failure alike, and reads the toggle again because it may
                // have changed since the request.
                RefreshReplayDatas(_view.OnEditToggle);
            })), new() { PrefersCancel = true });

    private void Play(StReplayInfo replay)
    {
        // The first reason that applies is told. Lobby is tested for null before its Matching is
        // read, so a null refusal also means that Lobby exists. Version 27 is refused, version 28
        // plays.
        var refusal = DataManager.Invitations.CustomData.HasParty ? "REPLAY:MSG_ERROR_POPUP_03"
            : Window.Lobby == null ? "REPLAY:MSG_ERROR_POPUP_01"
            : Window.Lobby.Matching.IsUnderWay ? "REPLAY:MSG_ERROR_POPUP_02"
            : replay.BuiltKivProtocolVersion < OldestPlayableVersion ? "PROFILE:MSG_REPLAY_TIMED_OUT" : null;
        if (refusal != null)
            Tell.Line(refusal, 1.5f);
        else
            Window.Lobby!.ReplayTransition(new GameStageGameReplay.StartupParameter { ReplayData = replay });
    }
}

public sealed class ProxyData_Profile_Replay : ProxyData
{
    public readonly StringField ReplayCountDescString = new(), ReplaySavedCountString = new(), EmptyText = new();
    public readonly ToggleField OnEditToggle = new();
    public readonly BoolField EditToggleButtonActive = new(), IsEmpty = new();
    public readonly ItemDataListField ReplayList = new();
}
