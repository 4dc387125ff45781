/*
 * Keeps a world's animated components in one list and runs them in the order they were added. If
 * one throws, the error is reported and the rest still run.
 */
namespace Orrin.Engine.Animation;

/// <summary>A component that animates nodes, once a frame.</summary>
internal interface IAnimated
{
    void Animate(double seconds);
}

/// <summary>Runs the animators and clip players of a world in the frame's animation stage.</summary>
internal sealed class AnimationFrame
{
    private readonly List<IAnimated?> _animated = [];

    private AnimationFrame(World world) => world.At(FrameStage.Animation, () => Run(world.Clock.FrameTime));

    public static AnimationFrame Of(World world) => world.Service(static world => new AnimationFrame(world));

    public void Add(IAnimated animated) => _animated.Add(animated);

    public void Remove(IAnimated animated)
    {
        int index = _animated.IndexOf(animated);
        // Leaves a gap, because removing the entry during Run would shift the list and make the
        // loop skip a component.
        if (index >= 0)
            _animated[index] = null;
    }

    private void Run(double seconds)
    {
        // Components added during the loop wait for the next run.
        int count = _animated.Count;
        for (int i = 0; i < count; i++)
        {
            try
            {
                _animated[i]?.Animate(seconds);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"animation of {_animated[i]}");
            }
        }

        _animated.RemoveAll(static animated => animated is null);
    }
}
