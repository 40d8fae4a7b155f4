/*
 * Tries out templates on a headless platform and reports what parsing, creating and showing them
 * brings up. Run first loads the slots and styles, and stops if that gives findings, then sends
 * the templates one by one through LookAt. One whose top element is of the kind "template" is
 * checked and, if it has no problems, shown in windows of several shapes; others are only created,
 * unless a template includes them. Guard wraps the loading and each template, and turns exceptions
 * and logged errors into findings, so a broken template doesn't keep the next ones from being
 * looked at.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Kiv.Client.Ui;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>
/// Checks the interface's templates: every keyword must be known, every binding must lead to a suitable field, and
/// the layout must work in windows of every shape.
/// </summary>
internal sealed partial class TemplateCheck(Findings findings)
{
    /// <summary>
    /// The shapes are 16:9, 4:3 and 21:9, so a layout is tried both taller and wider than the
    /// first.
    /// </summary>
    private static readonly (int Width, int Height)[] Windows = [(1280, 720), (1280, 960), (1680, 720)];

    private readonly HeadlessPlatform _platform = new();
    private readonly Resources _resources = findings.Resources;

    // Scenes and the interface use some words for different components. In a scene, the engine's components are meant.
    private readonly TemplateFactory _sceneTemplates = new(findings.Resources, typeof(KivUIs).Assembly, typeof(Host).Assembly);
    /// <summary>
    /// The findings may already hold some from other checks, so Run compares with this count to see
    /// whether its own first steps failed.
    /// </summary>
    private readonly int _before = findings.Count;
    private HashSet<string>? _usedParts;

    [Check("templates")]
    public static void Run(Findings findings)
    {
        // The lab has its own screens, so its code is needed too.
        Assembly.Load("Kiv.Lab");
        Assembly.Load("Kiv.Journeys");
        new TemplateCheck(findings).Run();
    }

    private void Run()
    {
        using var host = new Host(new HostOptions(_platform, _resources, new Preferences()));
        I18N.Locale = I18N.Localization.kEnglish;
        Guard("ui/slots", KivUIs.Instance.Initialize);
        Guard(UiTemplates.StylesPath, () => _ = UiTemplates.Current);
        // Everything below uses the slots and styles. If they failed to load, their findings are
        // enough, and templates shown without them would only add errors that follow from the same
        // cause.
        if (findings.Count > _before)
            return;
        var templates = UiTemplates.Current;
        LookAtSlots(templates);
        foreach (var path in _resources.PathsBelow("").Where(templates.Exists).Where(IsTemplate))
            Guard(path, () => LookAt(host, templates, path));
    }

    /// <summary>
    /// The slot tables and styles lie among the templates but are no screens or parts, and Run has
    /// loaded them before.
    /// </summary>
    private static bool IsTemplate(string path) => !path.StartsWith(SlotTable.Folder) && !path.StartsWith(UiTemplates.StylesPath);

    private void Guard(string path, Action look)
    {
        // The host catches a component's exceptions and only logs them, so this reads the log.
        using var logged = new Common.ErrorLog();
        try
        {
            look();
            if (logged.Take() is [var first, ..])
                findings.Add(FileOf(path), 1, $"showing it logs an error: {first.Split('\n')[0]}");
        }
        catch (TemplateException error)
        {
            findings.Add(FileOf(error.File), error.Line, error.Problem);
        }
        catch (Exception error)
        {
            findings.Add(FileOf(path), 1, $"it can't be shown: {error.Message}");
        }
    }

    private void LookAtSlots(UiTemplates templates)
    {
        var rows = SlotTable.Read(_resources);
        foreach (var row in rows)
        {
            foreach (var path in row.Variants.Values.Append(row.Template).Where(path => path != "" && !templates.Exists(path)))
                findings.Add(FileOf(row.File), row.Line, $"there is no template '{path}'");
            // A background is a slot type too, so it needs a row of its own in the same tables.
            if (row.Background != UISlotType.kUndefined && !rows.Exists(other => other.Type == row.Background))
                findings.Add(FileOf(row.File), row.Line, $"its background {row.Background} has no line");
        }
        ScreenCheck.Run(findings, rows);
    }

    private void LookAt(Host host, UiTemplates templates, string path)
    {
        var lines = templates.Parse(path);
        LookAtKeys(FileOf(path), lines);
        // For these, creation itself is the check: whatever it throws or logs reaches the Guard
        // around this call.
        if (TemplateFactory.TopOf(lines, path).Kind != "template")
        {
            // A template that others include with 'use' makes sense only inside a screen, and is checked there.
            if (!IsUsedPart(templates, path))
                _sceneTemplates.Create(path)!.Destroy();
            return;
        }
        var problems = templates.Check(path);
        foreach (var problem in problems)
            findings.Add(FileOf(problem.File), problem.Line, problem.Problem);
        if (problems.Count == 0)
            Show(host, templates, path);
    }

    private bool IsUsedPart(UiTemplates templates, string path)
    {
        // Filled on the first call and then kept, since it takes reading the text of all
        // templates. Paths compare without case, so "use Parts/Button" also covers parts/button.
        _usedParts ??= new HashSet<string>(
            _resources.PathsBelow("").Where(templates.Exists).SelectMany(file => Use().Matches(_resources.Load<TextResource>(file)!.Text))
                .Select(match => match.Groups[1].Value),
            StringComparer.OrdinalIgnoreCase);
        return _usedParts.Contains(path);
    }

    /// <summary>
    /// Multiline lets ^ match at the start of each line, and only blanks may come before the word,
    /// so "use" in the middle of a line is not taken for an include.
    /// </summary>
    [GeneratedRegex(@"^ *use +(\S+)", RegexOptions.Multiline)]
    private static partial Regex Use();

    private static string FileOf(string path) => $"content/{path.ToLowerInvariant()}.ui";

    private void LookAtKeys(string file, TemplateElement element)
    {
        foreach (var token in element.Tokens)
        {
            // A name with "$" gets a part of its key later, so there is no text to look up yet.
            if (token.Type != TokenType.Key || token.Name.Contains('$'))
                continue;
            // Reports a text such as "Level {0}" that stands in a template directly, where its
            // placeholder would stay visible. Keys without any text are left to TextCheck.
            if (I18N.Contains(token.Name) && I18N.Get(token.Name).Contains("{0", StringComparison.Ordinal))
                findings.Add(file, element.Line, $"'{token.Name}' needs a value, so code must fill it in");
        }
        foreach (var child in element.Children)
            LookAtKeys(file, child);
    }

    private void Show(Host host, UiTemplates templates, string path)
    {
        // The parent is the first child of the interface's camera, so KivUIs must be initialized
        // before this.
        var screen = templates.Create(path, KivUIs.Instance.UICamera.Object.Children[0])!;
        try
        {
            // A template without a JOVProxyRoot has no bindings to set up, and both calls are
            // skipped.
            screen.Get<JOVProxyRoot>()?.Init();
            screen.Get<JOVProxyRoot>()?.UpdateBindingProxy();
            // A flaw that shows in several windows is reported once, with the first window that
            // has it. One reported for 1680x720 was thus not found in the two before.
            var seen = new HashSet<string>();
            foreach (var (width, height) in Windows)
            {
                // The new size waits among the platform's events until the host runs a frame, so
                // flaws can be searched for only after RunFrame.
                _platform.Events.Add(new ResizeEvent(width, height, 1));
                host.RunFrame();
                foreach (var flaw in FindFlaws(screen).Where(seen.Add))
                    findings.Add(FileOf(path), 1, $"{flaw}, in a window of {width}x{height}");
            }
        }
        finally
        {
            // Also runs if a frame throws, since a screen left below the camera would still be
            // there when the next template is shown.
            screen.Destroy();
        }
    }

    /// <summary>
    /// Finds layout flaws. Controls may share a place here, since the screen isn't filled in. In the game, only one of them would be shown.
    /// </summary>
    private static IEnumerable<string> FindFlaws(SceneObject screen) =>
        screen.FindAll<UiRect>().Where(static rect => !float.IsFinite(rect.Width + rect.Height + rect.WorldPosition.X))
            .Select(static rect => $"{rect.Object.Name} has no size").Take(1)
            .Concat(Looks.FindTextFlaws(screen))
            .Concat(Looks.FindLostControls(screen))
            .Concat(screen.Get<JOVProxyRoot>() == null ? []
                : Looks.FindOverlaps(screen.FindAll<Selectable>().Where(static control => control.Object.FindAbove<JOVActive>() == null)));
}
