/*
 * Sets up a small world for one cutscene: a camera, a sample role with a guest, and a Projector
 * that does the rest. The Projector loads the cutscene's template first, because it names the
 * scene to load and the position to load it around. Once that scene is complete, it starts the
 * cutscene through SequenceControl, and then lets it run, jumps ahead or saves pictures. Meanwhile
 * OnFrame keeps the scene loading around the moving camera.
 */
using System.IO;
using Orrin.Client.Features.Friends;
using Orrin.Client.Resources;
using Orrin.Client.Role.Stages;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>
/// Plays a cutscene in its scene, with a sample role: "--stage 'Cutscene Arrival'" from its start, "--stage 'Cutscene Arrival 12'" from the
/// twelfth second. With "all" in place of a number a picture of each second lands in artifacts/pictures/cutscene, and the program ends.
/// </summary>
public sealed class CutsceneStage : PanelStage
{
    private const string DefaultCutscene = "Arrival";
    private const string All = "all";

    /// <summary>
    /// CutsceneCamera and FadeInOutPanel find the camera by this tag.
    /// </summary>
    protected override void BuildWorld() => new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();

    protected override void Open()
    {
        string[] words = Argument.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        new Node("combining").AddComponent<CharacterCombineControl>();
        var role = SampleRole.Enter();
        role.Get<Mentoring>().maRelation = CGMARelation.MASTER_ID;
        // Keeps a guest that is already set. If the template has no such model, the ID is empty
        // and CutsceneActors leaves the guest out.
        role.Get<CutsceneGuest>().beHeadModel ??= new RoleModel
        {
            name = "Sera Wren",
            gender = 2,
            modelId = TemplateManager.GetTemplateData<RoleInfoData>()?.GetModelInfo(2, 2)?.Id ?? ""
        };
        UIManager.CreatePanel<PlayerHeadPanel>();
        new Node("viewer").AddComponent<Projector>().Start(
            words.ElementAtOrDefault(0) ?? DefaultCutscene, words.ElementAtOrDefault(1) ?? "0");
    }

    /// <summary>Plays the cutscene, and loads the scene around its camera.</summary>
    private sealed class Projector : Component
    {
        private LoadScene _scene = null!;

        public void Start(string cutscene, string from) => StartRoutine(Show(cutscene, from));

        protected override void OnFrame()
        {
            // Until the cutscene has started, the target stays at the position that Show has set.
            if (World.FindByTag("MainCamera") is { } camera && _scene != null && SequenceControl.Sequence != null)
                _scene.targetPositon = camera.Position;
        }

        private IEnumerator<Wait?> Show(string cutscene, string from)
        {
            Node? template = null;
            ResourceManagerEx.LoadRes(ResourceDefine.MoviesPath + cutscene + "/Sequence", loaded => template = loaded[0] as Node,
                LoadedWeight.High, TYPERES.ETE_PREFAB);
            yield return Wait.Until(() => template != null);
            var player = template!.GetComponent<SequencePlayer>()!;
            _scene = Node.AddComponent<LoadScene>();
            (_scene.sceneID, _scene.targetPositon) = (player.Scene, player.Clip!.Tracks[0].Positions[0]);
            // Scene and target must be set before this call, so that loading begins where the
            // clip's first track starts.
            _scene.Load();
            yield return Wait.Until(() => _scene.scene is { loadSceneComplate: true });

            var row = TemplateManager.GetTemplateData<CGData>()?.GetAll().FirstOrDefault(row => row.Resource == cutscene);
            // A cutscene without a template row still plays, since its resource name is enough to
            // load it.
            SequenceControl.StarCG(CGMode.Single, row ?? new TplCG { Resource = cutscene });
            // Jump and SavePictures need the player, which exists only once the cutscene has
            // started.
            yield return Wait.Until(static () => SequenceControl.isPlaying);
            if (from == All)
                yield return StartRoutine(SavePictures(cutscene));
            else if (float.TryParse(from, out float second) && second > 0)
                SequenceControl.Player!.Jump(second);
        }

        /// <summary>Closes the quick-time events for which a cutscene waits. Always false, so that the caller goes on waiting.</summary>
        private static bool SkipQuickTimeEvent()
        {
            // Closing the window resumes the cutscene, because QTEPanel calls Play when it closes.
            if (!SequenceControl.isPlaying)
                UIManager.HidePanel<QTEPanel>();
            return false;
        }

        private IEnumerator<Wait?> SavePictures(string cutscene)
        {
            string folder = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "../pictures/cutscene")).FullName;
            // Ends when the cutscene is over and its player is gone.
            for (int second = 0; SequenceControl.Player is { } player; second++)
            {
                // For second 3 this waits until the moment reaches 3 or the player is gone. Only
                // while neither holds does it try to close a quick-time event.
                yield return Wait.Until(() => SequenceControl.Player is not { } now || now.Moment >= second || SkipQuickTimeEvent());
                yield return Pictures.SaveNext(Path.Combine(folder, $"{cutscene}-{second:00}.png"));
                var place = World.FindByTag("MainCamera")!.Position;
                Console.WriteLine($"{second,3}: the camera is {place.Y - _scene.scene!.SampleHeight(place, interpolation: true):0.0} above the ground at {place.X:0} {place.Y:0.0} {place.Z:0}");
            }
            World.Quit();
        }
    }
}
