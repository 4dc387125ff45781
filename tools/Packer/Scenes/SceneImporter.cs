/*
 * Turns each scene description into the scene's assets and its scene file. Import reads the XML,
 * merged with the scene it is like, and gives it to a SceneBuilder, whose constructor reads the
 * land and the textures. Build then places the things and makes the light, grass, units,
 * surroundings and tiles. Its steps share _file, which they fill bit by bit and which is written
 * after them, so their order matters: later steps read the sizes, sun and fog that SetView has
 * set. Paint gives the same ground weights to the grass, the far picture and the tiles.
 */
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Terrain;
using Orrin.Client.Units;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Engine.Drawing;
using Orrin.Engine.Storage;
using Orrin.Packer.Scenery;
using Orrin.Packer.Scenes.Maps;

namespace Orrin.Packer.Scenes;

/// <summary>
/// Makes scenes from their descriptions in content/Scenes: land, water, things, grass, baked light and the walkable grid.
/// </summary>
internal sealed class SceneImporter : Importer
{
    private const string Folder = "content/Scenes/";
    private const int WeightMapSize = 64;

    /// <summary>Far enough for the sun to have the same direction everywhere.</summary>
    private const float SunDistance = 40000;

    public override IReadOnlyList<string> Code => ["src/Client/Scene", "src/Engine/Drawing"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find(Folder, ".xml");

    public override void Import(PackJob job)
    {
        try
        {
            new SceneBuilder(job, new(Read(job, job.Name), job.Name)).Build();
        }
        catch (XmlException error)
        {
            // Broken XML is reported like any other fault in the content, with its line and
            // position.
            throw new PackException(job.Name, error.Message, error.LineNumber, error.LinePosition);
        }
    }

    /// <summary>
    /// A scene can be "like" another one. Then its own elements, such as the light of another hour, replace those of the other scene.
    /// Only its things are added.
    /// </summary>
    private static XElement Read(PackJob job, string file)
    {
        // Without the line information, SceneElement couldn't say where a fault lies.
        var scene = XDocument.Parse(job.ReadText(file), LoadOptions.SetLineInfo).Root!;
        if (scene.Attribute("like") is not { } baseScene)
            return scene;
        // The other scene may be like a third one, so the chain is followed to a scene that stands
        // alone. That scene's root is the one returned, which is why the result has no "like"
        // attribute.
        var merged = Read(job, $"{Folder}{baseScene.Value}.xml");
        // Of the root's attributes only the id is taken over, so the seed remains that of the base
        // scene. A missing id removes the base's id, and the builder then reports it as missing
        // instead of writing over the other scene.
        merged.SetAttributeValue("id", scene.Attribute("id")?.Value);
        // The array is a copy, because removing a child while walking through the elements would
        // break the walk.
        foreach (var child in scene.Elements().ToArray())
        {
            // An element that still has a parent would be added as a copy; once detached, it is
            // moved itself.
            child.Remove();
            if (child.Name == "Things")
                merged.Element("Things")!.Add(child.Elements());
            else if (merged.Element(child.Name) is { } existing)
                existing.ReplaceWith(child);
            else
                merged.Add(child);
        }
        return merged;
    }

    private sealed class SceneBuilder
    {
        private readonly PackJob _job;
        private readonly SceneElement _element;
        private readonly int _id;
        private readonly int _seed;
        private readonly string[] _textures;
        private readonly int _steepTexture;
        private readonly int _shoreTexture;
        private readonly int _wornTexture;
        /// <summary>
        /// One tiling for each texture, at the same index; AddTiles needs at least as many of them
        /// as there are textures.
        /// </summary>
        private readonly float[] _tilings;
        private readonly Land _land;
        private readonly SceneFile _file;
        /// <summary>
        /// Stays null until Build has placed the things. Paint needs it in scenes with a worn
        /// texture, so nothing may call Paint earlier.
        /// </summary>
        private WornGround? _wornGround;

        /// <summary>From 0 by day to 1 at night.</summary>
        private float _night;

        /// <summary>
        /// Reads what the land needs. The textures come first, because TextureOf looks names up
        /// among them.
        /// </summary>
        public SceneBuilder(PackJob job, SceneElement element)
        {
            (_job, _element) = (job, element);
            (_id, _seed) = ((int)element.Number("id"), (int)element.Number("seed", 1));
            var ground = element.Child("Ground");
            _textures = ground.Text("textures").Split(' ');
            _tilings = [.. ground.Text("tilings", "6 6 3 8").Split(' ').Select(float.Parse)];
            (_steepTexture, _shoreTexture) = (TextureOf(ground, "steep"), TextureOf(ground, "shore"));
            // With -1, Paint leaves out the worn ground altogether.
            _wornTexture = ground.Has("worn") ? TextureOf(ground, "worn") : -1;
            float water = ground.Number("water");
            _land = new(ground.Number("height"), water,
                [.. ground.Children.Select(form => Landform.Read(form, water, form.Has("texture") ? TextureOf(form, "texture") : -1))]);
            // Checks only the attributes of Ground itself, not those of its landforms, which have
            // their own wrappers.
            ground.RejectUnknown(true);
            _file = new() { SceneId = _id, LightmapCount = 1 };
        }

        /// <summary>
        /// Where the results go, by the scene's number. It hides the outer Folder, which is where
        /// the descriptions lie.
        /// </summary>
        private string Folder => $"Scenes/{_id}/";

        /// <summary>
        /// The order of the steps follows what they need: the things before the worn ground, the
        /// view before everything that uses the sun, the night or the sizes in the config, and all
        /// units and tiles before the ground is written.
        /// </summary>
        public void Build()
        {
            var furnishing = new Furnishing(_land, _seed);
            foreach (var thing in _element.Child("Things").Children)
                furnishing.Add(thing);
            var things = furnishing.Things;
            _wornGround = new(things);

            var towardsSun = SetView(_element.Child("Look"));
            SetPostEffects(_element.Child("Picture"), towardsSun);
            var daylight = new Daylight(_land, things, towardsSun, _night);
            _job.Add(Folder + "Lightmap/LightmapFarJPG-0.jpg", daylight.Bake());
            _job.Add(Folder + "Heights.png", daylight.BakeHeights());
            new RegionPicture(_land, things).AddTo(_job, $"{_id}");
            // The config's default height is set in SetView, so the height map can't be made
            // before it.
            _file.Heights = new(_file.Config.sceneHeightmapResolution, _file.Config.maxTerrainHeight, _file.Config.defaultTerrainHeight);
            SetHeights();
            _file.Walkable = WalkMap.Build(_land, things);
            var meadow = _element.Child("Meadow");
            // The new Meadow reads its attributes before RejectUnknown looks at them, so a
            // misspelt one stops the job before any grass is grown.
            _file.Grass = meadow.RejectUnknown(new Meadow(_land, meadow)).Grow(things, Paint);

            var ground = new SceneGround(_file);
            // Merged things are left to AddMerged; placing them here as well would show them
            // twice.
            foreach (var thing in things.Where(thing => !thing.Prop.IsMerged))
                ground.Add(new() { Template = Props.TemplateOf(thing.Name), Position = thing.Position, Rotation = thing.Rotation,
                    Scale = new(thing.Scale), Size = thing.Prop.Size });
            // An effect is a unit of its own beside its thing, at the same place and scale but
            // without the rotation.
            foreach (var thing in things.Where(thing => thing.Prop.Effect.Length > 0))
                ground.Add(
                    new() { Template = thing.Prop.Effect, Position = thing.Position, Scale = new(thing.Scale), Size = thing.Prop.Size });
            AddSurroundings(ground);
            AddMerged(ground, things);
            AddTiles(ground);
            // Writing waits until AddTiles has given the tiles of the regions their textures.
            foreach (var (name, bytes) in ground.Write())
                _job.Add(name + ".bytes", bytes);
            _job.AddToArchive($"assetdata/scenes/{_id}/scene.bytes.orrin3d", "Scene.bytes", _file.Write());
            // Covers the root's own attributes. Look, Picture, Meadow and Mountains are checked
            // where they are read.
            _element.RejectUnknown(true);
        }

        private Vector4 Paint(Vector2 position)
        {
            var weights = _land.Paint(position, _steepTexture, _shoreTexture);
            if (_wornTexture < 0)
                return weights;
            var trodden = Vector4.Zero;
            trodden[_wornTexture] = 1;
            // Worn ground takes the place of the first texture only, and the sum of the weights
            // stays the same. Weights of 0.8 and 0.2 with a wear of 0.5 are blended by 0.4: they
            // become 0.48 and 0.12, and the worn texture gets 0.4. As Meadow wants at least 0.55
            // of the first texture, no grass grows there.
            return Vector4.Lerp(weights, trodden, weights.X * _wornGround!.At(position));
        }

        private int TextureOf(SceneElement element, string attribute)
        {
            // The index found here is also the channel of the texture in the weights that Paint
            // returns.
            int texture = Array.IndexOf(_textures, element.Text(attribute));
            return texture >= 0 ? texture
                : throw element.Fault($"has no texture \"{element.Text(attribute)}\" among {string.Join(", ", _textures)}");
        }

        /// <summary>Sets the sun, the sky, the air and the initial view. Returns the direction towards the sun.</summary>
        private Vector3 SetView(SceneElement element)
        {
            var config = _file.Config;
            config.DeriveSizes();
            (config.tileCullingDistance, config.unitCullingDistance, config.dynamiCullingDistance) = (element.Number("sight", 420), 40, 80);
            (config.cameraFarClip, config.bumpCount, config.defaultTerrainHeight) = (1200, 2, _land.Height(0, 0));
            config.tileRange = int.MaxValue;
            (config.terrainSpecColor, config.terrainGloss, config.terrainShininess) = (new(0.25f, 0.24f, 0.2f), 0.25f, 0.3f);
            (config.coolColor, config.warmColor) =
                (element.Color("shadeTint", new(0.93f, 0.97f, 1.06f)), element.Color("sunnyTint", new(1.05f, 1, 0.93f)));
            config.weather = (int)element.Number("weather", 1);
            // The base layer shows the first texture with its own tiling, as the tiles do.
            config.baseSplat.key = GroundImporter.NameOf(_textures[0]);
            config.baseSplat.tilingOffset = new(_tilings[0], _tilings[0], 0, 0);

            var (view, from) = (element.Point("viewAngles", new(5, 0)), element.Point("view", Vector2.Zero));
            // The view's height counts from the ground below it, so the camera moves along if the
            // land is changed.
            config.cameraPosition = new(from.X, _land.Height(from) + element.Number("viewHeight", 2.2f), from.Y);
            config.cameraLocalEulerAngles = new(view.X, view.Y, 0);

            var angles = element.Point("sun", new(28, 40));
            var rotation = Angles.FromEuler(new(angles.X, angles.Y, 0));
            _file.Sun = new(element.Color("sunColor", new(1, 0.84f, 0.6f)), rotation, element.Number("sunlight", 1.45f)) {
                Shadows = ShadowKind.Soft, ShadowStrength = 0.92f };
            // The flare shares the rotation and colour of the sun, so that it appears where the
            // light comes from.
            _file.Flare = SunFlare.Default with { Rotation = rotation, Color = _file.Sun.Color };
            _file.Ambient = new(1, Color.White, element.Color("sky", new(0.54f, 0.62f, 0.77f)),
                element.Color("side", new(0.6f, 0.61f, 0.65f)), element.Color("below", new(0.54f, 0.48f, 0.4f)), 1);
            // SetAir and the night read from the same element, so both must come before
            // RejectUnknown below, or their attributes would be reported as unknown.
            SetAir(element);
            _night = element.Number("night", 0);
            // The sunlight shines along the rotated z axis, so the way to the sun is the opposite
            // direction.
            return element.RejectUnknown(-Vector3.Transform(Vector3.UnitZ, rotation));
        }

        /// <summary>Sets the haze in the distance, the mist over low ground, and the sky.</summary>
        private void SetAir(SceneElement element)
        {
            var (air, mist) = (element.Color("air", new(0.76f, 0.83f, 0.88f)), element.Color("mist", new(0.93f, 0.93f, 0.9f)));
            var (from, to, mistHeight) = (element.Number("airFrom", 20), element.Number("airTo", 720), element.Number("mistHeight", 14));
            float stars = element.Number("stars", 0);
            var (tint, light, haze) =
                (element.Color("skyTint", Color.White), element.Number("skyLight", 1.5f), element.Number("haze", 1.9f));
            _file.Fog = new(true, FogKind.Linear, air, 0.01f, from, to);
            // The scene names the material without its extension, while the asset itself is added
            // with ".mat".
            _file.SkyMaterial = Folder + "Sky";
            _job.AddObject(Folder + "Sky.mat", new StoredMaterial
            {
                Shader = "Vururodidi/Skybox/Procedural",
                Values =
                {
                    ["_SkyTint"] = tint.ToVector(),
                    ["_Exposure"] = new(light),
                    ["_AtmosphereThickness"] = new(haze),
                    ["_Stars"] = new(stars)
                },
            });
            // The mist reaches from twice its height below the water to once its height above it:
            // water at 10 and a height of 14 give -18 to 24. A height of 0 turns it off. Colour
            // and range of the haze are the same as in the scene's fog above.
            _file.PostEffects[nameof(Fog)] = new EffectSettings()
                .With("_pLinearFogEnable", isOn: true).With("_pLinearFogColor", air).With("_pFogStart", from).With("_pFogEnd", to)
                .With("_pHeightFogEnable", mistHeight > 0).With("_pHeightFogColor", mist)
                .With("_pFogHeightStart", _land.Water - 2 * mistHeight).With("_pFogHeightEnd", _land.Water + mistHeight).Write();
            // Takes the haze, light and tint of the sky material, so that the scattering matches
            // the sky behind it.
            _file.PostEffects[nameof(AtmosphericScattering)] = new EffectSettings()
                .With("_SunSize", 0.5f).With("_AtmosphereThickness", haze).With("_Exposure", light).With("_SkyTint", tint)
                .With("_GroundColor", Color.White).Write();
        }

        /// <summary>Sets the colour grading, bloom, sun shafts and vignetting.</summary>
        private void SetPostEffects(SceneElement element, Vector3 towardsSun)
        {
            // Shifts white between red and blue: 0.02 gives 1.02, 1 and 0.98, and a negative value
            // makes the picture cooler.
            float warmth = element.Number("warmth", 0.02f);
            _file.PostEffects[nameof(TopGradualColor)] = new EffectSettings()
                .With("_GradualColor", Color.Clear).With("_fGradualStart", 2f).With("_fGradualEnd", 1f).With("_fGradualExp", 3f)
                .With("_vColorAdjustParam", new Vector4(1, element.Number("contrast", 0.3f), 3, element.Number("colours", 1.08f)))
                .With("_GradualBaseColor", new Color(1 + warmth, 1, 1 - warmth)).Write();
            _file.PostEffects[nameof(AdvanceBloom)] = new EffectSettings()
                .With("_pScreenBlendMode", (int)BloomScreenBlendMode.Screen).With("_pBloomIntensity", element.Number("glow", 1))
                .With("_pBloomThresholdColor", Color.White).With("_pBloomThreshold", element.Number("glowFrom", 0.9f))
                .With("_pBloomBlurIterations", 3).With("_psSepBlurSpread", element.Number("glowWidth", 4)).Write();
            // Takes the colour from the sun that SetView has stored. The effect wants a position
            // instead of a direction, so the direction is stretched to SunDistance.
            _file.PostEffects[nameof(SunShafts)] = new EffectSettings()
                .With("_pSunColor", _file.Sun.Color).With("_pSunThreshold", new Color(0.7f, 0.59f, 0.52f))
                .With("_SunPostion", new Vector4(towardsSun * SunDistance, 0))
                .With("_pRadialBlurIterations", 2)
                .With("_pSunShaftBlurRadius", 4f)
                .With("_pSunShaftIntensity", element.Number("rays", 0.6f)).Write();
            _file.PostEffects[nameof(Vignetting)] = new EffectSettings()
                .With("_Intensity", element.Number("rim", 1.2f)).With("_Blur", 0f).Write();
            element.RejectUnknown(true);
        }

        /// <summary>
        /// Samples the land once for each unit, starting at its south-western corner. The first
        /// index is the row along z, the second the column along x.
        /// </summary>
        private void SetHeights()
        {
            int side = _file.Config.sceneHeightmapResolution;
            var heights = new float[side, side];
            for (int row = 0; row < side; row++)
                for (int column = 0; column < side; column++)
                    heights[row, column] = _land.Height(column - Land.Size / 2, row - Land.Size / 2);
            _file.Heights.SetHeights(0, 0, heights);
        }

        private void AddSurroundings(SceneGround ground)
        {
            var far = _element.Child("Mountains");
            var (near, distant) = (far.Color("near", Grain.Rgb(0x3E5E4C)), far.Color("far", Grain.Rgb(0x3C587C)));
            _job.AddObject(Folder + "Mountains.mat", new StoredMaterial { Shader = "Vururodidi/Diffuse" });
            // RejectUnknown hands back what it is given, so the name is only a way to run the
            // check after both colours are read.
            string name = far.RejectUnknown("Mountains");
            foreach (var (number, mesh) in SceneMeshes.Mountains(_land.Water, near, distant, _seed).Index())
                AddMesh(ground, $"{name}_{number}", Vector3.Zero, mesh, [new(Folder + "Mountains.mat")]);

            // Dry land has no water mesh, and then the maps and the material for it aren't made
            // either.
            if (SceneMeshes.Water(_land) is not { } water)
                return;
            _job.Add(Folder + "Depths.png", SceneMeshes.Depths(_land));
            _job.Add(Folder + "Waves.png", SceneMeshes.Waves());
            // The horizon has the colour of the fog, so that distant water fades into the haze.
            // SetAir must have set the fog by now.
            _job.AddObject(Folder + "Water.mat", new StoredMaterial
            {
                Shader = "Vururodidi/Water",
                Values = { ["_horizonColor"] = _file.Fog!.Color.ToVector() },
                Textures = { ["_DeepTex"] = _job.Refer(Folder + "Depths.png", new Texture(1, 1)),
                    ["_BumpMap"] = _job.Refer(Folder + "Waves.png", new Texture(1, 1)) },
            });
            // The mesh lies at height 0; its position lifts it to the water level.
            AddMesh(ground, "Water", new(0, _land.Water, 0), water, [new(Folder + "Water.mat")], isWater: true);
        }

        /// <summary>Merges the things of each region that are too many to be drawn one by one, such as the trees of far woods.</summary>
        private void AddMerged(SceneGround ground, IReadOnlyList<Thing> things)
        {
            float size = _file.Config.regionSize;
            int number = 0;
            // Rounding puts each thing with the nearest multiple of the region size: if that were
            // 64, an x of 100 would go to 2, with its middle at 128. The number of sub-meshes is
            // part of the key because Merge takes it from its first thing and applies it to the
            // others.
            foreach (var group in things
                .Where(thing => thing.Prop.IsMerged)
                .GroupBy(thing => (MathF.Round(thing.Position.X / size), MathF.Round(thing.Position.Z / size),
                    thing.Prop.Mesh.SubMeshCount)))
            {
                // Merge subtracts this point from the vertices and the unit's position adds it
                // again, so each mesh lies around its own origin.
                var middle = new Vector3(group.Key.Item1 * size, _land.Water, group.Key.Item2 * size);
                // The number runs on over all groups, since a group can give several meshes and
                // their names become paths.
                foreach (var mesh in SceneMeshes.Merge([.. group], middle))
                    AddMesh(ground, $"Merged_{number++}", middle, mesh, SceneryImporter.MaterialsOf(group.First().Prop));
            }
        }

        /// <summary>
        /// Stores the mesh, makes a template that draws it, and places one unit of that template.
        /// The template is stored with ".prefab", but the unit names it without.
        /// </summary>
        private void AddMesh(SceneGround ground, string name, Vector3 position, Mesh mesh, AssetPath[] materials, bool isWater = false)
        {
            string path = Folder + name;
            _job.AddObject(path + ".mesh", mesh);
            var renderer = new ComponentDraft(typeof(MeshRenderer))
            {
                ["Mesh"] = new AssetPath(path + ".mesh"),
                ["Materials"] = materials,
                ["CastsShadows"] = false,
            };
            var node = new NodeDraft(name) { Layer = isWater ? GameLayer.Layer_Water : GameLayer.Layer_Default, Components = { renderer } };
            if (isWater)
                node.Components.Add(new(typeof(WaterScript)));
            _job.AddTemplate(path + ".prefab", node);
            var unit = new UnitRecord { Template = path, Position = position, Size = StaticUnitType.PreLoadAndNoCulling };
            // Of the meshes added here, only the water refers to the scene's single lightmap.
            if (isWater)
                unit.Lightmaps.Add(new() { lightmapIndex = 0 });
            ground.Add(unit);
        }

        private void AddTiles(SceneGround ground)
        {
            float size = _file.Config.tileSize;
            var far = new FarGround(_job, _id, _file.Config);
            far.AddPicture(_textures, Paint);
            foreach (var (region, centres) in ground.Regions)
            {
                far.AddRegion(region, _land.Height);
                // The textures are added in the order of _textures, so that each one meets its own
                // channel in the weight map.
                foreach (var tile in region.Tiles)
                    tile.Textures.AddRange(_textures
                        .Select((texture, i) => new GroundTexture(GroundImporter.NameOf(texture), new(_tilings[i], _tilings[i], 0, 0))));
                _job.AddObject(RegionFile.GroundOf(_id, region.X, region.Y) + ".asset",
                    TileMesh.BuildRegion($"{region.X}_{region.Y}", centres, size, _land.Height));
                // One picture holds the weights of all tiles of a region, one below the other, 64
                // rows for each. With four tiles, rows 0 to 63 belong to the last centre and rows
                // 192 to 255 to the first.
                _job.Add(RegionFile.WeightsOf(_id, region.X, region.Y) + ".png",
                    Grain.Paint(WeightMapSize, WeightMapSize * centres.Length, (column, row) =>
                    {
                        // The picture starts with its top row, where the last tile lies.
                        var centre = centres[^(row / WeightMapSize + 1)];
                        // PositionOf spreads the pixels over the whole land, and the factor
                        // shrinks that to one tile around its centre.
                        var weights = Paint(
                            new Vector2(centre.X, centre.Z)
                                + Land.PositionOf(column, row % WeightMapSize, WeightMapSize) * (size / Land.Size));
                        return new(weights.X, weights.Y, weights.Z, weights.W);
                    }));
            }
        }
    }
}
