/*
 * Checks how Listeners ties callbacks to owners: a callback is dropped once its owner has ended,
 * and adding an equal callback again has no effect. Owner is a minimal listener whose end the
 * tests set by hand, even in the middle of a Raise.
 */
using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests;

public sealed class ListenersTests
{
    private readonly Listeners<string> _listeners = new();
    private readonly List<string> _calls = [];

    [Fact]
    public void ListenersOfEndedOwnersAreNotCalled()
    {
        var first = new Owner();
        var second = new Owner();
        _listeners.Add(first, text => _calls.Add($"first {text}"));
        // Ends the second owner during the raise, so its callback must be skipped although it was
        // registered when the raise began.
        _listeners.Add(first, _ => second.HasEnded = true);
        _listeners.Add(second, text => _calls.Add($"second {text}"));
        _listeners.Raise("a");
        first.HasEnded = true;
        _listeners.Raise("b");
        Assert.Equal(["first a"], _calls);

        _listeners.Add(new Owner(), _calls.Add);
        _listeners.Raise("c");
        // A count of 1 shows that the three callbacks of ended owners were removed, not just
        // skipped.
        Assert.Equal((1, "c"), (_listeners.Count, _calls[^1]));
    }

    [Fact]
    public void AddingTwiceHasNoEffectAndRaisingAllocatesNothing()
    {
        var owner = new Owner();
        int calls = 0;
        for (int i = 0; i < 3; i++)
            _listeners.Add(owner, Count);
        _listeners.Raise("a");
        Assert.Equal(1, calls);

        Assert.Equal(0, Allocations.MinPerRound(() => _listeners.Raise("a")));

        void Count(string news) => calls++;
    }

    /// <summary>Each time it opens, a window may add a lambda that captures the role.</summary>
    [Fact]
    public void ALambdaIsAddedOncePerCapturedValue()
    {
        var owner = new Owner();
        foreach (string role in (string[])["Ann", "Ann", "Bo"])
            Open(role);
        _listeners.Raise("a");
        Assert.Equal(["Ann a", "Bo a"], _calls);

        // Each call captures role in a new closure object, so plain delegate equality would keep
        // both "Ann" callbacks. The captured values have to be compared.
        void Open(string role) => _listeners.Add(owner, text => _calls.Add($"{role} {text}"));
    }

    private sealed class Owner : IListener
    {
        public bool HasEnded { get; set; }
    }
}
