using System.IO;
using System.Linq;
using Orrin.Client.Scene;
using Orrin.Engine.Storage;
using Orrin.Engine.Windows.Layouts;

namespace Orrin.Packer.Importers;

/// <summary>
/// Window layouts. Those in the top folder become templates, and so do those in "Local", which the launch needs before the asset store. The
/// files in other folders can only be included.
/// </summary>
internal sealed class WindowImporter : Importer
{
    private const string Folder = "content/Windows/";
    private const string Local = "Local/";

    public override IReadOnlyList<string> Code => ["src/Engine/Windows"];

    public override IEnumerable<string> FindJobs(SourceTree sources) =>
        sources.Find(Folder, ".xml").Where(file => file.LastIndexOf('/') == Folder.Length - 1 || file.StartsWith(Folder + Local));

    public override void Import(PackJob job)
    {
        var layout = WindowLayout.Read(job.Name, file => job.Exists(file) ? job.ReadText(file) : null);
        foreach (var fault in layout.Faults)
            job.Warn(fault.File, fault.Message, fault.Line);
        SetWindowLayer(layout.Root);
        string root = job.Name.StartsWith(Folder + Local) ? Local : "";
        job.AddTemplate($"{root}Prefabs/UI/{Path.GetFileNameWithoutExtension(job.Name)}.prefab", layout.Root);
    }

    /// <summary>Puts the nodes on the layer that the window camera shows, but for those that the author put elsewhere.</summary>
    private static void SetWindowLayer(NodeDraft node)
    {
        if (node.Layer == GameLayer.Layer_Default)
            node.Layer = GameLayer.Layer_UI;
        foreach (var child in node.Children)
            SetWindowLayer(child);
    }
}
