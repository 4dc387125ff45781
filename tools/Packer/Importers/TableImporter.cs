using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.Packer.Importers;

/// <summary>The game's tables. They are one job, because their rows name each other.</summary>
internal sealed class TableImporter : Importer
{
    private const string Folder = "content/Tables";

    public override IReadOnlyList<string> Code => ["src/Data"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => [Folder];

    public override void Import(PackJob job)
    {
        var tables = new TableSource(job.UseFolder(Folder));
        var faults = tables.FindFaults();
        foreach (string[] fault in faults.Select(fault => fault.Split(": ", 2)))
            job.Fail($"{Folder}/{fault[0]}", fault[^1]);
        if (faults.Count > 0)
            return;
        foreach (var (type, asset) in TableSource.Assets)
            job.AddObject($"Configs/Tables/{asset}.asset", tables.Get(type));
    }
}
