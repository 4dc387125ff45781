/*
 * Builds the land and its things from one fixed description and hands both to RegionPicture, which
 * adds the picture to the job as "World".
 */
using System.Linq;

namespace Orrin.Packer.Scenes.Maps;

/// <summary>Paints the map of the world from a description in the format of scenes.</summary>
internal sealed class WorldMapImporter : Importer
{
    private const string File = "content/Maps/World.xml";

    public override IEnumerable<string> FindJobs(SourceTree sources) => [File];

    public override void Import(PackJob job)
    {
        var element = new SceneElement(ReadXml(job), File);
        var ground = element.Child("Ground");
        float water = ground.Number("water");
        // The forms get the water level too, so it is read beforehand. Texture -1 is what
        // SceneImporter passes for a form without a texture.
        var land = new Land(ground.Number("height"), water, [.. ground.Children.Select(form => Landform.Read(form, water, texture: -1))]);
        var furnishing = new Furnishing(land, (int)element.Number("seed", 1));
        foreach (var thing in element.Child("Things").Children)
            furnishing.Add(thing);
        new RegionPicture(land, furnishing.Things).AddTo(job, "World");
    }
}
