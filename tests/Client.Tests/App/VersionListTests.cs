using System.IO;
using System.Linq;
using Orrin.Client.Resources;

namespace Orrin.Client.Tests.App;

public sealed class VersionListTests
{
    [Theory]
    [InlineData("a1 b1", "")]
    [InlineData("a1 b2 c1", "b c")]
    public void Only_new_and_changed_bundles_are_fetched(string newest, string expected)
    {
        var (older, list) = (Read("a1 b1 gone3"), Read(newest));
        Assert.Equal(expected, string.Join(' ', list.Differ(older).Select(found => found.Asset.Name)));
        Assert.Equal(list.name2assets.Count, list.Differ(null).Count());
    }

    [Fact]
    public void A_saved_list_is_the_same_list()
    {
        string path = Path.GetTempFileName();
        try
        {
            Read("a4 b1").Save(path);
            var list = ResourceVersionListInfo.LoadFromXmlPath(path)!;
            Assert.Equal((7, 2, 30), (list.version, list.name2assets.Count, list.maxDLCLevel));
            Assert.Equal(("f0", 12, 4), (list.name2assets["a"].Md5, list.name2assets["a"].Size, list.name2assets["a"].Patch));
        }
        finally
        {
            File.Delete(path);
        }
    }

    /// <summary>Each bundle by its name and patch.</summary>
    private static ResourceVersionListInfo Read(string bundles)
    {
        var elements = bundles.Split(' ').Select((bundle, id) =>
            $"""<Bundle Asset="{bundle[..^1]}" Patch="{bundle[^1]}" Id="{id}" Md5="f0" Size="12" DLC="{30 - id}" />""");
        return ResourceVersionListInfo.LoadFromXmlText($"""<Assets Version="7">{string.Concat(elements)}</Assets>""")!;
    }
}
