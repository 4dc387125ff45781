/*
 * Checks the names of assets in the authored tables against what exists. Prefabs and sounds are
 * searched in the raw text of the JSON files and compared with the outputs in the packer's
 * manifest. Icons are read from the loaded rows by reflection and compared with the picture files.
 * Both tests gather the known names in a set and select the references missing from it, so a
 * failure names the file or column and the wrong value.
 */
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Orrin.Data.Tables;
using Orrin.Engine.Assets;
using Orrin.Engine.Storage;
using Orrin.Packer;

namespace Orrin.Client.Tests.Tables;

/// <summary>Without these tests, a missing asset is only noticed when the game needs it.</summary>
public partial class AssetNameTests
{
    [Fact]
    public void AllAssetsNamedInTablesExist()
    {
        // The packer's manifest must exist before this test runs, as ReadAllBytes throws without
        // it.
        string store = Path.Combine(AuthoredTables.Content, "..", "artifacts", "assets.manifest");
        // Outputs lose their extension because the pattern for table names stops at a dot.
        HashSet<string> assets = [.. StoredObjects.Read<Manifest>(File.ReadAllBytes(store), store).Jobs
            .SelectMany(static job => job.Outputs)
            .Select(static output => Path.ChangeExtension(output.Asset, null))];
        // Only the table's side is normalized here, so the manifest must already hold names in the
        // form that Normalize returns.
        Assert.Empty(
            from folder in (string[])["Tables", "Server/Tables"]
            from file in Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, folder), "*.json", SearchOption.AllDirectories)
            from asset in NamedAsset().Matches(File.ReadAllText(file))
            where !assets.Contains(AssetNames.Normalize(asset.Value))
            select $"{Path.GetFileName(file)}: {asset.Value}");
    }

    /// <summary>Columns with icons are found by their names.</summary>
    [Fact]
    public void AllIconsNamedInTablesExist()
    {
        // Folders and extensions are dropped, so two pictures of the same name in different
        // folders count as one.
        HashSet<string> icons = [.. ((string[])["Icons", "Pictures"])
            .SelectMany(
                static folder => Directory.EnumerateFiles(Path.Combine(AuthoredTables.Content, folder), "*.*", SearchOption.AllDirectories))
            .Select(static file => Path.GetFileNameWithoutExtension(file))];
        var tables = new TableSource(AuthoredTables.Content);
        // A cell can list several icons: "a,b;c" gives three. Entries that start with # aren't
        // looked up. Split would throw on a null cell.
        Assert.Empty(
            from type in TableSource.Assets.Keys
            from row in tables.Get(type).GetAll()
            from column in row.GetType().GetProperties()
            where column.PropertyType == typeof(string)
                && (column.Name.EndsWith("Icon", StringComparison.OrdinalIgnoreCase)
                    || column.Name is "IconName" or "strPhoto" or "spriteName")
            from icon in ((string)column.GetValue(row)!).Split([',', ';'], StringSplitOptions.RemoveEmptyEntries)
            where !icon.StartsWith('#') && !icons.Contains(Path.GetFileName(icon))
            select $"{type.Name}.{column.Name}: {icon}");
    }

    /// <summary>Tables name prefabs and sounds with their folders.</summary>
    [GeneratedRegex("""(?<=")(Prefabs|Sounds)/[\w/]+(?=")""")]
    private static partial Regex NamedAsset();
}
