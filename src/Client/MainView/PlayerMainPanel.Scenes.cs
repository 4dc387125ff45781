/*
 * Gives the main window one entry point for each special scene, such as a battle, the jail or the
 * arena; each takes no arguments and only calls Unbuilt.Here, so none reads or changes the
 * window's state.
 */
namespace Orrin.Client.MainView;

// How it changes in scenes that aren't ordinary ones.
public partial class PlayerMainPanel
{
    public void LoadPlunderBattlePart() => Unbuilt.Here();

    public void LoadAreaBattlePart() => Unbuilt.Here();

    public void LoadAsuraBattlePart() => Unbuilt.Here();

    public void LoadMeleeBattlePart() => Unbuilt.Here();

    public void LoadBorderBattlePart() => Unbuilt.Here();

    public void LoadCrossBattlePart() => Unbuilt.Here();

    public void EnterJail() => Unbuilt.Here();

    public void EntryArena() => Unbuilt.Here();

    public void HideRightTopElem() => Unbuilt.Here();

    public void OnEnterTimeLimitScene() => Unbuilt.Here();

    public void OnEnterNightScene() => Unbuilt.Here();
}
