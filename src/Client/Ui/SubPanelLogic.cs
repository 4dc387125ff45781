using Orrin.Engine;

namespace Orrin.Client.Ui;

/// <summary>A part of a window that opens and closes inside it.</summary>
public class SubPanelLogic : Component
{
    public virtual void Close() => Unbuilt.Here();
}
