using System.IO;
using System.Linq;
using Orrin.Engine.Animation;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Importers;

/// <summary>
/// Animation clips of people and animals, for each folder in which the game looks for them. A movement for one career or one
/// sex takes precedence over the common one.
/// </summary>
internal sealed class ClipImporter : Importer
{
    public override IEnumerable<string> FindJobs(SourceTree sources) =>
        ClipFolder.All.SelectMany(folder => Movements(folder, sources.Find).Select(name => $"{folder.Name}/{name}"));

    public override void Import(PackJob job)
    {
        var (folder, name) = Split(job.Name);
        string file = folder.FilesOf(name).First(job.Exists);
        var keys = KeyPoses.Read(file, job.ReadText, (wanted, askingFile) => Find(job, folder, wanted, askingFile));
        var clip = ClipBaker.Bake(keys, folder.Poser());
        clip.Name = name;
        string events = Path.ChangeExtension(file, ".events");
        if (job.Exists(events))
            clip.Events = ClipEvents.Read(job.ReadText(events), events, clip);
        job.AddObject($"Animation/{job.Name}.anim", clip);
    }

    /// <summary>The names of all movements that a folder gets.</summary>
    internal static IEnumerable<string> Movements(ClipFolder folder, Func<string, string, IReadOnlyList<string>> find) =>
        folder.Sources
            .SelectMany(from => find($"content/Animation/{from}", ".pose")
                .Where(file => Path.GetDirectoryName(file)!.Replace('\\', '/').EndsWith("/" + from)))
            .Select(file => Path.GetFileNameWithoutExtension(file)).Distinct().Where(folder.Needs);

    /// <summary>
    /// Finds the file of a movement to which another file refers. If both have the same name, it is the next more general file.
    /// </summary>
    private static string Find(PackJob job, ClipFolder folder, string wanted, string askingFile)
    {
        bool isSame = wanted == Path.GetFileNameWithoutExtension(askingFile);
        return folder.FilesOf(wanted).SkipWhile(file => isSame && file != askingFile)
            .FirstOrDefault(file => file != askingFile && job.Exists(file))
            ?? throw new PackException(askingFile, $"there is no movement \"{wanted}\"");
    }

    private static (ClipFolder Folder, string Name) Split(string job)
    {
        int slash = job.LastIndexOf('/');
        return (ClipFolder.All.First(folder => folder.Name == job[..slash]), job[(slash + 1)..]);
    }
}

/// <summary>
/// Packs nothing, but reports clip events that call missing methods. It is separate from the clips, so that these needn't be baked again
/// whenever the called code changes.
/// </summary>
internal sealed class ClipCallImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Client/Combat", "src/Client/Login/Scene", "src/Client/Units/Mounts"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Animation", ".events");

    public override void Import(PackJob job) => ClipEvents.Check(job.ReadText(job.Name), job.Name);
}

/// <summary>The animator controllers that play these clips, one for each folder.</summary>
internal sealed class StatesImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Engine/Animation", "src/Client/Units"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => ClipFolder.All.Select(folder => folder.Name);

    public override void Import(PackJob job)
    {
        var folder = ClipFolder.All.First(folder => folder.Name == job.Name);
        var names = ClipImporter.Movements(folder, job.Find);
        var clips = names.Select(name => job.Refer($"Animation/{job.Name}/{name}.anim", new AnimationClip { Name = name }));
        job.AddObject($"Animation/{job.Name}.controller", BodyStates.Make(clips, folder.MoveParameter, resets: !folder.IsMount));
    }
}
