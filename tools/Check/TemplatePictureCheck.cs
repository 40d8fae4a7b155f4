/*
 * Searches the templates' lines for sprite= and texture= and looks up each path among the files of
 * content and artifacts/content. The file names are gathered once, when the instance is created,
 * before Run goes through the templates of both folders. If artifacts/content is missing, Run
 * reports only that, since forged pictures would all seem to be absent.
 */
using System.Text.RegularExpressions;

namespace Kiv.Check;

/// <summary>Checks that every picture in a template exists.</summary>
internal sealed partial class TemplatePictureCheck(Findings findings)
{
    /// <summary>
    /// Keeps paths relative to their folder, with slashes and without the extension, as templates
    /// write them: artifacts/content/ui/star.png becomes ui/star. The test for the folder is needed
    /// because this runs before Run's own test, and listing a missing folder throws.
    /// </summary>
    private readonly HashSet<string> _content = new(
        from root in new[] { "content", "artifacts/content" }
        let folder = Path.Combine(findings.Root, root)
        where Directory.Exists(folder)
        from file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
        select Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'), StringComparer.OrdinalIgnoreCase);

    [Check("pictures")]
    public static void Run(Findings findings)
    {
        var check = new TemplatePictureCheck(findings);
        if (!Directory.Exists(Path.Combine(findings.Root, "artifacts", "content")))
        {
            findings.Add("artifacts/content/.", 1, "nothing is made yet: run tools/Forge first");
            return;
        }
        foreach (var folder in new[] { "content", "artifacts/content" })
            foreach (var file in Directory.EnumerateFiles(Path.Combine(findings.Root, folder), "*.ui", SearchOption.AllDirectories))
                check.LookAtTemplate(Path.GetRelativePath(findings.Root, file), File.ReadAllLines(file));
    }

    private void LookAtTemplate(string file, string[] lines)
    {
        for (var i = 0; i < lines.Length; i++)
            foreach (Match match in TemplateSprite().Matches(lines[i]))
                if (!_content.Contains(match.Groups[1].Value))
                    findings.Add(file, i + 1, $"there is no picture '{match.Groups[1].Value}'");
    }

    /// <summary>
    /// Some names have a part that is filled in later, such as `skill_$tone`. These are checked when the template is created.
    /// </summary>
    [GeneratedRegex(@"\b(?:sprite|texture)=([\w/-]+/[\w/-]+)(?![\w/$-])")]
    private static partial Regex TemplateSprite();
}
