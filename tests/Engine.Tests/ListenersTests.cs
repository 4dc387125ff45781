using Orrin.Framework.Tests;

namespace Orrin.Engine.Tests;

public sealed class ListenersTests
{
    private readonly Listeners<string> _news = new();
    private readonly List<string> _heard = [];

    [Fact]
    public void WhoHasEndedHearsNothingMore()
    {
        var first = new Owner();
        var second = new Owner();
        _news.Add(first, text => _heard.Add($"first {text}"));
        _news.Add(first, _ => second.HasEnded = true);
        _news.Add(second, text => _heard.Add($"second {text}"));
        _news.Raise("a");
        first.HasEnded = true;
        _news.Raise("b");
        Assert.Equal(["first a"], _heard);

        _news.Add(new Owner(), _heard.Add);
        _news.Raise("c");
        Assert.Equal((1, "c"), (_news.Count, _heard[^1]));
    }

    [Fact]
    public void JoiningTwiceCountsOnceAndTellingTakesNoMemory()
    {
        var owner = new Owner();
        int calls = 0;
        for (int i = 0; i < 3; i++)
            _news.Add(owner, Count);
        _news.Raise("a");
        Assert.Equal(1, calls);

        Assert.Equal(0, Allocations.InEachRound(() => _news.Raise("a")));

        void Count(string news) => calls++;
    }

    /// <summary>As a window does at each opening, for the role of that moment.</summary>
    [Fact]
    public void ALambdaJoinsOnceForEachThingThatItHasCaught()
    {
        var owner = new Owner();
        foreach (string role in (string[])["Ann", "Ann", "Bo"])
            Open(role);
        _news.Raise("a");
        Assert.Equal(["Ann a", "Bo a"], _heard);

        void Open(string role) => _news.Add(owner, text => _heard.Add($"{role} {text}"));
    }

    private sealed class Owner : IListener
    {
        public bool HasEnded { get; set; }
    }
}
