using System.IO;
using System.Linq;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Packer.Importers;

/// <summary>Window layouts. Those in the top folder become templates; the files below it are there to be included.</summary>
internal sealed class WindowImporter : Importer
{
    private const string Folder = "content/Windows/";

    public override IReadOnlyList<string> Code => ["src/Engine/Windows"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, ".xml").Where(file => file.LastIndexOf('/') == Folder.Length - 1);

    public override void Import(PackJob job)
    {
        var layout = WindowLayout.Read(job.Name, file => job.Exists(file) ? job.ReadText(file) : null);
        foreach (var fault in layout.Faults)
            job.Warn(fault.File, fault.Message, fault.Line);
        job.AddTemplate($"Prefabs/UI/{Path.GetFileNameWithoutExtension(job.Name)}.prefab", layout.Root);
    }
}
