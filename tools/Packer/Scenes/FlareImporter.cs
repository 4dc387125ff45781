using Orrin.Client.Resources;
using Orrin.Client.Scene.Files;
using Orrin.Engine.Assets;

namespace Orrin.Packer.Scenes;

/// <summary>Makes the lens flare that the suns of all scenes share.</summary>
internal sealed class FlareImporter : Importer
{
    public override IEnumerable<string> FindJobs(SourceTree sources) => [SunFlare.Default.Name];

    public override void Import(PackJob job) =>
        job.AddObject($"{ResourceDefine.FlaresPath}{job.Name}.flare", new StoredMaterial { Shader = "Effect/Flare" });
}
