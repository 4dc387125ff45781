using Orrin.Client.Movement.Keys;

namespace Orrin.Client.Combat;

public sealed partial class VirtualKeyControl
{
    /// <summary>What shows the cool-down of a key; null without one.</summary>
    [LiveResult]
    public FreezeUI? GetFreezeByKeyCode(CustomKeyCode key) => Unbuilt.Here<FreezeUI?>(null);

    /// <summary>Casts the skill of a key that was pressed.</summary>
    public void OnKeyDown(CustomKeyCode key) => Unbuilt.HereForPress();

    /// <summary>A key that is held; comes every frame.</summary>
    public void OnKeyPress(CustomKeyCode key)
    {
        if (World.Current.Input.PointerPressed)
            Unbuilt.HereForPress();
    }

    /// <summary>The button of leaps.</summary>
    public void OnKeyQinggong(BtnEventType btnEvent) => ObjectManager.mRole?.CastQinggong(btnEvent);
}
