/*
 * Reads the stage file and writes the login scene's template, its sky material, the drifting
 * camera clip and two camera controllers. Import parses the roles and framings once and hands the
 * same values to AddStage and StageCamera, which keeps positions and camera movements in
 * agreement. MakeHour turns the time of day into both a material and a component. The small
 * readers at the end check each element and attribute, and stop the import with a PackException
 * that points to the faulty element.
 */
using System.Linq;
using System.Numerics;
using System.Xml;
using System.Xml.Linq;
using Orrin.Client.Login;
using Orrin.Client.Resources;
using Orrin.Engine;
using Orrin.Engine.Animation;
using Orrin.Engine.Assets;
using Orrin.Engine.Storage;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Importers;

/// <summary>
/// The stage of the login scene: the positions of the careers and the movements of the camera. Both come from one file, so that they always
/// fit together.
/// </summary>
internal sealed class LoginStageImporter : Importer
{
    /// <summary>
    /// Named in faults, because the readers get only an element and not the job.
    /// </summary>
    private const string File = "content/Cameras/LoginStage.xml";
    /// <summary>
    /// The material is stored under this path and LoginHour refers to it by the same path.
    /// </summary>
    private const string Sky = ResourceDefine.LoginStageModel + "Sky.mat";
    private const string Cameras = "Animation/CameraAnim/";

