/*
 * Pins down when the hooks of components run as nodes are activated, moved, copied and destroyed,
 * and how nodes are found by name, path and tag. Recorder appends a line per hook to a static log,
 * and AssertLog compares that log and then empties it, so each check covers just the hooks since
 * the one before. Many steps run without World.Step, which shows that their hooks are called
 * immediately. Destroyed objects compare equal to null through the engine's own operator while the
 * C# reference remains, so the tests choose between == and Assert.Null on purpose.
 */
using System.Numerics;

namespace Orrin.Engine.Tests.Nodes;

public class NodeLifeTests : EngineFixture
{
    public NodeLifeTests() => Recorder.Log.Clear();

    [Fact]
    public void ActivatingRunsTheHooksOfAllDescendantsImmediately()
    {
        var top = new Node("top");
        var below = new Node("below", top);
        top.AddComponent<Recorder>();
        below.AddComponent<Recorder>();
        // The disabled component is created but not enabled. Its label is set after the created
        // hook ran, so that line has no "2".
        below.AddComponent<Recorder>(enabled: false).Label = "2";
        AssertLog("top created", "top enabled", "below created", "below enabled", "below created");

        top.Active = false;
        AssertLog("top disabled", "below disabled");
        Assert.False(below.ActiveInTree);
        // The node is already inactive through its parent, so this logs nothing, but it keeps the
        // node off when the parent returns.
        below.Active = false;
        top.Active = true;
        AssertLog("top enabled");
        below.Active = true;
        AssertLog("below enabled");
    }

    [Fact]
    public void ComponentsOfInactiveNodesAreCreatedAtTheFirstActivation()
    {
        var template = new Node("row") { Active = false };
        template.AddComponent<Recorder>();
        // Even a frame does not create the components of an inactive node. The copy is inactive
        // too, and its hooks run when it is activated.
        World.Step(0.1);
        AssertLog();

        template.Copy().Active = true;
        AssertLog("row(Clone) created", "row(Clone) enabled");
    }

    [Fact]
    public void AHookCanDeactivateMoveOrDestroyItsNode()
    {
        // The parent starts inactive so that the reactions are in place before any hook runs.
        // Activating it then walks over children that hide, leave or vanish during the walk, and
        // the later ones must still get their turn.
        var top = new Node("top") { Active = false };
        var shelter = new Node("shelter");
        Recorder Add(string name, Action<Recorder> onEnabled)
        {
            var recorder = new Node(name, top).AddComponent<Recorder>();
            recorder.Reaction = (self, what) =>
            {
                if (what == "enabled")
                    onEnabled(self);
            };
            return recorder;
        }

        Add("hides", self => self.Node.Active = false);
        Add("leaves", self => self.Node.Parent = shelter);
        Add("dies", self => self.Node.DestroyNow());
        Add("stays", _ => { });
        top.Active = true;

        AssertLog(
            "hides created", "hides enabled", "hides disabled",
            "leaves created", "leaves enabled",
            "dies created", "dies enabled", "dies disabled", "dies destroyed",
            "stays created", "stays enabled");
        // "hides" and "stays" remain. "leaves" moved to an active parent, so it was not disabled
        // on the way.
        Assert.Equal(2, top.ChildCount);
        Assert.Equal("leaves", shelter.GetChild(0).Name);
    }

    [Fact]
    public void DestroyedObjectsEqualNullAtOnceAndAreRemovedAfterTheFrame()
    {
        var top = new Node("top");
        var node = new Node("node", top);
        var component = node.AddComponent<Recorder>();
        var saved = new Node("saved", node);
        var lost = new Node("lost", node);
        lost.AddComponent<Recorder>();
        Recorder.Log.Clear();

        node.Destroy();
        // Uses the engine's operator, as Assert.Null would look at the reference, which is still
        // set.
        Assert.True(node == null);
        Assert.Equal(0, top.ChildCount);
        AssertLog("node disabled", "lost disabled");
        // Moving a descendant out before the frame ends rescues it; "lost" stays below the node
        // and is destroyed with it.
        saved.Parent = top;
        World.Step(0.01);

        AssertLog("node destroyed", "lost destroyed");
        Assert.True(component == null);
        Assert.True(lost == null);
        Assert.True(saved != null && saved.ActiveInTree);
        // OrNull turns a destroyed object into a true null reference.
        Assert.Null(component.OrNull());
    }

    [Fact]
    public void DestroysComponentsImmediately()
    {
        var node = new Node("node");
        // No frame is needed: unlike Node.Destroy, destroying a component runs the destroyed hook
        // at once.
        node.AddComponent<Recorder>().Destroy();
        AssertLog("node created", "node enabled", "node disabled", "node destroyed");
        Assert.Null(node.GetComponent<Recorder>());
    }

