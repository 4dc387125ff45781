using System.IO;
using System.Linq;
using Orrin.Engine.Animation;
using Orrin.Packer.Characters;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Importers;

/// <summary>
/// Movements of people, for each folder that the game looks into. A movement written for a career or a sex alone wins over the common one.
/// </summary>
internal sealed class ClipImporter : Importer
{
    private const string Written = "content/Animation/";
    private const string Suffix = ".pose";

    private static readonly (string Folder, Physique Physique)[] s_folders =
    [
        .. Cast.Heroes.Select(hero => (hero.Clips, hero.Physique)),
    ];

    public override IEnumerable<string> FindJobs(SourceTree sources) => s_folders.SelectMany(target =>
        Sources(target.Folder).SelectMany(folder => sources.Find(Written + folder, Suffix).Where(file => Path.GetDirectoryName(file)!.Replace('\\', '/') == Written + folder))
            .Select(file => $"{target.Folder}/{Path.GetFileNameWithoutExtension(file)}").Distinct());

    public override void Import(PackJob job)
    {
        string folder = Path.GetDirectoryName(job.Name)!.Replace('\\', '/'), name = Path.GetFileName(job.Name);
        // A movement may be like the common one of the same name, so a file never finds itself.
        string Find(string wanted, string but) =>
            Sources(folder).Select(source => $"{Written}{source}/{wanted}{Suffix}").SkipWhile(found => wanted == Path.GetFileNameWithoutExtension(but) && found != but)
                .FirstOrDefault(found => found != but && job.Exists(found))
            ?? throw new PackException(but, $"there is no movement \"{wanted}\"");
        string file = Sources(folder).Select(source => $"{Written}{source}/{name}{Suffix}").First(job.Exists);
        var keys = KeyPoses.Read(file, job.ReadText, Find);
        var clip = ClipBaker.Bake(keys, s_folders.First(target => target.Folder == folder).Physique);
        clip.Name = name;
        string events = Path.ChangeExtension(file, ".events");
        if (job.Exists(events))
            clip.Events = ClipEvents.Read(job.ReadText(events), events, clip);
        job.AddObject($"Animation/{job.Name}.anim", clip);
    }

    /// <summary>Where movements for a folder are looked for, the most particular first.</summary>
    internal static IEnumerable<string> Sources(string folder) => [folder, folder.Split('/')[0], $"People/{folder.Split('/')[1]}", "People"];
}

/// <summary>The state machines that play those movements, one for each folder.</summary>
internal sealed class ControllerImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Engine/Animation", "src/Client/Units"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => Cast.Heroes.Select(hero => hero.Clips).Distinct();

    public override void Import(PackJob job)
    {
        string[] names = [.. ClipImporter.Sources(job.Name).SelectMany(folder => job.Find($"content/Animation/{folder}", ".pose"))
            .Where(file => ClipImporter.Sources(job.Name).Contains(Path.GetDirectoryName(file)!.Replace('\\', '/')["content/Animation/".Length..]))
            .Select(file => Path.GetFileNameWithoutExtension(file)).Distinct()];
        var clips = names.Select(name => job.Refer($"Animation/{job.Name}/{name}.anim", new AnimationClip { Name = name }));
        job.AddObject($"Animation/{job.Name}.controller", PersonStates.Make(clips));
    }
}