    public override IReadOnlyList<string> Code => ["src/Client/Login/Scene", "src/Engine/Animation"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Cameras", ".xml");

    public override void Import(PackJob job)
    {
        // Names of clips already added, shared by both calls of StageCamera.Make. A second clip of
        // the same name isn't stored, so equal names have to mean equal clips.
        var addedClips = new HashSet<string>();
        var root = ReadXml(job);
        // The order of the Role elements is kept and becomes the order of the stage's InfoParams,
        // so moving an element changes the index of its role.
        var roles = root.Elements("Role").Select(role => new StagePosition(VectorOf(role, "at"), NumberOf(role, "from"))).ToArray();
        var (whole, close) = (FramingOf(ChildOf(root, "Whole")), FramingOf(ChildOf(root, "Close")));
        AddStage(job, roles, whole, ChildOf(root, "Hour"), ChildOf(root, "Effects"));

        var drift = ChildOf(root, "Drift");
        // Each view is a pair of points, from and to, with three numbers each.
        var views = drift.Elements("View").Select(view => (VectorOf(view, "from"), VectorOf(view, "to"))).ToArray();
        job.AddObject(Cameras + "denglu_01.anim", CameraPaths.Drift("DG", views, NumberOf(drift, "seconds")));
        job.AddObject(Cameras + "chooserole_cam.controller", StageCamera.Make(roles, whole, close, usesCareerNumbers: false, AddClip));
        job.AddObject(Cameras + "creatrole_cam.controller", StageCamera.Make(roles, whole, close, usesCareerNumbers: true, AddClip));

        // The two controllers share clips.
        AnimationClip AddClip(AnimationClip clip)
        {
            if (addedClips.Add(clip.Name))
                job.AddObject($"{Cameras}{clip.Name}.anim", clip);
            // The controller gets a clip with nothing but a name, linked to the stored file. This
            // happens on repeated calls too, so both controllers refer to the same file.
            return job.Refer($"{Cameras}{clip.Name}.anim", new AnimationClip { Name = clip.Name });
        }
    }

    private static void AddStage(PackJob job, StagePosition[] roles, Framing whole, XElement hour, XElement effects)
    {
        var places = roles.Select(role =>
        {
            // The camera's place is worked out from the same framing that the camera controllers
            // get. A change to Whole in the file therefore reaches both.
            var view = role.ViewOf(whole);
            return new LoginStageParam
            {
                ModelPosition = role.Position,
                ModelRotation = new(0, role.Heading, 0),
                CameraPosition = view.Position,
                CameraRoation = Angles.ToEuler(view.Rotation),
            };
        });
        var stage = new ComponentDraft(typeof(LoginStageParams)) { [nameof(LoginStageParams.InfoParams)] = places.ToArray() };
        job.AddTemplate(ResourceDefine.LoginStageModel + "LoginStageModel.prefab",
            new("LoginStageModel")
            {
                Components = { stage, MakeHour(job, hour) },
                Children =
                {
                    new("EScene_01") { Position = VectorOf(effects, "left") },
                    new("EScene_02") { Position = VectorOf(effects, "right") },
                },
            });
    }

    /// <summary>
    /// Adds the sky material to the job as a side effect and returns the component that refers to
    /// it.
    /// </summary>
    private static ComponentDraft MakeHour(PackJob job, XElement hour)
    {
        var (sun, sky, air, mist) = (ChildOf(hour, "Sun"), ChildOf(hour, "Sky"), ChildOf(hour, "Air"), ChildOf(hour, "Mist"));
        // The sky's colours are read as three numbers each, with 1 added as the fourth value. They
        // can't be written like the colours below, which go through Color.TryParse.
        job.AddObject(Sky, new StoredMaterial
        {
            Shader = "Vururodidi/Skybox/Procedural",
            Values =
            {
                ["_SkyTint"] = new(VectorOf(sky, "zenith"), 1), ["_GroundColor"] = new(VectorOf(sky, "horizon"), 1),
                ["_AtmosphereThickness"] = new(NumberOf(sky, "haze")), ["_Exposure"] = new(NumberOf(sky, "light")),
                ["_SunSize"] = new(NumberOf(sun, "size")),
                ["_Clouds"] = new(NumberOf(sky, "clouds")),
            },
        });
        // Pairs are packed into vectors in a fixed order: SunPlace has the height as X and the
        // direction as Y, and the distances and heights keep the order of the file.
        return new(typeof(LoginHour))
        {
            [nameof(LoginHour.SunPlace)] = new Vector2(NumberOf(sun, "height"), NumberOf(sun, "from")),
            [nameof(LoginHour.Sunlight)] = ColorOf(sun, "color"),
            [nameof(LoginHour.SunStrength)] = NumberOf(sun, "light"),
            [nameof(LoginHour.Sky)] = new AssetPath(Sky),
            [nameof(LoginHour.Skylight)] = ColorOf(sky, "above"),
            [nameof(LoginHour.Sidelight)] = ColorOf(sky, "side"),
            [nameof(LoginHour.RoleLight)] = ColorOf(ChildOf(hour, "Roles"), "side"),
            [nameof(LoginHour.Water)] = new Vector4(VectorOf(sky, "mirrored"), 1),
            [nameof(LoginHour.Air)] = ColorOf(air, "color"),
            [nameof(LoginHour.AirDistance)] = new Vector2(NumbersOf(air, "distance", 2)),
            [nameof(LoginHour.Mist)] = ColorOf(mist, "color"),
            [nameof(LoginHour.MistHeight)] = new Vector2(NumbersOf(mist, "height", 2)),
        };
    }

    /// <summary>
    /// Takes the first child of that name; further ones are ignored.
    /// </summary>
    private static XElement ChildOf(XElement element, string name) =>
        element.Element(name) ?? throw Fault(element, $"needs the element {name}");

    private static Color ColorOf(XElement element, string name) =>
        Color.TryParse(element.Attribute(name)?.Value ?? "", out var color) ? color : throw Fault(element, $"needs the colour \"{name}\"");

    private static Framing FramingOf(XElement element) =>
        new(NumberOf(element, "distance"), NumberOf(element, "height"), NumberOf(element, "look"));

    private static float NumberOf(XElement element, string name) => NumbersOf(element, name, 1)[0];

    private static Vector3 VectorOf(XElement element, string name) => new(NumbersOf(element, name, 3));

    /// <summary>
    /// Returns exactly count numbers or throws. "0 1.5 -3" passes for a count of 3, while "0 1.5"
    /// has too few and "0 x 3" has one that can't be read. A missing attribute gives no parts and
    /// fails in the same way.
    /// </summary>
    private static float[] NumbersOf(XElement element, string name, int count)
    {
        // Repeated spaces between numbers do no harm, as empty parts are dropped.
        string[] parts = (element.Attribute(name)?.Value ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // NaN marks a part that can't be read, so one check below covers it. The invariant culture
        // keeps the decimal point independent of the computer's settings.
        float[] numbers = [.. parts.Select(
            part => float.TryParse(part, System.Globalization.CultureInfo.InvariantCulture, out float number) ? number : float.NaN)];
        return numbers.Length == count && !numbers.Any(float.IsNaN) ? numbers
            : throw Fault(element, $"needs \"{name}\" with {count} numbers");
    }

    /// <summary>
    /// Returns the exception instead of throwing it, so that callers can use it in a throw
    /// expression after ?? or in a conditional.
    /// </summary>
    private static PackException Fault(XElement element, string message)
    {
        // The position is known only if the document was loaded with line information; otherwise
        // both numbers are 0.
        var place = (IXmlLineInfo)element;
        return new(File, $"{element.Name} {message}", place.LineNumber, place.LinePosition);
    }
}
