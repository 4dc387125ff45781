/*
 * Switches one window between two states: the choice of game or bribe, and the introduction to the
 * game. Show sets the state, and OnOpen returns to the choices, so an introduction left open isn't
 * seen again. The window hides itself before it hands over to Crimes or GamblePanel.
 */
using Orrin.Client.Features.PkModes;

namespace Orrin.Client.Features.Prison;

/// <summary>The warden's two offers to shorten the sentence: a dice game and a bribe.</summary>
public sealed class JailPanel : PanelLogic
{
    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        BindButton("Mask", HideSelf, ButtonAniType.none);
        BindButton("GambleBtn", () => Show(isGamble: true));
        BindButton("BriberyBtn", () =>
        {
            HideSelf();
            Crimes.Offer();
        });
        BindButton("BeginBtn", () =>
        {
            HideSelf();
            UIManager.CreatePanel<GamblePanel>();
        });
    }

    protected override void OnOpen(params object?[] showParams) => Show(isGamble: false);

    private void Show(bool isGamble)
    {
        Need("Choices").Active = !isGamble;
        Need("BeginBtn").Active = isGamble;
        Need<Text>("Content").Content = TextManager.GetUIString(isGamble ? "JailPanel_GambleIntro" : "JailPanel_BaseContent");
    }
}
