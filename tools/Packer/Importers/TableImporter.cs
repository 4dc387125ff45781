using System.IO;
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
        foreach (var fault in faults)
            job.Fail("content/" + fault.File, fault.Text, fault.Line);
        if (faults.Count > 0)
            return;
        foreach (var (type, asset) in TableSource.Assets)
            job.AddObject($"Configs/Tables/{asset}.asset", tables.Get(type));
    }
}
