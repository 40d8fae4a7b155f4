/*
 * Drives the show for a newly won character and checks how often its end callback fires. Each
 * journey gets the show from Open, which passes the callback in before making the show visible,
 * and counts the calls in a local variable. The journeys differ in the way the show ends: by
 * itself, by a second click, or by a second press of Enter.
 */
using Kiv.Client.Figures;
using Kiv.Client.Ui;
using Kiv.Engine.Input;

namespace Kiv.Journeys.Wardrobe;

static class NewCharacterJourneys
{
    [Journey("NewCharacter")]
    static void Watches_a_new_character_arrive(Driver game)
    {
        var ends = 0;
        var show = Open(game, () => ends++);
        game.Run(1.9f);
        game.Check(!game.IsShown("CHARACTER:NAME_FENN"));
        game.Shot("knocking");
        game.Run(1.75f);
        game.Shot("burst");
        game.See("CHARACTER:NAME_FENN");
        game.Run(1.2f);
        game.Shot("arrived");
        game.Until(() => ends > 0, atMost: 4);
        // The show has already ended by itself, so this late skip must not raise the count to 2.
        show.OnSkip();
        game.Equal(1, ends);
    }

    [Journey("NewCharacter")]
    static void Skips_the_show_with_a_second_click(Driver game)
    {
        var ends = 0;
        var show = Open(game, () => ends++);
        game.Check(!game.IsShown("Skip"));
        game.Click("Blocker");
        game.Equal(0, ends);
        game.Click("Skip");
        game.Equal(1, ends);

        show.SetVisible(false);
        game.Run();
        game.Check(!game.IsShown("Blocker"));
        // The search includes inactive objects, so a figure that was merely hidden would fail the
        // check too.
        game.Check(game.Host.Root.Find<JOVMeshCharacter>(includeInactive: true) == null, "no figure is left");
    }

    [Journey("NewCharacter")]
    static void Skips_the_show_with_a_second_press_of_Enter(Driver game)
    {
        var ends = 0;
        Open(game, () => ends++);
        game.Key(Key.Tab);
        game.Run(0.5f);
        game.Key(Key.Return);
        game.Run(0.5f);
        game.Equal(0, ends);
        game.Shot("skip has the focus");
        game.Key(Key.Return);
        game.Until(() => ends > 0, atMost: 0.5f);
    }

    static AcquiredCharacterDirecting Open(Driver game, Action ended)
    {
        game.Prepare();
        var show = AcquiredCharacterDirecting.Create()!;
        show.SetAcquireCharacter(6);
        KivUIs.Instance.SetCameraCullingMask(0);
        show.EndCallback = ended;
        show.SetVisible(true);
        return show;
    }
}
