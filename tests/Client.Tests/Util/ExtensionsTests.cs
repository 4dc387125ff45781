/*
 * Checks the searches through node trees and the functions that set tags, layers and visibility on
 * them. Tree builds the nodes from a short text, and the tests compare the path of the node they
 * get. The searches differ in their order and in whether they include the starting node, which
 * matters when a name occurs twice.
 */
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Drawing.Effects;
using Orrin.Framework.Tests;

namespace Orrin.Client.Tests.Util;

public class ExtensionsTests
{
    /// <summary>
    /// Nodes are made without naming a world, so creating one is enough and it isn't kept.
    /// </summary>
    public ExtensionsTests() => _ = new World();

    /// <summary>Makes a tree out of "name(child child)" and returns its top.</summary>
    private static Node Tree(string text)
    {
        // A name becomes a child of the node on top of the stack. "(" pushes the latest node and
        // ")" takes it back as the latest, so after "top(a(x) x)" the last one popped is top. This
        // needs a name before each "(" and balanced brackets.
        var parents = new Stack<Node>();
        Node? last = null;
        foreach (string word in text.Replace("(", " ( ").Replace(")", " ) ").Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (word == "(")
                parents.Push(last!);
            else if (word == ")")
                last = parents.Pop();
            else
                last = new Node(word, parents.TryPeek(out Node? parent) ? parent : null);
        }
        return last!;
    }

    [Theory]
    [InlineData("top(a(x) x)", "x", "top/x")]
    [InlineData("top(a(b(x)) c(x))", "x", "top/a/b/x")]
    [InlineData("top(a(b(c)))", "b/c", "top/a/b/c")]
    [InlineData("top(a(b) b(c))", "a/c", null)]
    [InlineData("top(a)", "top", null)]
    [InlineData("top(a)", "A", null)]
    public void FindsTheChildNearestToTheTop(string tree, string name, string? path)
    {
        Node top = Tree(tree);
        // Direct children come first, then the branches in order. In the first tree top/x wins
        // over top/a/x, but in the second top/a/b/x is found before the less deep top/c/x. A path
        // may start at a deeper node; the top itself isn't searched, and case matters.
        Assert.Equal(path, top.FindChild(name).OrNull()?.Path);
    }

    [Fact]
    public void FindsHiddenChildrenButNothingInDestroyedTrees()
    {
        Node top = Tree("top(a(x))");
        top.Find("a")!.Active = false;
        Assert.Equal("x", top.FindChild("x")!.Name);
        top.DestroyNow();
        Assert.True(top.FindChild("x") == null);
    }

    [Fact]
    public void FindsAComponentByItsNode()
    {
        Node top = Tree("top(a(x))");
        Mark mark = top.Find("a/x")!.AddComponent<Mark>();
        Assert.Same(mark, top.FindChild<Mark>("x"));
        // The node exists but has no such component, which gives null just like an unknown name.
        Assert.Null(top.FindChild<Mark>("a"));
        Assert.Null(top.FindChild<Mark>("none"));
    }

    [Fact]
    public void SearchesBranchesInOrder()
    {
        Node top = Tree("top(a1(x a2) x(a3))");
        top.Find("a1/x")!.Tag = "marked";
        Assert.Same(top, top.FindRecursively("top"));
        // Unlike FindChild, this goes down the first branch before it looks at the next child, and
        // it can return the starting node. With isPath the path must start right below that node,
        // so "a3" alone isn't found.
        Assert.Equal("top/a1/x", top.FindRecursively("x")!.Path);
        Assert.Equal("top/x/a3", top.FindRecursively("x/a3", isPath: true)!.Path);
        Assert.Null(top.FindRecursively("a3", isPath: true));
        Assert.Equal("top/a1", top.FindRecursivelyLike("a")!.Path);
        Assert.Equal("top/a1/x", top.FindTag("marked")!.Path);
        // Only direct children are listed, which leaves out a2 and a3.
        Assert.Equal([top.Find("a1")!], top.FindChildsLike("a"));
    }

    [Fact]
    public void NodesWithAnExcludedTagKeepIt()
    {
        Node top = Tree("top(a(b))");
        top.Find("a")!.Tag = "own";
        top.SetTagRecusively("new", exclude: "own");
        // The excluded node is skipped but its children aren't, so b gets the new tag.
        Assert.Equal(("new", "own", "new"), (top.Tag, top.Find("a")!.Tag, top.Find("a/b")!.Tag));
    }

    [Fact]
    public void EffectsCanKeepTheirLayer()
    {
        Node top = Tree("top(a(b) c d)");
        top.Find("a")!.Tag = "Effect";
        top.Find("d")!.AddComponent<ParticleSystem>();
        top.SetLayerRecursively(5, ignorEffect: true);
        // Here the whole branch below the "Effect" tag is left alone, including b. A particle
        // system protects its node even without the tag.
        Assert.Equal((5, 0, 0, 5, 0),
            (top.Layer, top.Find("a")!.Layer, top.Find("a/b")!.Layer, top.Find("c")!.Layer, top.Find("d")!.Layer));
        top.SetLayerRecursively(6);
        Assert.Equal(6, top.Find("a/b")!.Layer);
    }

    [Fact]
    public void NodesCanBeDisabledUnderAHiddenParent()
    {
        Node top = Tree("top(a)");
        top.Active = false;
        // The child is already invisible, but its own state must still change. Otherwise it would
        // appear again with its parent.
        top.Find("a")!.SetActiveSelf(false);
        top.Active = true;
        Assert.False(top.Find("a")!.ActiveInTree);
    }

    [Fact]
    public void SearchingAllocatesNothing()
    {
        var top = new Node("window");
        Node last = top;
        for (int i = 0; i < 2000; i++)
            last = new Node($"node {i}", i % 20 == 0 ? top : last);

        Assert.Equal(0, Allocations.MinPerRound(Search));

        void Search()
        {
            top.FindChild("node 1999");
            top.FindChild("node 1998/node 1999");
            top.FindRecursively("node 1999");
            top.FindTag("none");
        }
    }

    private sealed class Mark : Component;
}
