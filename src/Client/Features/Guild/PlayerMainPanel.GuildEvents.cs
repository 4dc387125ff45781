namespace Orrin.Client.MainView;

// What goes on in the guild.
public partial class PlayerMainPanel
{
    private void OnClickGuideDrinkBtn() => Unbuilt.Here();

    private void OnClickGuideBossBtn() => Unbuilt.Here();

    private void OnClickDancerAawrdBtn() => Unbuilt.Here();
}
