using System.Collections;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>A part that shows the result itself. The match waits for it; its report comes even if it is disposed meanwhile.</summary>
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

/// <summary>The verdict and the scores of both teams. The row sets for how many milliseconds.</summary>
[HudSystem(EGameUISystemType.kCloverResult)]
public sealed class CloverResultUISystem : ResultUISystem
{
    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) =>
        TakeOverResult(row.Integers is [var lifeTime, ..] ? lifeTime.MsToSec() : throw new ArgumentException("[CloverResultUI] Param error - Integers"));

    protected override void OnResultUIRequest(ResultUIRequestEventData result) => IngameResultView.Show(IngameResultView.StResult.From(result, Token), Info);
}
