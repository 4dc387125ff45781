using System.Linq;
using System.Xml.Linq;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>Paints the map of the world out of a description that reads like that of a scene.</summary>
internal sealed class WorldMapImporter : Importer
{
    private const string File = "content/Maps/World.xml";

    public override IEnumerable<string> FindJobs(SourceTree sources) => [File];

    public override void Import(PackJob job)
    {
        var text = new SceneElement(XDocument.Parse(job.ReadText(File), LoadOptions.SetLineInfo).Root!, File);
        var ground = text.Child("Ground");
        float water = ground.Number("water");
        var land = new Land(ground.Number("height"), water, [.. ground.Children.Select(form => Landform.Read(form, water, texture: -1))]);
        var furnishing = new Furnishing(land, (int)text.Number("seed", 1));
        foreach (var thing in text.Child("Things").Children)
            furnishing.Add(thing);
        new RegionPicture(land, furnishing.Things).AddTo(job, "World");
    }
}
