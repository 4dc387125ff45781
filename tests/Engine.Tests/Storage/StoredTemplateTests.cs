/*
 * Checks how a tree of nodes and components is stored and rebuilt. Drafts describe the tree,
 * StoredTemplate.Write turns them into bytes, Read builds a dormant template from these, and Copy
 * makes a live node of it. References within the tree must lead to the copy's own nodes, while
 * asset paths are looked up through an IStoredReferences, here Pictures.
 */
using System.IO;
using System.Numerics;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Tests.Storage;

public class StoredTemplateTests : EngineFixture
{
    public sealed class Hand : Component
    {
        public Node? Held { get; set; }
        public Hand[]? Others { get; set; }
        public EngineObject? Picture { get; set; }
        public string Label { get; set; } = "none";
        /// <summary>
        /// Counts how often the component was enabled: 0 shows that a template stays dormant, 1
        /// that its copy was woken once.
        /// </summary>
        public int Wakes;

        protected override void OnEnabled() => Wakes++;
    }

    private sealed class Pictures : IStoredReferences
    {
        public Node Picture { get; } = new("picture");
        /// <summary>
        /// Only reading uses this object, so a call from there to get a name would fail the test.
        /// </summary>
        public string GetName(object target) => throw new NotSupportedException();
        public object? Find(string name, Type type) => name == "a/b.png#part" ? Picture : null;
    }

    [Fact]
    public void StoresTheTreeAndItsReferences()
    {
        var left = new ComponentDraft(typeof(Hand)) { ["Label"] = "left" };
        var right = new ComponentDraft(typeof(Hand)) { Enabled = false };
        var sword = new NodeDraft("sword") { Active = false, Tag = "blade", Layer = 5, Position = new(1, 2, 3) };
        // The same draft is also a child of the root below, so Held must lead to that child and
        // not to a second sword.
        left["Held"] = sword;
        left["Others"] = new object?[] { right, null };
        right["Picture"] = new AssetPath("a/b.png#part");
        var root = new NodeDraft("body") { Components = { left }, Children = { new NodeDraft("arm") { Components = { right } }, sword } };

        byte[] file = StoredTemplate.Write(root);
        var pictures = new Pictures();
        var template = StoredTemplate.Read(file, "Body", pictures);

        Assert.Equal(["a/b.png#part"], StoredObjects.ReadAssetPaths(file, "Body"));
        Assert.Equal(0, template.GetComponent<Hand>()!.Wakes);
        var body = template.Copy();
        var hand = body.GetComponent<Hand>()!;
        // The name comes from the "Body" given to Read, not from the root draft's "body".
        Assert.Equal(("Body(Clone)", "left", 1), (body.Name, hand.Label, hand.Wakes));
        Assert.Same(body.Find("sword"), hand.Held);
        Assert.Equal((false, "blade", 5, new Vector3(1, 2, 3)),
            (hand.Held!.Active, hand.Held.Tag, hand.Held.Layer, hand.Held.LocalPosition));
        Assert.Same(body.Find("arm")!.GetComponent<Hand>(), hand.Others![0]);
        Assert.False(hand.Others[0].Enabled);
        Assert.Same(pictures.Picture, hand.Others[0].Picture);
    }

    [Fact]
    public void ListsTheMembersOfAComponent()
    {
        // Member names are compared by case. The message lists them in alphabetical order, public
        // fields included.
        var error = Assert.Throws<ArgumentException>(() => new ComponentDraft(typeof(Hand)) { ["label"] = "" });
        Assert.Equal("Hand has no \"label\"; it has Held, Label, Others, Picture, Wakes", error.Message);
    }

    [Fact]
    public void DamagedTemplatesThrowOneKindOfException()
    {
        byte[] file = StoredTemplate.Write(
            new("a") { Components = { new(typeof(Hand)) { ["Label"] = "x" } }, Children = { new("b"), new("c") } });
        for (int length = 0; length < file.Length; length++)
            Assert.Throws<InvalidDataException>(() => StoredTemplate.Read(file.AsMemory(0, length), "cut"));
    }
}
