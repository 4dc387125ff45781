/*
 * Splits each cutscene script into an animation clip with the movements and a template with the
 * camera, the actors and the events. The two are tied together twice: SequencePlayer holds the
 * path of the clip, and each clip event names a method of the player and passes the index of an
 * event. One sorted list supplies both the clip events and the event components, so their order
 * has to stay the same.
 */
using System.IO;
using System.Linq;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Engine.Animation;
using Orrin.Engine.Storage;
using Orrin.Packer.Movement;

namespace Orrin.Packer.Importers;

/// <summary>
/// Cutscenes: the camera, the actors, the texts and the sounds, all on one timeline. The movements become a clip, and everything else a
/// template that plays it.
/// </summary>
internal sealed class CutsceneImporter : Importer
{
    public override IReadOnlyList<string> Code => ["src/Client/Presentation/Cutscenes", "src/Engine/Animation", "src/Data/Tables/Quests"];

    public override IEnumerable<string> FindJobs(SourceTree sources) => sources.Find("content/Cutscenes/", ".xml");

    public override void Import(PackJob job)
    {
        var cutscene = new CutsceneScript(job.Name, ReadXml(job));
        string name = $"{ResourceDefine.MoviesPath}{Path.GetFileNameWithoutExtension(job.Name)}/Sequence";
        // The sorting is stable, so events at the same time keep the order of the script. Time has
        // to hold a float, or the cast fails.
        var events = cutscene.Events.OrderBy(static sequenceEvent => (float)sequenceEvent[nameof(SequenceEvent.Time)]!).ToList();
        var clip = new AnimationClip
        {
            Name = name,
            Length = cutscene.Seconds,
            PosesPerSecond = CutsceneScript.PosesPerSecond,
            Tracks = cutscene.Tracks
        };
        // Int counts the events alone: the first is 0, although two other components precede it on
        // the root.
        clip.Events.AddRange(events.Select(static (sequenceEvent, index) =>
            new ClipEvent
            {
                Time = (float)sequenceEvent[nameof(SequenceEvent.Time)]!,
                Method = nameof(SequencePlayer.OnSequenceEvent),
                Int = index
            }));
        job.AddObject(name + ".anim", clip);

        var root = new NodeDraft("Sequence") { Children = { new(CutsceneScript.Camera) { Components = { cutscene.MakeCamera() } } } };
        root.Components.Add(new(typeof(SequencePlayer)) { [nameof(SequencePlayer.Clip)] = new AssetPath(name + ".anim"),
            [nameof(SequencePlayer.Scene)] = cutscene.Scene });
        root.Components.Add(new(typeof(USeqDynamicUnits)) { [nameof(USeqDynamicUnits.mDynamicUnitList)] = cutscene.Actors });
        root.Components.AddRange(events);
        job.AddTemplate(name + ".prefab", root);
    }
}
