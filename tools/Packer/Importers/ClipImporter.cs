using System.IO;
using System.Linq;
using Orrin.Engine.Animation;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Importers;

/// <summary>
/// Movements of people, for each folder that the game looks into. A movement written for a career or a sex alone wins over the common one.
/// </summary>
internal sealed class ClipImporter : Importer
{
    public override IEnumerable<string> FindJobs(SourceTree sources) =>
        ClipFolder.All.SelectMany(folder => Movements(folder, sources.Find).Select(name => $"{folder.Name}/{name}"));

    public override void Import(PackJob job)
    {
        var (folder, name) = Split(job.Name);
        string file = folder.FilesOf(name).First(job.Exists);
        var keys = KeyPoses.Read(file, job.ReadText, (wanted, but) => Find(job, folder, wanted, but));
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

    /// <summary>A movement may be like the common one of the same name, so a file never finds itself or what comes before it.</summary>
    private static string Find(PackJob job, ClipFolder folder, string wanted, string but)
    {
        bool isSame = wanted == Path.GetFileNameWithoutExtension(but);
        return folder.FilesOf(wanted).SkipWhile(file => isSame && file != but).FirstOrDefault(file => file != but && job.Exists(file))
            ?? throw new PackException(but, $"there is no movement \"{wanted}\"");
    }

    private static (ClipFolder Folder, string Name) Split(string job)
    {
        int slash = job.LastIndexOf('/');
        return (ClipFolder.All.First(folder => folder.Name == job[..slash]), job[(slash + 1)..]);
    }
}

/// <summary>
/// Packs nothing, but refuses what clips call in vain. Apart from the clips, it needn't bake them anew whenever the code changes that they
/// call.
/// </summary>
internal sealed class ClipCallImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Client/Combat", "src/Client/Login/Scene", "src/Client/Units/Mounts"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Animation", ".events");

    public override void Import(PackJob job) => ClipEvents.Check(job.ReadText(job.Name), job.Name);
}

/// <summary>The state machines that play those movements, one for each folder.</summary>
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
