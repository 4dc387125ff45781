/*
 * Tests how resource version lists are read, compared and saved. Lists are built as XML from short
 * notations, so that a row of test data shows just what matters, and pass through LoadFromXmlText.
 * That method has two ways to refuse a text: null for a document of another kind, and an exception
 * for a list that is damaged.
 */
using System.IO;
using System.Linq;
using Orrin.Client.Resources;

namespace Orrin.Client.Tests.App;

public sealed class VersionListTests
{
    /// <summary>
    /// A bundle is its name with a one-digit patch. From "a1 b1" to "c1 b2 a1", c is new and b had
    /// patch 1. Removed bundles yield nothing, and a lower patch counts as a change too.
    /// </summary>
    [Theory]
    [InlineData("a1 b1", "a1 b1", "")]
    [InlineData("a1 b1 gone3", "a1 b1", "")]
    [InlineData("a1 b1", "c1 b2 a1", "c b<1")]
    [InlineData("a3", "a2", "a<3")]
    [InlineData("", "b1 a1", "b a")]
    [InlineData(null, "b1 a1", "b a")]
    [InlineData("a1", "", "")]
    public void OnlyNamesAndPatchesDecideWhatIsDownloaded(string? older, string newest, string expected)
    {
        // The older list has another digest throughout, and a bundle's position also changes its
        // id and level. None of this may cause a download.
        var changes = Read(newest).Differ(older == null ? null : Read(older, digest: "0f"));
        Assert.Equal(expected,
            string.Join(' ', changes.Select(change => change.Asset.Name + (change.Older == null ? "" : $"<{change.Older.Patch}"))));
    }

    /// <summary>
    /// A dash leaves the level out, which is read as -1. A list without bundles has no levels, but
    /// its highest is still -1.
    /// </summary>
    [Theory]
    [InlineData("", "", -1)]
    [InlineData("- -", "-1", -1)]
    [InlineData("2 - 0 2", "-1 0 2", 2)]
    public void LevelsAreDistinctAndAscending(string given, string expected, int highest)
    {
        var elements = given.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select((level, id) => $"""<B Asset="a{id}" Patch="1" Id="{id}" Size="1" {(level == "-" ? "" : $"DLC='{level}'")} />""");
        var list = ResourceVersionListInfo.LoadFromXmlText($"""<Assets Version="1">{string.Concat(elements)}</Assets>""")!;
        Assert.Equal((expected, highest), (string.Join(' ', list.dlcLevels), list.maxDLCLevel));
    }

    /// <summary>
    /// The last row has the right root but begins with an XML declaration, which is enough for
    /// null.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("<html />")]
    [InlineData("<?xml version='1.0'?><Assets Version='1' />")]
    public void ReturnsNullForOtherDocuments(string text) => Assert.Null(ResourceVersionListInfo.LoadFromXmlText(text));

    /// <summary>
    /// In order: an unclosed root, no version, a patch that is no number, and an id used twice.
    /// </summary>
    [Theory]
    [InlineData("<Assets Version='1'>")]
    [InlineData("<Assets />")]
    [InlineData("<Assets Version='1'><B Asset='a' Patch='x' Id='1' Size='1' /></Assets>")]
    [InlineData("<Assets Version='1'><B Asset='a' Patch='1' Id='1' Size='1' /><B Asset='b' Patch='1' Id='1' Size='1' /></Assets>")]
    public void ThrowsForDamagedLists(string text) =>
        Assert.ThrowsAny<SystemException>(() => ResourceVersionListInfo.LoadFromXmlText(text));

    [Fact]
    public void ASavedListIsReadAgain()
    {
        string path = Path.GetTempFileName();
        try
        {
            Read("a4 b1").Save(path);
            var list = ResourceVersionListInfo.LoadFromXmlPath(path)!;
            // The highest level is 30 because Read gives the first bundle 30 and each following
            // one less.
            Assert.Equal((7, 2, 30), (list.version, list.name2assets.Count, list.maxDLCLevel));
            Assert.Equal(("f0", 12, 4), (list.name2assets["a"].Md5, list.name2assets["a"].Size, list.name2assets["a"].Patch));
        }
        finally
        {
            File.Delete(path);
        }
    }

    /// <summary>Creates a list. Each bundle is written as its name and patch.</summary>
    private static ResourceVersionListInfo Read(string bundles, string digest = "f0")
    {
        // The last character is the patch, the rest the name. The position serves as id, which
        // keeps ids distinct.
        var elements = bundles.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select((bundle, id) =>
            $"""<Bundle Asset="{bundle[..^1]}" Patch="{bundle[^1]}" Id="{id}" Md5="{digest}" Size="12" DLC="{30 - id}" />""");
        return ResourceVersionListInfo.LoadFromXmlText($"""<Assets Version="7">{string.Concat(elements)}</Assets>""")!;
    }
}