    [Fact]
    public void AnExceptionInAHookDoesNotAffectOthers()
    {
        var first = new Node("first").AddComponent<Recorder>();
        new Node("second").AddComponent<Recorder>();
        // Set after creation, so only the frame hooks throw. The recorder logs before it reacts,
        // which is why the failing hooks are in the log as well.
        first.Reaction = (_, what) => throw new InvalidOperationException("broken " + what);
        Recorder.Log.Clear();
        // Too short for a fixed step, so the log has no step lines.
        World.Step(0.001);

        AssertLog("first first", "second first", "first frame", "second frame", "first late", "second late");
        ExpectFaults("broken first", "broken frame", "broken late");
    }

    [Fact]
    public void ACopyRefersToItsOwnChildren()
    {
        var source = new Node("source") { Active = false, Tag = "t", Layer = 5 };
        var child = new Node("child", source) { LocalPosition = new Vector3(1, 2, 3) };
        var outside = new Node("outside");
        var recorder = source.AddComponent<Recorder>();
        recorder.Friend = child;
        // One node inside the copied tree and one outside it. The copy must point to its own child
        // for the first and keep the second, in a list of its own.
        recorder.Friends = [child, outside];

        var copy = source.Copy(outside);
        var twin = copy.GetComponent<Recorder>()!;
        Assert.Equal(("source(Clone)", "t", 5), (copy.Name, copy.Tag, copy.Layer));
        Assert.Same(copy.Find("child"), twin.Friend);
        Assert.Equal([copy.Find("child")!, outside], twin.Friends);
        Assert.NotSame(recorder.Friends, twin.Friends);
        Assert.Equal(new Vector3(1, 2, 3), twin.Friend!.LocalPosition);
    }

    [Fact]
    public void ACopyForADestroyedParentDoesNotStayInTheScene()
    {
        var source = new Node("source");
        source.AddComponent<Recorder>();
        var parent = new Node("parent");
        parent.Destroy();
        Recorder.Log.Clear();

        // The copy counts as destroyed as soon as it is returned, and the frame that follows must
        // not run any of its hooks.
        Assert.True(source.Copy(parent) == null);
        Assert.Null(World.Find("source(Clone)"));
        World.Step(0.001);
        Assert.DoesNotContain(Recorder.Log, static line => line.StartsWith("source(Clone)", StringComparison.Ordinal));
    }

    [Fact]
    public void TemplatesAreNeverActive()
    {
        var template = Node.CreateDormant("template");
        template.AddComponent<Recorder>();
        Assert.Null(World.Find("template"));
        AssertLog();
        // The template is dormant rather than inactive itself, so its copy is active without being
        // told.
        template.Copy();
        AssertLog("template(Clone) created", "template(Clone) enabled");
    }

    [Fact]
    public void FindsOnlyNodesOfTheSceneByTag()
    {
        var (first, second) = (new Node("first") { Tag = "eye" }, new Node("second"));
        Assert.Same(first, World.FindByTag("eye"));
        first.Tag = "";
        Assert.Null(World.FindByTag("eye"));
        second.Tag = "eye";
        Assert.Same(second, World.FindByTag("eye"));
        // Moving below a dormant node takes the tagged node out of the scene, and moving back
        // makes it findable again.
        second.Parent = Node.CreateDormant("template");
        Assert.Null(World.FindByTag("eye"));
        second.Parent = first;
        Assert.Same(second, World.FindByTag("eye"));
        // Destroying the parent hides the tagged child from the search at once, without a frame.
        first.Destroy();
        Assert.Null(World.FindByTag("eye"));
    }

    /// <summary>
    /// Names match exactly, with case and trailing space, so "a/b" misses "b ". A slash at the end
    /// is ignored.
    /// </summary>
    [Theory]
    [InlineData("a", "a")]
    [InlineData("a/b /c", "c")]
    [InlineData("a/b /", "b ")]
    [InlineData("a/b", null)]
    [InlineData("A", null)]
    public void PathsConsistOfDirectChildren(string path, string? name)
    {
        var top = new Node("top");
        // Builds top/a/"b "/c from the inside out. Node "a" is inactive and must still be found.
        new Node("c", new Node("b ", new Node("a", top) { Active = false }));
        Assert.Equal(name, top.Find(path)?.Name);
    }

    [Fact]
    public void FindBelowPrefersTheNearestNode()
    {
        var top = new Node("top");
        var first = new Node("first", top);
        // Added before the near one, so a search that goes down each branch first would return
        // this deeper node.
        new Node("x", new Node("deep", first));
        var near = new Node("x", first);
        Assert.Same(near, top.FindBelow("x"));
    }

    [Fact]
    public void SendsMessagesToAllComponentsWithTheMethod()
    {
        var node = new Node("n");
        node.AddComponent<Recorder>();
        Recorder.Log.Clear();
        node.Send("Ping", 7);
        // A message that no component understands is ignored without an exception.
        node.Send("Unknown");
        AssertLog("n ping 7");
    }

    /// <summary>
    /// Emptying the log is part of the check: the next call expects only newer lines.
    /// </summary>
    private static void AssertLog(params string[] expected)
    {
        Assert.Equal(expected, Recorder.Log);
        Recorder.Log.Clear();
    }
}
