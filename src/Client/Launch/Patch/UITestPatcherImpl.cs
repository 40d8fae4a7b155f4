/*
 * Shows three question windows in turn, each awaited through a WaitForCallback until an answer
 * calls next, and lets the last answer decide whether the patch step succeeds or throws.
 */
using System.Collections;

namespace Kiv.Client.Launch;

/// <summary>Shows a developer the launch's windows with one, two and three answers. It patches nothing.</summary>
internal sealed class UITestPatcherImpl : ResourcePatchSystem
{
    protected override IEnumerator Patch(string address, bool verifies)
    {
        SendAnnouncement("Be patient...");
        yield return Wait.RealSeconds(1);
        SendAnnouncement("Testing UI 1/3. click any button");
        yield return new WaitForCallback(next => SendUserInteractionRequest(new("Test Message expect 3 reaction", ("1", next), ("2", next), ("3", next))));
        SendAnnouncement("Testing UI 2/3. click any button");
        yield return new WaitForCallback(next => SendUserInteractionRequest(
            new("Test Message expect 2 reaction", ("Fore", next), ("Back", next)) { BackwardAction = next }));
        SendAnnouncement("Testing UI 3/3. click any button");
        var fails = false;
        yield return new WaitForCallback(next =>
        {
            // The flag is set before next ends the wait, so the check after the window already
            // sees the choice. The back key gives this answer too.
            var fail = (() => fails = true) + next;
            SendUserInteractionRequest(
                new("Test Message expect 1 reaction", ("End with Success", next), ("End with Fail", fail)) { BackwardAction = fail });
        });
        // Run catches this, stores it as Error, skips opening the bundles and ends in
        // kPatchFailed.
        if (fails)
            throw new InvalidOperationException("End with fail chosen");
    }
}
