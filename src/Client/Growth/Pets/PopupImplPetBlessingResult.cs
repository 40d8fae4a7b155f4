/*
 * Reveals a rolled blessing after a short, skippable wait. Open starts the Reveal routine, which
 * then shows either a single entry for a first blessing or an old and a new entry side by side. In
 * the second case the confirm button stays hidden until the player picks an entry, and Confirm
 * sends that pick to the server. A first blessing needs no answer here, because the popup that
 * sold it has already sent one.
 */
using System.Collections;
using Kiv.Client.Widgets;

namespace Kiv.Client.Growth;

/// <summary>
/// Shows the new blessing. If the skill already had one, asks the player which to keep. If the popup closes without an answer, the question
/// comes again later.
/// </summary>
/// <param name="skillIndex">The number of the skill, from 0.</param>
public sealed class PopupImplPetBlessingResult(int petID, int skillIndex, int blessingIndex, bool isFirstBlessing)
    : PopupImpl<AllowBackBtn>(UISlotType.kPet_BlessingResultPopup)
{
    /// <summary>
    /// The longest wait before the reveal, counted down by the host clock's Delta.
    /// </summary>
    private const float Suspense = 2.7f;

    private ProxyData_Pet_BlessingResultPopup _view = null!;
    /// <summary>
    /// _isSkipped ends the wait in Reveal. _isAcceptNewBlessing has a meaning only after Choose has
    /// run, which is also what makes the confirm button appear in a choice.
    /// </summary>
    private bool _isSkipped, _isAcceptNewBlessing;

    /// <summary>
    /// The pet screen reads this to decide whether the result may still open in the lobby after the
    /// player has left.
    /// </summary>
    public bool IsFirst => isFirstBlessing;

    public void Open()
    {
        _view = Open<ProxyData_Pet_BlessingResultPopup>();
        (_view.ConfirmButton.Value, _view.SkipButton.Value) = (Confirm, () => _isSkipped = true);
        _view.StartRoutine(Reveal());
    }

    private IEnumerator Reveal()
    {
        _view.SkipButtonBool.Value = _view.Fx1Bool.Value = true;
        var sound = SoundClipController.Instance.PlayFXClip("bubbleslot_open");
        // The time is taken off after each frame, and a skip is noticed at the next check. With a
        // Delta of 0.5, the wait goes from 2.7 down to -0.3 in six frames.
        for (var left = Suspense; left > 0 && !_isSkipped; left -= _view.Host.Clock.Delta)
            yield return null;
        if (_isSkipped)
        {
            // Stops the opening sound, so that it doesn't run on under the skip sound.
            sound.Dispose();
            SoundClipController.Instance.PlayFXClip("pet_blessing_skip");
        }
        _view.SkipButtonBool.Value = false;
        _view.Fx1Bool.Value = false;
        _view.Fx2Bool.Value = true;
        // Exactly one of the two layouts is switched on. The confirm button follows the single
        // one, because a choice must be made before it can be confirmed.
        _view.SingleResultActive.Value = _view.ConfirmButtonAcitve.Value = isFirstBlessing;
        _view.PairResultGroupActive.Value = _view.InfoTextActive.Value = !isFirstBlessing;
        if (isFirstBlessing)
            Fill(_view.SingleResultEntry, blessingIndex);
        else
            OfferChoice(Fill(_view.PairResultEntryPrev, null), Fill(_view.PairResultEntryNew, blessingIndex));
    }

    /// <summary>
    /// Fills one entry and returns it, so that OfferChoice can add its buttons. A null blessing
    /// stands for the one the player has now, and an index for the rolled one.
    /// </summary>
    private ProxyData_Pet_BlessingResultEntry Fill(ProxyData.GameControlHolderField holder, int? blessing)
    {
        var entry = holder.GetProxyData<ProxyData_Pet_BlessingResultEntry>()!;
        // Without a skill the entry keeps its texts and icon as they are, but it is still returned
        // and can still be chosen.
        if (PetPopupHelper.SkillOf(petID, skillIndex + 1) is not { } skill)
            return entry;
        entry.SkillName.Value = I18N.Get(skill.Name);
        entry.ConditionDesc.Value = I18N.Get(skill.ConditionDescription);
        entry.SkillIcon.Value = UIResourceWrapper.LoadPetSkillSlotSprite(skill.ID);
        entry.SkillDesc.Value = PetPopupHelper.GetSkillDescWithMyBlessing(petID, skillIndex + 1, blessing: blessing);
        return entry;
    }

    private void OfferChoice(ProxyData_Pet_BlessingResultEntry old, ProxyData_Pet_BlessingResultEntry rolled)
    {
        old.GuideArrowGroupActive.Value = rolled.GuideArrowGroupActive.Value = true;
        old.EntryButton.Value = () => Choose(false);
        rolled.EntryButton.Value = () => Choose(true);

        // Can run again and again until the player confirms. Only the last pick counts, and the
        // check marks always show opposite values.
        void Choose(bool takesNew)
        {
            _isAcceptNewBlessing = takesNew;
            old.CheckGroupActive.Value = !takesNew;
            rolled.CheckGroupActive.Value = takesNew;
            old.GuideArrowGroupActive.Value = false;
            rolled.GuideArrowGroupActive.Value = false;
            _view.ConfirmButtonAcitve.Value = true;
        }
    }

    private void Confirm()
    {
        // Nothing is sent here, because PopupImplPetBlessing sent the confirmation when the first
        // blessing was rolled.
        if (isFirstBlessing)
        {
            Unload();
            return;
        }
        // This is the only place where the popup sends an answer. It closes on the reply, not on
        // the click. Closing it in another way leaves the roll undecided on the server.
        KivGameServerManager.Instance.SendCSSCPetBlessConfirm(new() { is_change = _isAcceptNewBlessing, pet_id = petID, skill_index = skillIndex },
            _view.ConfirmButton.BusyUntil<SCPetBlessConfirm>(_ => Unload()));
    }
}

public sealed class ProxyData_Pet_BlessingResultPopup : ProxyData
{
    public readonly BoolField ConfirmButtonAcitve = new(), Fx1Bool = new(), Fx2Bool = new(), SkipButtonBool = new(), SingleResultActive = new(),
        PairResultGroupActive = new(), InfoTextActive = new();
    public readonly ButtonField ConfirmButton = new(), SkipButton = new();
    public readonly GameControlHolderField SingleResultEntry = new(), PairResultEntryPrev = new(), PairResultEntryNew = new();
}

public sealed class ProxyData_Pet_BlessingResultEntry : ProxyData
{
    public readonly StringField SkillName = new(), SkillDesc = new(), ConditionDesc = new();
    public readonly SpriteField SkillIcon = new();
    public readonly ButtonField EntryButton = new();
    public readonly BoolField GuideArrowGroupActive = new(), CheckGroupActive = new();
}
