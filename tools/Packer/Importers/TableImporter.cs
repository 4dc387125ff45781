using System.IO;
using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.Packer.Importers;

/// <summary>The game's tables and texts. They are one job, because their rows name each other.</summary>
internal sealed class TableImporter : Importer
{
    private const string Tables = "content/Tables";

    public override IReadOnlyList<string> Code => ["src/Data"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => [Tables];

    public override void Import(PackJob job)
    {
        job.UseFolder("content/Texts");
        var tables = new TableSource(Path.GetDirectoryName(job.UseFolder(Tables))!);
        var faults = tables.FindFaults();
        foreach (string fault in faults)
            Report(job, fault);
        if (faults.Count > 0)
            return;
        foreach (var (type, asset) in TableSource.Assets)
            job.AddObject($"Configs/Tables/{asset}.asset", tables.Get(type));
    }

    /// <summary>Faults begin with the file's name, followed by a comma and the place in it or by a colon.</summary>
    private static void Report(PackJob job, string fault)
    {
        int end = Math.Max(0, fault.IndexOfAny([',', ':']));
        string file = job.Find("content", "/" + fault[..end]).FirstOrDefault(Tables);
        job.Fail(file, file == Tables ? fault : fault[(end + 1)..].Trim());
    }
}
