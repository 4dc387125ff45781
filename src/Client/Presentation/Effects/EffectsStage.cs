/*
 * Lays out the effect prefabs that ModelShelf lists for three folders in a grid, to be looked at
 * side by side. Build prepares the shelf, the light and the ground, then gives each shown node a
 * caption and a Repeater, whose endless routine restarts the node once its particles have stopped.
 */
using System.IO;
using System.Numerics;
using System.Text.RegularExpressions;
using Orrin.Client.Units.Stages;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Stages;

namespace Orrin.Client.Presentation;

/// <summary>Shows the effects of skills and models, and the public ones, in a grid, each played again and again.</summary>
public sealed class EffectsStage : Stage
{
    private const int Columns = 9;
    private const float Spacing = 3.2f;
    private const float PauseSeconds = 1.3f;

    public override void Build()
    {
        ModelShelf.Open();
        ModelShelf.Afternoon(new(0, 60, -80), new(0, 0.6f, 0), 10);
        World.Current.Find("ground")!.GetComponent<MeshRenderer>()!.Material!.Color = new(0.13f, 0.17f, 0.17f);
        World.Current.Atmosphere.Fog = FogKind.None;
        string[] folders = ["Public", "Model", "Skill"];
        var names = folders.SelectMany(static folder => ModelShelf.List($"Prefabs/Effect/{folder}/")).ToArray();
        for (int i = 0; i < names.Length; i++)
        {
            // Columns and rows are centred on the origin: x runs from -12.8 to 12.8. With 20 names
            // the last row is 2, so the rows lie at z 4.96, 0 and -4.96; the integer divisions are
            // intended.
            var position = new Vector3(
                i % Columns - (Columns - 1) / 2f, 0, ((names.Length - 1) / Columns / 2f - i / Columns) * 1.55f) * Spacing;
            ModelShelf.Show(names[i], position, facing: 180).AddComponent<Repeater>();
            // "epublic_fire_ring" becomes "fire ring".
            Caption.Add(Regex.Replace(Path.GetFileName(names[i]), "^e(public|model)_", "").Replace('_', ' '),
                position - Vector3.UnitZ * 1.4f, width: 110);
        }
    }

    private sealed class Repeater : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Play());

        private IEnumerator<Wait?> Play()
        {
            var parts = new List<ParticleSystem>();
            // Collected once, so particle systems added later are not waited for.
            Node.GetComponentsBelow(parts);
            while (true)
            {
                yield return Wait.Seconds(PauseSeconds);
                // An empty list meets this at once, and the node then restarts after the pause
                // alone.
                yield return Wait.Until(() => !parts.Exists(static part => part.IsPlaying));
                Node.Active = false;
                Node.Active = true;
            }
        }
    }
}
