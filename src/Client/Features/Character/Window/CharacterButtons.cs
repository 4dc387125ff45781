using Orrin.Client.MainView;

namespace Orrin.Client.Features.Character;

/// <summary>The doors to the character window.</summary>
public sealed class CharacterButtons : MainBlock
{
    private const int FunctionSound = 119;
    private const float Pause = 0.5f;

    protected internal override void OnInit()
    {
        BindDoor(Need<Button>("character"), static window => window.ShowTab(CharacterTab.PropertyTab));
        BindDoor(Need<Button>("bag"), static window => window.ShowTab(CharacterTab.BagTab));
        BindDoor(Need<Button>("melt"), static window => window.ShowEquipWork());
    }

    private void BindDoor(Button button, Action<CharacterMainPanel> open)
        => BindButton(button, () => UIManager.CreatePanel(open), coolTime: Pause, soundIndex: FunctionSound);
}
