using Kiv.Engine.Templates;

namespace Kiv.Client.Tutorials;

/// <summary>A text that can show the pictures of the buttons over a match, which <see cref="TutorialKeys.Text"/> puts into it.</summary>
[TemplateKind("lesson")]
public sealed class LessonText : JOVText
{
    protected override void OnCreate()
    {
        base.OnCreate();
        Pictures = TutorialKeys.FindPicture;
    }
}
