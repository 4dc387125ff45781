namespace Orrin.Engine.Windows;

/// <summary>The canvases of a world that are shown, in order of opening.</summary>
internal sealed class CanvasList
{
    public CanvasList(World world) => _ = world;
}
