/*
 * Binds three buttons to the character window, each with a callback that picks what the created
 * panel shows: the attributes, the bag or the first available upgrade. BindWindow gives them the
 * same cooldown and click sound.
 */
using Orrin.Client.MainView;

namespace Orrin.Client.Features.Character;

/// <summary>The buttons that open the character window.</summary>
public sealed class CharacterButtons : MainBlock
{
    private const int FunctionSound = 119;
    private const float CooldownSeconds = 0.5f;

    protected internal override void OnInit()
    {
        BindWindow(Need<Button>("character"), static window => window.ShowTab(CharacterTab.PropertyTab));
        BindWindow(Need<Button>("bag"), static window => window.ShowTab(CharacterTab.BagTab));
        BindWindow(Need<Button>("melt"), static window => window.ShowUpgrades());
    }

    private void BindWindow(Button button, Action<CharacterMainPanel> open)
        => BindButton(button, () => UIManager.CreatePanel(open), coolTime: CooldownSeconds, soundIndex: FunctionSound);
}
