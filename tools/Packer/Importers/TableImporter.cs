using System.Globalization;
using System.IO;
using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Shared;
using Orrin.LocalServer.World;

namespace Orrin.Packer.Importers;

/// <summary>The game's tables and texts. They are one job, because their rows name each other.</summary>
internal sealed class TableImporter : Importer
{
    private const string Tables = "content/Tables";
    private const string Rules = "content/Server/Tables";

    /// <summary>The tables that only the server reads.</summary>
    private static readonly Type[] s_rules =
        [.. typeof(Sources).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(TemplateData)))];

    public override IReadOnlyList<string> Code => ["src/Data", "src/LocalServer"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => [Tables];

    public override void Import(PackJob job)
    {
        job.UseFolder("content/Texts");
        var tables = new TableSource(Path.GetDirectoryName(job.UseFolder(Tables))!);
        if (ReportFaults(job, "content/", tables.FindFaults()))
            return;
        var rules = new TableSource(Path.GetDirectoryName(job.UseFolder(Rules))!, tables);
        if (ReportFaults(job, "content/Server/", rules.FindFaults(s_rules)))
            return;
        if (ReportFaults(job, "content/", [.. FindMisplaced(tables, rules)]))
            return;
        if (ReportFaults(job, "content/", [.. TextTimes.Fill(tables)]))
            return;
        AddSources(tables, rules);
        foreach (var (type, asset) in TableSource.Assets)
            job.AddObject($"Configs/Tables/{asset}.asset", tables.Get(type));
    }

    /// <returns>Whether there were any faults.</returns>
    private static bool ReportFaults(PackJob job, string folder, IReadOnlyList<TableFault> faults)
    {
        foreach (var fault in faults)
            job.Fail(folder + fault.File, fault.Text, fault.Line);
        return faults.Count > 0;
    }

    /// <summary>
    /// Finds NPCs who offer a quest and whose position isn't the same in three tables: one places the NPC, the others lead players there.
    /// </summary>
    private static IEnumerable<TableFault> FindMisplaced(TableSource tables, TableSource rules) =>
        from row in tables.Get<TaskAcceptData>().GetAll()
        let place = (row.SceneId, row.NpcPos.X, row.NpcPos.Z)
        where tables.Get<TargetPositionData>().Find(row.NpcId) is not { } target
            || (int.Parse(target.SceneID, CultureInfo.InvariantCulture), target.position.X, target.position.Z) != place
            || !rules.Get<Townsfolk>().GetAll().Any(townsman =>
                townsman.Config == row.NpcId && (townsman.Scene, townsman.Path[0][0], townsman.Path[0][2]) == place)
        select tables.FaultAt(row, typeof(TaskAcceptData), $"Pos: Townsfolk or TargetPosition has {row.NpcId} elsewhere");

    /// <summary>
    /// Fills in where players get an item and from which level on, for its tip. Equipment has no such list. The list is made here since
    /// clients lack the server's tables, which contain a part of it.
    /// </summary>
    private static void AddSources(TableSource tables, TableSource rules)
    {
        var sources = Sources.Of(tables, rules);
        foreach (ItemInfo item in tables.Get<ItemClientData>().GetAll().Concat(tables.Get<JewelData>().GetAll())
            .Concat(tables.Get<EnchantingData>().GetAll())
            .Concat(tables.Get<BianstoneData>().GetAll()))
            item.SourceList = string.Join(',', sources[item.strID].GroupBy(static source => source.Link)
                .Select(static link => $"{link.Key}:{link.Min(static source => source.Level)}"));
    }
}
