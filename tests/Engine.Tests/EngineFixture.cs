using Orrin.Engine.Platform;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Orrin.Engine.Tests;

/// <summary>
/// For tests of the engine. Each test has a new world and a screen of the usual size, and fails if the engine reports an error that it
/// doesn't expect.
/// </summary>
public abstract class EngineFixture : IDisposable
{
    protected EngineFixture()
    {
        Screen.Resize(1136, 640);
        World = new World();
        Faults.Reported += Faulted.Add;
    }

    protected World World { get; }

    protected List<string> Faulted { get; } = [];

    public void Dispose()
    {
        Faults.Reported -= Faulted.Add;
        GC.SuppressFinalize(this);
        Assert.Empty(Faulted);
    }

    /// <summary>Checks that exactly these errors were reported, and clears them.</summary>
    protected void ExpectFaults(params string[] parts)
    {
        Assert.Equal(parts.Length, Faulted.Count);
        for (int i = 0; i < parts.Length; i++)
            Assert.Contains(parts[i], Faulted[i]);
        Faulted.Clear();
    }
}
