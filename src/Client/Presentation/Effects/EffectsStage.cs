using System.IO;
using System.Numerics;
using System.Text.RegularExpressions;
using Orrin.Client.Units.Stages;
using Orrin.Engine.Drawing;
using Orrin.Engine.Drawing.Effects;
using Orrin.Engine.Stages;

namespace Orrin.Client.Presentation;

/// <summary>All effects of the world beside one another, each again and again.</summary>
public sealed class EffectsStage : Stage
{
    private const int Columns = 9;
    private const float Apart = 3.2f;
    private const float SecondsBetween = 1.3f;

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
            var place = new Vector3(i % Columns - (Columns - 1) / 2f, 0, ((names.Length - 1) / Columns / 2f - i / Columns) * 1.55f) * Apart;
            ModelShelf.Show(names[i], place, facing: 180).AddComponent<Again>();
            Caption.Add(Regex.Replace(Path.GetFileName(names[i]), "^e(public|model)_", "").Replace('_', ' '),
                place - Vector3.UnitZ * 1.4f, width: 110);
        }
    }

    private sealed class Again : Component
    {
        protected override void OnFirstFrame() => StartRoutine(Play());

        private IEnumerator<Wait?> Play()
        {
            var parts = new List<ParticleSystem>();
            Node.GetComponentsBelow(parts);
            while (true)
            {
                yield return Wait.Seconds(SecondsBetween);
                yield return Wait.Until(() => !parts.Exists(static part => part.IsPlaying));
                Node.Active = false;
                Node.Active = true;
            }
        }
    }
}
