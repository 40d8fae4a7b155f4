using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Moves a text. The size that counts is that of the letters, not of the text's rectangle.</summary>
[TemplateKind("rolltext")]
public sealed class JOVTextTweener : JOVTweener
{
    [FieldPath(typeof(ProxyData.TextTweenerField)), Authored("field")]
    public string TweenerHandlerName = "";

    protected override string FieldName => TweenerHandlerName;
    protected override UiRect? Moved => Object.Get<JOVText>()?.Rect;
    protected override Rect MovedArea => Object.Get<JOVText>()!.TextArea;
}
