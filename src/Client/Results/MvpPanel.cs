/*
 * Runs a short, timed screen for one player of a finished match. The routine opens the view, fills
 * its fields, starts one sound, waits and unloads the panel as its last step. It takes no input,
 * so the caller has to run it to the end for the panel to go away.
 */
using System.Collections;
using Kiv.Client.Models;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;
using Kiv.Client.Widgets;
using Kiv.Engine.Scene;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Texts;

namespace Kiv.Client.Results;

/// <summary>Presents the best player for a few seconds.</summary>
public sealed class MvpPanel() : PartialPanelImpl(UISlotType.kScoreResult_MVP)
{
    private const int DefaultSeconds = 4;

    public IEnumerator Present(FinishedMatch match, PlayerSlotData best)
    {
        var view = Open<ProxyData_Result_MVP>();
        var isZombie = match.IsZombie(best);
        view.Background.Value = UIResourceWrapper.LoadMapSprite(match.Room.MapId);
        view.Place.ShowFigure(best.Character, JOVMeshCharacter.EState.kPraise, JOVMeshPet.EState.kHappy, isZombie);
        // A title id without a row in the table gives an empty title.
        view.MvpTitle.Value = MVPTable.GetTableRow(match.ResultOf(best).mvp_title_id) is { } row ? I18N.Get(row.Title) : "";
        (view.Nickname.Value, view.ClubText.Value) = (best.Name, best.ClubName);
        view.Report.ShowForMvp(match, best);
        // All zombies share one clip. For others the clip name is built from the character's table
        // name, so renaming that row changes which clip is played.
        SoundClipController.Instance.PlayFXClip(isZombie ? "zombie_MVP" : $"emo_praise_{CharacterTable.GetTableRow(best.Character.Id)?.Name}");
        yield return Wait.Seconds(ConfigGlobalTable.GetInt("Mvp:ShowTimeInSec", DefaultSeconds));
        Unload();
    }
}

public sealed class ProxyData_Result_MVP : ProxyData
{
    public readonly SpriteField Background = new();
    public readonly StringField MvpTitle = new(), Nickname = new(), ClubText = new();
    public readonly ResultPlace Place = new();
    public readonly ScoreReport Report = new();
}
