using System.Collections;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// A part of the interface that shows the result by itself. The match waits until the part reports that it has finished, even if the part
/// is disposed earlier.
/// </summary>
public abstract class ResultUISystem : GameUISystem
{
    protected void TakeOverResult(float lifeTime)
    {
        Token.RegisterResultUI?.Invoke();
        Listen<ResultUIRequestEventData>(result =>
        {
            Token.View.Host.StartRoutine(Report(lifeTime));
            OnResultUIRequest(result);
        });
    }

    protected abstract void OnResultUIRequest(ResultUIRequestEventData result);

    private IEnumerator Report(float after)
    {
        yield return Wait.Seconds(after);
        Token.ReportResultUIFinished?.Invoke();
    }
}

/// <summary>Shows the result and the scores of both teams. The table row sets how long, in milliseconds.</summary>
[HudSystem(EGameUISystemType.kCloverResult)]
public sealed class CloverResultUISystem : ResultUISystem
{
    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) =>
        TakeOverResult(row.Integers is [var lifeTime, ..] ? lifeTime.MsToSec() : throw new ArgumentException("[CloverResultUI] Param error - Integers"));

    protected override void OnResultUIRequest(ResultUIRequestEventData result) => IngameResultView.Show(IngameResultView.StResult.From(result, Token), Info);
}
